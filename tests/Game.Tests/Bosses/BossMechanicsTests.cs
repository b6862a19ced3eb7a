using System.Collections;
using System.Numerics;

namespace Game.Tests;

/// <summary>What saves the hero in each fight, and what does not.</summary>
public sealed class BossMechanicsTests : IDisposable
{
    private PlayerController hero = null!;

    public void Dispose() => Log.Clear();

    [Theory]
    [InlineData(4, 4, true)]
    [InlineData(12.5f, 0, false)]
    [InlineData(-12.5f, 0, false)]
    [InlineData(0, 12, true)]
    public void Only_behind_a_wall_one_survives_the_hearth(float right, float forward, bool isDeadly)
    {
        var lord = Meet<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        lord.StopAllRoutines();
        lord.PerformBigExplosion();
        Place(lord.Transform.Position + lord.Transform.Right * right + lord.Transform.Forward * forward);
        Playing.Run(4.8);
        float worst = 0;
        hero.OnGetHitProvidesDamage += damage => worst = Math.Max(worst, damage);
        Playing.Run(0.4);
        Assert.Equal(isDeadly, worst > 1e5f);
        Assert.True(lord.activeObjectsTiedToBoss.TrueForAll(wall => !wall.Alive()));
    }

    [Fact]
    public void Off_his_balance_the_lord_throws_no_more_meteors()
    {
        var lord = Meet<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        lord.StopAllRoutines();
        lord.PerformMeteorShower();
        Playing.Run(0.2);
        Assert.True(lord.ForcedStagger());
        Playing.Run(1.2);
        Assert.Empty(Scene.FindAll<WarningMark>());
    }

    [Fact]
    public void The_fires_around_the_lord_turn_evenly()
    {
        var lord = Meet<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        lord.StopAllRoutines();
        lord.stats.SetStat(Stat.CurrentHp, lord.stats.GetActualStatCapped(Stat.MaxHp) * 0.7f);
        Playing.RunUntil(() => lord.activeFireFields.Count > 0, 2);
        var fire = lord.activeFireFields[0].Transform;
        for (int second = 0; second < 11; second++)
        {
            float before = fire.EulerAngles.Y;
            Playing.Run(1);
            Assert.InRange((fire.EulerAngles.Y - before + 720) % 360, 33, 39);
        }
    }

    [Fact]
    public void The_ground_behind_the_dragon_burns_who_stands_on_it_until_it_is_out()
    {
        var dragon = Meet<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        dragon.StopAllRoutines();
        dragon.PerformDeepBreath();
        Playing.RunUntil(() => dragon.activeEntities.Count == 2, 5);
        Place(dragon.activeEntities[0].Transform.Position);
        hero.stats.SetStat(Stat.Dodge, 0);
        float before = hero.CurrentHealthPercent;
        Playing.Run(1.6);
        Assert.InRange(before - hero.CurrentHealthPercent, 7, 13);
        Playing.Run(3.1);
        before = hero.CurrentHealthPercent;
        Playing.Run(0.6);
        Assert.Equal(before, hero.CurrentHealthPercent, 1);
    }

    [Fact]
    public void Who_waits_beside_a_giant_out_of_his_reach_is_told()
    {
        var dragon = Meet<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        dragon.StopAllRoutines();
        Place(dragon.Transform.Position + dragon.Transform.Right * 8);
        // No blow would help.
        dragon.SetImmune(true);
        for (int i = 0; i < 30; i++)
        {
            Playing.Run(0.1);
            Assert.False(IsTold());
        }
        dragon.SetImmune(false);
        Playing.Run(1);
        Assert.False(IsTold());
        Playing.RunUntil(IsTold, 5);
        // Nobody is called into an attack.
        dragon.ShowDangerZoneCircle(dragon.Transform.Position, 9, 1, 12);
        for (int i = 0; i < 80; i++)
        {
            Playing.Run(0.1);
            Assert.False(IsTold());
        }

        bool IsTold()
        {
            // A short blade's.
            hero.targeter.targetDistance = 9;
            return Scene.FindAll<Label>().Exists(static label => label.Text == ST.Text("boss_out_of_reach"));
        }
    }

    [Fact]
    public void Small_news_does_not_push_away_what_a_boss_calls()
    {
        var lord = Meet<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        lord.StopAllRoutines();
        lord.PerformBigExplosion();
        Playing.Run(1);
        hero.InventoryFullError();
        ST.UIManager.ShowAnimatedNotification("Time flies", Color.White);
        Playing.Run(0.2);
        Assert.Equal(ST.Text("boss_danger"), Assert.Single(Scene.FindAll<AnimatedNotification>()).resultText.Text);
        Assert.Equal([ST.Text("inventory_full"), "Time flies"], Scene.FindAll<FloatingText>().Select(static text => text.label.Text));
    }

