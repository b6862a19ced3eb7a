using static Game.Tests.WindowHelper;

namespace Game.Tests;

/// <summary>Tests the shop with clicks: free goods, prices, and that every purchase is delivered exactly once.</summary>
public sealed class ShopTests : IDisposable
{
    private readonly OnlineGame online = new();
    private readonly PlayerController hero;
    private readonly ShopTab shop;

    public ShopTests()
    {
        online.SignIn();
        hero = ArmedHero.Create();
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.GameplayManager.gameInitialized = true;
        var store = ST.GameplayManager.Object.Add<ZavikIAPManager>();
        store.Run(store.TryStart());
        ST.UIManager.ShopTab = shop = Templates.Get("ShopTab")!.Instantiate(ST.UIManager.MainCanvasRect3D).Get<ShopTab>()!;
        online.RunUntil(() => !shop.blockerLoading.Active);
    }

    private static PlayerShopData Data => ST.SaveManager.playerAccountData.shopData;

    public void Dispose() => online.Dispose();

    [Theory]
    [InlineData(14, ShopTabType.Treasures, false)]
    [InlineData(15, ShopTabType.Treasures, true)]
    [InlineData(24, ShopTabType.Mounts, false)]
    [InlineData(40, ShopTabType.Weapons, true)]
    public void Tabs_are_unlocked_by_hero_level(int level, ShopTabType page, bool isOpen) =>
        Assert.Equal(isOpen, level >= ShopTab.UnlockLevel(page));

    [Fact]
    public void Bundle_for_the_heros_level_comes_first()
    {
        var bundles = shop.Object.GetAllInChildren<ShopBundleContainerIAP>(includeInactive: true);
        Assert.Equal(bundles.Min(LevelDifference), LevelDifference(bundles[0]));

        static int LevelDifference(ShopBundleContainerIAP bundle) => Math.Abs(ST.GameplayManager.playerLevelController.playerLevel - bundle.ItemLevel);
    }

    [Fact]
    public void Daily_good_is_free_first_and_then_sold_once()
    {
        Assert.Equal(8, Data.shopDailyGoods.dailyGoods.Count);
        Assert.Equal(ZavikTimeManager.ServerTime.Date.AddDays(1), Data.shopDailyGoods.expireDate);
        var good = Data.shopDailyGoods.dailyGoods[0];
        var tile = shop.dailyGoodsGrid.Object.GetAllInChildren<ShopItemContainer>(includeInactive: true)[0];
        Assert.Equal((CurrencyType.Gold, 3), (good.rewardCurrencyType, good.freeClaimLeft.Value));
        for (int i = 0; i < 3; i++)
            good.Take();
        Assert.Equal((0, 1, 3L * good.rewardAmount), (good.freeClaimLeft.Value, good.canBeBoughtLeft.Value, AmountOf(CurrencyType.Gold)));
        SetAmount(CurrencyType.Gold, 0);
        tile.SetUpShopItem(good);
        SetAmount(CurrencyType.Gem, good.costAmount);
        shop.SwitchTab(ShopTabType.DailyGoods);
        TestInput.Wait(1);
        // If the good is sold out before the player confirms, it costs nothing.
        TestInput.Click(tile.button.Object);
        good.isClaimed = true;
        ClickPopUpButton(1);
        Assert.Equal(good.costAmount, AmountOf(CurrencyType.Gem));
        TestInput.Wait(1);
        good.isClaimed = false;
        SaveManager.options.confirmationOnGemSpend = false;
        TestInput.Click(tile.button.Object);
        Assert.Equal((0, (long)good.rewardAmount.Value, true), (AmountOf(CurrencyType.Gem), AmountOf(CurrencyType.Gold), good.isClaimed.Value));
        Assert.False(tile.button.Object.Active);

        // The next day brings new goods.
        Data.shopDailyGoods.expireDate = ZavikTimeManager.ServerTime;
        TestInput.Wait(0.2);
        Assert.DoesNotContain(good, Data.shopDailyGoods.dailyGoods);
    }

    [Fact]
    public void Gold_pack_contains_the_promised_extra()
    {
        SetAmount(CurrencyType.Gem, 1_000_000);
        SaveManager.options.confirmationOnGemSpend = false;
        shop.SwitchTab(ShopTabType.Gold);
        TestInput.Wait(1);
        TestInput.Click(shop.goldOffers[1].button.Object);
        Assert.Equal(("+5%", 525_000), (shop.goldOffers[1].dealText.Text, AmountOf(CurrencyType.Gold)));
    }

