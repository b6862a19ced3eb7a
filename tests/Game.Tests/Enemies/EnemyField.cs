using System.Numerics;

namespace Game.Tests;

/// <summary>Flat ground with real enemies and a hero who has enough health for long fights.</summary>
internal static class EnemyField
{
    public static PlayerController Start(params EnemyType[] types)
    {
        var hero = TestGame.StartWithHero();
        TestGame.SetHealth(hero, 1e9f);
        ST.GameplayManager.activeWorldLevel = 1;
        TestGame.AddWorld();
        var ground = SceneObject.Create("Ground");
        ground.Layer = Layer.Ground;
        ground.Transform.Position = new(0, -0.5f, 0);
        ground.Add<BoxCollider>().Size = new(200, 1, 200);
        ST.EnemyManager.LoadEnemyPrefabList([.. types]);
        for (int i = 0; i < 5; i++)
            GameLoop.Step(0.01);
        return hero;
    }

    /// <summary>Creates an enemy and waits until its spawn animation is over.</summary>
    public static Enemy Add(EnemyType type, Vector3 position, int level = 1)
    {
        var enemy = Create(type, position, level);
        TestInput.WaitUntil(() => enemy.state != EnemyState.Spawning);
        return enemy;
    }

    public static Enemy Create(EnemyType type, Vector3 position, int level = 1) =>
        ST.EnemyManager.InstantiateEnemy(type, position, Quaternion.Identity, ST.WorldManager.world, level);
}
