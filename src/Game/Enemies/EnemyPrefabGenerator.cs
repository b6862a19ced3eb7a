namespace Game;

/// <summary>A builder's note on a template: the model it was made for, its type and speed. Play does not read it.</summary>
public partial class EnemyPrefabGenerator : Component
{
    public SceneObject? enemyModelPrefab;
    public EnemyType type;
    public float baseSpeed;
}