    /// <summary>Simulates a year. Each pack and free chest has its own period, and the daily goods change every day.</summary>
    [Fact]
    public void Limited_offers_are_renewed_once_per_period()
    {
        var packs = Engine.Data.All<ExtraShop>().SelectMany(static extra => extra.extraShopPackItems)
            .Where(static pack => pack is { isLimited: true, isResetting: true }).ToList();
        var progress = ST.SaveManager.playerProgressData;
        Dictionary<object, int> taken = [];
        shop.SwitchTab(ShopTabType.Treasures);
        DateTime goodsUntil = default;
        for (DateTime day = new(2029, 1, 1, 9, 0, 0); day.Year == 2029; day = day.AddHours(12))
        {
            ZavikTimeManager.ServerTime = day;
            TestInput.Wait(0.1);
            foreach (var pack in packs.Where(static pack => ExtraShopController.GetRemaining(pack) > 0))
            {
                progress.SetUsedLimit(pack.limitType, pack.limit);
                Count(pack);
            }
            foreach (var chest in new[] { ShopTreasureChestType.Rare, ShopTreasureChestType.Legendary })
                if (Data.treasureChestHistory.GetFreeChestsLeft(chest) is > 0 and var free)
                {
                    Data.treasureChestHistory.IncreaseCount(chest, free, countTowardsReset: true);
                    Count(chest);
                }
            if (Data.shopDailyGoods.expireDate == goodsUntil)
                continue;
            goodsUntil = Data.shopDailyGoods.expireDate;
            Count("goods");
        }
        Assert.All(packs, pack => Assert.Equal(
            pack.limitResetType switch { ResetType.IntervalInDailyMidnight => 365, ResetType.IntervalInWeeklyMidnight => 53, _ => 12 }, taken[pack]));
        Assert.Equal((365, 365, 53), (taken["goods"], taken[ShopTreasureChestType.Rare], taken[ShopTreasureChestType.Legendary]));

        void Count(object what) => taken[what] = taken.GetValueOrDefault(what) + 1;
    }

    [Theory]
    [InlineData(StorageExpansionType.Inventory, 0, 750)]
    [InlineData(StorageExpansionType.Inventory, 5, 24_000)]
    [InlineData(StorageExpansionType.Stash, 6, 30_000)]
    [InlineData(StorageExpansionType.Loadout, 4, 24_000)]
    public void Storage_expansion_rises_in_price_with_each_purchase(StorageExpansionType type, int bought, int price)
    {
        var data = Data.storageExpansionData;
        data.inventorySlotExpansionCount = data.stashSlotExpansionCount = data.loadoutSlotExpansionCount = bought;
        Assert.Equal(price, ShopItemStorageExpansion.GetOffer(type).Price);
        shop.StorageExpansionBought(type);
        Assert.Equal(bought + 1, ShopItemStorageExpansion.GetOffer(type).Count);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(10)]
    public void Each_chest_gives_an_item_and_every_fortieth_one_the_best_rank(int count)
    {
        Data.treasureChestHistory.IncreaseCount(ShopTreasureChestType.Legendary, 40 - count, countTowardsReset: false);
        int before = hero.inventory.inventory.Count;
        ST.UIManager.OpenShopTreasureChest(ShopTreasureChestType.Legendary, count, countTowardsReset: false, isIncreaseAmount: true);
        TestInput.WaitUntil(() => Scene.FindFirst<ShopTreasureChestInterface>().Alive());
        TestInput.Wait(1.5);
        TestInput.Click("TapArea");
        Assert.Equal(40, Data.treasureChestHistory.GetTotalChestsOpened(ShopTreasureChestType.Legendary));
        Assert.Equal(before + count, hero.inventory.inventory.Count);
        Assert.Equal(ItemRank.Divine, hero.inventory.inventory[^1].itemGrade.Value);
        Assert.True(AmountOf(CurrencyType.Gold) >= 50_000 * count);
    }

    [Fact]
    public void Chests_left_unopened_by_a_killed_game_can_be_opened_later()
    {
        int before = hero.inventory.inventory.Count;
        Data.treasureChestHistory.closed = new(ShopTreasureChestType.Epic, 2, countTowardsReset: false);
        shop.Object.Active = false;
        shop.Object.Active = true;
        TestInput.WaitUntil(() => Scene.FindFirst<ShopTreasureChestInterface>().Alive());
        TestInput.Wait(1);
        TestInput.Click("TapArea");
        Assert.Equal(before + 2, hero.inventory.inventory.Count);
        Assert.Null(Data.treasureChestHistory.closed);
    }

