using System.Numerics;

namespace Game.Tests;

public class MountTests
{
    private readonly PlayerController hero = HeroGround.Enter();

    private static PlayerMountController Stables => ST.GameplayManager.playerMountController;

    private static PlayerMountData Record => ST.SaveManager.playerProgressData.mountData;

    private float this[Stat stat] => hero.stats.GetUnCappedStat(stat);

    private static void Own(MountType mount, ItemRank rank = ItemRank.Epic, int level = 1) => Record.UnlockMount(mount, level, rank);

    private void Ride(MountType mount)
    {
        Own(mount);
        Stables.MountUp(mount);
        TestInput.Wait(0.2);
    }

    [Fact]
    public void The_hero_sits_in_the_saddle_rides_faster_and_gets_off_again()
    {
        hero.MountUp(MountType.Goat).Forget();
        Assert.False(hero.isMountActive);
        Assert.Null(Record.lastMountType);

        float speed = this[Stat.MovementSpeed];
        Ride(MountType.Goat);
        Assert.True(hero.isUsingMountAnimations);
        Assert.Same(hero.activeMountInstance!.GetSaddle(), hero.bodyTransform.Parent);
        Assert.Equal("MountSit", hero.animator.GetCurrentAnim());
        Assert.Equal(speed + 50, this[Stat.MovementSpeed], 0.6f);

        HeroGround.Steer(new(0, 1));
        TestInput.Wait(0.3);
        Assert.Equal("Running", hero.activeMountInstance.GetAnimator().GetCurrentAnim());
        HeroGround.Steer(default);
        TestInput.Wait(0.2);

        var mount = hero.activeMountInstance;
        Stables.Dismount();
        TestInput.Wait(0.2);
        Assert.False(mount.Alive());
        Assert.False(hero.isMountActive);
        Assert.Same(hero.Transform, hero.bodyTransform.Parent);
        Assert.Equal("Idle", hero.animator.GetCurrentAnim());
        Assert.Equal(speed, this[Stat.MovementSpeed], 0.6f);
    }

