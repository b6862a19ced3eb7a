using System.Numerics;

namespace Game.Tests;

/// <summary>Starts and runs the game without a window, with all managers and controllers.</summary>
internal static class TestGame
{
    /// <summary>A Wednesday without a seasonal event. The server starts at the same time.</summary>
    public static readonly DateTime StartTime = new(2026, 5, 13, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>Ends the game of the previous test, and resets what would outlive it: stored files, preferences, options and the server time.</summary>
    public static void Reset()
    {
        GameLoop.Reset();
        DataFiles.Close();
        SaveManager.options = new();
        ZavikTimeManager.ServerTime = StartTime;
    }

    /// <param name="withFooter">Whether to keep the footer. Creating its tabs takes time, and most tests don't need them.</param>
    public static GameplayManager Start(bool withFooter = false)
    {
        Reset();
        var managers = SceneObject.Create("Managers");
        var hub = TestGround.CreateGame(managers);
        ST.UIManager.loading.Object.Active = false;
        if (!withFooter)
            ST.UIManager.footer!.Object.DestroyNow();
        // Marks the first mastery as loaded. Otherwise each test would have to wait for it.
        ST.MasteryManager.masteryCacheQueue.Enqueue(default);
        return hub;
    }

    public static PlayerController AddHero(GameplayManager hub)
    {
        var hero = SceneObject.Create("Hero");
        hero.Add<Body>().IsKinematic = true;
        hero.Add<CharAnimator>();
        hub.player = hero.Add<PlayerController>();
        hub.player.inventory = hero.Add<QVInventory>();
        return hub.player;
    }

    /// <summary>Starts the game and adds a new hero. He has level 1, no equipment, and only the health with which every hero starts.</summary>
    public static PlayerController StartWithHero()
    {
        var hub = Start();
        hub.gameState = GameState.InGame;
        var hero = AddHero(hub).SetHealth(PlayerController.InitialHealth);
        GameLoop.Step(0.2);
        return hero;
    }

    /// <summary>Adds a world, in which enemies and other objects can appear.</summary>
    public static void AddWorld() => SceneObject.Create("Worlds").Add<WorldManager>().world = SceneObject.Create("World").Transform;

    /// <summary>Opens a boss arena and waits until the boss can fight. The hero doesn't attack by himself.</summary>
    public static EnemyBoss EnterArena(EnemyType type, string arena)
    {
        Reset();
        Log.Clear();
        Rng.Seed(5);
        Scene.AddNow(arena);
        TestInput.Step();
        ST.GameplayManager.player.AttackDisabledByAnActiveTalent = true;
        TestInput.WaitUntil(() => ST.EnemyManager.activeEnemies.Exists(enemy => enemy.type == type));
        var boss = (EnemyBoss)ST.EnemyManager.activeEnemies.Find(enemy => enemy.type == type)!;
        TestInput.WaitUntil(() => !boss.isDisabled);
        return boss;
    }

    /// <summary>An enemy that does nothing and keeps the health set by the test.</summary>
    private sealed class PassiveEnemy : Enemy
    {
        public override System.Collections.IEnumerator Start()
        {
            float maxHealth = stats.GetActualStatCapped(Stat.MaxHp), health = stats.GetActualStatCapped(Stat.CurrentHp);
            Run(base.Start());
            stats.SetStat(Stat.MaxHp, maxHealth);
            stats.SetStat(Stat.CurrentHp, health);
            yield break;
        }

        protected override void Frame() { }
    }

    /// <summary>Adds an enemy that neither moves nor attacks. Its collider can be hit by rays and hazards.</summary>
    public static Enemy AddEnemy(Vector3 position, float health = 1000, EnemyGenericType kind = EnemyGenericType.NormalMob, float colliderHeight = 4)
    {
        var enemyObject = SceneObject.Create("Enemy");
        enemyObject.Layer = Layer.Enemy;
        enemyObject.Transform.Position = position;
        enemyObject.Add<CapsuleCollider>().Height = colliderHeight;
        var enemy = enemyObject.Add<PassiveEnemy>();
        enemy.genericType = kind;
        enemy.outOfPlay.Set(enemy, false);
        SetHealth(enemy, health);
        ST.EnemyManager.activeEnemies.Add(enemy);
        return enemy;
    }

    /// <summary>Sets an actor's maximum and current health, and returns the actor.</summary>
    public static T SetHealth<T>(this T actor, float health) where T : QVActor
    {
        actor.stats.SetStat(Stat.MaxHp, health);
        actor.stats.SetStat(Stat.CurrentHp, health);
        return actor;
    }

    /// <summary>Waits for a background task without letting game time pass.</summary>
    public static void WaitForWorker(Func<bool> isDone)
    {
        var stopwatch = System.Diagnostics.Stopwatch.StartNew();
        while (!isDone())
        {
            Assert.True(stopwatch.Elapsed.TotalSeconds < 30, "The background task didn't finish within 30 seconds.");
            GameLoop.Step(0);
            Thread.Yield();
        }
    }
}