    [Fact]
    public void Free_chest_opened_after_midnight_does_not_use_up_the_next_one()
    {
        var before = ZavikTimeManager.ServerTime;
        TakeChest(isFree: true);
        Assert.Equal(0, Data.treasureChestHistory.GetFreeChestsLeft(ShopTreasureChestType.Epic));
        ZavikTimeManager.ServerTime = before.AddDays(1);
        TestInput.Wait(0.1);
        Scene.FindFirst<ShopTreasureChestInterface>()!.OpenChest();
        ZavikTimeManager.ServerTime = before;
        Assert.Equal(1, Data.treasureChestHistory.GetFreeChestsLeft(ShopTreasureChestType.Epic));
    }

    [Fact]
    public void Bought_chest_that_is_upgraded_keeps_its_guaranteed_rank()
    {
        var chests = GameProgressConfig.ShopSettings.ShopTreasureChest.itemChests;
        var epic = chests[ShopTreasureChestType.Epic];
        var legendary = chests[ShopTreasureChestType.Legendary];
        // Make sure that the chest is upgraded, and that the upgraded chest would otherwise contain an item below the guaranteed rank.
        chests[ShopTreasureChestType.Epic] = epic with { upgradeChance = 1 };
        chests[ShopTreasureChestType.Legendary] = legendary with { itemPossibilities = new() { [ItemRank.Epic] = 1 } };
        try
        {
            Data.treasureChestHistory.IncreaseCount(ShopTreasureChestType.Epic, 39, countTowardsReset: false);
            var chest = TakeChest(isFree: false);
            chest.ProcessTap();
            chest.OpenChest();
        }
        finally
        {
            chests[ShopTreasureChestType.Epic] = epic;
            chests[ShopTreasureChestType.Legendary] = legendary;
        }
        Assert.Equal(ItemRank.RadiantEpic, hero.inventory.inventory[^1].itemGrade.Value);
        Assert.Equal(1, Data.treasureChestHistory.GetFreeChestsLeft(ShopTreasureChestType.Epic));
    }

    [Fact]
    public void Owned_products_are_no_longer_for_sale()
    {
        string[] products = ["costume_panda", "mount_voidtusk", "growth_fund", "monthly_premium", "cpet_lumie", "gempack_1500"];
        Assert.Equal(products, ForSale());
        foreach (string product in products)
        {
            ZavikIAPManager.PerformPurchase(product, result: null);
            online.Run(0.2);
        }
        Assert.Equal(["cpet_lumie", "gempack_1500"], ForSale());

        IEnumerable<string> ForSale() => products.Where(product => shop.Object.GetAllInChildren<ShopItemContainerIAP>(includeInactive: true)
            .Single(tile => tile.iapId == product).button.button.Interactable);
    }

    [Theory]
    [InlineData(24, false)]
    [InlineData(25, true)]
    public void Free_chest_can_be_opened_from_its_level_on(int level, bool isOpen)
    {
        ST.GameplayManager.playerLevelController.playerLevel = level;
        Assert.Equal(isOpen, OpenChests().buttonBuyOneTime.button.Interactable);
    }

    /// <summary>Opens the page with the chests. Returns the tile of the epic one.</summary>
    private ShopItemContainerTreasureChest OpenChests()
    {
        shop.SwitchTab(ShopTabType.Treasures);
        TestInput.Wait(0.1);
        return shop.Object.GetAllInChildren<ShopItemContainerTreasureChest>(includeInactive: true)
            .Single(static tile => tile.assignedChestType == ShopTreasureChestType.Epic);
    }

    private ShopTreasureChestInterface TakeChest(bool isFree)
    {
        OpenChests().RewardChest(1, isFree);
        TestInput.WaitUntil(() => Scene.FindFirst<ShopTreasureChestInterface>().Alive());
        TestInput.Wait(1);
        return Scene.FindFirst<ShopTreasureChestInterface>()!;
    }

    [Theory]
    [InlineData(50, 1)] // Doesn't see the toggle, which another player on this device has turned on.
    [InlineData(51, 0)]
    public void Chest_items_are_salvaged_only_if_the_player_can_see_the_toggle(int level, int items)
    {
        ST.GameplayManager.playerLevelController.playerLevel = level;
        SaveManager.options.autoSalvageTreasureChests = true;
        int before = hero.inventory.inventory.Count;
        TakeChest(isFree: true).OpenChest();
        Assert.Equal(before + items, hero.inventory.inventory.Count);
    }

