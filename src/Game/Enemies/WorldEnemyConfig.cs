namespace Game;

/// <summary>Enemy types that each world needs for its spawners and altars.</summary>
[DataFolder("worldenemies")]
public sealed class WorldEnemyConfig : DataAsset
{
    /// <summary>Key: world number.</summary>
    public OrderedDictionary<int, List<EnemyType>> enemiesTiedToWorld = [];
}
