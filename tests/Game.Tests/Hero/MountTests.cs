using System.Numerics;

namespace Game.Tests;

public class MountTests
{
    private readonly PlayerController hero = HeroGround.Enter();

    private static PlayerMountController Mounts => ST.GameplayManager.playerMountController;

    private static PlayerMountData SavedMounts => ST.SaveManager.playerProgressData.mountData;

    private float this[Stat stat] => hero.stats.GetUnCappedStat(stat);

    private static void Unlock(MountType mount, ItemRank rank = ItemRank.Epic, int level = 1) => SavedMounts.UnlockMount(mount, level, rank);

    private void Ride(MountType mount)
    {
        Unlock(mount);
        Mounts.MountUp(mount);
        TestInput.Wait(0.2);
    }

    [Fact]
    public void Mounted_hero_is_faster_until_he_dismounts()
    {
        hero.MountUp(MountType.Goat).Forget();
        Assert.False(hero.isMountActive);
        Assert.Null(SavedMounts.lastMountType);

        float speed = this[Stat.MovementSpeed];
        Ride(MountType.Goat);
        Assert.True(hero.isUsingMountAnimations);
        Assert.Same(hero.activeMountInstance!.GetSaddle(), hero.bodyTransform.Parent);
        Assert.Equal("MountSit", hero.animator.GetCurrentAnim());
        hero.ApplyMountMovementSpeedBonus(true, 90);
        Assert.Equal(speed + 50, this[Stat.MovementSpeed], 0.6f);

        HeroGround.Steer(new(0, 1));
        TestInput.Wait(0.3);
        Assert.Equal("Running", hero.activeMountInstance.GetAnimator().GetCurrentAnim());
        Assert.NotEqual(1, hero.activeMountInstance.GetAnimator().animatorComponent!.GetFloat("MoveSpeed"));
        HeroGround.Steer(default);
        TestInput.Wait(0.2);

        var mount = hero.activeMountInstance;
        Mounts.Dismount();
        TestInput.Wait(0.2);
        Assert.False(mount.Alive());
        Assert.False(hero.isMountActive);
        Assert.Same(hero.Transform, hero.bodyTransform.Parent);
        Assert.Equal("Idle", hero.animator.GetCurrentAnim());
        Assert.Equal(speed, this[Stat.MovementSpeed], 0.6f);
    }