    [Fact]
    public void Chest_is_not_opened_by_clicks_on_the_promotion_in_front_of_it()
    {
        ST.UIManager.OpenShopTreasureChest(ShopTreasureChestType.Legendary, 1, countTowardsReset: false, isIncreaseAmount: true);
        TestInput.WaitUntil(() => Scene.FindFirst<ShopTreasureChestInterface>().Alive());
        TestInput.Wait(1);
        ZavikAdsManager.isShowingNoAdsPromo = true;
        TestInput.Click("TapArea");
        Assert.Equal(0, Data.treasureChestHistory.GetTotalChestsOpened(ShopTreasureChestType.Legendary));
        ZavikAdsManager.isShowingNoAdsPromo = false;
        // Escape opens the chest, because the window can't be closed before that.
        TestInput.Tap(Key.Escape);
        Assert.Equal(1, Data.treasureChestHistory.GetTotalChestsOpened(ShopTreasureChestType.Legendary));
    }

    [Theory]
    [InlineData(14, false)] // The tabs with free gifts are still locked.
    [InlineData(15, true)]
    public void Badge_is_shown_only_if_a_gift_can_be_claimed(int level, bool isOn)
    {
        ST.GameplayManager.playerLevelController.playerLevel = level;
        Assert.Equal(isOn, ShopTab.HasAnyGift());
        foreach (var good in Data.shopDailyGoods.dailyGoods)
            good.freeClaimLeft = 0;
        foreach (var kind in Enum.GetValues<ShopTreasureChestType>()[1..])
            Data.treasureChestHistory.ResetCountBeforeReset(kind, 1);
        Data.treasureChestHistory.IncreaseCount(ShopTreasureChestType.Rare, 5, countTowardsReset: true);
        // Epic and legendary chests can also be free, but only at higher hero levels.
        Assert.False(ShopTab.HasAnyGift());
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        Assert.Equal(isOn, ShopTab.HasAnyGift());
    }

    [Fact]
    public void Paid_chest_is_opened_even_if_its_window_is_destroyed()
    {
        int before = hero.inventory.inventory.Count;
        ST.UIManager.OpenShopTreasureChest(ShopTreasureChestType.Epic, 1, countTowardsReset: false, isIncreaseAmount: true);
        TestInput.WaitUntil(() => Scene.FindFirst<ShopTreasureChestInterface>().Alive());
        TestInput.Wait(0.2);
        Scene.FindFirst<ShopTreasureChestInterface>()!.Object.DestroyNow();
        Assert.Equal(before + 1, hero.inventory.inventory.Count);
    }
}

public class VendorTests
{
    public VendorTests()
    {
        ArmedHero.Create();
    }

    private static ShopVendorController OpenVendor(VendorType vendor)
    {
        var opening = ST.UIManager.OpenVendorWindow(vendor);
        TestInput.WaitUntil(() => opening.IsCompleted);
        TestInput.Wait(1);
        return opening.Result!;
    }

    [Theory]
    [InlineData(VendorType.ForgingMaterialExchange, 6)]
    [InlineData(VendorType.RefiningMaterialExchange, 7)]
    [InlineData(VendorType.ClanShop, 12)]
    [InlineData(VendorType.MiningVendor, 3)]
    [InlineData(VendorType.LoggingVendor, 9)]
    [InlineData(VendorType.FishingVendor, 10)]
    [InlineData(VendorType.PetVendor, 9)]
    [InlineData(VendorType.AugmentationVendor, 2)]
    [InlineData(VendorType.LeaderboardMedalShop, 8)]
    [InlineData(VendorType.LoyaltyVendor, 12)]
    [InlineData(VendorType.RelicVendor, 4)]
    [InlineData(VendorType.JewelerVendor, 4)]
    public void Every_vendor_sells_the_expected_number_of_items(VendorType vendor, int count) => Assert.Equal(count, OpenVendor(vendor).items.Count);

    [Fact]
    public void Hero_takes_no_damage_while_trading()
    {
        var window = OpenVendor(VendorType.FishingVendor);
        Assert.False(ST.GameplayManager.player.CanTakeDamage);
        window.Close();
        TestInput.Wait(0.5);
        Assert.True(ST.GameplayManager.player.CanTakeDamage);
    }