    /// <summary>His last blow was the land's, not the boss's.</summary>
    [Fact]
    public void Who_falls_off_the_land_in_a_fight_is_told_that_alone()
    {
        Meet<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon").DealDamage(hero, 10);
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        hero.EnvironmentalDeath("FallToDeath");
        Playing.Run(3);
        Assert.Equal(ST.Text("you_fell"), Assert.Single(Scene.FindAll<GenericPopUp>()).title.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_who_still_sleeps_is_said_to(bool isStruck)
    {
        hero = EnemyField.Start(EnemyType.BossElderDragon);
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        var dragon = (EnemyBoss)EnemyField.Create(EnemyType.BossElderDragon, new(0, 0, 10), 1);
        if (isStruck)
            hero.Run(StrikeAtOnce());
        Playing.Run(0.2);
        Assert.Equal(isStruck, dragon.engaged);
        Assert.Equal(!isStruck, Scene.FindAll<WorldLabel>().Exists(static label => label.Text == ST.Text("boss_asleep")));

        IEnumerator StrikeAtOnce()
        {
            while (dragon.isDisabled)
                yield return null;
            dragon.InCombat(hero, false);
        }
    }

    /// <summary>His clips tell when; the two strips overlap before him.</summary>
    [Theory]
    [InlineData(-9, 1)]
    [InlineData(9, 1)]
    [InlineData(0, 2)]
    public void The_lord_slams_one_side_and_then_the_other(float right, int blows)
    {
        var lord = Meet<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        lord.StopAllRoutines();
        Place(lord.Transform.Position + lord.Transform.Right * right + lord.Transform.Forward * 5);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        lord.PerformLeftRightAttack();
        Playing.Run(9);
        Assert.Equal(blows, hits);
    }

    /// <summary>Whoever shall find his way out has to see it, wherever the lord looks.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    public void The_walls_that_save_are_in_the_picture(float turn)
    {
        var lord = Meet<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        lord.StopAllRoutines();
        lord.Transform.Rotation *= Rotations.Yaw(turn);
        Place(lord.Transform.Position + lord.Transform.Forward * 4);
        Playing.Run(1);
        lord.PerformBigExplosion();
        Playing.Run(2);
        Assert.Equal(2, lord.activeObjectsTiedToBoss.Count);
        Assert.All(lord.activeObjectsTiedToBoss, wall =>
        {
            var seen = GameCamera.World!.ToViewport(wall.Transform.Position);
            Assert.True(seen is { X: > 0 and < 1, Y: > 0 and < 1 }, $"{seen}");
        });
    }

    /// <summary>Wargoth stands on a platform over the deep; Rezizozu gives up, and is healed, where she is pushed too far.</summary>
    [Theory]
    [InlineData(EnemyType.BossMoltenLord, "MoltenLord", 2, 0.05f)]
    [InlineData(EnemyType.BossWargoth, "Wargoth", 1.5f, 0.05f)]
    [InlineData(EnemyType.BossRezizozu, "Rezizozu", 1.3f, 1)]
    public void Nobody_pushes_him_off_his_place(EnemyType type, string arena, float breadth, float most)
    {
        var boss = Meet<EnemyBoss>(type, arena);
        var home = boss.Transform.Position;
        for (int i = 0; i < 80; i++)
        {
            var way = boss.Transform.Position - hero.Transform.Position;
            HeroGround.Steer(new(way.X, way.Z));
            // As a screen does that opens: whoever is held does not yield either.
            hero.HoldBody(this, i % 8 == 7);
            Playing.Run(0.05);
        }
        HeroGround.Steer(default);
        Assert.True(Vector3.Distance(home, boss.Transform.Position) < most);
        Assert.True(Vector3.Distance(boss.Transform.Position, hero.Transform.Position) > breadth);
    }

    [Fact]
    public void Gravemaws_shield_takes_the_blows_until_it_breaks()
    {
        var vault = Meet<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        float most = vault.stats.GetActualStatCapped(Stat.MaxHp);
        // An affix does not make his shield any thinner.
        vault.stats.AddStat(Stat.Armor, AffixController.FortifiedArmor);
        vault.stats.SetStat(Stat.CurrentHp, most * 0.7f);
        Playing.Run(0.1);
        Assert.False(vault.IsShieldUp);
        vault.stats.SetStat(Stat.CurrentHp, most * 0.6f);
        Playing.Run(0.1);
        Assert.True(vault.IsShieldUp);
        Assert.Equal(most * 0.15f, vault.absorbShieldMaxHealth);
        float health = vault.stats.GetActualStatCapped(Stat.CurrentHp);
        vault.TakeDamage(most * 0.1f, hero, ignoreArmor: true);
        Assert.True(vault.IsShieldUp && !vault.isStaggered);
        vault.TakeDamage(most * 0.1f, hero, ignoreArmor: true);
        Assert.False(vault.IsShieldUp);
        Assert.True(vault.isStaggered);
        Assert.Equal(health, vault.stats.GetActualStatCapped(Stat.CurrentHp));
        Playing.Run(1);
        vault.TakeDamage(most * 0.01f, hero, ignoreArmor: true);
        Assert.True(vault.stats.GetActualStatCapped(Stat.CurrentHp) < health);
    }

    [Fact]
    public void Gravemaws_shield_bursts_when_nobody_breaks_it()
    {
        var vault = Meet<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        Playing.Run(0.1);
        vault.stats.SetStat(Stat.CurrentHp, vault.stats.GetActualStatCapped(Stat.MaxHp) * 0.6f);
        Playing.Run(0.1);
        Assert.False(vault.ForcedStagger());
        Playing.Run(14.5);
        float worst = 0;
        hero.OnGetHitProvidesDamage += damage => worst = Math.Max(worst, damage);
        Playing.Run(0.8);
        Assert.True(worst > 1e4f, $"{worst}");
        Assert.False(vault.IsShieldUp || vault.actualDamageTakenPrevented);
    }

    [Fact]
    public void Gravemaws_lob_is_marked_until_it_lands()
    {
        var vault = Meet<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        vault.StopAllRoutines();
        Place(vault.Transform.Position + new Vector3(0, 0, 14));
        Playing.Run(0.1);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        vault.PerformProjectileAttack();
        var mark = vault.dangerZones[^1];
        Playing.RunUntil(() => !mark.Alive(), 4);
        Playing.Run(0.1);
        Assert.Equal(1, hits);
    }

    /// <summary>He has stepped out of its way, but not far enough.</summary>
    [Fact]
    public void Gravemaws_bolt_is_marked_where_it_bursts()
    {
        var vault = Meet<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        vault.StopAllRoutines();
        var goal = vault.Transform.Position + new Vector3(0, 0, 8);
        Place(goal);
        Playing.Run(0.1);
        hero.stats.SetStat(Stat.Dodge, 0);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        vault.PerformSeekingProjectile();
        Place(goal + new Vector3(3, 0, 0));
        double marked = 0;
        Playing.RunUntil(() =>
        {
            if (Scene.FindAll<WarningMark>().Exists(mark => Vector3.Distance(mark.Transform.Position, hero.Transform.Position) < mark.Transform.Scale.X / 2))
                marked += Time.Step;
            return isHit;
        }, 4);
        Assert.InRange(marked, 0.4, 2);
    }

    [Fact]
    public void A_dragon_that_gives_up_leaves_no_meteors()
    {
        var dragon = Meet<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        Playing.RunUntil(() => Scene.Find("DragonMeteor") is not null, 4);
        dragon.ResetBoss(false);
        Playing.Run(4);
        Assert.Null(Scene.Find("DragonMeteor"));
    }

    /// <summary>Nobody shall believe that it is over, and step back in.</summary>
    [Theory]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw", 10, 15.2)]
    [InlineData(EnemyType.BossWargoth, "Wargoth", 10, 11)]
    [InlineData(EnemyType.BossThornvyr, "Thornvyr", 28, 4)]
    [InlineData(EnemyType.BossRezizozu, "Rezizozu", 10, 6)]
    public void Whoever_is_struck_stands_in_a_full_mark(EnemyType type, string arena, float away, double seconds)
    {
        var boss = Meet<EnemyBoss>(type, arena);
        Place(boss.Transform.Position + (hero.Transform.Position - boss.Transform.Position).Flat().Unit() * away);
        Playing.Run(0.2);
        (hero.actualDamageTakenPrevented, hero.AttackDisabledByAnActiveTalent) = (true, true);
        hero.stats.SetStat(Stat.Dodge, 0);
        float shown = 0, least = 1;
        int blows = 0;
        hero.OnGetHit += _ => (blows, least) = (blows + 1, MathF.Min(least, shown));
        // She begins with it.
        if (boss is not EnemyBossRezizozu)
            boss.StopAllRoutines();
        (boss as EnemyBossGravemaw)?.TriggerAbsorbShield();
        (boss as EnemyBossWargoth)?.TriggerVoidShield();
        (boss as EnemyBossThornvyr)?.SeedAttack();
        double end = Time.Now + seconds;
        Playing.RunUntil(() =>
        {
            shown = Scene.FindAll<WarningMark>()
                .Where(mark => Vector3.Distance(mark.Transform.Position.Flat(), hero.Transform.Position.Flat()) < mark.Transform.Scale.X / 2)
                .Select(static mark => mark.filling.Filled).DefaultIfEmpty().Max();
            return Time.Now > end;
        }, seconds + 1);
        Assert.True(blows > 0);
        Assert.InRange(least, 0.95f, 1);
    }

    [Fact]
    public void Whoever_fights_beside_the_dragon_has_time_to_leave_his_fireballs()
    {
        var dragon = Meet<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        Place(dragon.Transform.Position + dragon.Transform.Forward * 4);
        (hero.actualDamageTakenPrevented, hero.AttackDisabledByAnActiveTalent) = (true, true);
        hero.stats.SetStat(Stat.Dodge, 0);
        double marked = 0, struck = 0;
        hero.OnGetHit += _ => struck = struck == 0 && hero.lastBlow.Name == "LaunchMortar" ? Time.Now : struck;
        Playing.RunUntil(() =>
        {
            bool flies = ST.ProjectileManager.ActiveProjectiles.Any(shot => ReferenceEquals(shot.order.actors.caster, dragon));
            marked = marked == 0 && flies ? Time.Now : marked;
            return struck > 0;
        }, 40);
        Assert.InRange(struck - marked, 1.3, 1.7);
    }

    /// <summary>Her three waves come faster than anybody steps aside. In her fury they die before they reach whoever stays.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Whoever_stands_still_in_a_volley_of_Rezizozu_pays_for_one_blow(bool isFurious, int expected)
    {
        var witch = Meet<EnemyBossRezizozu>(EnemyType.BossRezizozu, "Rezizozu");
        if (isFurious)
            witch.TurnBerserk();
        (hero.actualDamageTakenPrevented, hero.AttackDisabledByAnActiveTalent) = (true, true);
        hero.stats.SetStat(Stat.Dodge, 0);
        int blows = 0;
        hero.OnGetHit += _ => blows += hero.lastBlow.Name.EndsWith("Slithers", StringComparison.Ordinal) ? 1 : 0;
        Playing.RunUntil(() => ST.ProjectileManager.ActiveProjectiles.Any(), 8);
        // Until the last wave is gone, and before the next one comes.
        Playing.Run(isFurious ? 5.5 : 2.4);
        Assert.Equal(expected, blows);
    }

    [Fact]
    public void Two_of_his_own_rocks_stop_Glaciron()
    {
        var giant = Meet<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        Playing.RunUntil(() => giant.gotUp, 6);
        Assert.InRange(giant.rocks.Count, 25, 36);
        giant.ForceCancelAllActions();
        giant.PerformSqueeze();
        float strength = giant.damageMultiplier;
        giant.BreakRock(giant.rocks[0]);
        Playing.Run(0.1);
        Assert.True(giant.performingSqueeze && !giant.isStaggered && !giant.ForcedStagger());
        // He does not boast over what saves the hero.
        Assert.Equal(ST.Text("glaciron_line_3", 2), Assert.Single(Scene.FindAll<AnimatedNotification>()).resultText.Text);
        giant.BreakRock(giant.rocks[0]);
        Playing.Run(0.1);
        Assert.True(giant.isStaggered && !giant.performingSqueeze && !hero.CanTakeDamage);
        Assert.Equal(strength + 2 * 1.3f * 0.45f, giant.damageMultiplier, 3);
    }

    [Fact]
    public void Wherever_Glaciron_rolls_rocks_stand_and_each_holds_him_up()
    {
        var giant = Meet<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        Playing.RunUntil(() => giant.gotUp, 6);
        giant.ForceCancelAllActions();
        giant.ClearBoxes();
        Place(giant.Transform.Position + Vector3.UnitX * 20);
        giant.PerformSqueeze();
        Playing.RunUntil(() => giant.pathfinder!.MayMove, 5);
        Assert.True(giant.rocks.Count > giant.targetBreakCountSnapped);
        giant.targetBreakCountSnapped = int.MaxValue;
        Playing.RunUntil(() => giant.squeezeBreakCounter > 0, 2);
        var place = giant.Transform.Position;
        Playing.Run(1.2);
        Assert.True(giant.performingSqueeze && Vector3.Distance(place, giant.Transform.Position) < 1);
        giant.SqueezeHitWall();
        Assert.Empty(giant.rocks);
    }

    [Fact]
    public void Glacirons_last_rock_saves_even_whom_he_has_reached()
    {
        var giant = Meet<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        Playing.RunUntil(() => giant.gotUp, 6);
        giant.ForceCancelAllActions();
        giant.ClearBoxes();
        Place(giant.Transform.Position + Vector3.UnitX);
        giant.PerformSqueeze();
        Playing.Run(0.5);
        Assert.True(giant.pathfinder!.Arrived && !giant.playerSqueezing);
        (giant.pathfinder.MayMove, giant.squeezeBreakCounter) = (true, giant.targetBreakCountSnapped);
        Playing.Run(0.1);
        Assert.True(giant.isStaggered && !giant.playerSqueezing);
    }

    [Fact]
    public void Whom_Glaciron_holds_is_free_again_when_the_fight_ends()
    {
        var giant = Meet<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        Playing.RunUntil(() => giant.gotUp, 6);
        giant.ForceCancelAllActions();
        giant.PerformSqueeze();
        var place = hero.Transform.Position;
        giant.SqueezeReached();
        hero.PlayWeaponIdleAnimation();
        Playing.Run(1);
        Assert.Equal((false, "Dizzy"), (hero.CanOperate, hero.animator.GetCurrentAnim()));
        giant.ResetBoss(false);
        Assert.True(hero.CanOperate && !hero.rb!.IsKinematic && !giant.playerSqueezing);
        Assert.True(Vector3.Distance(place, hero.Transform.Position) < 0.5f);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(5, false)]
    public void The_hound_strikes_where_the_hero_stood(float step, bool isHit)
    {
        var hound = Meet<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        hound.StopAllRoutines();
        Playing.RunUntil(() => hound.pathfinder!.Arrived, 10);
        Playing.SetHealth(hero, 1e15f);
        hound.PerformCrush();
        Place(hero.Transform.Position + (hero.Transform.Position - hound.Transform.Position).Flat().Unit() * step);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        Playing.Run(1.3);
        Assert.Equal(isHit ? 1 : 0, hits);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_hounds_spit_meets_the_hero_when_its_mark_is_full(bool isBerserk)
    {
        var hound = Meet<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        hound.StopAllRoutines();
        Playing.RunUntil(() => hound.pathfinder!.Arrived, 10);
        hound.isBerserk = isBerserk;
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        hound.PerformProjectileAttack();
        Playing.RunUntil(() => hound.dangerZones.Count > 0, 1);
        var mark = hound.dangerZones[0];
        Playing.Run(mark.Get<WarningMark>()!.seconds - 0.1);
        Assert.Equal((0, true), (hits, mark.Alive()));
        Playing.Run(0.2);
        Assert.Equal((1, false), (hits, mark.Alive()));
    }

    [Fact]
    public void The_hound_waits_for_whom_it_has_struck_down()
    {
        var hound = Meet<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        ST.GameplayManager.gameMode = GameMode.BossTower;
        hound.StopAllRoutines();
        Playing.RunUntil(() => hound.pathfinder!.Arrived, 10);
        hound.PerformProjectileAttack();
        Place(hero.Transform.Position + (hero.Transform.Position - hound.Transform.Position).Flat().Unit() * 9);
        Playing.Run(0.1);
        var place = hound.Transform.Position;
        hero.Die();
        Playing.Run(5);
        Assert.Equal("Idle", hound.animator.GetCurrentAnim());
        Assert.True(Vector3.Distance(place, hound.Transform.Position) < 1);
        hero.RevivePlayer(false, false, true);
        Playing.Run(0.4);
        Assert.Equal("Run", hound.animator.GetCurrentAnim());
        Assert.True(Vector3.Distance(place, hound.Transform.Position) > 1);
    }

    [Theory]
    [InlineData(EnemyType.BossThornvyr, "Thornvyr", "Idle")]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw", "Idle")]
    [InlineData(EnemyType.BossGlaciron, "Glaciron", "IdleCombat")]
    public void Who_has_struck_the_hero_down_stands_there(EnemyType type, string arena, string clip)
    {
        var boss = Meet<EnemyBoss>(type, arena);
        ST.GameplayManager.gameMode = GameMode.BossTower;
        Playing.Run(9);
        Place(hero.Transform.Position + (hero.Transform.Position - boss.Transform.Position).Flat().Unit() * 9);
        hero.Die();
        Playing.Run(5);
        var place = boss.Transform.Position;
        Playing.Run(2);
        Assert.Equal(clip, boss.animator.GetCurrentAnim());
        Assert.True(Vector3.Distance(place, boss.Transform.Position) < 0.1f);
    }

    [Theory]
    [InlineData(12, false)]
    [InlineData(18, true)]
    public void Who_leaves_the_ring_of_the_Cage_pays(float distance, bool isHurt)
    {
        var cage = Meet<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        Place(cage.startPos + cage.Transform.Forward * distance);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        Playing.Run(0.8);
        Assert.Equal(isHurt, hits > 0);
    }

    [Fact]
    public void Who_appears_inside_a_sleeping_boss_does_not_lift_the_fight_into_the_air()
    {
        var cage = Meet<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        cage.ResetBoss(false);
        Playing.RunUntil(() => cage.Object.Active && !cage.isDisabled, 5);
        Place(cage.birthPosition + new Vector3(0.1f, 0.1f, 0));
        Playing.Run(0.2);
        Assert.True(cage.Transform.Position.Y > 0.5f);
        cage.InCombat(hero, false);
        Assert.Equal(cage.birthPosition.Y, cage.startPos.Y, 0.1f);
    }

    [Fact]
    public void After_four_rolls_the_Cage_stands_and_shines()
    {
        var cage = Meet<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        Playing.RunUntil(() => cage.beaming, 5);
        var place = cage.Transform.Position;
        Place(cage.startPos);
        Playing.SetHealth(hero, 1e15f);
        Assert.Equal((4, 2), (cage.rollCounter, cage.activeBeams.Count));
        Playing.Run(2);
        Assert.True(Vector3.Distance(place, cage.Transform.Position) < 0.1f);
        Playing.RunUntil(() => cage.rollCounter == 5, 3);
        Assert.Empty(cage.activeBeams);
    }

    [Fact]
    public void Whoever_stands_before_a_lens_of_the_Cage_is_warned()
    {
        var cage = Meet<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        Playing.RunUntil(() =>
        {
            // It rolls to him: so it stays in the middle of its arena.
            Place(cage.startPos);
            return Scene.FindFirst<RectangularDangerZoneController>() is not null;
        }, 5);
        var lane = Scene.FindFirst<RectangularDangerZoneController>()!.Transform;
        Place(lane.Position + lane.Forward * 2);
        Playing.SetHealth(hero, 1e10f);
        hero.stats.SetStat(Stat.Dodge, 0);
        Playing.Run(0.2);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        Assert.InRange(Playing.RunUntil(() => isHit, 2), 0.3, 0.6);
    }

    /// <summary>Out of reach of everybody it would keep him in the rift for ever.</summary>
    [Fact]
    public void No_wall_throws_the_Cage_out_of_its_arena()
    {
        var cage = Meet<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        var wall = cage.startPos + cage.Transform.Forward * 10;
        Templates.Get("RiftEdge")!.Instantiate(wall, cage.Transform.Rotation);
        Place(wall - cage.Transform.Forward * 2);
        float farthest = 0;
        // Whole rolls, and nothing beside them.
        cage.OnRollComplete += () => farthest = MathF.Max(farthest, MathF.Abs(MathF.IEEERemainder(Vector3.Distance(cage.Transform.Position, cage.startPos), 5)));
        Playing.RunUntil(() => cage.rollCounter == 4, 5);
        Assert.Equal(0, farthest, 0.1f);
    }

    /// <summary>Behind the wall of his arena lies the deep, and nobody could strike him there.</summary>
    [Fact]
    public void The_dragon_does_not_dash_out_of_his_arena()
    {
        Workbench.Open();
        GameLoop.Reset();
        Scene.AddNow("TowerTest");
        TestInput.Step();
        hero = ST.GameplayManager.player;
        Scene.FindFirst<TowerGround>()!.Enter(1);
        Playing.Run(0.5);
        ST.GameplayManager.UpdateGraph(true);
        var dragon = (EnemyBossElderDragon)ST.GameplayManager.bossTowerController.currentBoss!;
        dragon.Transform.Position = dragon.rb!.Position = Vector3.UnitX * -24;
        Place(default);
        dragon.InCombat(hero, false);
        dragon.StopAllRoutines();

        dragon.PerformDeepBreath();
        // He turns after him.
        Place(Vector3.UnitX * -30);
        Playing.Run(4);

        Assert.InRange(dragon.Transform.Position.Length(), 0, 32);
    }

    /// <summary>Whatever the signs have in common, one rock alone differs in it.</summary>
    [Fact]
    public void Every_riddle_of_Thornvyr_has_one_answer()
    {
        Rng.Seed(1);
        foreach (int rocks in (int[])[4, 5])
            foreach (var feature in Enum.GetValues<EnemyBossThornvyr.CommonFeature>())
                for (int round = 0; round < 20; round++)
                {
                    var signs = new EnemyBossThornvyr.Signs(rocks, feature);
                    var dealt = Enumerable.Range(0, rocks).Select(i => signs.Next(i == 1)).ToList();
                    var shared = dealt.ConvertAll(sign => feature switch
                    {
                        EnemyBossThornvyr.CommonFeature.Symbol1 or EnemyBossThornvyr.CommonFeature.Symbol2 => sign.First,
                        EnemyBossThornvyr.CommonFeature.Filled or EnemyBossThornvyr.CommonFeature.Empty => sign.Filled,
                        _ => sign.Circled,
                    });
                    Assert.Equal(1, shared.Count(value => value == shared[1]));
                    foreach (var other in (List<bool>[])[dealt.ConvertAll(sign => sign.First), dealt.ConvertAll(sign => sign.Filled),
                        dealt.ConvertAll(sign => sign.Circled)])
                        Assert.True(other.SequenceEqual(shared) || other.Count(value => value) is var yes && yes >= rocks / 2 && rocks - yes >= rocks / 2);
                }
    }

    [Fact]
    public void Who_finds_the_odd_sign_breaks_Thornvyrs_shield()
    {
        var bud = Meet<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        HurtTo(bud, 0.69f);
        Playing.Run(0.1);
        Assert.True(bud.isImmune && !bud.CanBeTargeted);
        Playing.RunUntil(() => bud.activeSymbolHolders.Count == 4, 12);
        int tried = 0;
        for (; !bud.isStaggered; tried++)
        {
            Place(bud.Transform.Position);
            Playing.Run(0.1);
            Place(bud.activeRocks[tried].Transform.Position);
            Playing.Run(2.9);
            Playing.SetHealth(hero, 1e10f);
        }
        Assert.InRange(tried, 1, 4);
        Assert.True(bud is { isImmune: false, CanBeTargeted: true, activeRocks.Count: 0 });
        Playing.Run(7);
        Assert.False(bud.isStaggered || bud.shieldTriggered);
    }

    [Theory]
    [InlineData(4, false)]
    [InlineData(20, true)]
    public void Thornvyrs_poison_closes_in(float distance, bool isDeadly)
    {
        var bud = Meet<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        HurtTo(bud, 0.69f);
        Playing.RunUntil(() => bud.activeMist.Alive(), 12);
        float worst = 0;
        hero.OnGetHitProvidesDamage += damage => worst = Math.Max(worst, damage);
        for (int i = 0; i < 9 && bud.activeMist.Alive(); i++)
        {
            Place(bud.activeMist.Transform.Position + new Vector3(0, 0, distance));
            Playing.Run(1);
        }
        Assert.Equal(isDeadly, worst > 1e8f);
    }

    /// <summary>Where heroes come back, the fight waits for them.</summary>
    [Fact]
    public void Thornvyr_waits_for_a_hero_who_fell_at_its_riddle()
    {
        var bud = Meet<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        HurtTo(bud, 0.69f);
        Playing.RunUntil(() => bud.activeSymbolHolders.Count == 4, 12);
        hero.OnDeath!();
        Playing.Run(5);
        Assert.True(bud is { shieldTriggered: false, isImmune: false, shieldLevel: 1, activeRocks.Count: 0, activeObjectsTiedToBoss.Count: 0 });
        hero.OnRevive!();
        Playing.Run(2.5);
        Assert.NotEmpty(bud.activeObjectsTiedToBoss);
        Assert.False(bud.shieldTriggered);
    }

    [Fact]
    public void Two_ballistas_break_Wargoths_shield()
    {
        var sun = Meet<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        Playing.Run(0.1);
        HurtTo(sun, 0.6f);
        Playing.RunUntil(() => sun.voidShieldTriggered, 6);
        Assert.True(sun.isImmune);
        Playing.Run(1.5);
        Assert.Equal(4, sun.ballistaTriggerers.Count);
        Pull(0);
        Playing.Run(0.6);
        Assert.True(sun is { isImmune: true, isStaggered: false, voidShieldCurrentShootCount: 1 });
        Pull(1);
        Playing.Run(0.6);
        Assert.True(sun is { isImmune: false, isStaggered: true, ballistaTriggerers.Count: 0 });

        void Pull(int index)
        {
            // As far as the ring on the ground, and something comes between.
            Place(sun.ballistaTriggerers[index].Transform.Position + Vector3.UnitX * 2.2f);
            Playing.Run(0.5);
            ST.UIManager.CancelRadialProgress();
            Playing.Run(1.4);
        }
    }

    /// <summary>In the rift he may come near the edge of his island, and look away from it.</summary>
    [Fact]
    public void Wargoths_ballistas_stand_where_the_hero_can_go()
    {
        var sun = Meet<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        var edge = SceneObject.Create("Edge");
        (edge.Layer, edge.Transform.Position, edge.Transform.Rotation) =
            (Layer.Obstacle, sun.Transform.Position + sun.Transform.Forward * 17, sun.Transform.Rotation);
        edge.Add<BoxCollider>().Size = new(60, 8, 22);
        Playing.Run(0.1);
        PathService.Active!.Scan();
        sun.TriggerVoidShield();
        Playing.Run(1.5);
        Assert.Equal(4, sun.ballistaTriggerers.Count);
        Assert.All(sun.ballistaTriggerers, ballista =>
        {
            var place = ballista.Transform.Position;
            Assert.True(Vector3.Distance(place.Flat(), PathService.Active!.Nearest(place)!.Position.Flat()) < 1.5f, $"{place}");
            Assert.All(sun.ballistaTriggerers, other => Assert.True(ReferenceEquals(other, ballista) || Vector3.Distance(place, other.Transform.Position) > 5));
        });
    }

    [Fact]
    public void Wargoths_shield_bursts_when_nobody_breaks_it()
    {
        var sun = Meet<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        Playing.Run(0.1);
        HurtTo(sun, 0.6f);
        Playing.RunUntil(() => sun.voidShieldTriggered, 6);
        float worst = 0;
        hero.OnGetHitProvidesDamage += damage => worst = Math.Max(worst, damage);
        Playing.Run(10.2);
        Assert.True(worst < 1e8f);
        Playing.Run(0.8);
        Assert.True(worst > 1e8f, $"{worst}");
        Assert.False(sun.isImmune || sun.isStaggered);
        // The rocks that fell meanwhile have ended with it.
        sun.activeEngageRoutine!.Stop();
        sun.OnAttackStopped("");
        Playing.Run(7);
        Assert.DoesNotContain(sun.dangerZones, static mark => mark.Alive());
    }

    [Fact]
    public void Beside_two_holy_rocks_the_hero_is_helped_once()
    {
        var sun = Meet<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        float before = hero.stats.GetActualStatCapped(Stat.CriticalDamage);
        var place = sun.Transform.Position + new Vector3(0, 0, 14);
        Place(place);
        sun.CreateHolyRock(place + Vector3.UnitX * 3);
        sun.CreateHolyRock(place - Vector3.UnitX * 3);
        Playing.Run(0.6);
        Assert.Equal(before + 100, hero.stats.GetActualStatCapped(Stat.CriticalDamage));
        Place(place + Vector3.UnitX * 4);
        Playing.Run(0.1);
        Assert.Equal(before + 100, hero.stats.GetActualStatCapped(Stat.CriticalDamage));
        Place(place + Vector3.UnitX * 12);
        Playing.Run(0.1);
        Assert.Equal(before, hero.stats.GetActualStatCapped(Stat.CriticalDamage));
    }

    private static void HurtTo(EnemyBoss boss, float share) => boss.stats.SetStat(Stat.CurrentHp, boss.stats.GetActualStatCapped(Stat.MaxHp) * share);

    [Theory]
    [InlineData(null, true, 7500, 0)]
    [InlineData(false, true, 7500, 0)]
    [InlineData(true, false, 0, 10)]
    public void Zozivodas_stomp_raises_its_guard_unless_a_crate_burns_near_it(bool? crateBurns, bool isShieldUp, float armor, float moreDamage)
    {
        var stove = MeetZozivoda();
        float usual = stove.stats.GetActualStatCapped(Stat.Armor);
        stove.PerformStomp();
        Playing.Run(2.1);
        Assert.True(stove.isShieldActive);
        if (crateBurns is { } burns)
        {
            PlaceBox(stove, stove.Transform.Position + new Vector3(8, 0, 0), burns);
            stove.PerformStomp();
            Playing.Run(2.1);
            Assert.Empty(stove.boxes);
        }
        Assert.Equal(
            (isShieldUp, usual + armor, moreDamage),
            (stove.isShieldActive, stove.stats.GetActualStatCapped(Stat.Armor), stove.stats.GetActualStatCapped(Stat.IncreasedDamageTaken)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void When_Zozivoda_bursts_only_a_crate_that_is_out_saves(bool crateBurns)
    {
        var stove = MeetZozivoda();
        Place(stove.birthPosition + new Vector3(14, 0, 0));
        PlaceBox(stove, stove.birthPosition + new Vector3(8, 0, 0), crateBurns);
        PlaceBox(stove, stove.birthPosition + new Vector3(-8, 0, 0), burns: false);
        float worst = 0;
        hero.OnGetHitProvidesDamage += damage => worst = Math.Max(worst, damage);
        stove.PerformExplosion();
        Playing.RunUntil(() => !stove.performingExplosion, 8);
        Assert.Equal(crateBurns, worst > 1e8f);
        Assert.Empty(stove.boxes);
        Playing.Run(1.6);
        Assert.Equal(4, stove.boxes.Count);
        Assert.DoesNotContain(stove.dangerZones, static mark => mark.Alive());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Before_Zozivoda_bursts_one_crate_is_out_whatever_wind_and_stomp_have_left(bool isOneLeft)
    {
        var stove = MeetZozivoda();
        Place(stove.birthPosition + new Vector3(14, 0, 0));
        if (isOneLeft)
            PlaceBox(stove, stove.birthPosition + new Vector3(0, 0, 8), burns: true);
        float worst = 0;
        hero.OnGetHitProvidesDamage += damage => worst = Math.Max(worst, damage);
        stove.PerformExplosion();
        Playing.RunUntil(() => stove.boxes.Exists(static box => !box.isBurning), 6);
        Playing.Run(1);
        var cover = Assert.Single(stove.boxes).Transform.Position;
        Place(cover + (cover - stove.Transform.Position).Flat().Unit() * 2);
        Playing.RunUntil(() => !stove.performingExplosion, 8);
        Assert.InRange(worst, 0, 1e8f);
    }

    [Theory]
    [InlineData(true, true, "out")]
    [InlineData(false, false, "burns")]
    [InlineData(false, true, "bursts")]
    public void Wind_puts_a_crate_out_and_fire_lights_or_bursts_it(bool isWind, bool burns, string after)
    {
        var stove = MeetZozivoda();
        var box = PlaceBox(stove, stove.Transform.Position + stove.Transform.Forward * 10, burns);
        Place(stove.Transform.Position + stove.Transform.Forward * 16);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        if (isWind)
            stove.PerformGustOfWind();
        else
            stove.PerformBeam();
        Playing.Run(2.2);
        Assert.Equal((after, 1), (!box.Alive() ? "bursts" : box.isBurning ? "burns" : "out", hits));
    }

    [Theory]
    [InlineData(-1.5f, 1)]
    [InlineData(3.2f, 0)]
    public void Zozivodas_fires_burn_where_their_marks_lie(float ahead, int burns)
    {
        var stove = MeetZozivoda();
        stove.isBerserk = true;
        Place(stove.Transform.Position + stove.Transform.Forward * 16);
        stove.PerformBeam();
        Playing.Run(1.9);
        Place(stove.Transform.Position + stove.Transform.Right * 12 + stove.Transform.Forward * ahead);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        Playing.Run(0.3);
        Assert.Equal(burns, hits);
    }

    [Fact]
    public void Glacirons_ice_is_marked_until_it_lands()
    {
        var boss = Meet<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        boss.ForceCancelAllActions();
        Place(boss.Transform.Position + boss.Transform.Right * 9);
        hero.stats.SetStat(Stat.Dodge, 0);
        bool isHit = false, isMarked = false;
        hero.OnGetHit += _ => isHit = true;
        boss.IceFall();
        Playing.RunUntil(() =>
        {
            if (!isHit)
                isMarked = Scene.FindFirst<WarningMark>() is not null;
            return isHit;
        }, 4);
        Assert.True(isMarked);
    }

    /// <summary>He stands beside the boss's own mark, and too near to the crate.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 0)]
    [InlineData(false, 3.4f)]
    public void Crates_that_Zozivoda_is_about_to_burst_are_marked(bool byStomp, float aside)
    {
        var stove = MeetZozivoda();
        var crate = stove.Transform.Position + stove.Transform.Forward * 8 + stove.Transform.Right * aside;
        // Its corner points at the strip.
        PlaceBox(stove, crate, burns: true).Transform.Rotation = stove.Transform.Rotation * Rotations.Yaw(45);
        Place(stove.Transform.Position + stove.Transform.Forward * 16);
        if (byStomp)
            stove.PerformStomp();
        else
            stove.PerformBeam();
        Playing.Run(1.8);
        Place(crate + stove.Transform.Right * 3.2f);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        Playing.Run(0.15);
        Assert.Contains(
            Scene.FindAll<WarningMark>(), mark => Vector3.Distance(mark.Transform.Position, hero.Transform.Position) < mark.Transform.Scale.X / 2);
        Playing.Run(0.2);
        Assert.Equal(1, hits);
    }

    [Fact]
    public void Only_a_bomb_that_the_hero_has_kicked_hurts_Jack()
    {
        var jack = Meet<EnemyBossJackOBone>(EnemyType.BossJackOBane, "JackOBane");
        Playing.RunUntil(() => jack.ready, 6);
        jack.ForceCancelAllActions();
        jack.SpawnBombs(1, 0);
        Playing.Run(0.1);
        var bomb = Scene.FindAll<JackOBomb>()[0];
        jack.OnBombTouched(jack, bomb);
        Assert.Equal((100, 0), (jack.CurrentHealthPercent, jack.currentStagger));
        // From the far side, so that it flies right at him.
        var way = (jack.Transform.Position - bomb.Transform.Position).Flat().Unit();
        Place(bomb.Transform.Position - way * 0.5f);
        Playing.RunUntil(() => !bomb.Alive(), 2);
        Assert.Equal(97.5f, jack.CurrentHealthPercent, 1);
        Assert.InRange(jack.currentStagger, 0.2f, 0.25f);
    }

    [Fact]
    public void A_bomb_that_nobody_kicks_flies_at_the_hero()
    {
        var jack = Meet<EnemyBossJackOBone>(EnemyType.BossJackOBane, "JackOBane");
        jack.ForceCancelAllActions();
        float lost = 0;
        hero.OnGetHitProvidesDamage += damage => lost += damage;
        jack.SpawnBombs(1, 0);
        Playing.Run(12);
        Assert.Equal(0.15f, lost / hero.stats.GetActualStatCapped(Stat.MaxHp), 3);
    }

    [Fact]
    public void When_his_season_ends_in_the_middle_of_the_fight_Jack_takes_his_bombs_along()
    {
        var jack = Meet<EnemyBossJackOBone>(EnemyType.BossJackOBane, "JackOBane");
        Playing.RunUntil(() => jack.ready, 6);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        var calendar = SceneObject.Create("Season").Add<SeasonalEnabler>();
        (calendar.eventType, calendar.targetObject) = (SeasonalEventType.Halloween, jack.Transform.Parent!.Object);
        var today = ZavikTimeManager.ServerTime;
        ZavikTimeManager.ServerTime = new(2026, 11, 10);
        Playing.Run(0.1);
        ZavikTimeManager.ServerTime = today;
        Assert.False(jack.Object.ActiveInHierarchy);
        Assert.Empty(Scene.FindAll<JackOBomb>());
        Playing.Run(12);
        Assert.Equal(0, hits);
    }

    /// <summary>In the middle of its rotation's silence, without a crate.</summary>
    private EnemyBossZozivoda MeetZozivoda()
    {
        var stove = Meet<EnemyBossZozivoda>(EnemyType.BossZozivoda, "Zozivoda");
        stove.ForceCancelAllActions();
        stove.ClearBoxes();
        return stove;
    }

    private static ZozivodaBox PlaceBox(EnemyBossZozivoda stove, Vector3 place, bool burns)
    {
        var box = stove.boxPrefab.Instantiate(place, Quaternion.Identity);
        if (!burns)
            box.DisableBurnEffect();
        stove.boxes.Add(box);
        return box;
    }

    private void Place(Vector3 place) => hero.Transform.Position = hero.rb!.Position = place;

    private T Meet<T>(EnemyType type, string arena) where T : EnemyBoss
    {
        var boss = (T)Playing.EnterArena(type, arena);
        hero = ST.GameplayManager.player;
        Playing.SetHealth(hero, 1e10f);
        Playing.Run(2);
        boss.InCombat(hero, false);
        return boss;
    }
}
