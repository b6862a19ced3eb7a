using System.Numerics;

namespace Game.Tests;

/// <summary>A running game without a window: the managers and controllers that formulas read.</summary>
internal static class Playing
{
    /// <param name="withTabs">The footer builds all its screens; most tests do without.</param>
    public static GameplayManager Start(bool withTabs = false)
    {
        Workbench.Open();
        GameLoop.Reset();
        var managers = SceneObject.Create("Managers");
        var hub = TestGround.MakeGame(managers);
        if (!withTabs)
            ST.UIManager.footer!.Object.DestroyNow();
        // The first mastery counts as loaded: no test has to sit out its load.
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

    /// <summary>The game is in play, with a hero of 1000 health.</summary>
    public static PlayerController StartFight()
    {
        var hub = Start();
        hub.gameState = GameState.InGame;
        var hero = AddHero(hub);
        SetHealth(hero, 1000);
        GameLoop.Step(0.2);
        return hero;
    }

    /// <summary>Before a boss who is awake, with a hero who hurts nobody by himself.</summary>
    public static EnemyBoss EnterArena(EnemyType type, string arena)
    {
        Workbench.Open();
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(5);
        Scene.AddNow(arena);
        TestInput.Step();
        ST.GameplayManager.player.AttackDisabledByAnActiveTalent = true;
        RunUntil(() => ST.EnemyManager.activeEnemies.Exists(enemy => enemy.type == type));
        var boss = (EnemyBoss)ST.EnemyManager.activeEnemies.Find(enemy => enemy.type == type)!;
        RunUntil(() => !boss.isDisabled);
        return boss;
    }

    /// <summary>Keeps the strength that a test has given it, and does nothing of its own.</summary>
    private sealed class Opponent : Enemy
    {
        public override System.Collections.IEnumerator Start()
        {
            float most = stats.GetActualStatCapped(Stat.MaxHp), health = stats.GetActualStatCapped(Stat.CurrentHp);
            Run(base.Start());
            stats.SetStat(Stat.MaxHp, most);
            stats.SetStat(Stat.CurrentHp, health);
            yield break;
        }

        protected override void Frame() { }
    }

    /// <summary>An enemy that stands where it is put, with a body that rays and hazards meet.</summary>
    public static Enemy AddEnemy(Vector3 position, float health = 1000, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var made = SceneObject.Create("Enemy");
        made.Layer = Layer.Enemy;
        made.Transform.Position = position;
        made.Add<CapsuleCollider>().Height = 4;
        var enemy = made.Add<Opponent>();
        enemy.genericType = kind;
        enemy.isDisabled = false;
        SetHealth(enemy, health);
        ST.EnemyManager.activeEnemies.Add(enemy);
        return enemy;
    }

    public static void SetHealth(QVActor actor, float health)
    {
        actor.stats.SetStat(Stat.MaxHp, health);
        actor.stats.SetStat(Stat.CurrentHp, health);
    }

    /// <summary>Seconds of play at sixty frames a second.</summary>
    public static void Run(double seconds)
    {
        for (int frame = 0; frame < Math.Round(seconds * 60); frame++)
            GameLoop.Step(1 / 60.0);
    }

    /// <summary>A worker is on its way: frames without length go by until it has come back.</summary>
    public static void WaitForWorker(Func<bool> isBack)
    {
        var patience = System.Diagnostics.Stopwatch.StartNew();
        while (!isBack())
        {
            Assert.True(patience.Elapsed.TotalSeconds < 30, "Nothing came back.");
            GameLoop.Step(0);
            Thread.Yield();
        }
    }

    /// <summary>Plays on until something has come true, and tells how long it took.</summary>
    public static double RunUntil(Func<bool> condition, double most = 30)
    {
        double began = Time.Now;
        while (!condition())
        {
            Assert.True(Time.Now - began < most, $"It has not come true within {most} seconds.");
            GameLoop.Step(1 / 60.0);
        }
        return Time.Now - began;
    }
}