    [Fact]
    public void Daily_limit_applies_even_if_the_player_can_afford_more()
    {
        var window = OpenVendor(VendorType.AugmentationVendor);
        ST.SaveManager.playerProgressData.AddOrUpdateLimit(LimitedUseageContent.ClanShopTransfusionCore, 2, ResetType.IntervalInDailyMidnight, 0, 1);
        window.AddItem(CurrencyType.TransfusionCore, 1, CurrencyType.ClanBond, 1_500, LimitedUseageContent.ClanShopTransfusionCore);
        ST.CurrencyManager.SetAmount(CurrencyType.ClanBond, 9_000, triggerEvent: true);
        TestInput.Wait(0.5);
        TestInput.Click(window.items[^1].itemContainer.buyButton.Object);
        TestInput.Wait(1);
        var slider = Scene.FindFirst<VendorSliderController>()!;
        Assert.Equal(2, slider.slider.Max);
        slider.slider.Value = 2;
        TestInput.Click(slider.buyButton.Object);
        TestInput.Wait(1);
        Assert.Equal((2, 6_000), (ST.CurrencyManager.GetAmount(CurrencyType.TransfusionCore), ST.CurrencyManager.GetAmount(CurrencyType.ClanBond)));
        Assert.Equal(0, window.items[^1].Remaining);

        // The limit is reset at midnight, even while the window is open.
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.1);
        Assert.Equal((2, true), (window.items[^1].Remaining, window.items[^1].itemContainer.buyButton.button.Interactable));
    }

    [Fact]
    public void Relic_can_be_bought_only_once()
    {
        var window = OpenVendor(VendorType.RelicVendor);
        Assert.False(window.items[0].itemContainer.buyButton.button.Interactable);
        ST.CurrencyManager.SetAmount(CurrencyType.BrokenRelic, 1, triggerEvent: true);
        TestInput.Wait(0.5);
        TestInput.Click(window.items[0].itemContainer.buyButton.Object);
        TestInput.Wait(1);
        TestInput.Click(ST.UIManager.OverlayCanvasRect.Object.GetAllInChildren<GenericPopUp>().Last().buttons[1].Object);
        TestInput.Wait(1);
        Assert.False(window.Alive());
        Assert.Equal(3, OpenVendor(VendorType.RelicVendor).items.Count);
    }
}

/// <summary>Tests the shops that sell packs for a single feature, such as jewels.</summary>
public class ExtraShopTests
{
    private readonly ExtraShopController shops;

    public ExtraShopTests()
    {
        ArmedHero.Create();
        shops = ST.GameplayManager.extraShopController;
    }

    [Theory]
    [InlineData(ExtraShopType.ProvingGroundsShop)]
    [InlineData(ExtraShopType.ForgingDustsShop)]
    [InlineData(ExtraShopType.JewelsShop)]
    [InlineData(ExtraShopType.BuildingResources)]
    public void Every_limited_pack_has_its_own_counter(ExtraShopType type)
    {
        var packs = shops.GetExtraShopData(type)!.extraShopPackItems;
        var limited = packs.Where(pack => pack.isLimited).ToList();
        Assert.Equal(limited.Count, limited.Select(pack => pack.limitType).Distinct().Count());
        Assert.All(limited, pack => Assert.True(pack.limit >= 1));
        Assert.All(packs, pack => Assert.NotEmpty(pack.rewards));
    }

    [Fact]
    public void Free_pack_is_renewed_at_midnight_while_the_page_is_open()
    {
        ST.UIManager.OpenExtraShopPanel(ExtraShopType.BuildingResources);
        TestInput.WaitUntil(() => Scene.FindFirst<ExtraShopPackListItem>().Alive());
        var row = Scene.FindAll<ExtraShopPackListItem>().First(row => row.bindItem!.purchaseType == ExtraShopPackPurchaseType.Ads);
        shops.PurchasedPackItem(row.bindItem!, ExtraShopType.BuildingResources);
        row.UpdateSelf();
        Assert.False(row.button.button.Interactable);
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        TestInput.Wait(0.1);
        Assert.True(row.button.button.Interactable);
    }

    [Fact]
    public void Free_pack_is_renewed_every_day_but_a_one_time_pack_never()
    {
        var packs = shops.GetExtraShopData(ExtraShopType.BuildingResources)!.extraShopPackItems;
        Assert.True(shops.AnyFreePacksAvailableForClaim(ExtraShopType.BuildingResources));
        shops.PurchasedPackItem(packs[0], ExtraShopType.BuildingResources);
        shops.PurchasedPackItem(packs[0], ExtraShopType.BuildingResources);
        Assert.Equal(packs[0].rewards[0].currencyData!.amount, ST.CurrencyManager.GetAmount(packs[0].rewards[0].currencyData!.currencyType));
        Assert.False(shops.AnyFreePacksAvailableForClaim(ExtraShopType.BuildingResources));
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddDays(1);
        Assert.True(shops.AnyFreePacksAvailableForClaim(ExtraShopType.BuildingResources));

        var once = new ExtraShopPackItem { isLimited = true, limitType = LimitedUseageContent.GemCarvingOneTimeIapPack1, limit = 1 };
        shops.PurchasedPackItem(once, ExtraShopType.JewelsShop);
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddMonths(2);
        Assert.Equal(0, ExtraShopController.GetRemaining(once));
    }
}