    [Fact]
    public void Who_rides_past_a_rock_stays_in_the_saddle_and_who_stops_there_works()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(ProfessionSettings.MiningTeachQuestId);
        var point = SceneObject.Create("Rock").Add<ProfessionInteractSpawnPoint>();
        point.Transform.Position = new(1.7f, 0, 8);
        (point.uniqueId, point.isOneTimeUse) = ("rock", true);
        Ride(MountType.Goat);
        HeroGround.Steer(new(0, 1));
        TestInput.WaitUntil(() => hero.Transform.Position.Z > 7.5f);
        Assert.True(hero.isUsingMountAnimations);
        HeroGround.Steer(default);
        TestInput.Wait(0.2);
        Assert.True(ST.GameplayManager.professionController.PerformingAction);
    }

    [Fact]
    public void A_mount_that_comes_too_late_goes_again()
    {
        Own(MountType.Goat);
        Own(MountType.Whitemane);
        List<string> told = [];
        Stables.OnMountUp += () => told.Add("up");
        Stables.OnDismount += () => told.Add("off");
        Stables.MountUp(MountType.Goat);
        Assert.False(hero.isUsingMountAnimations);
        Stables.MountUp(MountType.Whitemane);
        TestInput.Wait(0.3);
        Assert.Equal(["up", "off", "up"], told);
        Assert.Equal(MountType.Whitemane, Assert.Single(Scene.FindAll<MountController>()).mountType);
        Assert.Equal(MountType.Whitemane, Record.lastMountType);

        Stables.MountUp(MountType.Goat);
        Stables.Dismount();
        TestInput.Wait(0.3);
        Assert.Empty(Scene.FindAll<MountController>());
        Assert.Same(hero.Transform, hero.bodyTransform.Parent);
    }

    [Fact]
    public void A_mount_that_the_player_has_put_away_stays_away()
    {
        Ride(MountType.Goat);
        float riding = this[Stat.MovementSpeed];
        hero.HideMountByChoice(true);
        hero.HideMount(false);
        Assert.True(hero.isMountHidden);
        Assert.Equal(riding - 50, this[Stat.MovementSpeed], 0.6f);
        Assert.All(hero.activeMountInstance!.renderers, static r => Assert.False(r.Enabled));

        hero.HideMountByChoice(false);
        hero.HideMount(false);
        Assert.Equal(riding, this[Stat.MovementSpeed], 0.6f);

        // The next session begins as this one has ended.
        hero.HideMountByChoice(true);
        hero.Dismount();
        Record.lastMountType = MountType.Goat;
        Stables.RideLastMount();
        TestInput.Wait(0.2);
        Assert.True(hero.isMountHidden && hero.isMountHiddenByChoice && Record.isMountHiddenByChoice);

        // Whoever mounts anew wants to ride, then too.
        Stables.MountUp(MountType.Goat);
        Assert.False(Record.isMountHiddenByChoice);
    }

    [Theory]
    [InlineData(-3, 2.6f, 24.5f, 0, 1, 4)]
    [InlineData(-3, 6, 27, -0.55f, 1, 9)]
    [InlineData(0, 0, -12, -1, 0, 8)]
    public void No_mount_climbs_slides_or_takes_the_cart_but_it_waits_at_the_end(float x, float y, float z, float wayX, float wayZ, double longest)
    {
        Ride(MountType.Goat);
        hero.rb.Position = new(x, y, z);
        TestInput.Wait(0.1);
        HeroGround.Steer(new(wayX, wayZ));
        TestInput.WaitUntil(() => hero.isMountHidden, longest);
        Assert.Same(hero.Transform, hero.bodyTransform.Parent);
        TestInput.Wait(0.1);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, longest);
        HeroGround.Steer(default);
        TestInput.Wait(0.1);
        Assert.Equal("MountSit", hero.animator.GetCurrentAnim());
        Assert.Same(hero.activeMountInstance!.GetSaddle(), hero.bodyTransform.Parent);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_fallen_rider_lies_on_the_ground_and_rides_on_when_he_is_revived(bool onWall)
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
    public void Stones_beside_a_rail_or_a_rope_do_not_call_the_mount(
        float x, float y, float z, float wayX, float wayZ, float stoneX, float stoneY, float stoneZ)
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(100);
        ProfessionController.ProfessionData.anySkillLearnt = true;
        Ride(MountType.Goat);
        TestInput.Wait(1.1);
        var place = SceneObject.Create("Stone").Add<ProfessionInteractSpawnPoint>();
        place.Transform.Position = new(stoneX, stoneY, stoneZ);
        (place.professionType, place.uniqueId, place.isOneTimeUse, place.oneTimeUseNodeType) = (ProfessionType.Mining, "once", true, ResourceNodeType.Stone);
        TestInput.Wait(0.3);
        hero.rb.Position = new(x, y, z);
        HeroGround.Steer(new(wayX, wayZ));
        TestInput.WaitUntil(() => hero.IsCarried, 2);
        TestInput.Wait(2);
        Assert.True(hero.IsCarried && hero.isMountHidden);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, 9);
        Assert.Equal("MountSit", hero.animator.GetCurrentAnim());
    }

    [Fact]
    public void A_mount_that_comes_back_in_the_water_swims()
    {
        Ride(MountType.Goat);
        hero.rb.Position = new(24, -2, -22);
        TestInput.WaitUntil(() => hero.currentState == hero.Swimming, 1);
        hero.HideMount(true);
        hero.HideMount(false);
        Assert.Equal("Swim", hero.activeMountInstance!.GetAnimator().GetCurrentAnim());
    }

    private void Climb()
    {
        hero.rb.Position = new(-3, 2.6f, 24.5f);
        HeroGround.Steer(new(0, 1));
        TestInput.WaitUntil(() => hero.currentState == hero.Climbing, 2);
        HeroGround.Steer(default);
    }

    [Fact]
    public void Who_changes_his_mount_on_a_wall_does_not_fall()
    {
        Ride(MountType.Goat);
        Climb();
        Ride(MountType.Whitemane);
        Assert.Equal((hero.Climbing, true), (hero.currentState, hero.isMountHidden));
        Assert.Equal("Climbing Up Wall", hero.animator.animatorComponent!.CurrentState().Name);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations, 4);
        Assert.Equal(6, hero.Transform.Position.Y, 0.6f);
    }

    [Fact]
    public void The_stables_give_what_the_ranks_and_levels_of_all_mounts_are_worth()
    {
        float health = this[Stat.MaxHp], damage = this[Stat.AllDamage];
        Own(MountType.Goat, ItemRank.Common);
        TestInput.Wait(0.1);
        float first = this[Stat.MaxHp] - health;
        Assert.Equal(6.25f, first, 0.1f);
        Record.ProgressMountLevel(MountType.Goat, 5);
        Own(MountType.Whitemane, ItemRank.Rare);
        TestInput.Wait(0.1);
        Assert.Equal(6.25f * 2 + 6.25f, this[Stat.MaxHp] - health, 0.2f);
        Assert.Equal(damage, this[Stat.AllDamage]);
        Assert.True(Stables.GetTotalMountPowerContribution() > 0);
        Stables.RemoveStablesBonus();
        Stables.RemoveStablesBonus();
        Assert.Equal(health, this[Stat.MaxHp], 0.2f);
    }

    [Fact]
    public void Hoverdose_turns_speed_into_overkill_at_its_highest_rank_only()
    {
        Own(MountType.Hoverdose, ItemRank.Celestial3);
        Stables.MountUp(MountType.Hoverdose);
        TestInput.Wait(0.2);
        float overkill = this[Stat.Overkill];
        Record.ProgressMountRank(MountType.Hoverdose, ItemRank.Eternal);
        hero.stats.SetStat(Stat.MovementSpeed, 80);
        TestInput.Wait(0.2);
        Assert.Equal(overkill + 10, this[Stat.Overkill], 0.01f);
        Assert.Equal(75, this[Stat.MovementSpeedCapExceed]);
        Stables.Dismount();
        TestInput.Wait(0.2);
        Assert.Equal((overkill, 0), (this[Stat.Overkill], this[Stat.MovementSpeedCapExceed]));
    }

    [Fact]
    public void The_crabs_jet_strikes_the_target_twice_a_second()
    {
        var enemy = Playing.AddEnemy(hero.Transform.Position + new Vector3(0, 0, 5), 100_000);
        Own(MountType.RedCrab, ItemRank.Eternal);
        Stables.MountUp(MountType.RedCrab);
        TestInput.Wait(0.2);
        var crab = hero.activeMountInstance!.Get<RedCrabController>()!;
        hero.targeter.Enabled = false;
        hero.targeter.activeTargets.Add(enemy);
        TestInput.Wait(0.3);
        Assert.True(crab.isActive);
        Assert.Equal(21, crab.lineRenderer.Points.Count);
        float before = enemy.Lost();
        TestInput.Wait(0.5);
        Assert.Equal(hero.GetDamage() * 18, enemy.Lost() - before, hero.GetDamage() * 9);
        hero.targeter.activeTargets.Clear();
        TestInput.Wait(0.1);
        Assert.False(crab.isActive || crab.lineRenderer.Object.Active);
    }

    /// <summary>A scythe grows in the middle of a blow, and the ride may cut that short.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_ride_he_holds_his_weapon_as_before(bool byChoice)
    {
        hero.Give("IronScythe");
        TestInput.Wait(0.3);
        var scythe = (QVScythe)hero.activeWeapons[0];
        scythe.OnAttackStart();
        Ride(MountType.Goat);
        if (byChoice)
            hero.HideMountByChoice(true);
        else
            Stables.Dismount();
        TestInput.Wait(0.5);
        Assert.Equal("Scythe_Idle", hero.animator.GetCurrentAnim());
        Assert.Equal(1, scythe.rendererComponent!.Transform.LocalScale.X);
    }
}
