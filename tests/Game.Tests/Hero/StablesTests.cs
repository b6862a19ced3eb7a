namespace Game.Tests;

public class StablesTests
{
    private readonly PlayerController hero = HeroGround.Enter();

    private static PlayerMountData SavedMounts => ST.SaveManager.playerProgressData.mountData;

    private static StablesPanelController Open()
    {
        ST.UIManager.OpenStablesPanel();
        TestInput.WaitUntil(static () => Scene.FindFirst<StablesPanelController>() is { mountContainers.Count: > 0 });
        TestInput.Wait(1);
        return Scene.FindFirst<StablesPanelController>()!;
    }

    [Fact]
    public void Active_mount_can_be_upgraded_with_gold_and_beast_souls()
    {
        SavedMounts.UnlockMount(MountType.Goat, 10, ItemRank.Epic);
        ST.CurrencyManager.SetAmount(CurrencyType.Gold, 162_500, triggerEvent: true);
        ST.CurrencyManager.SetAmount(CurrencyType.BeastSoul, 20, triggerEvent: true);
        var panel = Open();
        Assert.True(panel.selectAMountText.Object.Active);
        Assert.False(panel.levelUpButton.Object.Active || panel.rankUpButton.Object.Active);

        Assert.Equal(MountType.Goat, panel.mountContainers[0].MountType);
        TestInput.Click(panel.mountContainers[0].interactButton.Object);
        TestInput.Wait(0.6);
        Assert.True(hero.isUsingMountAnimations);
        Assert.Equal(MountType.Goat, panel.viewingMount);

        TestInput.Click(panel.levelUpButton.Object);
        TestInput.Wait(0.6);
        Assert.Equal((11, 0), (SavedMounts.GetMountData(MountType.Goat)!.level.Value, ST.CurrencyManager.GetAmount(CurrencyType.Gold)));
        Assert.False(panel.levelUpButton.button.Interactable);

        TestInput.Click(panel.rankUpButton.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].Object);
        TestInput.Wait(0.6);
        Assert.Equal((ItemRank.Ascended, 0), (SavedMounts.GetMountData(MountType.Goat)!.rank.Value, ST.CurrencyManager.GetAmount(CurrencyType.BeastSoul)));
    }

    [Fact]
    public void Upgrade_is_offered_as_soon_as_the_hero_has_enough_gold()
    {
        SavedMounts.UnlockMount(MountType.Goat, 10, ItemRank.Epic);
        ST.GameplayManager.playerMountController.MountUp(MountType.Goat);
        ST.CurrencyManager.SetAmount(CurrencyType.Gold, 162_499, triggerEvent: true);
        var drop = ST.GameplayManager.SpawnCurrency(CurrencyType.Gold, 1, hero.Transform.Position);
        var panel = Open();
        // Loot that the hero hasn't picked up flies to him after some time.
        Assert.True(drop.SendToHero());
        TestInput.WaitUntil(static () => ST.CurrencyManager.GetAmount(CurrencyType.Gold) == 162_500);
        TestInput.Wait(0.1);
        Assert.True(panel.levelUpButton.button.Interactable);
    }

    [Fact]
    public void No_mount_upgrade_is_available_at_the_maximum_level()
    {
        SavedMounts.UnlockMount(MountType.Goat, GameProgressConfig.MountSettings.maxMountLevel - 1, ItemRank.Epic);
        ST.CurrencyManager.SetAmount(CurrencyType.Gold, 10_000_000, triggerEvent: true);
        ST.CurrencyManager.SetAmount(CurrencyType.BeastSoul, 0, triggerEvent: true);
        Assert.True(SavedMounts.AnyMountUpgradeAvailable());
        SavedMounts.ProgressMountLevel(MountType.Goat, 1);
        Assert.False(SavedMounts.AnyMountUpgradeAvailable());
    }

    [Fact]
    public void Second_purchase_of_the_same_mount_is_not_consumed()
    {
        var store = SceneObject.Create("Store").Add<ZavikIAPManager>();
        Assert.True(store.ConsumablePurchaseMount(MountType.Goat));
        Assert.False(store.ConsumablePurchaseMount(MountType.Goat));
    }

    [Theory]
    [InlineData("2026-05-13", "Hoverdose Goat ImperialWyrm")]
    [InlineData("2026-06-20", "RedCrab Hoverdose Goat")]
    public void New_mounts_of_the_current_event_come_first_and_then_those_of_past_events(string date, string expected)
    {
        ZavikTimeManager.ServerTime = DateTime.Parse(date);
        SavedMounts.UnlockMount(MountType.Goat, 1, ItemRank.Common);
        SavedMounts.UnlockMount(MountType.Hoverdose, 1, ItemRank.Common);
        Assert.Equal(expected, string.Join(' ', Open().mountContainers.Take(3).Select(static card => card.MountType)));
    }

    [Fact]
    public void Preview_of_a_locked_mount_ends_when_a_mount_is_upgraded()
    {
        SavedMounts.UnlockMount(MountType.Whitemane, 1, ItemRank.Common);
        ST.GameplayManager.playerMountController.MountUp(MountType.Whitemane);
        var panel = Open();
        Assert.Equal(MountType.Whitemane, panel.mountController!.mountType);
        // The locked mounts follow, strongest first.
        Assert.Equal([MountType.Whitemane, MountType.ImperialWyrm, MountType.Goat], panel.mountContainers.Take(3).Select(static card => card.MountType));
        TestInput.Click(panel.mountContainers[1].previewButton.Object);
        TestInput.Wait(0.6);
        Assert.Equal(MountType.ImperialWyrm, panel.mountController!.mountType);
        Assert.False(panel.levelUpButton.Object.Active);
        SavedMounts.ProgressMountLevel(MountType.Whitemane, 1);
        TestInput.Wait(0.3);
        Assert.Equal(MountType.Whitemane, panel.mountController!.mountType);

        TestInput.Click(panel.closeButton!.Object);
        TestInput.Wait(0.3);
        // Only the hero's own mount remains.
        Assert.Same(hero.activeMountInstance, Assert.Single(Scene.FindAll<MountController>()));
        Assert.False(ST.UIManager.PlayerDisabledByUiExternal);
    }
}
