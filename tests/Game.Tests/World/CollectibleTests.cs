using System.Numerics;

namespace Game.Tests;

public class CollectibleTests
{
    private static readonly DateTime morning = new(2026, 3, 1, 9, 0, 0);
    private readonly PlayerController hero = Armed.Hero();

    public CollectibleTests()
    {
        ST.GameplayManager.activeWorldLevel = 1;
        var world = SceneObject.Create("World");
        world.Add<WorldManager>().world = world.Transform;
        ZavikTimeManager.ServerTime = morning;
    }

    private static TreasureChestGroundPickUpController AddChest(string key = "TreasureChestGroundPickUp", string id = "w1_chest_001", bool isSummoned = false)
    {
        var chest = Templates.Get(key)!.Instantiate(new Vector3(30, 0, 0)).Get<TreasureChestGroundPickUpController>()!;
        (chest.uniqueID, chest.summonedChest) = (id, isSummoned);
        Playing.Run(0.1);
        return chest;
    }

    private static void Sleep(double seconds)
    {
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddSeconds(seconds);
        GameLoop.Step(0.01);
    }

    [Fact]
    public void A_chest_stays_closed_until_its_time_also_after_a_restart()
    {
        int opened = 0;
        ST.GameplayManager.OnTreasureChestOpened += _ => opened++;
        var chest = AddChest();
        chest.PickedUp();
        chest.PickedUp();
        Assert.Equal(1, opened);
        Assert.Equal(new PoiStatus(true, 300, ""), chest.GetPoiStatus());
        chest.Object.DestroyNow();

        Sleep(175);
        chest = AddChest();
        Assert.True(chest.onCooldown);
        Assert.Equal("02:05", chest.cooldownText.Text);
        chest.Object.DestroyNow();

        Sleep(125);
        chest = AddChest();
        Assert.False(chest.onCooldown);
        chest.PickedUp();
        Assert.Equal(2, opened);
    }

    [Theory]
    [InlineData(WorldTreasureType.Common, "11:59:59", "12:04:59")]
    [InlineData(WorldTreasureType.Epic, "11:59:59", "12:00:00")]
    [InlineData(WorldTreasureType.Epic, "12:00:00", "1.00:00:00")]
    [InlineData(WorldTreasureType.Legendary, "08:00:00", "1.00:00:00")]
    [InlineData(WorldTreasureType.Mythic, "23:59:00", "1.00:00:00")]
    public void Better_chests_come_back_at_fixed_hours(WorldTreasureType type, string now, string expected)
    {
        ZavikTimeManager.ServerTime = morning.Date + TimeSpan.Parse(now);
        Assert.Equal(morning.Date + TimeSpan.Parse(expected), TreasureChestConstants.GetNextResetTime(type));
    }

    [Fact]
    public void The_day_has_a_limit_for_common_chests_only()
    {
        AddChest().PickedUp();
        ST.SaveManager.playerProgressData.SetUsedLimit(LimitedUseageContent.WorldTreasureChestOpen, 3000);
        var common = AddChest(id: "w1_chest_002");
        common.PickedUp();
        Assert.False(common.pickedUp);
        var epic = AddChest("TreasureChestGroundPickUpEpic", "w1_chest_003");
        epic.PickedUp();
        Assert.True(epic.onCooldown);
    }

    [Fact]
    public void A_summoned_chest_is_gone_once_it_is_open()
    {
        bool isOpen = false;
        var chest = AddChest(isSummoned: true);
        (chest.lootDropDisabled, chest.onOpenAction) = (true, () => isOpen = true);
        chest.PickedUp();
        Playing.Run(2);
        Assert.True(isOpen);
        Assert.False(chest.Alive());
        Assert.Empty(ST.SaveManager.playerWorldData.TreasureChestCooldown);
    }

    private static WorldPickUpObjectController AddFind(string kind, string id = "w1_key_001")
    {
        var find = SceneObject.Create("Find").Add<WorldPickUpObjectController>();
        (find.uniqueID, find.OnStartMethodName, find.OnPickUpMethodName) = (id, $"On{kind}Start", $"On{kind}PickUp");
        Playing.Run(0.1);
        return find;
    }

    [Fact]
    public void Finds_are_taken_once()
    {
        ST.GameplayManager.globalCallController.Call("OnNobodyKnows", AddFind("ClimbingGear"));
        Take(AddFind("ClimbingGear"));
        Assert.True(ST.SaveManager.playerWorldData.climbUnlocked);
        Take(AddFind("SecretKey"));
        Take(AddFind("SecretKey", "w1_key_002"));
        Take(AddFind("BrokenRelic"));
        Assert.Equal(1, ST.CurrencyManager.GetAmount(CurrencyType.BrokenRelic));
        Playing.Run(1);

        Assert.False(AddFind("ClimbingGear").Alive());
        Assert.False(AddFind("SecretKey").Alive());
        Assert.True(AddFind("SecretKey", "w1_key_003").Alive());
        Assert.False(AddFind("BrokenRelic").Alive());

        void Take(WorldPickUpObjectController find)
        {
            ST.GameplayManager.globalCallController.Call(find.OnPickUpMethodName, find);
            Assert.True(find.picked);
            ST.GameplayManager.globalCallController.Call(find.OnPickUpMethodName, find);
        }
    }
}
