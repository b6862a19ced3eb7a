namespace Game.Tests;

public class StablesTests
{
    private readonly PlayerController hero = HeroGround.Enter();

    private static PlayerMountData Record => ST.SaveManager.playerProgressData.mountData;

    private static StablesPanelController Open()
    {
        ST.UIManager.OpenStablesPanel();
        TestInput.WaitUntil(static () => Scene.FindFirst<StablesPanelController>() is { mountContainers.Count: > 0 });
        TestInput.Wait(1);
        return Scene.FindFirst<StablesPanelController>()!;
    }

    [Fact]
    public void The_ridden_mount_rises_for_gold_and_beast_souls()
    {
        Record.UnlockMount(MountType.Goat, 10, ItemRank.Epic);
        ST.CurrencyManager.SetAmount(CurrencyType.Gold, 162_500, true);
        ST.CurrencyManager.SetAmount(CurrencyType.BeastSoul, 20, true);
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
        Assert.Equal((11, 0), (Record.GetMountData(MountType.Goat)!.level.Value, ST.CurrencyManager.GetAmount(CurrencyType.Gold)));
        Assert.False(panel.levelUpButton.button.Interactable);

        TestInput.Click(panel.rankUpButton.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].Object);
        TestInput.Wait(0.6);
        Assert.Equal((ItemRank.Ascended, 0), (Record.GetMountData(MountType.Goat)!.rank.Value, ST.CurrencyManager.GetAmount(CurrencyType.BeastSoul)));
    }

    [Fact]
    public void Gold_announces_no_level_after_the_last()
    {
        Record.UnlockMount(MountType.Goat, GameProgressConfig.MountSettings.maxMountLevel - 1, ItemRank.Epic);
        ST.CurrencyManager.SetAmount(CurrencyType.Gold, 10_000_000, true);
        ST.CurrencyManager.SetAmount(CurrencyType.BeastSoul, 0, true);
        Assert.True(Record.AnyMountUpgradeAvailable());
        Record.ProgressMountLevel(MountType.Goat, 1);
        Assert.False(Record.AnyMountUpgradeAvailable());
    }

    [Fact]
    public void A_second_voucher_of_a_mount_stays_with_its_owner()
    {
        var store = SceneObject.Create("Store").Add<ZavikIAPManager>();
        Assert.True(store.ConsumablePurchaseMount(MountType.Goat));
        Assert.False(store.ConsumablePurchaseMount(MountType.Goat));
    }

    [Fact]
    public void A_locked_mount_is_shown_until_the_next_change()
    {
        Record.UnlockMount(MountType.Whitemane, 1, ItemRank.Common);
        ST.GameplayManager.playerMountController.MountUp(MountType.Whitemane);
        var panel = Open();
        Assert.Equal(MountType.Whitemane, panel.mountController!.mountType);
        // Of the others the strongest stands first.
        Assert.Equal([MountType.Whitemane, MountType.ImperialWyrm, MountType.Goat], panel.mountContainers.Take(3).Select(static card => card.MountType));
        TestInput.Click(panel.mountContainers[1].previewButton.Object);
        TestInput.Wait(0.6);
        Assert.Equal(MountType.ImperialWyrm, panel.mountController!.mountType);
        Assert.False(panel.levelUpButton.Object.Active);
        Record.ProgressMountLevel(MountType.Whitemane, 1);
        TestInput.Wait(0.3);
        Assert.Equal(MountType.Whitemane, panel.mountController!.mountType);

        TestInput.Click(panel.closeButton!.Object);
        TestInput.Wait(0.3);
        // The hero's own stays.
        Assert.Same(hero.activeMountInstance, Assert.Single(Scene.FindAll<MountController>()));
        Assert.False(ST.UIManager.PlayerDisabledByUiExternal);
    }
}
