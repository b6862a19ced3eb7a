using System.Collections;
using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the special mechanics of each boss fight.</summary>
public sealed class BossMechanicsTests : IDisposable
{
    private PlayerController hero = null!;

    public void Dispose() => Log.Clear();

    [Theory]
    [InlineData(4, 4, true)]
    [InlineData(12.5f, 0, false)]
    [InlineData(-12.5f, 0, false)]
    [InlineData(0, 12, true)]
    public void Only_a_wall_protects_from_the_Molten_Lords_explosion(float right, float forward, bool isDeadly)
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.PerformBigExplosion();
        MoveHero(moltenLord.Transform.Position + moltenLord.Transform.Right * right + moltenLord.Transform.Forward * forward);
        TestInput.Wait(4.8);
        float maxDamage = 0;
        hero.OnGetHitProvidesDamage += damage => maxDamage = Math.Max(maxDamage, damage);
        TestInput.Wait(0.4);
        Assert.Equal(isDeadly, maxDamage > 1e5f);
        Assert.Empty(moltenLord.walls);
    }

    [Fact]
    public void Staggered_Molten_Lord_stops_throwing_meteors()
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.PerformMeteorShower();
        TestInput.Wait(0.2);
        Assert.True(moltenLord.ForcedStagger());
        TestInput.Wait(1.2);
        Assert.Empty(Scene.FindAll<WarningMark>());
    }

    [Fact]
    public void Molten_Lords_fire_fields_rotate_at_constant_speed()
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.stats.SetStat(Stat.CurrentHp, moltenLord.stats.GetActualStatCapped(Stat.MaxHp) * 0.7f);
        TestInput.WaitUntil(() => moltenLord.activeFireFields.Count > 0, 2);
        var fire = moltenLord.activeFireFields[0].Transform;
        for (int second = 0; second < 11; second++)
        {
            float before = fire.EulerAngles.Y;
            TestInput.Wait(1);
            Assert.InRange((fire.EulerAngles.Y - before + 720) % 360, 33, 39);
        }
    }

    [Fact]
    public void Ground_burned_by_the_dragon_hurts_the_hero_until_the_fire_is_out()
    {
        var dragon = StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        dragon.StopAllRoutines();
        dragon.PerformDeepBreath();
        TestInput.WaitUntil(() => dragon.activeEntities.Count == 2, 5);
        MoveHero(dragon.activeEntities[0].Transform.Position);
        hero.stats.SetStat(Stat.Dodge, 0);
        float before = hero.CurrentHealthPercent;
        TestInput.Wait(1.6);
        Assert.InRange(before - hero.CurrentHealthPercent, 7, 13);
        TestInput.Wait(3.1);
        before = hero.CurrentHealthPercent;
        TestInput.Wait(0.6);
        Assert.Equal(before, hero.CurrentHealthPercent, 1);
    }

    [Fact]
    public void Player_is_told_if_the_hero_cannot_reach_the_boss()
    {
        var dragon = StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        dragon.StopAllRoutines();
        MoveHero(dragon.Transform.Position + dragon.Transform.Right * 8);
        // While the boss is immune, it wouldn't help to move closer.
        dragon.SetImmune(true);
        for (int i = 0; i < 30; i++)
        {
            TestInput.Wait(0.1);
            Assert.False(IsHintVisible());
        }
        dragon.SetImmune(false);
        TestInput.Wait(1);
        Assert.False(IsHintVisible());
        TestInput.WaitUntil(IsHintVisible, 5);
        // The hint must not lure the hero into a danger zone.
        dragon.ShowDangerZoneCircle(dragon.Transform.Position, duration: 9, initialVal: 1, finalVal: 12);
        for (int i = 0; i < 80; i++)
        {
            TestInput.Wait(0.1);
            Assert.False(IsHintVisible());
        }

        bool IsHintVisible()
        {
            // The squared range of a short weapon.
            hero.targeter.targetDistance = 9;
            return Scene.FindAll<Label>().Exists(static label => label.Text == ST.Text("boss_out_of_reach"));
        }
    }

    [Fact]
    public void Minor_notifications_do_not_replace_a_boss_warning()
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.PerformBigExplosion();
        TestInput.Wait(1);
        hero.InventoryFullError();
        ST.UIManager.ShowAnimatedNotification("Time flies", Color.White);
        TestInput.Wait(0.2);
        Assert.Equal(ST.Text("boss_danger"), Assert.Single(Scene.FindAll<AnimatedNotification>()).resultText.Text);
        Assert.Equal([ST.Text("inventory_full"), "Time flies"], Scene.FindAll<FloatingText>().Select(static text => text.label.Text));
    }

    /// <summary>The boss has hit the hero before, but that isn't why he died.</summary>
    [Fact]
    public void Falling_to_death_during_a_boss_fight_is_reported_as_a_fall()
    {
        StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon").DealDamage(hero, 10);
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        hero.EnvironmentalDeath("FallToDeath");
        TestInput.Wait(3);
        Assert.Equal(ST.Text("you_fell"), Assert.Single(Scene.FindAll<GenericPopUp>()).title.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_a_sleeping_boss_is_labeled_as_asleep(bool isAttacked)
    {
        hero = EnemyField.Start(EnemyType.BossElderDragon);
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        var dragon = (EnemyBoss)EnemyField.Create(EnemyType.BossElderDragon, new(0, 0, 10), 1);
        if (isAttacked)
            hero.Run(AttackImmediately());
        TestInput.Wait(0.2);
        Assert.Equal(isAttacked, dragon.engaged);
        Assert.Equal(!isAttacked, Scene.FindAll<WorldLabel>().Exists(static label => label.Text == ST.Text("boss_asleep")));

        IEnumerator AttackImmediately()
        {
            while (dragon.isDisabled)
                yield return null;
            dragon.InCombat(hero, alsopullCloseEnemies: false);
        }
    }

    /// <summary>Animation events trigger the two hits. Their danger zones overlap in front of the boss.</summary>
    [Theory]
    [InlineData(-9, 1)]
    [InlineData(9, 1)]
    [InlineData(0, 2)]
    public void Molten_Lord_hits_one_side_and_then_the_other(float right, int expected)
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        MoveHero(moltenLord.Transform.Position + moltenLord.Transform.Right * right + moltenLord.Transform.Forward * 5);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        moltenLord.PerformLeftRightAttack();
        TestInput.Wait(9);
        Assert.Equal(expected, hits);
    }

    /// <summary>The player must see the walls to find them, whichever way the boss is facing.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    public void Protecting_walls_are_visible_on_the_screen(float angle)
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.Transform.Rotation *= Rotations.Yaw(angle);
        MoveHero(moltenLord.Transform.Position + moltenLord.Transform.Forward * 4);
        TestInput.Wait(1);
        moltenLord.PerformBigExplosion();
        TestInput.Wait(2);
        Assert.Equal(2, moltenLord.walls.Count);
        Assert.All(moltenLord.walls, wall =>
        {
            var viewportPosition = GameCamera.World!.ToViewport(wall.Position);
            Assert.True(viewportPosition is { X: > 0 and < 1, Y: > 0 and < 1 }, $"{viewportPosition}");
        });
    }

    /// <summary>Wargoth would fall off his platform. Rezizozu would end the fight and heal if she were pushed too far away.</summary>
    [Theory]
    [InlineData(EnemyType.BossMoltenLord, "MoltenLord", 2, 0.05f)]
    [InlineData(EnemyType.BossWargoth, "Wargoth", 1.5f, 0.05f)]
    [InlineData(EnemyType.BossRezizozu, "Rezizozu", 1.3f, 1)]
    public void Hero_cannot_push_a_boss_away(EnemyType type, string arena, float minDistance, float maxShift)
    {
        var boss = StartFight<EnemyBoss>(type, arena);
        var home = boss.Transform.Position;
        for (int i = 0; i < 80; i++)
        {
            var direction = boss.Transform.Position - hero.Transform.Position;
            HeroGround.Steer(new(direction.X, direction.Z));
            // Hold the hero's body now and then, as opening a window does. A held body doesn't give way, so it could push the boss.
            hero.HoldBody(this, i % 8 == 7);
            TestInput.Wait(0.05);
        }
        HeroGround.Steer(default);
        Assert.True(Vector3.Distance(home, boss.Transform.Position) < maxShift);
        Assert.True(Vector3.Distance(boss.Transform.Position, hero.Transform.Position) > minDistance);
    }

    /// <summary>The danger zone of the second slam appears after 2.5 seconds. The slam hits after 4.8 seconds.</summary>
    [Fact]
    public void Molten_Lord_finishes_his_slams_when_he_turns_berserk()
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        hero.stats.SetStat(Stat.Dodge, 0);
        MoveHero(moltenLord.Transform.Position + moltenLord.Transform.Right * 5);
        moltenLord.PerformLeftRightAttack();
        TestInput.Wait(2.6);
        moltenLord.TurnBerserk();
        TestInput.Wait(2.3);
        Assert.Equal(nameof(MoltenLord.DealDamageToTrigger), hero.lastHit.Name);
    }

    [Fact]
    public void Molten_Lord_throws_no_meteors_at_a_hero_who_hides_from_his_explosion()
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.PerformBigExplosion();
        TestInput.Wait(1);
        moltenLord.TurnBerserk();
        TestInput.Wait(3.9);
        Assert.Equal("Casting", moltenLord.animator.GetCurrentAnim());
        TestInput.Wait(2);
        Assert.Equal("Channel", moltenLord.animator.GetCurrentAnim());
    }

    [Fact]
    public void Molten_Lord_continues_to_attack_after_his_slams_were_interrupted()
    {
        var moltenLord = StartFight<MoltenLord>(EnemyType.BossMoltenLord, "MoltenLord");
        moltenLord.StopAllRoutines();
        moltenLord.PerformLeftRightAttack();
        TestInput.Wait(1);
        moltenLord.animator.PlayAnim("Idle", isForced: true);
        moltenLord.TurnBerserk();
        TestInput.Wait(2);
        Assert.Equal("Channel", moltenLord.animator.GetCurrentAnim());
    }

    [Fact]
    public void Gravemaws_shield_absorbs_damage_until_it_breaks()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        float maxHealth = gravemaw.stats.GetActualStatCapped(Stat.MaxHp);
        // The armor of the Fortified affix must not change the strength of the shield.
        gravemaw.stats.AddStat(Stat.Armor, AffixController.FortifiedArmor);
        gravemaw.stats.SetStat(Stat.CurrentHp, maxHealth * 0.7f);
        TestInput.Wait(0.1);
        Assert.False(gravemaw.IsShieldUp);
        gravemaw.stats.SetStat(Stat.CurrentHp, maxHealth * 0.6f);
        TestInput.Wait(0.1);
        Assert.True(gravemaw.IsShieldUp);
        Assert.Equal(maxHealth * 0.15f, gravemaw.absorbShieldMaxHealth);
        float health = gravemaw.stats.GetActualStatCapped(Stat.CurrentHp);
        gravemaw.TakeDamage(maxHealth * 0.1f, hero, ignoreArmor: true);
        Assert.True(gravemaw.IsShieldUp && !gravemaw.isStaggered);
        gravemaw.TakeDamage(maxHealth * 0.1f, hero, ignoreArmor: true);
        Assert.False(gravemaw.IsShieldUp);
        Assert.True(gravemaw.isStaggered);
        // Each broken shield costs him one of his two locks.
        Assert.False(gravemaw.Object.FindDeep("RightLockThing")!.Active);
        Assert.True(gravemaw.Object.FindDeep("LeftLockThing")!.Active);
        Assert.Equal(health, gravemaw.stats.GetActualStatCapped(Stat.CurrentHp));
        TestInput.Wait(1);
        gravemaw.TakeDamage(maxHealth * 0.01f, hero, ignoreArmor: true);
        Assert.True(gravemaw.stats.GetActualStatCapped(Stat.CurrentHp) < health);
    }

    [Fact]
    public void Gravemaws_shield_explodes_if_it_is_not_broken()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        TestInput.Wait(0.1);
        gravemaw.stats.SetStat(Stat.CurrentHp, gravemaw.stats.GetActualStatCapped(Stat.MaxHp) * 0.6f);
        TestInput.Wait(0.1);
        Assert.False(gravemaw.ForcedStagger());
        TestInput.Wait(14.5);
        float maxDamage = 0;
        hero.OnGetHitProvidesDamage += damage => maxDamage = Math.Max(maxDamage, damage);
        TestInput.Wait(0.8);
        Assert.True(maxDamage > 1e4f, $"{maxDamage}");
        Assert.False(gravemaw.IsShieldUp || gravemaw.actualDamageTakenPrevented);
    }

    [Fact]
    public void Gravemaws_shield_does_not_seem_to_break_when_it_is_already_exploding()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        float max = gravemaw.stats.GetActualStatCapped(Stat.MaxHp);
        TestInput.Wait(0.1);
        gravemaw.stats.SetStat(Stat.CurrentHp, max * 0.6f);
        TestInput.WaitUntil(() => gravemaw.absorbShieldExplosionTriggered, 20);
        gravemaw.TakeDamage(max, hero, ignoreArmor: true);
        Assert.Equal((true, "AbsorbShieldCast"), (gravemaw.IsShieldUp, gravemaw.animator.GetCurrentAnim()));
    }

    [Fact]
    public void Boss_who_stops_for_an_attack_does_not_walk_in_place()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        gravemaw.StopAllRoutines();
        MoveHero(gravemaw.Transform.Position + new Vector3(9, 0, 0));
        TestInput.Wait(0.2);
        Assert.Equal("Walk", gravemaw.animator.GetCurrentAnim());
        gravemaw.PerformStomp();
        TestInput.Wait(0.2);
        Assert.Equal("Idle", gravemaw.animator.GetCurrentAnim());
    }

    [Fact]
    public void Gravemaw_cancels_his_stomp_when_he_turns_berserk()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        gravemaw.StopAllRoutines();
        gravemaw.PerformStomp();
        TestInput.Wait(0.6);
        gravemaw.TurnBerserk();
        Assert.Empty(gravemaw.dangerZones);
        // The stones appear 1.4 seconds after the start of the attack.
        TestInput.Wait(0.9);
        Assert.False(ST.ProjectileManager.HasProjectilesCastFrom(gravemaw));
    }

    /// <summary>If the hero is already dead, the boss survives.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Gravemaws_death_is_only_heard_if_he_dies(bool isHeroDead, int count)
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        hero.isDead = isHeroDead;
        gravemaw.DieInstantly();
        TestInput.Wait(0.1);
        Assert.Equal((!isHeroDead, count), (gravemaw.isDead, Audio.Played.Count(static sound => sound.Clip == "roarDeath")));
    }

    [Fact]
    public void Gravemaws_projectile_has_a_danger_zone_until_it_lands()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        gravemaw.StopAllRoutines();
        MoveHero(gravemaw.Transform.Position + new Vector3(0, 0, 14));
        TestInput.Wait(0.1);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        gravemaw.PerformProjectileAttack();
        var zone = gravemaw.dangerZones[^1];
        TestInput.WaitUntil(() => !zone.Alive(), 4);
        TestInput.Wait(0.1);
        Assert.Equal(1, hits);
    }

    /// <summary>The hero avoids the projectile itself, but not its explosion.</summary>
    [Fact]
    public void Explosion_of_Gravemaws_seeking_projectile_has_a_danger_zone()
    {
        var gravemaw = StartFight<EnemyBossGravemaw>(EnemyType.BossGravemaw, "Gravemaw");
        gravemaw.StopAllRoutines();
        var goal = gravemaw.Transform.Position + new Vector3(0, 0, 8);
        MoveHero(goal);
        TestInput.Wait(0.1);
        hero.stats.SetStat(Stat.Dodge, 0);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        gravemaw.PerformSeekingProjectile();
        MoveHero(goal + new Vector3(3, 0, 0));
        double warnedSeconds = 0;
        TestInput.WaitUntil(() =>
        {
            if (Scene.FindAll<WarningMark>().Exists(zone => Vector3.Distance(zone.Transform.Position, hero.Transform.Position) < zone.Transform.Scale.X / 2))
                warnedSeconds += Time.Step;
            return isHit;
        }, 4);
        Assert.InRange(warnedSeconds, 0.4, 2);
    }

    [Fact]
    public void Dragon_that_turns_berserk_in_flight_lands_before_his_next_attack()
    {
        var dragon = StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        dragon.StopAllRoutines();
        MoveHero(dragon.Transform.Position + new Vector3(0, 0, 12));
        dragon.PerformCrush();
        TestInput.Wait(1);
        dragon.TurnBerserk();
        TestInput.Wait(1);
        Assert.Equal("Fly_Idle", dragon.animator.GetCurrentAnim());
        TestInput.Wait(1.5);
        Assert.Equal("MeteorRain", dragon.animator.GetCurrentAnim());
    }

    [Theory]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw")]
    [InlineData(EnemyType.BossThornvyr, "Thornvyr")]
    [InlineData(EnemyType.BossWargoth, "Wargoth")]
    public void Boss_moves_while_his_shield_is_up(EnemyType type, string arena)
    {
        var boss = StartFight<EnemyBoss>(type, arena);
        TestInput.Wait(0.1);
        boss.stats.SetStat(Stat.CurrentHp, boss.stats.GetActualStatCapped(Stat.MaxHp) * 0.6f);
        TestInput.WaitUntil(() => boss.animator.GetCurrentAnim().Contains("Shield"), 8);
        TestInput.Wait(2);
        Assert.True(boss.animator.animatorComponent!.CurrentState().Clip!.Loops);
    }

    [Fact]
    public void Dragon_that_ends_the_fight_leaves_no_meteors()
    {
        var dragon = StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        TestInput.WaitUntil(() => Scene.Find("DragonMeteor") is not null, 4);
        dragon.ResetBoss(dead: false);
        TestInput.Wait(4);
        Assert.Null(Scene.Find("DragonMeteor"));
    }

    [Fact]
    public void Boss_that_has_just_spawned_stays_awake_when_it_fights_an_immune_hero()
    {
        var dragon = TestGame.EnterArena(EnemyType.BossElderDragon, "ElderDragon");
        hero = ST.GameplayManager.player;
        hero.immunity.Set(this, true);
        dragon.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.Wait(4.2);
        Assert.Equal("MeteorRain", dragon.animator.animatorComponent!.CurrentState().Name);
    }

    [Fact]
    public void Boss_that_ends_the_fight_disappears_in_smoke()
    {
        var hound = StartFight<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        hound.ResetBoss(dead: false);
        Assert.False(hound.Object.Active);
        Assert.NotNull(Scene.Find("EnemyDeathPoof"));
    }

    /// <summary>During the celebration, the camera shows his face from close up.</summary>
    [Fact]
    public void Dragon_killed_during_a_stagger_stops_glowing()
    {
        var dragon = StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        dragon.ForcedStagger();
        dragon.DieInstantly();
        TestInput.Wait(2);
        Assert.Equal(dragon.skin!.cold, dragon.skin.Get<Renderer>()!.GetMaterial(0).BaseColor);
    }

    /// <summary>If the danger zone disappeared before the hit, players would think that the attack is over and step back in.</summary>
    [Theory]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw", 10, 15.2)]
    [InlineData(EnemyType.BossWargoth, "Wargoth", 10, 11)]
    [InlineData(EnemyType.BossThornvyr, "Thornvyr", 28, 4)]
    [InlineData(EnemyType.BossRezizozu, "Rezizozu", 10, 6)]
    public void Danger_zone_is_full_when_the_hit_lands(EnemyType type, string arena, float distance, double seconds)
    {
        var boss = StartFight<EnemyBoss>(type, arena);
        MoveHero(boss.Transform.Position + (hero.Transform.Position - boss.Transform.Position).Flat().Unit() * distance);
        TestInput.Wait(0.2);
        hero.actualDamageTakenPrevented = true;
        hero.AttackDisabledByAnActiveTalent = true;
        hero.stats.SetStat(Stat.Dodge, 0);
        float fill = 0, minFill = 1;
        int hits = 0;
        hero.OnGetHit += _ => (hits, minFill) = (hits + 1, MathF.Min(minFill, fill));
        // Rezizozu starts the fight with the tested attack.
        if (boss is not EnemyBossRezizozu)
            boss.StopAllRoutines();
        (boss as EnemyBossGravemaw)?.TriggerAbsorbShield();
        (boss as EnemyBossWargoth)?.TriggerVoidShield();
        (boss as EnemyBossThornvyr)?.SeedAttack();
        double end = Time.Now + seconds;
        TestInput.WaitUntil(() =>
        {
            fill = Scene.FindAll<WarningMark>()
                .Where(zone => Vector3.Distance(zone.Transform.Position.Flat(), hero.Transform.Position.Flat()) < zone.Transform.Scale.X / 2)
                .Select(static zone => zone.filling.Filled).DefaultIfEmpty().Max();
            return Time.Now > end;
        }, seconds + 1);
        Assert.True(hits > 0);
        Assert.InRange(minFill, 0.95f, 1);
    }

    [Fact]
    public void Hero_next_to_the_dragon_has_time_to_avoid_its_fireballs()
    {
        var dragon = StartFight<EnemyBossElderDragon>(EnemyType.BossElderDragon, "ElderDragon");
        MoveHero(dragon.Transform.Position + dragon.Transform.Forward * 4);
        hero.actualDamageTakenPrevented = true;
        hero.AttackDisabledByAnActiveTalent = true;
        hero.stats.SetStat(Stat.Dodge, 0);
        double launchTime = 0, hitTime = 0;
        hero.OnGetHit += _ => hitTime = hitTime == 0 && hero.lastHit.Name == "LaunchMortar" ? Time.Now : hitTime;
        TestInput.WaitUntil(() =>
        {
            bool isFlying = ST.ProjectileManager.ActiveProjectiles.Any(projectile => ReferenceEquals(projectile.order.actors.caster, dragon));
            launchTime = launchTime == 0 && isFlying ? Time.Now : launchTime;
            return hitTime > 0;
        }, 40);
        Assert.InRange(hitTime - launchTime, 1.3, 1.7);
    }

    /// <summary>
    /// Rezizozu's three waves follow each other too quickly to avoid them all, so only one may hit. While she is berserk, they end before they reach the hero.
    /// </summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Rezizozus_volley_hits_a_standing_hero_at_most_once(bool isBerserk, int expected)
    {
        var rezizozu = StartFight<EnemyBossRezizozu>(EnemyType.BossRezizozu, "Rezizozu");
        if (isBerserk)
            rezizozu.TurnBerserk();
        hero.actualDamageTakenPrevented = true;
        hero.AttackDisabledByAnActiveTalent = true;
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHit += _ => hits += hero.lastHit.Name.EndsWith("Slithers", StringComparison.Ordinal) ? 1 : 0;
        TestInput.WaitUntil(() => ST.ProjectileManager.ActiveProjectiles.Any(), 8);
        // Wait until the last wave is gone, but not until the next volley.
        TestInput.Wait(isBerserk ? 5.5 : 2.4);
        Assert.Equal(expected, hits);
    }

    [Fact]
    public void Two_broken_rocks_stagger_Glaciron()
    {
        var glaciron = StartFight<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        TestInput.WaitUntil(() => glaciron.gotUp, 6);
        Assert.InRange(glaciron.rocks.Count, 25, 36);
        glaciron.ForceCancelAllActions();
        glaciron.PerformSqueeze();
        float damageMultiplier = glaciron.damageMultiplier;
        glaciron.BreakRock(glaciron.rocks[0]);
        TestInput.Wait(0.1);
        Assert.True(glaciron.performingSqueeze && !glaciron.isStaggered && !glaciron.ForcedStagger());
        // The hint must stay visible. Glaciron must not replace it by boasting about the broken rock.
        Assert.Equal(ST.Text("glaciron_line_3", 2), Assert.Single(Scene.FindAll<AnimatedNotification>()).resultText.Text);
        glaciron.BreakRock(glaciron.rocks[0]);
        TestInput.Wait(0.1);
        Assert.True(glaciron.isStaggered && !glaciron.performingSqueeze && !hero.CanTakeDamage);
        Assert.Equal(damageMultiplier + 2 * 1.3f * 0.45f, glaciron.damageMultiplier, 3);
    }

    [Fact]
    public void Rocks_always_stand_where_Glaciron_rolls_and_each_stops_him_briefly()
    {
        var glaciron = StartFight<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        TestInput.WaitUntil(() => glaciron.gotUp, 6);
        glaciron.ForceCancelAllActions();
        glaciron.ClearBoxes();
        MoveHero(glaciron.Transform.Position + Vector3.UnitX * 20);
        glaciron.PerformSqueeze();
        TestInput.WaitUntil(() => glaciron.pathfinder!.CanMove, 5);
        Assert.True(glaciron.rocks.Count > glaciron.targetBreakCountSnapped);
        glaciron.targetBreakCountSnapped = int.MaxValue;
        TestInput.WaitUntil(() => glaciron.squeezeBreakCounter > 0, 2);
        var position = glaciron.Transform.Position;
        TestInput.Wait(1.2);
        Assert.True(glaciron.performingSqueeze && Vector3.Distance(position, glaciron.Transform.Position) < 1);
        glaciron.SqueezeHitWall();
        Assert.Empty(glaciron.rocks);
    }

    [Fact]
    public void Last_rock_staggers_Glaciron_even_if_he_has_reached_the_hero()
    {
        var glaciron = StartFight<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        TestInput.WaitUntil(() => glaciron.gotUp, 6);
        glaciron.ForceCancelAllActions();
        glaciron.ClearBoxes();
        MoveHero(glaciron.Transform.Position + Vector3.UnitX);
        glaciron.PerformSqueeze();
        TestInput.Wait(0.5);
        Assert.True(glaciron.pathfinder!.Arrived && !glaciron.playerSqueezing);
        glaciron.pathfinder.MayMove = true;
        glaciron.squeezeBreakCounter = glaciron.targetBreakCountSnapped;
        TestInput.Wait(0.1);
        Assert.True(glaciron.isStaggered && !glaciron.playerSqueezing);
    }

    /// <summary>Otherwise the hero would have no time to lead him into the rocks.</summary>
    [Fact]
    public void Glaciron_does_not_roll_before_the_revived_hero_can_move()
    {
        var glaciron = StartFight<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        ST.GameplayManager.gameMode = GameMode.BossTower;
        TestInput.WaitUntil(() => glaciron.gotUp, 10);
        hero.Die();
        glaciron.timePassedBeforeSqueeze = 100;
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: true);
        TestInput.WaitUntil(() => glaciron.performingSqueeze, 10);
        Assert.True(hero.CanOperate);
    }

    [Fact]
    public void Hero_held_by_Glaciron_is_released_when_the_fight_ends()
    {
        var glaciron = StartFight<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        TestInput.WaitUntil(() => glaciron.gotUp, 6);
        glaciron.ForceCancelAllActions();
        glaciron.PerformSqueeze();
        var position = hero.Transform.Position;
        glaciron.SqueezeReached();
        hero.PlayWeaponIdleAnimation();
        TestInput.Wait(1);
        Assert.Equal((false, "Dizzy"), (hero.CanOperate, hero.animator.GetCurrentAnim()));
        glaciron.ResetBoss(dead: false);
        Assert.True(hero.CanOperate && !hero.rb!.IsKinematic && !glaciron.playerSqueezing);
        Assert.True(Vector3.Distance(position, hero.Transform.Position) < 0.5f);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(5, false)]
    public void Swamp_Hound_hits_where_the_hero_stood(float step, bool isHit)
    {
        var swampHound = StartFight<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        swampHound.StopAllRoutines();
        TestInput.WaitUntil(() => swampHound.pathfinder!.Arrived, 10);
        TestGame.SetHealth(hero, 1e15f);
        swampHound.PerformCrush();
        MoveHero(hero.Transform.Position + (hero.Transform.Position - swampHound.Transform.Position).Flat().Unit() * step);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        TestInput.Wait(1.3);
        Assert.Equal(isHit ? 1 : 0, hits);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Swamp_Hounds_projectile_hits_when_its_danger_zone_is_full(bool isBerserk)
    {
        var swampHound = StartFight<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        swampHound.StopAllRoutines();
        TestInput.WaitUntil(() => swampHound.pathfinder!.Arrived, 10);
        swampHound.isBerserk = isBerserk;
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        swampHound.PerformProjectileAttack();
        TestInput.WaitUntil(() => swampHound.dangerZones.Count > 0, 1);
        var zone = swampHound.dangerZones[0];
        TestInput.Wait(zone.Get<WarningMark>()!.seconds - 0.1);
        Assert.Equal((0, true), (hits, zone.Alive()));
        TestInput.Wait(0.2);
        Assert.Equal((1, false), (hits, zone.Alive()));
    }

    [Fact]
    public void Berserk_Swamp_Hound_takes_longer_steps()
    {
        var hound = StartFight<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        hound.TurnBerserk();
        MoveHero(hound.Transform.Position + new Vector3(0, 0, 25));
        TestInput.Wait(0.2);
        AssertFeetDoNotSlide(hound);
    }

    private static void AssertFeetDoNotSlide(EnemyBoss boss)
    {
        var body = boss.animator.animatorComponent!;
        Assert.Equal(1, body.Speed);
        // Below the limit of `FitSteps`.
        const float speedFactor = 0.8f;
        body.FitSteps(boss.animator.GetCurrentAnim(), boss.pathfinder!.MaxSpeed * speedFactor);
        Assert.InRange(body.GetFloat("MoveSpeed") / speedFactor, 0.8f, 1.2f);
    }

    [Fact]
    public void Swamp_Hound_waits_for_the_dead_hero_to_revive()
    {
        var swampHound = StartFight<EnemyBossSwampHound>(EnemyType.BossSwampHound, "SwampHound");
        ST.GameplayManager.gameMode = GameMode.BossTower;
        swampHound.StopAllRoutines();
        TestInput.WaitUntil(() => swampHound.pathfinder!.Arrived, 10);
        swampHound.PerformProjectileAttack();
        MoveHero(hero.Transform.Position + (hero.Transform.Position - swampHound.Transform.Position).Flat().Unit() * 9);
        TestInput.Wait(0.1);
        var position = swampHound.Transform.Position;
        hero.Die();
        TestInput.Wait(5);
        Assert.Equal("Idle", swampHound.animator.GetCurrentAnim());
        Assert.True(Vector3.Distance(position, swampHound.Transform.Position) < 1);
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        TestInput.Wait(0.4);
        Assert.Equal("Run", swampHound.animator.GetCurrentAnim());
        Assert.True(Vector3.Distance(position, swampHound.Transform.Position) > 1);
    }

    [Theory]
    [InlineData(EnemyType.BossThornvyr, "Thornvyr", "Idle")]
    [InlineData(EnemyType.BossGravemaw, "Gravemaw", "Idle")]
    [InlineData(EnemyType.BossGlaciron, "Glaciron", "IdleCombat")]
    public void Boss_stands_still_after_killing_the_hero(EnemyType type, string arena, string clip)
    {
        var boss = StartFight<EnemyBoss>(type, arena);
        ST.GameplayManager.gameMode = GameMode.BossTower;
        TestInput.Wait(9);
        MoveHero(hero.Transform.Position + (hero.Transform.Position - boss.Transform.Position).Flat().Unit() * 9);
        hero.Die();
        TestInput.Wait(5);
        var position = boss.Transform.Position;
        TestInput.Wait(2);
        Assert.Equal(clip, boss.animator.GetCurrentAnim());
        Assert.True(Vector3.Distance(position, boss.Transform.Position) < 0.1f);
    }

    [Theory]
    [InlineData(12, false)]
    [InlineData(18, true)]
    public void Leaving_the_ring_of_the_Cage_hurts_the_hero(float distance, bool isHurt)
    {
        var cage = StartFight<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        MoveHero(cage.startPos + cage.Transform.Forward * distance);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        TestInput.Wait(0.8);
        Assert.Equal(isHurt, hits > 0);
    }

    [Fact]
    public void The_Cage_fights_on_the_ground_even_if_the_hero_has_lifted_it()
    {
        var cage = StartFight<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        cage.ResetBoss(dead: false);
        TestInput.WaitUntil(() => cage.Object.Active && !cage.isDisabled, 5);
        MoveHero(cage.birthPosition + new Vector3(0.1f, 0.1f, 0));
        TestInput.Wait(0.2);
        Assert.True(cage.Transform.Position.Y > 0.5f);
        cage.InCombat(hero, alsopullCloseEnemies: false);
        Assert.Equal(cage.birthPosition.Y, cage.startPos.Y, 0.1f);
    }

    [Fact]
    public void The_Cage_stops_after_four_rolls_and_fires_beams()
    {
        var cage = StartFight<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        TestInput.WaitUntil(() => cage.beaming, 5);
        var position = cage.Transform.Position;
        MoveHero(cage.startPos);
        TestGame.SetHealth(hero, 1e15f);
        Assert.Equal((4, 2), (cage.rollCounter, cage.activeBeams.Count));
        TestInput.Wait(2);
        Assert.True(Vector3.Distance(position, cage.Transform.Position) < 0.1f);
        TestInput.WaitUntil(() => cage.rollCounter == 5, 3);
        Assert.Empty(cage.activeBeams);
    }

    [Fact]
    public void Beams_of_the_Cage_are_announced_by_danger_zones()
    {
        var cage = StartFight<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        TestInput.WaitUntil(() =>
        {
            // The Cage rolls toward the hero. Keep him in the center of the arena, so that it stays there.
            MoveHero(cage.startPos);
            return Scene.FindFirst<RectangularDangerZoneController>() is not null;
        }, 5);
        var lane = Scene.FindFirst<RectangularDangerZoneController>()!.Transform;
        MoveHero(lane.Position + lane.Forward * 2);
        TestGame.SetHealth(hero, 1e10f);
        hero.stats.SetStat(Stat.Dodge, 0);
        TestInput.Wait(0.2);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        Assert.InRange(TestInput.WaitUntil(() => isHit, 2), 0.3, 0.6);
    }

    /// <summary>The last beams of a cycle have no danger zones, because they don't point at the hero when they start.</summary>
    [Fact]
    public void Beams_of_the_Cage_follow_their_danger_zones_through_a_whole_cycle()
    {
        var cage = StartFight<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        foreach (var (rolls, zoneCount, beamCount) in new[] { (4, 2, 2), (8, 2, 2), (10, 4, 4), (14, 0, 2) })
        {
            List<Vector3> zones = [];
            TestInput.WaitUntil(() =>
            {
                MoveHero(cage.startPos + Vector3.UnitX * 0.3f);
                TestGame.SetHealth(hero, 1e15f);
                if (cage.rollCounter == rolls - 1)
                    zones = Scene.FindAll<RectangularDangerZoneController>().ConvertAll(static zone => zone.Transform.Forward);
                return cage.beaming && cage.rollCounter >= rolls;
            }, 10);
            var beams = cage.activeBeams.ConvertAll(static beam => (beam.End.Position - beam.Start.Position).Unit());
            Assert.Equal((rolls, zoneCount, beamCount), (cage.rollCounter, zones.Count, beams.Count));
            Assert.All(zones, zone => Assert.Contains(beams, beam => Vector3.Dot(zone, beam) > 0.99f));
        }
    }

    /// <summary>The hero couldn't reach the boss outside the arena, and could never complete the rift.</summary>
    [Fact]
    public void Walls_do_not_push_the_Cage_out_of_its_arena()
    {
        var cage = StartFight<EnemyBossTheCage>(EnemyType.BossTheCage, "TheCage");
        var wall = cage.startPos + cage.Transform.Forward * 10;
        Templates.Get("RiftEdge")!.Instantiate(wall, cage.Transform.Rotation);
        MoveHero(wall - cage.Transform.Forward * 2);
        float maxOffset = 0;
        // The Cage rolls 5 units at a time. Its distance from the start must stay a multiple of that.
        cage.OnRollComplete += () =>
            maxOffset = MathF.Max(maxOffset, MathF.Abs(MathF.IEEERemainder(Vector3.Distance(cage.Transform.Position, cage.startPos), 5)));
        TestInput.WaitUntil(() => cage.rollCounter == 4, 5);
        Assert.Equal(0, maxOffset, 0.1f);
    }

    /// <summary>Behind the wall of the arena is an abyss, where the hero couldn't reach the dragon.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Dragon_neither_dashes_nor_lands_outside_its_arena(bool isLanding)
    {
        TestGame.Reset();
        Scene.AddNow("TowerTest");
        TestInput.Step();
        hero = ST.GameplayManager.player;
        Scene.FindFirst<TowerGround>()!.Enter(1);
        TestInput.Wait(0.5);
        ST.GameplayManager.UpdateGraph(isForced: true);
        var dragon = (EnemyBossElderDragon)ST.GameplayManager.bossTowerController.currentBoss!;
        dragon.Transform.Position = dragon.rb!.Position = Vector3.UnitX * -24;
        MoveHero(default);
        dragon.InCombat(hero, alsopullCloseEnemies: false);
        dragon.StopAllRoutines();

        if (isLanding)
        {
            MoveHero(Vector3.UnitX * -31.5f);
            hero.Transform.Rotation = Rotations.Look(-Vector3.UnitX);
            dragon.PerformCrush();
        }
        else
        {
            dragon.PerformDeepBreath();
            // The dragon turns toward the hero.
            MoveHero(Vector3.UnitX * -30);
        }
        TestInput.Wait(4);

        Assert.InRange(dragon.Transform.Position.Length(), 0, 32);
    }

    /// <summary>Exactly one rock differs from the others in the feature that they have in common.</summary>
    [Fact]
    public void Every_riddle_of_Thornvyr_has_exactly_one_answer()
    {
        Rng.Seed(1);
        foreach (int rocks in (int[])[4, 5])
            foreach (var feature in Enum.GetValues<EnemyBossThornvyr.CommonFeature>())
                for (int round = 0; round < 20; round++)
                {
                    var signs = new EnemyBossThornvyr.Signs(rocks, feature);
                    var drawn = Enumerable.Range(0, rocks).Select(i => signs.Next(i == 1)).ToList();
                    var shared = drawn.ConvertAll(sign => feature switch
                    {
                        EnemyBossThornvyr.CommonFeature.Symbol1 or EnemyBossThornvyr.CommonFeature.Symbol2 => sign.First,
                        EnemyBossThornvyr.CommonFeature.Filled or EnemyBossThornvyr.CommonFeature.Empty => sign.Filled,
                        _ => sign.Circled,
                    });
                    Assert.Equal(1, shared.Count(value => value == shared[1]));
                    foreach (var other in (List<bool>[])[drawn.ConvertAll(sign => sign.First), drawn.ConvertAll(sign => sign.Filled),
                        drawn.ConvertAll(sign => sign.Circled)])
                        Assert.True(other.SequenceEqual(shared) || other.Count(value => value) is var yes && yes >= rocks / 2 && rocks - yes >= rocks / 2);
                }
    }

    [Fact]
    public void Finding_the_odd_symbol_breaks_Thornvyrs_shield()
    {
        var thornvyr = StartFight<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        SetHealthShare(thornvyr, 0.69f);
        TestInput.Wait(0.1);
        Assert.True(thornvyr.isImmune && !thornvyr.CanBeTargeted);
        TestInput.WaitUntil(() => thornvyr.activeSymbolHolders.Count == 4, 12);
        int tried = 0;
        for (; !thornvyr.isStaggered; tried++)
        {
            MoveHero(thornvyr.Transform.Position);
            TestInput.Wait(0.1);
            MoveHero(thornvyr.activeRocks[tried].Transform.Position);
            TestInput.Wait(2.9);
            TestGame.SetHealth(hero, 1e10f);
        }
        Assert.InRange(tried, 1, 4);
        Assert.True(thornvyr is { isImmune: false, CanBeTargeted: true, activeRocks.Count: 0 });
        TestInput.Wait(7);
        Assert.False(thornvyr.isStaggered || thornvyr.shieldTriggered);
    }

    [Theory]
    [InlineData(4, false)]
    [InlineData(20, true)]
    public void Only_the_center_of_Thornvyrs_poison_is_safe(float distance, bool isDeadly)
    {
        var thornvyr = StartFight<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        SetHealthShare(thornvyr, 0.69f);
        TestInput.WaitUntil(() => thornvyr.activeMist.Alive(), 12);
        float maxDamage = 0;
        hero.OnGetHitProvidesDamage += damage => maxDamage = Math.Max(maxDamage, damage);
        for (int i = 0; i < 9 && thornvyr.activeMist.Alive(); i++)
        {
            MoveHero(thornvyr.activeMist.Transform.Position + new Vector3(0, 0, distance));
            TestInput.Wait(1);
        }
        Assert.Equal(isDeadly, maxDamage > 1e8f);
    }

    /// <summary>After the hero has revived, the fight continues without the riddle.</summary>
    [Fact]
    public void Thornvyrs_riddle_ends_if_the_hero_dies()
    {
        var thornvyr = StartFight<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        SetHealthShare(thornvyr, 0.69f);
        TestInput.WaitUntil(() => thornvyr.activeSymbolHolders.Count == 4, 12);
        hero.OnDeath.Raise();
        TestInput.Wait(5);
        Assert.True(thornvyr is { shieldTriggered: false, isImmune: false, shieldLevel: 1, activeRocks.Count: 0, activeObjectsTiedToBoss.Count: 0 });
        hero.OnRevive.Raise();
        TestInput.Wait(2.5);
        Assert.NotEmpty(thornvyr.activeObjectsTiedToBoss);
        Assert.False(thornvyr.shieldTriggered);
    }

    [Fact]
    public void Thornvyr_stops_walking_if_the_hero_dies_before_the_riddle()
    {
        var thornvyr = StartFight<EnemyBossThornvyr>(EnemyType.BossThornvyr, "Thornvyr");
        ST.GameplayManager.gameMode = GameMode.BossTower;
        MoveHero(thornvyr.birthPosition + new Vector3(0, 0, 14));
        TestInput.Wait(6);
        SetHealthShare(thornvyr, 0.69f);
        TestInput.Wait(0.5);
        Assert.Equal((true, false, "Walk"), (thornvyr.shieldTriggered, thornvyr.shieldActive, thornvyr.animator.GetCurrentAnim()));
        hero.Die();
        TestInput.Wait(1);
        Assert.Equal("Idle", thornvyr.animator.GetCurrentAnim());
    }

    [Fact]
    public void Two_ballistas_break_Wargoths_shield()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        TestInput.Wait(0.1);
        SetHealthShare(wargoth, 0.6f);
        TestInput.WaitUntil(() => wargoth.voidShieldTriggered, 6);
        Assert.True(wargoth.isImmune);
        TestInput.Wait(1.5);
        Assert.Equal(4, wargoth.ballistaTriggerers.Count);
        FireBallista(0);
        TestInput.Wait(0.6);
        Assert.True(wargoth is { isImmune: true, isStaggered: false, voidShieldCurrentShootCount: 1 });
        FireBallista(1);
        TestInput.Wait(0.6);
        Assert.True(wargoth is { isImmune: false, isStaggered: true, ballistaTriggerers.Count: 0 });

        void FireBallista(int index)
        {
            // The hero stands at the edge of the ring on the ground, and his first attempt is interrupted.
            MoveHero(wargoth.ballistaTriggerers[index].Transform.Position + Vector3.UnitX * 2.2f);
            TestInput.Wait(0.5);
            ST.UIManager.CancelRadialProgress();
            TestInput.Wait(1.4);
        }
    }

    [Fact]
    public void Wargoth_continues_to_fight_if_his_second_shield_is_due_right_after_the_first()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        TestInput.Wait(0.1);
        wargoth.TurnBerserk();
        SetHealthShare(wargoth, 0.4f);
        TestInput.WaitUntil(() => wargoth.isImmune, 20);
        wargoth.VoidShieldBroken();
        SetHealthShare(wargoth, 0.3f);
        TestInput.WaitUntil(() => wargoth.performingAttack, 7);
        Assert.Equal((false, 2), (wargoth.isImmune, wargoth.voidShieldCurrentLevel));
    }

    [Fact]
    public void Each_of_Wargoths_ballistas_collapses_only_once()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        wargoth.TriggerVoidShield();
        TestInput.Wait(1.5);
        var ballistas = wargoth.ballistaTriggerers.ToArray();
        float[] collapsed = new float[ballistas.Length];
        wargoth.BallistaShoot(ballistas[0]);
        TestInput.Wait(0.8);
        wargoth.BallistaShoot(ballistas[1]);
        for (double end = Time.Now + 3; Time.Now < end; TestInput.Wait(0.05))
            for (int i = 0; i < ballistas.Length; i++)
                if (ballistas[i].Alive() && ballistas[i].GetInChildren<Animator>()!.CurrentState() is { Name: "Death", NormalizedTime: var progress })
                {
                    Assert.True(progress >= collapsed[i], $"Ballista {i}: {progress} after {collapsed[i]}");
                    collapsed[i] = progress;
                }
        Assert.All(collapsed, progress => Assert.InRange(progress, 0.9f, 1));
    }

    /// <summary>In the labyrinth, the hero can leave while the ballistas are still appearing.</summary>
    [Fact]
    public void Wargoth_that_ends_the_fight_leaves_no_ballistas()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        wargoth.TriggerVoidShield();
        TestInput.Wait(0.3);
        wargoth.ResetBoss(dead: false);
        TestInput.Wait(3);
        Assert.Empty(Scene.FindAll<WargothBallistaReferences>());
    }

    /// <summary>In a rift, Wargoth may stand near the edge of his island.</summary>
    [Fact]
    public void Wargoths_ballistas_appear_where_the_hero_can_reach_them()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        var edge = SceneObject.Create("Edge");
        edge.Layer = Layer.Obstacle;
        edge.Transform.Position = wargoth.Transform.Position + wargoth.Transform.Forward * 17;
        edge.Transform.Rotation = wargoth.Transform.Rotation;
        edge.Add<BoxCollider>().Size = new(60, 8, 22);
        TestInput.Wait(0.1);
        PathService.Active!.Scan();
        wargoth.TriggerVoidShield();
        TestInput.Wait(1.5);
        Assert.Equal(4, wargoth.ballistaTriggerers.Count);
        Assert.All(wargoth.ballistaTriggerers, ballista =>
        {
            var position = ballista.Transform.Position;
            Assert.True(Vector3.Distance(position.Flat(), PathService.Active!.Nearest(position)!.Position.Flat()) < 1.5f, $"{position}");
            Assert.All(wargoth.ballistaTriggerers, other =>
                Assert.True(ReferenceEquals(other, ballista) || Vector3.Distance(position, other.Transform.Position) > 5));
        });
    }

    [Fact]
    public void Wargoths_rocks_land_on_the_ground_even_if_he_faces_an_abyss()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        wargoth.Transform.SetPose(wargoth.birthPosition + Vector3.UnitX * 25, Rotations.Look(Vector3.UnitX));
        var positions = new Vector3[15];
        int total = positions.Length, voidRocks = 3, holyRocks = 1;
        wargoth.DetermineRockTypes(ref total, ref voidRocks, ref holyRocks, positions);
        Assert.All(positions, position => Assert.True(Physics.RayCast(position + Vector3.UnitY, -Vector3.UnitY, 3), $"There is no ground at {position}."));
    }

    [Fact]
    public void Wargoths_shield_explodes_if_it_is_not_broken()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        TestInput.Wait(0.1);
        SetHealthShare(wargoth, 0.6f);
        TestInput.WaitUntil(() => wargoth.voidShieldTriggered, 6);
        float maxDamage = 0;
        hero.OnGetHitProvidesDamage += damage => maxDamage = Math.Max(maxDamage, damage);
        TestInput.Wait(10.2);
        Assert.True(maxDamage < 1e8f);
        TestInput.Wait(0.8);
        Assert.True(maxDamage > 1e8f, $"{maxDamage}");
        Assert.False(wargoth.isImmune || wargoth.isStaggered);
        // The falling rocks must not leave danger zones behind.
        wargoth.activeEngageRoutine!.Stop();
        TestInput.Wait(7);
        Assert.DoesNotContain(wargoth.dangerZones, static zone => zone.Alive());
    }

    /// <summary>He throws the rocks after 0.75 seconds.</summary>
    [Theory]
    [InlineData(0.4, 0)]
    [InlineData(0.8, 5)]
    public void Only_rocks_that_are_already_falling_keep_their_danger_zones_when_Wargoth_turns_berserk(double seconds, int expected)
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        wargoth.OnAttackStopped("");
        wargoth.PerformRampage();
        TestInput.Wait(seconds);
        wargoth.TurnBerserk();
        TestInput.Wait(0.1);
        Assert.Equal(expected, Scene.FindAll<WarningMark>().Count);
    }

    [Fact]
    public void Wargoths_shockwave_disappears_although_he_is_staggered()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        wargoth.OnAttackStopped("");
        wargoth.PerformShockwave(EnemyBossWargoth.Direction.Left);
        TestInput.WaitUntil(() => wargoth.activeTriggerers.Count > 0);
        wargoth.ForcedStagger();
        TestInput.Wait(2.5);
        Assert.DoesNotContain(wargoth.activeTriggerers, static wave => wave.Alive());
    }

    [Fact]
    public void Bonus_of_holy_rocks_does_not_stack()
    {
        var wargoth = StartFight<EnemyBossWargoth>(EnemyType.BossWargoth, "Wargoth");
        float before = hero.stats.GetActualStatCapped(Stat.CriticalDamage);
        var position = wargoth.Transform.Position + new Vector3(0, 0, 14);
        MoveHero(position);
        wargoth.CreateHolyRock(position + Vector3.UnitX * 3);
        wargoth.CreateHolyRock(position - Vector3.UnitX * 3);
        TestInput.Wait(0.6);
        Assert.Equal(before + 100, hero.stats.GetActualStatCapped(Stat.CriticalDamage));
        MoveHero(position + Vector3.UnitX * 4);
        TestInput.Wait(0.1);
        Assert.Equal(before + 100, hero.stats.GetActualStatCapped(Stat.CriticalDamage));
        MoveHero(position + Vector3.UnitX * 12);
        TestInput.Wait(0.1);
        Assert.Equal(before, hero.stats.GetActualStatCapped(Stat.CriticalDamage));
    }

    private static void SetHealthShare(EnemyBoss boss, float share) => boss.stats.SetStat(Stat.CurrentHp, boss.stats.GetActualStatCapped(Stat.MaxHp) * share);

    [Theory]
    [InlineData(null, true, 7500, 0)]
    [InlineData(false, true, 7500, 0)]
    [InlineData(true, false, 0, 10)]
    public void Zozivodas_stomp_raises_its_shield_unless_a_burning_crate_is_near(bool? isCrateBurning, bool isShieldUp, float armor, float moreDamage)
    {
        var zozivoda = StartZozivodaFight();
        float normalArmor = zozivoda.stats.GetActualStatCapped(Stat.Armor);
        zozivoda.PerformStomp();
        TestInput.Wait(2.1);
        Assert.True(zozivoda.isShieldActive);
        if (isCrateBurning is { } isBurning)
        {
            AddCrate(zozivoda, zozivoda.Transform.Position + new Vector3(8, 0, 0), isBurning);
            zozivoda.PerformStomp();
            TestInput.Wait(2.1);
            Assert.Empty(zozivoda.boxes);
        }
        Assert.Equal(
            (isShieldUp, normalArmor + armor, moreDamage),
            (zozivoda.isShieldActive, zozivoda.stats.GetActualStatCapped(Stat.Armor), zozivoda.stats.GetActualStatCapped(Stat.IncreasedDamageTaken)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_an_extinguished_crate_protects_from_Zozivodas_explosion(bool isCrateBurning)
    {
        var zozivoda = StartZozivodaFight();
        MoveHero(zozivoda.birthPosition + new Vector3(14, 0, 0));
        AddCrate(zozivoda, zozivoda.birthPosition + new Vector3(8, 0, 0), isCrateBurning);
        AddCrate(zozivoda, zozivoda.birthPosition + new Vector3(-8, 0, 0), isBurning: false);
        float maxDamage = 0;
        hero.OnGetHitProvidesDamage += damage => maxDamage = Math.Max(maxDamage, damage);
        zozivoda.PerformExplosion();
        TestInput.WaitUntil(() => !zozivoda.performingExplosion, 8);
        Assert.Equal(isCrateBurning, maxDamage > 1e8f);
        Assert.Empty(zozivoda.boxes);
        TestInput.Wait(1.6);
        Assert.Equal(4, zozivoda.boxes.Count);
        Assert.DoesNotContain(zozivoda.dangerZones, static zone => zone.Alive());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Zozivodas_explosion_always_leaves_an_extinguished_crate_as_cover(bool isOneLeft)
    {
        var zozivoda = StartZozivodaFight();
        MoveHero(zozivoda.birthPosition + new Vector3(14, 0, 0));
        if (isOneLeft)
            AddCrate(zozivoda, zozivoda.birthPosition + new Vector3(0, 0, 8), isBurning: true);
        float maxDamage = 0;
        hero.OnGetHitProvidesDamage += damage => maxDamage = Math.Max(maxDamage, damage);
        zozivoda.PerformExplosion();
        TestInput.WaitUntil(() => zozivoda.boxes.Exists(static box => !box.isBurning), 6);
        TestInput.Wait(1);
        var cover = Assert.Single(zozivoda.boxes).Transform.Position;
        MoveHero(cover + (cover - zozivoda.Transform.Position).Flat().Unit() * 2);
        TestInput.WaitUntil(() => !zozivoda.performingExplosion, 8);
        Assert.InRange(maxDamage, 0, 1e8f);
    }

    [Fact]
    public void Zozivoda_does_not_explode_until_the_hero_has_been_revived()
    {
        var zozivoda = StartZozivodaFight();
        ST.GameplayManager.gameMode = GameMode.BossTower;
        MoveHero(zozivoda.birthPosition + new Vector3(0, 0, 14));
        TestInput.Wait(3);
        zozivoda.PerformExplosion();
        TestInput.Wait(0.2);
        AssertFeetDoNotSlide(zozivoda);
        hero.Die();
        TestInput.Wait(5);
        Assert.Equal("Idle", zozivoda.animator.GetCurrentAnim());
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        TestInput.Wait(1);
        Assert.Equal("Attack01", zozivoda.animator.GetCurrentAnim());
    }

    [Theory]
    [InlineData(true, true, "extinguished")]
    [InlineData(false, false, "burning")]
    [InlineData(false, true, "destroyed")]
    public void Wind_extinguishes_crates_and_fire_lights_or_destroys_them(bool isWind, bool isBurning, string expected)
    {
        var zozivoda = StartZozivodaFight();
        var box = AddCrate(zozivoda, zozivoda.Transform.Position + zozivoda.Transform.Forward * 10, isBurning);
        MoveHero(zozivoda.Transform.Position + zozivoda.Transform.Forward * 16);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        if (isWind)
            zozivoda.PerformGustOfWind();
        else
            zozivoda.PerformBeam();
        TestInput.Wait(2.2);
        Assert.Equal((expected, 1), (!box.Alive() ? "destroyed" : box.isBurning ? "burning" : "extinguished", hits));
    }

    [Theory]
    [InlineData(-1.5f, 1)]
    [InlineData(3.2f, 0)]
    public void Zozivodas_fire_burns_only_inside_its_danger_zones(float forward, int expectedHits)
    {
        var zozivoda = StartZozivodaFight();
        zozivoda.isBerserk = true;
        MoveHero(zozivoda.Transform.Position + zozivoda.Transform.Forward * 16);
        zozivoda.PerformBeam();
        TestInput.Wait(1.9);
        MoveHero(zozivoda.Transform.Position + zozivoda.Transform.Right * 12 + zozivoda.Transform.Forward * forward);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        TestInput.Wait(0.3);
        Assert.Equal(expectedHits, hits);
    }

    [Fact]
    public void Glacirons_falling_ice_has_a_danger_zone_until_it_lands()
    {
        var boss = StartFight<EnemyBossGlaciron>(EnemyType.BossGlaciron, "Glaciron");
        boss.ForceCancelAllActions();
        MoveHero(boss.Transform.Position + boss.Transform.Right * 9);
        hero.stats.SetStat(Stat.Dodge, 0);
        bool isHit = false, isMarked = false;
        hero.OnGetHit += _ => isHit = true;
        boss.IceFall();
        TestInput.WaitUntil(() =>
        {
            if (!isHit)
                isMarked = Scene.FindFirst<WarningMark>() is not null;
            return isHit;
        }, 4);
        Assert.True(isMarked);
    }

    /// <summary>The hero stands outside the danger zone of the boss's attack, but too close to a crate that it makes explode.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 0)]
    [InlineData(false, 3.4f)]
    public void Crates_that_are_about_to_explode_have_a_danger_zone(bool byStomp, float offset)
    {
        var zozivoda = StartZozivodaFight();
        var crate = zozivoda.Transform.Position + zozivoda.Transform.Forward * 8 + zozivoda.Transform.Right * offset;
        // A corner of the crate points at the strip that the boss is about to hit.
        AddCrate(zozivoda, crate, isBurning: true).Transform.Rotation = zozivoda.Transform.Rotation * Rotations.Yaw(45);
        MoveHero(zozivoda.Transform.Position + zozivoda.Transform.Forward * 16);
        if (byStomp)
            zozivoda.PerformStomp();
        else
            zozivoda.PerformBeam();
        TestInput.Wait(1.8);
        MoveHero(crate + zozivoda.Transform.Right * 3.2f);
        hero.stats.SetStat(Stat.Dodge, 0);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        TestInput.Wait(0.15);
        Assert.Contains(
            Scene.FindAll<WarningMark>(), zone => Vector3.Distance(zone.Transform.Position, hero.Transform.Position) < zone.Transform.Scale.X / 2);
        TestInput.Wait(0.2);
        Assert.Equal(1, hits);
    }

    [Fact]
    public void Only_bombs_kicked_by_the_hero_hurt_Jack()
    {
        var jack = StartFight<EnemyBossJackOBone>(EnemyType.BossJackOBane, "JackOBane");
        TestInput.WaitUntil(() => jack.ready, 6);
        jack.ForceCancelAllActions();
        jack.SpawnBombs(1, 0);
        TestInput.Wait(0.1);
        var bomb = Scene.FindAll<JackOBomb>()[0];
        jack.OnBombTouched(jack, bomb);
        Assert.Equal((100, 0), (jack.CurrentHealthPercent, jack.currentStagger));
        // The hero kicks the bomb from the side that faces away from Jack, so that it flies straight at him.
        var direction = (jack.Transform.Position - bomb.Transform.Position).Flat().Unit();
        MoveHero(bomb.Transform.Position - direction * 0.5f);
        TestInput.WaitUntil(() => !bomb.Alive(), 2);
        Assert.Equal(97.5f, jack.CurrentHealthPercent, 1);
        Assert.InRange(jack.currentStagger, 0.2f, 0.25f);
    }

    [Fact]
    public void Bomb_that_is_not_kicked_hits_the_hero()
    {
        var jack = StartFight<EnemyBossJackOBone>(EnemyType.BossJackOBane, "JackOBane");
        jack.ForceCancelAllActions();
        float lost = 0;
        hero.OnGetHitProvidesDamage += damage => lost += damage;
        jack.SpawnBombs(1, 0);
        TestInput.Wait(12);
        Assert.Equal(0.15f, lost / hero.stats.GetActualStatCapped(Stat.MaxHp), 3);
    }

    [Fact]
    public void Jacks_bombs_disappear_with_him_when_his_season_ends()
    {
        var jack = StartFight<EnemyBossJackOBone>(EnemyType.BossJackOBane, "JackOBane");
        TestInput.WaitUntil(() => jack.ready, 6);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        var enabler = SceneObject.Create("Season").Add<SeasonalEnabler>();
        (enabler.eventType, enabler.targetObject) = (SeasonalEventType.Halloween, jack.Transform.Parent!.Object);
        ZavikTimeManager.ServerTime = new(2026, 11, 10);
        TestInput.Wait(0.1);
        Assert.False(jack.Object.ActiveInHierarchy);
        Assert.Empty(Scene.FindAll<JackOBomb>());
        TestInput.Wait(12);
        Assert.Equal(0, hits);
    }

    /// <summary>Starts the fight against Zozivoda, with all actions canceled and no crates.</summary>
    private EnemyBossZozivoda StartZozivodaFight()
    {
        var zozivoda = StartFight<EnemyBossZozivoda>(EnemyType.BossZozivoda, "Zozivoda");
        zozivoda.ForceCancelAllActions();
        zozivoda.ClearBoxes();
        return zozivoda;
    }

    private static ZozivodaBox AddCrate(EnemyBossZozivoda zozivoda, Vector3 position, bool isBurning)
    {
        var box = zozivoda.boxPrefab.Instantiate(position, Quaternion.Identity);
        if (!isBurning)
            box.DisableBurnEffect();
        zozivoda.boxes.Add(box);
        return box;
    }

    private void MoveHero(Vector3 position) => hero.Transform.Position = hero.rb!.Position = position;

    private T StartFight<T>(EnemyType type, string arena) where T : EnemyBoss
    {
        var boss = (T)TestGame.EnterArena(type, arena);
        hero = ST.GameplayManager.player;
        TestGame.SetHealth(hero, 1e10f);
        TestInput.Wait(2);
        boss.InCombat(hero, alsopullCloseEnemies: false);
        return boss;
    }
}
