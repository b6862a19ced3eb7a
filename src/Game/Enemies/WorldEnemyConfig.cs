namespace Game;

/// <summary>Which enemies each world needs: all that its spawners and altars call.</summary>
[DataFolder("worldenemies")]
public sealed class WorldEnemyConfig : DataAsset
{
    /// <summary>By the number of the world.</summary>
    public OrderedDictionary<int, List<EnemyType>> enemiesTiedToWorld = [];
}
