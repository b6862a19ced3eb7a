namespace Game;

/// <summary>Notes for content authors about an enemy template: its model, type and speed. The game ignores them.</summary>
public class EnemyPrefabGenerator : Component
{
    public SceneObject? enemyModelPrefab;
    public EnemyType type;
    public float baseSpeed;
}
