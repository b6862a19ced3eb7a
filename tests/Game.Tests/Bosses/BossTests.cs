using System.Numerics;

namespace Game.Tests;

/// <summary>Fights every boss in its own arena, and checks that nothing remains of the fight, however it ends.</summary>
public sealed class BossTests : IDisposable
{
    /// <summary>The type of each boss, and the scene of its arena.</summary>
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
    public void Bosses_can_be_attacked_as_soon_as_they_are_in_weapon_range()
    {
        EnemyField.Start();
        float range = MathF.Sqrt(Data.All<WeaponData>().Min(weapon => weapon.baseStats.range));
        foreach (var type in Enum.GetValues<EnemyType>().Where(type => type.ToString().StartsWith("Boss")))
            if (Templates.Get(type.ToString())?.Get<EnemyBoss>() is { } boss)
                Assert.True(
                    boss.hitboxRadius * boss.hitboxRadius + range * range >= MathF.Pow(boss.Get<CapsuleCollider>()!.Radius + range, 2),
                    $"hitboxRadius of {type} is too small");
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void Won_fight_gives_rewards_and_leaves_nothing_behind(EnemyType type, string arena)
    {
        Fight(type, arena);
        var progress = ST.SaveManager.playerProgressData;
        var pass = ST.SaveManager.playerAccountData.shopData.heroPass;
        int xp = pass.passXp;
        boss.DieInstantly();
        TestInput.WaitUntil(() => boss.isDead, 1);
        Assert.Equal((1, 1, xp + 40), (progress.GetStatistics(Statistics.BossesKilled), progress.GetWorldBossKillCount(type), (int)pass.passXp));
        AssertSameStateAsBefore();
        Assert.False(boss.Alive());
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void Boss_heals_completely_if_the_hero_leaves(EnemyType type, string arena)
    {
        Fight(type, arena);
        hero.Transform.Position = hero.rb.Position = boss.birthPosition + new Vector3(MathF.Sqrt(boss.GetResetDistance()) + 1, 0, 0);
        TestInput.WaitUntil(() => !boss.engaged, 1);
        hero.Transform.Position = hero.rb.Position = boss.birthPosition + new Vector3(9, 0, 0);
        TestInput.WaitUntil(() => boss.Object.Active && !boss.isDisabled, 3);
        Assert.Equal((100, 0, boss.birthPosition), (boss.CurrentHealthPercent, boss.currentStagger, boss.Transform.Position));
        AssertSameStateAsBefore();
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void Hero_who_has_died_can_fight_the_boss_again(EnemyType type, string arena)
    {
        Fight(type, arena, rounds: 1);
        hero.InstantDeath();
        TestInput.Wait(2.5);
        Assert.False(boss.engaged);
        // The revival may be followed by advice on how to win.
        TestInput.WaitUntil(() =>
        {
            if (Time.Frame % 60 == 0 && Scene.FindFirst<GenericPopUp>() is { } popUp)
                popUp.buttons[0].button.Click.Raise(popUp);
            return hero.CanOperate;
        });
        TestGame.SetHealth(hero, 1e15f);
        AssertSameStateAsBefore();
        boss.InCombat(hero, alsopullCloseEnemies: false);
        Assert.Equal((true, 100), (boss.engaged, boss.CurrentHealthPercent));
    }

    [Theory]
    [MemberData(nameof(Fights))]
    public void Loading_another_scene_during_a_fight_leaves_nothing_behind(EnemyType type, string arena)
    {
        Fight(type, arena);
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads |= root.GetInChildren<PlayerController>() is not null || root.GetInChildren<CameraManager>() is not null
                || root.GetInChildren<UIManager>() is not null || root.Get<GameplayManager>() is not null;
        var loading = Scene.Load("EmptyScene");
        Assert.True(GameLoop.StepUntil(() => loading.IsCompleted));
        Assert.False(boss.Alive());
        AssertSameStateAsBefore();
    }

    [Theory]
    [InlineData(EnemyType.BossDesertDrakeRift)]
    [InlineData(EnemyType.BossBlazerockRift)]
    public void Rift_guardians_have_a_stagger_animation(EnemyType type)
    {
        EnemyField.Start(type);
        var guardian = (EnemyBoss)EnemyField.Add(type, new(0, 0, 12));
        Assert.True(guardian.Object.GetInChildren<Animator>()!.HasState(guardian.staggerAnim));
    }

    [Theory]
    [InlineData(EnemyType.BossDesertDrakeRift)]
    [InlineData(EnemyType.BossBlazerockRift)]
    public void Rift_guardians_hit_a_standing_hero_and_leave_no_danger_zones(EnemyType type)
    {
        var victim = EnemyField.Start(type);
        var guardian = (EnemyBoss)EnemyField.Add(type, new(0, 0, 6));
        int hits = 0;
        victim.OnGetHit += _ => hits++;
        guardian.InCombat(victim, alsopullCloseEnemies: false);
        TestInput.Wait(12);
        Assert.InRange(hits, 3, 12);
        guardian.TurnBerserk();
        TestInput.Wait(12);
        Assert.InRange(hits, 8, 40);
        guardian.ForcedStagger();
        Assert.Equal((true, 0), (guardian.CanBeTargeted, guardian.dangerZones.Count));
    }

    /// <summary>The berserk phase, which starts with a dive, can start during another dive.</summary>
    [Fact]
    public void Desert_drake_only_moves_underground()
    {
        var victim = EnemyField.Start(EnemyType.BossDesertDrakeRift);
        var drake = (EnemyBoss)EnemyField.Add(EnemyType.BossDesertDrakeRift, new(0, 0, 6));
        drake.InCombat(victim, alsopullCloseEnemies: false);
        TestInput.Wait(1);
        Assert.False(drake.CanBeTargeted);
        victim.Transform.Position = victim.rb.Position = new(8, 0, 0);
        drake.TurnBerserk();
        for (int frame = 0; frame < 120; frame++)
        {
            var position = drake.Transform.Position;
            TestInput.Wait(1 / 60.0);
            if (Vector3.Distance(position, drake.Transform.Position) > 1)
                Assert.InRange(drake.bodyTransform.LocalPosition.Y, -7, -5);
        }
    }

    [Fact]
    public void Boss_stays_in_view_when_the_hero_revives()
    {
        Fight(EnemyType.BossElderDragon, "ElderDragon", rounds: 0);
        var camera = ST.CameraManager.Camera(CameraState.Default);
        var followed = camera.Follow;
        ST.CameraManager.BindCameraTo(CameraState.Default, bindedTransform: null);
        ST.CameraManager.BindAllCameras(hero.Transform);
        Assert.NotSame(hero.Transform, followed);
        Assert.Same(followed, camera.Follow);
    }

    [Fact]
    public void Boss_music_plays_again_when_the_hero_revives_in_the_rift()
    {
        Fight(EnemyType.BossSwampHound, "SwampHound", rounds: 0);
        var rift = ST.GameplayManager.eternalRiftController;
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        rift.activeRiftData = new();
        rift.SetUpForLevel(1);
        hero.Die();
        rift.Revive(hero, continuesRun: true);
        TestInput.Wait(1);
        Assert.Equal("BossTheme", ST.AudioManager.lastMusicPlaying);
    }

    [Fact]
    public void Rezizozu_cannot_be_hurt_while_her_skeletons_are_alive()
    {
        Fight(EnemyType.BossRezizozu, "Rezizozu", rounds: 0);
        var rezizozu = (EnemyBossRezizozu)boss;
        TestInput.WaitUntil(() => rezizozu.summonedEnemies.Count == 6, 30);
        TestInput.Wait(0.1f);
        Assert.All(rezizozu.summonedEnemies, minion => Assert.Equal((int)(boss.level * 0.9f), minion.level));
        float health = boss.stats.GetActualStatCapped(Stat.CurrentHp);
        hero.DealDamage(boss, 10);
        boss.ForcedStagger();
        Assert.Equal((health, false), (boss.stats.GetActualStatCapped(Stat.CurrentHp), boss.isStaggered));
        KillSummons();
        Assert.Empty(rezizozu.summonedEnemies);
        hero.DealDamage(boss, 10);
        Assert.True(boss.stats.GetActualStatCapped(Stat.CurrentHp) < health);
    }

    /// <summary>The fight has 20 running enemies and many danger zones. Memory may only be allocated in frames in which something happens.</summary>
    [Fact]
    public void Most_frames_of_a_crowded_fight_allocate_no_memory()
    {
        Fight(EnemyType.BossElderDragon, "ElderDragon", rounds: 0);
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.GolemEarth]);
        TestInput.Wait(0.2);
        for (int i = 0; i < 20; i++)
            ST.EnemyManager.InstantiateEnemy(
                EnemyType.GolemEarth, hero.Transform.Position + new Vector3(20, 0, i * 2 - 20), Quaternion.Identity, ST.WorldManager.world, 5)
                .aggroRange = 1e4f;
        TestInput.Wait(3);
        for (int i = 0; i < 12; i++)
        {
            var position = boss.Transform.Position + new Vector3(i, 0, 3);
            boss.ShowDangerZoneCircle(position, duration: 60, initialVal: 1, finalVal: 8, hero.Transform);
            boss.ShowDangerZoneRect(position, Quaternion.Identity, castTime: 60, height: 10, width: 3, snapTo: boss.Transform, matchRotation: true);
        }
        TestInput.Wait(1);
        int framesWithoutAllocation = 0;
        for (int frame = 0; frame < 240; frame++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.Step(1 / 60.0);
            framesWithoutAllocation += GC.GetAllocatedBytesForCurrentThread() == before ? 1 : 0;
        }
        Assert.InRange(framesWithoutAllocation, 120, 240);
    }

    /// <summary>Fights a boss long enough to see all attacks of its normal and its berserk phase, and staggers it in both.</summary>
    private void Fight(EnemyType type, string arena, int rounds = 2)
    {
        boss = TestGame.EnterArena(type, arena);
        hero = ST.GameplayManager.player;
        // The hero must survive the whole fight.
        TestGame.SetHealth(hero, 1e15f);
        hero.stats.SetStat(Stat.DamageReduction, 90);
        TestInput.Wait(2);
        before = Describe();

        boss.InCombat(hero, alsopullCloseEnemies: false);
        Assert.True(ST.GameplayManager.IsInBossFight() && ST.UIManager.bossHeaderController!.Object.Active);
        for (int round = 0; round < rounds; round++)
        {
            RunAtFullHealth(20);
            KillSummons();
            boss.ForcedStagger();
            Assert.False(boss.isStaggered && (boss.canRotate || boss.pathfinder is { CanMove: true }));
            RunAtFullHealth(20);
            KillSummons();
            // Some bosses stagger themselves with their own attacks, or hold the hero.
            TestInput.WaitUntil(() => !boss.isStaggered && hero.CanOperate, 12);
            Assert.True(boss.engaged);
            boss.stats.SetStat(Stat.CurrentHp, boss.stats.GetActualStatCapped(Stat.MaxHp) * 0.4f);
            hero.DealDamage(boss, 1);
            Assert.True(boss.isBerserk);
        }
        TestInput.Wait(3);
    }

    /// <summary>Kills the summoned enemies. Some bosses can't be hurt while these are alive.</summary>
    private void KillSummons()
    {
        foreach (var summon in ST.EnemyManager.activeEnemies.Where(enemy => enemy.isSummon).ToArray())
            summon.DieInstantly();
        TestInput.Wait(0.1f);
    }

    private void RunAtFullHealth(int seconds)
    {
        for (int i = 0; i < seconds; i++)
        {
            TestInput.Wait(1);
            TestGame.SetHealth(hero, 1e15f);
        }
    }

    private void AssertSameStateAsBefore()
    {
        TestInput.Wait(12);
        Assert.Equal(before, Describe());
        Check.NoErrors();
    }

    /// <summary>Describes the state of the hero, the time, the camera and the UI.</summary>
    private string Describe()
    {
        var camera = ST.CameraManager.Camera(CameraState.Default);
        var stats = Enum.GetValues<Stat>().Where(stat => stat != Stat.CurrentHp).Select(stat => $"{stat} {hero.stats.GetActualStatCapped(stat)}");
        return $"""
            can act {hero.CanOperate}, can be hurt {hero.CanTakeDamage}, movable {!hero.rb.IsKinematic}, steerable {!hero.cantMoveByInput}
            frozen {hero.isFrozen}, auras {string.Join(' ', hero.auras)}
            {string.Join(", ", stats)}
            time {Time.Scale}, camera {ST.CameraManager.currentCameraState}, field of view {camera.FieldOfView}, follows {camera.Follow?.Name}
            boss bar {ST.UIManager.bossHeaderController!.Object.Active}, fight {ST.GameplayManager.activeBossFight.Alive()}
            UI {ST.UIManager.allCanvasGroup.Active}
            danger zones {Scene.FindAll<DangerZoneSnapper>().Count + Scene.FindAll<RectangularDangerZoneController>().Count}
            cast bars {Scene.FindAll<GenericCastBar>().Count}
            """;
    }
}
