using System.Numerics;

namespace Game.Tests;

/// <summary>Every boss in its own arena: however a fight with it ends, it leaves nothing behind.</summary>
public sealed class BossTests : IDisposable
{
    /// <summary>One line for each boss: its type and the scene in which it stands.</summary>
    public static TheoryData<EnemyType, string> Fights => new()
    {
        { EnemyType.BossTheCage, "TheCage" },
        { EnemyType.BossElderDragon, "ElderDragon" },
        { EnemyType.BossSwampHound, "SwampHound" },
        { EnemyType.BossMoltenLord, "MoltenLord" },
        { EnemyType.BossGravemaw, "Gravemaw" },
        { EnemyType.BossGlaciron, "Glaciron" },
        { EnemyType.BossThornvyr, "Thornvyr" },
        { EnemyType.BossWargoth, "Wargoth" },
        { EnemyType.BossRezizozu, "Rezizozu" },
        { EnemyType.BossZozivoda, "Zozivoda" },
        { EnemyType.BossJackOBane, "JackOBane" },
    };

    private PlayerController hero = null!;
    private EnemyBoss boss = null!;
    private string before = "";

    public void Dispose() => Log.Clear();

    [Fact]
    public void Whoever_touches_a_boss_with_his_ring_reaches_it()
    {
        EnemyField.Start();
        float ring = MathF.Sqrt(Data.All<WeaponData>().Min(weapon => weapon.baseStats.range));
        foreach (var type in Enum.GetValues<EnemyType>().Where(type => type.ToString().StartsWith("Boss")))
            if (Templates.Get(type.ToString())?.Get<EnemyBoss>() is { } boss)
                Assert.True(
                    boss.hitboxRadius * boss.hitboxRadius + ring * ring >= MathF.Pow(boss.Get<CapsuleCollider>()!.Radius + ring, 2),
                    $"hitboxRadius of {type} is too small");
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void A_won_fight_pays_and_leaves_everything_as_it_was(EnemyType type, string arena)
    {
        Fight(type, arena);
        var progress = ST.SaveManager.playerProgressData;
        var pass = ST.SaveManager.playerAccountData.shopData.heroPass;
        int xp = pass.passXp;
        boss.DieInstantly();
        Playing.RunUntil(() => boss.isDead, 1);
        Assert.Equal((1, 1, xp + 40), (progress.GetStatistics(Statistics.BossesKilled), progress.GetWorldBossKillCount(type), (int)pass.passXp));
        AssertAsBefore();
        Assert.False(boss.Alive());
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void A_boss_that_is_left_alone_is_whole_again(EnemyType type, string arena)
    {
        Fight(type, arena);
        hero.Transform.Position = hero.rb.Position = boss.birthPosition + new Vector3(MathF.Sqrt(boss.GetResetDistance()) + 1, 0, 0);
        Playing.RunUntil(() => !boss.engaged, 1);
        hero.Transform.Position = hero.rb.Position = boss.birthPosition + new Vector3(9, 0, 0);
        Playing.RunUntil(() => boss.Object.Active && !boss.isDisabled, 3);
        Assert.Equal((100, 0, boss.birthPosition), (boss.CurrentHealthPercent, boss.currentStagger, boss.Transform.Position));
        AssertAsBefore();
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void Who_leaves_the_scene_in_the_middle_takes_nothing_of_the_fight_along(EnemyType type, string arena)
    {
        Fight(type, arena);
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads |= root.GetInChildren<PlayerController>() is not null || root.GetInChildren<CameraManager>() is not null
                || root.GetInChildren<UIManager>() is not null || root.Get<GameplayManager>() is not null;
        var leaving = Scene.Load("EmptyScene");
        Assert.True(GameLoop.StepUntil(() => leaving.IsCompleted));
        Assert.False(boss.Alive());
        AssertAsBefore();
    }

    [Theory]
    [InlineData(EnemyType.BossDesertDrakeRift)]
    [InlineData(EnemyType.BossBlazerockRift)]
    public void Guardians_of_rifts_reel_as_well(EnemyType type)
    {
        EnemyField.Start(type);
        var guardian = (EnemyBoss)EnemyField.Add(type, new(0, 0, 12));
        Assert.True(guardian.Object.GetInChildren<Animator>()!.HasState(guardian.staggerAnim));
    }

    [Theory]
    [InlineData(EnemyType.BossDesertDrakeRift)]
    [InlineData(EnemyType.BossBlazerockRift)]
    public void Guardians_of_rifts_strike_who_stands_still_and_leave_no_marks(EnemyType type)
    {
        var victim = EnemyField.Start(type);
        var guardian = (EnemyBoss)EnemyField.Add(type, new(0, 0, 6));
        int blows = 0;
        victim.OnGetHit += _ => blows++;
        guardian.InCombat(victim, false);
        Playing.Run(12);
        Assert.InRange(blows, 3, 12);
        guardian.TurnBerserk();
        Playing.Run(12);
        Assert.InRange(blows, 8, 40);
        guardian.ForcedStagger();
        Assert.Equal((true, 0), (guardian.CanBeTargeted, guardian.dangerZones.Count));
    }

    [Fact]
    public void A_boss_stays_in_the_picture_when_the_hero_gets_up_again()
    {
        Fight(EnemyType.BossElderDragon, "ElderDragon", rounds: 0);
        var view = ST.CameraManager.Camera(CameraState.Default);
        var between = view.Follow;
        ST.CameraManager.BindCameraTo(CameraState.Default, null);
        ST.CameraManager.BindAllCameras(hero.Transform);
        Assert.NotSame(hero.Transform, between);
        Assert.Same(between, view.Follow);
    }

    [Fact]
    public void Rezizozu_is_safe_until_her_last_skeleton_has_fallen()
    {
        Fight(EnemyType.BossRezizozu, "Rezizozu", rounds: 0);
        var witch = (EnemyBossRezizozu)boss;
        Playing.RunUntil(() => witch.summonedEnemies.Count == 6, 30);
        Playing.Run(0.1f);
        Assert.All(witch.summonedEnemies, minion => Assert.Equal((int)(boss.level * 0.9f), minion.level));
        float health = boss.stats.GetActualStatCapped(Stat.CurrentHp);
        hero.DealDamage(boss, 10);
        boss.ForcedStagger();
        Assert.Equal((health, false), (boss.stats.GetActualStatCapped(Stat.CurrentHp), boss.isStaggered));
        FellHelpers();
        Assert.Empty(witch.summonedEnemies);
        hero.DealDamage(boss, 10);
        Assert.True(boss.stats.GetActualStatCapped(Stat.CurrentHp) < health);
    }

    /// <summary>Twenty helpers run, the boss turns, all marks lie there: between two events a frame takes nothing.</summary>
    [Fact]
    public void A_crowded_fight_takes_no_memory_from_frame_to_frame()
    {
        Fight(EnemyType.BossElderDragon, "ElderDragon", rounds: 0);
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.GolemEarth]);
        Playing.Run(0.2);
        for (int i = 0; i < 20; i++)
            ST.EnemyManager.InstantiateEnemy(
                EnemyType.GolemEarth, hero.Transform.Position + new Vector3(20, 0, i * 2 - 20), Quaternion.Identity, ST.WorldManager.world, 5)
                .aggroRange = 1e4f;
        Playing.Run(3);
        for (int i = 0; i < 12; i++)
        {
            var place = boss.Transform.Position + new Vector3(i, 0, 3);
            boss.ShowDangerZoneCircle(place, 60, 1, 8, hero.Transform);
            boss.ShowDangerZoneRect(place, Quaternion.Identity, 60, 10, 3, snapTo: boss.Transform, matchRotation: true);
        }
        Playing.Run(1);
        int quiet = 0;
        for (int frame = 0; frame < 240; frame++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.Step(1 / 60.0);
            quiet += GC.GetAllocatedBytesForCurrentThread() == before ? 1 : 0;
        }
        Assert.InRange(quiet, 120, 240);
    }

    /// <summary>Long enough for both rotations, with a stagger in either.</summary>
    private void Fight(EnemyType type, string arena, int rounds = 2)
    {
        boss = Playing.EnterArena(type, arena);
        hero = ST.GameplayManager.player;
        // He bears everything.
        Playing.SetHealth(hero, 1e15f);
        hero.stats.SetStat(Stat.DamageReduction, 90);
        Playing.Run(2);
        before = Describe();

        boss.InCombat(hero, false);
        Assert.True(ST.GameplayManager.IsInBossFight() && ST.UIManager.bossHeaderController!.Object.Active);
        for (int round = 0; round < rounds; round++)
        {
            Endure(20);
            FellHelpers();
            boss.ForcedStagger();
            Endure(20);
            FellHelpers();
            // Some lose their balance by their own attacks, or hold the hero.
            Playing.RunUntil(() => !boss.isStaggered && hero.CanOperate, 12);
            Assert.True(boss.engaged);
            boss.stats.SetStat(Stat.CurrentHp, boss.stats.GetActualStatCapped(Stat.MaxHp) * 0.4f);
            hero.DealDamage(boss, 1);
            Assert.True(boss.isBerserk);
        }
        Playing.Run(3);
    }

    /// <summary>Some bosses cannot be hurt before.</summary>
    private void FellHelpers()
    {
        foreach (var helper in ST.EnemyManager.activeEnemies.Where(enemy => enemy.isSummon).ToArray())
            helper.DieInstantly();
        Playing.Run(0.1f);
    }

    private void Endure(int seconds)
    {
        for (int i = 0; i < seconds; i++)
        {
            Playing.Run(1);
            Playing.SetHealth(hero, 1e15f);
        }
    }

    private void AssertAsBefore()
    {
        Playing.Run(12);
        Assert.Equal(before, Describe());
        Check.NoErrors();
    }

    /// <summary>Hero, time and screen.</summary>
    private string Describe()
    {
        var view = ST.CameraManager.Camera(CameraState.Default);
        var stats = Enum.GetValues<Stat>().Where(stat => stat != Stat.CurrentHp).Select(stat => $"{stat} {hero.stats.GetActualStatCapped(stat)}");
        return $"""
            acts {hero.CanOperate}, hurt {hero.CanTakeDamage}, solid {!hero.rb.IsKinematic}, moves {!hero.cantMoveByInput}, frozen {hero.isFrozen}, auras {string.Join(' ', hero.auras)}
            {string.Join(", ", stats)}
            time {Time.Scale}, camera {ST.CameraManager.currentCameraState}, lens {view.FieldOfView}, after {view.Follow?.Name}
            bar {ST.UIManager.bossHeaderController!.Object.Active}, fight {ST.GameplayManager.activeBossFight.Alive()}, interface {ST.UIManager.allCanvasGroup.Active}
            marks {Scene.FindAll<DangerZoneSnapper>().Count + Scene.FindAll<RectangularDangerZoneController>().Count}
            """;
    }
}