    [Fact]
    public void Hero_rides_past_a_resource_node_but_gathers_if_he_stops_there()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(ProfessionSettings.MiningTeachQuestId);
        var point = SceneObject.Create("Rock").Add<ProfessionInteractSpawnPoint>();
        point.Transform.Position = new(1.7f, 0, 8);
        point.uniqueId = "rock";
        point.isOneTimeUse = true;
        Ride(MountType.Goat);
        HeroGround.Steer(new(0, 1));
        TestInput.WaitUntil(() => hero.Transform.Position.Z > 7.5f);
        Assert.True(hero.isUsingMountAnimations);
        HeroGround.Steer(default);
        TestInput.Wait(0.2);
        Assert.True(ST.GameplayManager.professionController.PerformingAction);
        Assert.Equal("Idle", hero.animator.animatorComponent!.CurrentState().Name);
    }

    [Fact]
    public void Hero_who_mounted_while_running_can_run_on_foot_again()
    {
        HeroGround.Steer(new(0, 1));
        TestInput.Wait(0.3);
        Ride(MountType.Goat);
        HeroGround.Steer(default);
        TestInput.Wait(0.3);
        Mounts.Dismount();
        TestInput.Wait(0.3);
        HeroGround.Steer(new(0, 1));
        TestInput.Wait(0.3);
        Assert.Equal("Running", hero.animator.animatorComponent!.CurrentState().Name);
    }

    [Fact]
    public void Mount_that_finishes_loading_too_late_is_removed()
    {
        Unlock(MountType.Goat);
        Unlock(MountType.Whitemane);
        List<string> events = [];
        Mounts.OnMountUp += () => events.Add("up");
        Mounts.OnDismount += () => events.Add("off");
        Mounts.MountUp(MountType.Goat);
        Assert.False(hero.isUsingMountAnimations);
        Mounts.MountUp(MountType.Whitemane);
        TestInput.Wait(0.3);
        Assert.Equal(["up", "off", "up"], events);
        Assert.Equal(MountType.Whitemane, Assert.Single(Scene.FindAll<MountController>()).mountType);
        Assert.Equal(MountType.Whitemane, SavedMounts.lastMountType);

        Mounts.MountUp(MountType.Goat);
        Mounts.Dismount();
        TestInput.Wait(0.3);
        Assert.Empty(Scene.FindAll<MountController>());
        Assert.Same(hero.Transform, hero.bodyTransform.Parent);
    }

    [Fact]
    public void Mount_hidden_by_the_player_stays_hidden()
    {
        Ride(MountType.Goat);
        float ridingSpeed = this[Stat.MovementSpeed];
        hero.HideMountByChoice(true);
        hero.HideMount(false);
        Assert.True(hero.isMountHidden);
        Assert.Equal(ridingSpeed - 50, this[Stat.MovementSpeed], 0.6f);
        Assert.All(hero.activeMountInstance!.renderers, static r => Assert.False(r.Enabled));

        hero.HideMountByChoice(false);
        hero.HideMount(false);
        Assert.Equal(ridingSpeed, this[Stat.MovementSpeed], 0.6f);

        // The choice still applies after a restart.
        hero.HideMountByChoice(true);
        hero.Dismount();
        SavedMounts.lastMountType = MountType.Goat;
        Mounts.RideLastMount();
        TestInput.Wait(0.2);
        Assert.True(hero.isMountHidden && hero.isMountHiddenByChoice && SavedMounts.isMountHiddenByChoice);

        // Choosing a mount shows it again, also after the next restart.
        Mounts.MountUp(MountType.Goat);
        Assert.False(SavedMounts.isMountHiddenByChoice);
    }

    [Theory]
    [InlineData(-3, 2.6f, 24.5f, 0, 1, 4)]
    [InlineData(-3, 6, 27, -0.55f, 1, 9)]
    [InlineData(0, 0, -12, -1, 0, 8)]
    public void Mount_is_hidden_while_the_hero_climbs_slides_or_rides_a_cart(float x, float y, float z, float directionX, float directionZ, double maxSeconds)
    {
        Ride(MountType.Goat);
        hero.rb.Position = new(x, y, z);
        TestInput.Wait(0.1);
        HeroGround.Steer(new(directionX, directionZ));
        TestInput.WaitUntil(() => hero.isMountHidden, maxSeconds);
        Assert.Same(hero.Transform, hero.bodyTransform.Parent);
        TestInput.Wait(0.1);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, maxSeconds);
        HeroGround.Steer(default);
        TestInput.Wait(0.1);
        Assert.Equal("MountSit", hero.animator.GetCurrentAnim());
        Assert.Same(hero.activeMountInstance!.GetSaddle(), hero.bodyTransform.Parent);
    }

    /// <summary>For example because a boss appears.</summary>
    [Fact]
    public void Hero_sits_on_his_mount_after_a_ride_that_was_interrupted_at_its_start()
    {
        Ride(MountType.Goat);
        hero.rb.Position = new(-3, 6, 27);
        HeroGround.Steer(new(-0.55f, 1));
        TestInput.WaitUntil(() => hero.IsCarried, 4);
        TestInput.Wait(0.1);
        HeroGround.Steer(default);
        hero.SwitchState(hero.Standing);
        TestInput.Wait(0.5);
        Assert.Equal((true, Vector3.Zero), (hero.isUsingMountAnimations, hero.bodyTransform.LocalPosition));
    }

    [Fact]
    public void Hero_sits_on_his_mount_after_two_landings_in_quick_succession()
    {
        Ride(MountType.Goat);
        hero.Run(hero.HeroicLanding());
        TestInput.Wait(1.5);
        hero.Run(hero.HeroicLanding());
        TestInput.Wait(3);
        Assert.Equal((true, "MountSit"), (hero.isUsingMountAnimations, hero.animator.animatorComponent!.CurrentState().Name));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Mount_is_hidden_while_its_rider_is_dead(bool onWall)
    {
        Ride(MountType.Goat);
        if (onWall)
            Climb();
        hero.TakeDamage(1e6f);
        TestInput.WaitUntil(() => hero.isDead, 2);
        Assert.True(hero.isMountHidden);
        TestInput.Wait(1);
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, 8);
        TestInput.Wait(0.5);
        Assert.Equal("MountSit", hero.animator.animatorComponent!.CurrentState().Name);
    }

    [Theory]
    [InlineData(0, 0, -12, -1, 0, -18, 0, -16)]
    [InlineData(-3, 6, 27, -0.55f, 1, -2, 6, 28)]
    public void Mount_stays_hidden_during_a_ride_past_a_resource_node(
        float x, float y, float z, float directionX, float directionZ, float stoneX, float stoneY, float stoneZ)
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(100);
        ProfessionController.ProfessionData.anySkillLearnt = true;
        Ride(MountType.Goat);
        TestInput.Wait(1.1);
        var node = SceneObject.Create("Stone").Add<ProfessionInteractSpawnPoint>();
        node.Transform.Position = new(stoneX, stoneY, stoneZ);
        node.professionType = ProfessionType.Mining;
        node.uniqueId = "once";
        node.isOneTimeUse = true;
        node.oneTimeUseNodeType = ResourceNodeType.Stone;
        TestInput.Wait(0.3);
        hero.rb.Position = new(x, y, z);
        HeroGround.Steer(new(directionX, directionZ));
        TestInput.WaitUntil(() => hero.IsCarried, 2);
        TestInput.Wait(2);
        Assert.True(hero.IsCarried && hero.isMountHidden);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, 9);
        Assert.Equal("MountSit", hero.animator.GetCurrentAnim());
    }

    [Fact]
    public void Mount_that_reappears_in_water_swims()
    {
        Ride(MountType.Goat);
        hero.rb.Position = new(24, -2, -22);
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        hero.HideMount(true);
        hero.HideMount(false);
        Assert.Equal("Swim", hero.activeMountInstance!.GetAnimator().GetCurrentAnim());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Hero_keeps_swimming_without_his_mount(bool hidesMount)
    {
        hero.Give("IronScythe");
        hero.rb.Position = new(18, -2, -19);
        HeroGround.Steer(new(1, 0));
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        TestInput.Wait(0.3);
        Ride(MountType.Goat);
        if (hidesMount)
            hero.HideMountByChoice(true);
        else
            Mounts.Dismount();
        for (double end = Time.Now + 0.5; Time.Now < end; TestInput.Step())
            Assert.Equal(hero.Swimming, hero.currentState);
        Assert.Equal("Swim", hero.animator.animatorComponent!.CurrentState().Name);
    }

    private void Climb()
    {
        hero.rb.Position = new(-3, 2.6f, 24.5f);
        HeroGround.Steer(new(0, 1));
        TestInput.WaitUntil(() => hero.currentState == hero.Climbing, 2);
        HeroGround.Steer(default);
    }

    [Fact]
    public void Hero_who_changes_mounts_while_climbing_does_not_fall()
    {
        Ride(MountType.Goat);
        Climb();
        Ride(MountType.Whitemane);
        Assert.Equal((hero.Climbing, true), (hero.currentState, hero.isMountHidden));
        Assert.Equal("Climbing Up Wall", hero.animator.animatorComponent!.CurrentState().Name);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, 4);
        Assert.Equal(6, hero.Transform.Position.Y, 0.6f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    public void Hero_who_dismounts_in_the_air_neither_stops_nor_jumps_again(int steered)
    {
        Ride(MountType.Goat);
        hero.rb.Position = new(-3, 6.1f, 26);
        HeroGround.Steer(new(0, -1));
        TestInput.WaitUntil(() => hero.currentState == hero.Jumping, 2);
        HeroGround.Steer(new(0, steered));
        TestInput.Wait(0.2);
        float rising = hero.rb.Velocity.Y;
        Mounts.Dismount();
        TestInput.Wait(0.2);
        Assert.InRange(hero.rb.Velocity.Y, rising - 3, rising - 1);
        Assert.InRange(hero.rb.Velocity.Z, -10, -7);
        TestInput.WaitUntil(() => hero.isGrounded, 2);
        HeroGround.Steer(default);
        TestInput.Wait(1.2);
        Assert.Equal("Idle", hero.animator.animatorComponent!.CurrentState().Name);
    }

    [Fact]
    public void Hero_gets_a_bonus_for_the_ranks_and_levels_of_all_mounts()
    {
        float health = this[Stat.MaxHp], damage = this[Stat.AllDamage];
        Unlock(MountType.Goat, ItemRank.Common);
        TestInput.Wait(0.1);
        float firstBonus = this[Stat.MaxHp] - health;
        Assert.Equal(6.25f, firstBonus, 0.1f);
        SavedMounts.ProgressMountLevel(MountType.Goat, 5);
        Unlock(MountType.Whitemane, ItemRank.Rare);
        TestInput.Wait(0.1);
        Assert.Equal(6.25f * 2 + 6.25f, this[Stat.MaxHp] - health, 0.2f);
        Assert.Equal(damage, this[Stat.AllDamage]);
        Assert.True(Mounts.GetTotalMountPowerContribution() > 0);
        Mounts.RemoveStablesBonus();
        Mounts.RemoveStablesBonus();
        Assert.Equal(health, this[Stat.MaxHp], 0.2f);
    }

    [Fact]
    public void Hoverdose_converts_speed_to_overkill_only_at_its_highest_rank()
    {
        Unlock(MountType.Hoverdose, ItemRank.Celestial3);
        Mounts.MountUp(MountType.Hoverdose);
        TestInput.Wait(0.2);
        float overkill = this[Stat.Overkill];
        SavedMounts.ProgressMountRank(MountType.Hoverdose, ItemRank.Eternal);
        hero.stats.SetStat(Stat.MovementSpeed, 80);
        TestInput.Wait(0.2);
        Assert.Equal(overkill + 10, this[Stat.Overkill], 0.01f);
        Assert.Equal(75, this[Stat.MovementSpeedCapExceed]);
        Mounts.Dismount();
        TestInput.Wait(0.2);
        Assert.Equal((overkill, 0), (this[Stat.Overkill], this[Stat.MovementSpeedCapExceed]));
    }

    [Fact]
    public void Hero_runs_at_his_normal_pace_after_riding_Hoverdose()
    {
        Unlock(MountType.Hoverdose, ItemRank.Eternal);
        TestInput.Wait(0.1);
        float pace = Pace();
        Mounts.MountUp(MountType.Hoverdose);
        TestInput.Wait(0.2);
        Mounts.Dismount();
        TestInput.Wait(0.2);
        Assert.Equal(pace, Pace());

        float Pace() => hero.animator.animatorComponent!.GetFloat("MoveSpeed");
    }

    [Fact]
    public void Red_crab_hits_the_target_twice_per_second()
    {
        var enemy = TestGame.AddEnemy(hero.Transform.Position + new Vector3(0, 0, 5), 100_000);
        Unlock(MountType.RedCrab, ItemRank.Eternal);
        Mounts.MountUp(MountType.RedCrab);
        TestInput.Wait(0.2);
        var crab = hero.activeMountInstance!.Get<RedCrabController>()!;
        hero.targeter.Enabled = false;
        hero.targeter.activeTargets.Add(enemy);
        TestInput.Wait(0.3);
        Assert.True(crab.isActive);
        Assert.Equal(21, crab.lineRenderer.Points.Count);
        float before = enemy.HealthLost();
        TestInput.Wait(0.5);
        Assert.Equal(hero.GetDamage() * 18, enemy.HealthLost() - before, hero.GetDamage() * 9);
        hero.targeter.activeTargets.Clear();
        TestInput.Wait(0.1);
        Assert.False(crab.isActive || crab.lineRenderer.Object.Active);
    }

    /// <summary>A scythe grows during an attack. If mounting interrupts the attack, the scythe must still get its normal size back.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Weapon_is_held_normally_after_a_ride(bool hidesMount)
    {
        hero.Give("IronScythe");
        TestInput.Wait(0.3);
        var scythe = (QVScythe)hero.activeWeapons[0];
        scythe.OnAttackStart();
        Ride(MountType.Goat);
        if (hidesMount)
            hero.HideMountByChoice(true);
        else
            Mounts.Dismount();
        TestInput.Wait(0.5);
        Assert.Equal("Scythe_Idle", hero.animator.GetCurrentAnim());
        Assert.Equal(1, scythe.rendererComponent!.Transform.LocalScale.X);
    }
}
