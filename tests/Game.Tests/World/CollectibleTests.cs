using System.Numerics;

namespace Game.Tests;

public class CollectibleTests
{
    private static readonly DateTime morning = new(2026, 3, 1, 9, 0, 0);
    private readonly PlayerController hero = ArmedHero.Create();

    public CollectibleTests()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        TestGame.AddWorld();
        ZavikTimeManager.ServerTime = morning;
    }

    private static TreasureChestGroundPickUpController AddChest(string key = "TreasureChestGroundPickUp", string id = "w1_chest_001", bool isSummoned = false)
    {
        var chest = Templates.Get(key)!.Instantiate(new Vector3(30, 0, 0)).Get<TreasureChestGroundPickUpController>()!;
        chest.uniqueID = id;
        chest.summonedChest = isSummoned;
        TestInput.Wait(0.1);
        return chest;
    }

    private static void AdvanceServerTime(double seconds)
    {
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddSeconds(seconds);
        GameLoop.Step(0.01);
    }

    [Fact]
    public void Chest_keeps_its_cooldown_after_a_restart()
    {
        int opened = 0;
        ST.GameplayManager.OnTreasureChestOpened += _ => opened++;
        var chest = AddChest();
        chest.PickedUp();
        chest.PickedUp();
        Assert.Equal(1, opened);
        Assert.Equal(new PoiStatus(isDepleted: true, 300, ""), chest.GetPoiStatus());
        chest.Object.DestroyNow();

        AdvanceServerTime(175);
        chest = AddChest();
        Assert.True(chest.onCooldown);
        Assert.Equal("02:05", chest.cooldownText.Text);
        chest.Object.DestroyNow();

        AdvanceServerTime(125);
        chest = AddChest();
        Assert.False(chest.onCooldown);
        chest.PickedUp();
        Assert.Equal(2, opened);
    }

    [Fact]
    public void Opened_chest_stays_visible_for_a_moment_and_is_closed_when_it_returns()
    {
        var chest = AddChest();
        chest.PickedUp();
        TestInput.Wait(0.9);
        Assert.True(chest.hideOnCooldown.Active);
        TestInput.Wait(1);
        Assert.False(chest.hideOnCooldown.Active);
        AdvanceServerTime(300);
        TestInput.Wait(1.5);
        Assert.True(chest.hideOnCooldown.Active);
        Assert.Equal("Idle", chest._animator!.animatorComponent!.CurrentState().Name);
    }

    [Theory]
    [InlineData(WorldTreasureType.Common, "11:59:59", "12:04:59")]
    [InlineData(WorldTreasureType.Epic, "11:59:59", "12:00:00")]
    [InlineData(WorldTreasureType.Epic, "12:00:00", "1.00:00:00")]
    [InlineData(WorldTreasureType.Legendary, "08:00:00", "1.00:00:00")]
    [InlineData(WorldTreasureType.Mythic, "23:59:00", "1.00:00:00")]
    public void Common_chests_return_after_five_minutes_and_better_ones_at_fixed_times(WorldTreasureType type, string now, string expected)
    {
        ZavikTimeManager.ServerTime = morning.Date + TimeSpan.Parse(now);
        Assert.Equal(morning.Date + TimeSpan.Parse(expected), TreasureChestConstants.GetNextResetTime(type));
    }

    [Fact]
    public void Daily_limit_applies_only_to_common_chests()
    {
        AddChest().PickedUp();
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.WorldTreasureChestOpen));
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.WorldTreasureChestOpen, 3000);
        var common = AddChest(id: "w1_chest_002");
        common.PickedUp();
        Assert.False(common.pickedUp);
        var epic = AddChest("TreasureChestGroundPickUpEpic", "w1_chest_003");
        epic.PickedUp();
        Assert.True(epic.onCooldown);
    }

    [Fact]
    public void Summoned_chest_disappears_after_it_has_been_opened()
    {
        bool isOpen = false;
        var chest = AddChest(isSummoned: true);
        chest.lootDropDisabled = true;
        chest.onOpenAction = () => isOpen = true;
        chest.PickedUp();
        TestInput.Wait(2);
        Assert.True(isOpen);
        Assert.False(chest.Alive());
        Assert.Empty(ST.SaveManager.playerWorldData.TreasureChestCooldown);
    }

    private static WorldPickUpObjectController AddPickUp(string kind, string id = "w1_key_001")
    {
        var pickUp = SceneObject.Create("Find").Add<WorldPickUpObjectController>();
        pickUp.uniqueID = id;
        pickUp.OnStartMethodName = $"On{kind}Start";
        pickUp.OnPickUpMethodName = $"On{kind}PickUp";
        TestInput.Wait(0.1);
        return pickUp;
    }

    [Fact]
    public void Unique_items_in_the_world_can_be_picked_up_only_once()
    {
        ST.GameplayManager.globalCallController.Call("OnNobodyKnows", AddPickUp("ClimbingGear"));
        Take(AddPickUp("ClimbingGear"));
        Assert.True(ST.SaveManager.playerWorldData.climbUnlocked);
        Take(AddPickUp("SecretKey"));
        Take(AddPickUp("SecretKey", "w1_key_002"));
        Take(AddPickUp("BrokenRelic"));
        Assert.Equal(1, ST.CurrencyManager.GetAmount(CurrencyType.BrokenRelic));
        TestInput.Wait(1);

        Assert.False(AddPickUp("ClimbingGear").Alive());
        Assert.False(AddPickUp("SecretKey").Alive());
        Assert.True(AddPickUp("SecretKey", "w1_key_003").Alive());
        Assert.False(AddPickUp("BrokenRelic").Alive());

        void Take(WorldPickUpObjectController pickUp)
        {
            ST.GameplayManager.globalCallController.Call(pickUp.OnPickUpMethodName, pickUp);
            Assert.True(pickUp.picked);
            ST.GameplayManager.globalCallController.Call(pickUp.OnPickUpMethodName, pickUp);
        }
    }
}
