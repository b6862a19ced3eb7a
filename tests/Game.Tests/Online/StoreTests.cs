namespace Game.Tests;

/// <summary>Tests purchases, passes, vouchers, videos and gift codes with simulated outside services.</summary>
public sealed class StoreTests : IDisposable
{
    private readonly OnlineGame online = new();
    private GameplayManager hub = null!;

    public void Dispose() => online.Dispose();

    private static PlayerShopData Shop => ST.SaveManager.playerAccountData.shopData;

    private static long Gems => ST.CurrencyManager.GetAmount(CurrencyType.Gem);

    [Fact]
    public void Purchase_is_delivered_reported_and_recorded()
    {
        Open();
        Assert.Equal([true, true], new[] { Buy("gempack_1500"), Buy("gempack_1500") });
        Assert.Equal(2_250 * 3, Gems);
        Assert.Equal(2, Shop.history.shopHistory["gempack_1500"]);
        online.RunUntil(() => online.Server.Data.First("SELECT COUNT(*) FROM purchase WHERE product = 'gempack_1500'", row => row.GetInt64(0)) == 2);

        online.AcceptsDialogs = false;
        Assert.False(Buy("gempack_1500"));
        Assert.Equal(2_250 * 3, Gems);
        Assert.False(ZavikIAPManager.IsPurchased("gempack_5000"));
        Assert.Empty(Scene.FindAll<GenericBlockerIndependent>());
        Assert.Equal("error", ZavikIAPManager.GetLocalizedPrice("nonsense"));
    }

    [Fact]
    public void Store_sells_pets_mounts_and_costumes_under_their_names()
    {
        var store = Newtonsoft.Json.Linq.JObject.Parse(ContentFiles.ReadText("server/products.json")!);
        var names = ZavikIAPManager.Pets.Concat(ZavikIAPManager.ConsumablePets).Select(pet => (pet.Key, ContentDatabase.GetItemName(pet.Value.itemId)))
            .Concat(ZavikIAPManager.Mounts.Select(mount => (mount.Key, ContentDatabase.GetMountName(mount.Value.mount))))
            .Concat(ZavikIAPManager.CostumeDefinitions.Keys.Select(costume => (costume, ST.Text(costume))));
        Assert.All(names, name => Assert.Equal(name.Item2, (string?)store[name.Item1]!["title"]));
    }

    [Fact]
    public void Purchase_that_the_store_reports_twice_is_granted_once()
    {
        Open();
        online.RunServerCommand("fail store twice");
        Assert.True(Buy("gempack_1500"));
        Assert.True(Buy("gempack_1500"));
        Assert.Equal(2_250 * 3, Gems);
        Assert.Equal(2, Shop.history.shopHistory["gempack_1500"]);
    }

    [Fact]
    public void Purchases_reported_again_are_not_granted_again()
    {
        Open();
        // The store reports a purchase again until a save on the server contains it.
        online.RunServerCommand("fail server error SaveGame Later.");
        for (int i = 0; i < 25; i++)
            Assert.True(Buy("gempack_1500"));
        // A transaction that the store no longer reports is removed from the save.
        Shop.history.transactions.Insert(0, "closed");
        for (int starts = 0; starts < 2; starts++)
        {
            hub.Run(SceneObject.Create("StoreOfTheNextStart").Add<ZavikIAPManager>().TryStart());
            online.RunUntil(() => ZavikIAPManager.IsInitialized);
            Assert.Equal(2_250 * 26, Gems);
        }
        Assert.Equal(25, Shop.history.transactions.Count);
    }

    [Fact]
    public void Purchase_not_reported_at_one_start_is_not_granted_at_the_next()
    {
        Open();
        Assert.True(Buy("gempack_1500"));
        Shop.history.RemoveOldTransactions([]);
        hub.Run(SceneObject.Create("StoreOfTheNextStart").Add<ZavikIAPManager>().TryStart());
        online.RunUntil(() => ZavikIAPManager.IsInitialized);
        Assert.Equal(2_250 * 2, Gems);
    }

    [Fact]
    public void Pack_paid_for_when_the_game_was_killed_is_delivered_once()
    {
        Open();
        hub.extraShopController = hub.Object.Add<ExtraShopController>();
        var packs = hub.extraShopController.GetExtraShopData(ExtraShopType.ForgingDustsShop)!.extraShopPackItems;
        int packIndex = packs.FindIndex(static pack => pack.purchaseType == ExtraShopPackPurchaseType.IAP);
        var (product, reward) = (packs[packIndex].iapProductId, packs[packIndex].rewards[0].currencyData!);
        online.RunServerCommand("fail store late");
        ZavikIAPManager.PerformPurchase(product, result: null, new(ExtraShopType.ForgingDustsShop, season: null, packIndex));
        // The order is saved on the device before the player can pay.
        var saved = SaveManager.GetDevicePrefs<SaveManager.CombinedPlayerSaveData>(SaveManager.GetPlayerLocalSaveKey(), online.Services.Accounts.PlayerId!);
        Assert.Equal(packIndex, saved!.playerAccountData.shopData.history.payments[0].order!.pack);
        online.Run(1);
        Assert.Equal(0, ST.CurrencyManager.GetAmount(reward.currencyType));

        hub.Run(SceneObject.Create("StoreOfTheNextStart").Add<ZavikIAPManager>().TryStart());
        online.RunUntil(() => ZavikIAPManager.IsInitialized);
        Assert.Equal(reward.amount, ST.CurrencyManager.GetAmount(reward.currencyType));
        online.Run(40);
        Assert.Equal(reward.amount, ST.CurrencyManager.GetAmount(reward.currencyType));
    }

    /// <summary>Several packs share a store product, and each pack can be bought once.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Pack_paid_for_without_an_answer_is_delivered_later(bool triesAgain)
    {
        Open();
        hub.extraShopController = hub.Object.Add<ExtraShopController>();
        const string product = "discount_pack_5";
        var (dust, jewels) = (Find(ExtraShopType.ForgingDustsShop), Find(ExtraShopType.JewelsShop));
        online.AcceptsDialogs = false;
        Assert.False(Buy(product, dust));
        // The player did pay, but only the server knows.
        string player = online.Services.Accounts.PlayerId!, number = Shop.history.payments[0].number;
        online.Server.Purses.StoreReceipt(player, number, $$"""{"product":"{{product}}","player":"{{player}}","transaction":"{{number}}"}""");

        online.AcceptsDialogs = true;
        Assert.True(Buy(product, jewels));
        Assert.Equal((0, 2500), (ST.CurrencyManager.GetAmount(CurrencyType.ForgingDust), ST.CurrencyManager.GetAmount(CurrencyType.ChippedJewelFragment)));
        if (triesAgain)
            Assert.True(Buy(product, dust));
        hub.Run(SceneObject.Create("StoreOfTheNextStart").Add<ZavikIAPManager>().TryStart());
        online.RunUntil(() => ZavikIAPManager.IsInitialized);
        Assert.Equal((830, 2500), (ST.CurrencyManager.GetAmount(CurrencyType.ForgingDust), ST.CurrencyManager.GetAmount(CurrencyType.ChippedJewelFragment)));
        Assert.Equal(4.99m, online.Server.Purses.Of(player).Spent);

        PackOrder Find(ExtraShopType shop) =>
            new(shop, season: null, hub.extraShopController.GetExtraShopData(shop)!.extraShopPackItems.FindIndex(static pack => pack.iapProductId == product));
    }

    [Fact]
    public void Each_kind_of_product_has_a_price_and_grants_something()
    {
        Open();
        string[] products =
        [
            "tome_of_knowledge_5", "pet_pingu", "cpet_lumie", "bundle_divinepack_knight", "unique_ring_cache", "costume_panda", "mount_voidtusk",
            "growth_fund", "weekly_premium", "monthly_premium", "clan_boost_token", "trade_skill_pass_token", "remove_ads", "discount_pack_20",
            "hero_pass", "hero_pass_plus",
        ];
        int purchaseEvents = 0;
        void Count() => purchaseEvents++;
        ZavikIAPManager.OnAnyPurchaseComplete += Count;
        foreach (string product in products)
        {
            Assert.NotEqual("error", ZavikIAPManager.GetLocalizedPrice(product));
            Assert.True(Buy(product), product);
        }
        ZavikIAPManager.OnAnyPurchaseComplete -= Count;

        var progress = ST.SaveManager.playerProgressData;
        Assert.Equal(products.Length, purchaseEvents);
        Assert.Equal(5, ST.CurrencyManager.GetAmount(CurrencyType.TomeOfKnowledge));
        Assert.Equal(2 + ZavikIAPManager.Bundles["bundle_divinepack_knight"].itemsIds.Length, progress.inventoryData.Count);
        Assert.True(progress.inventoryData[0] is { itemId.Value: 65, isSpecialItem.Value: true, isSecured.Value: true, rankRoll: 1.25f });
        Assert.Equal(
            [ConsumableItemType.ItemCache, ConsumableItemType.ClanBoost, ConsumableItemType.TradeSkillPass],
            progress.consumableInventoryData.Select(item => item.consumableType));
        Assert.Equal([Costumes.Panda], ST.SaveManager.playerAccountData.ownedCostumes);
        Assert.True(progress.mountData.IsMountUnlocked(MountType.Voidtusk));
        Assert.True(Shop.growthFund.isPremium && Shop.signinTrackers.weekly.isPremium && Shop.signinTrackers.monthly.isPremium);
        Assert.True(ZavikIAPManager.IsHeroPassActive && ZavikIAPManager.IsHeroPassPlusActive && ZavikIAPManager.IsNoAdsActive);
    }

    [Fact]
    public void Owned_product_cannot_be_bought_again()
    {
        Open();
        Assert.True(Buy("pet_pingu"));
        Assert.Null(Buy("pet_pingu"));
        Assert.Single(ST.SaveManager.playerProgressData.inventoryData);
        Assert.Equal(1, Shop.history.shopHistory["pet_pingu"]);
        Assert.Empty(Scene.FindAll<GenericBlockerIndependent>());
    }

    [Fact]
    public void Late_payment_for_an_owned_mount_or_costume_grants_gems()
    {
        Open();
        online.RunServerCommand("fail store late");
        ZavikIAPManager.PerformPurchase("mount_bone_raptor", result: null);
        ZavikIAPManager.PerformPurchase("costume_devil", result: null);
        online.RunUntil(() => online.Server.Purses.Of(online.Services.Accounts.PlayerId!).Spent == 24.99m + 6.99m);
        Assert.True(ST.IAPManager.ConsumablePurchaseMount(MountType.BoneRaptor) && ST.IAPManager.ConsumablePurchaseCostume(Costumes.Devil));
        for (int starts = 0; starts < 2; starts++)
        {
            hub.Run(SceneObject.Create("StoreOfTheNextStart").Add<ZavikIAPManager>().TryStart());
            online.RunUntil(() => ZavikIAPManager.IsInitialized);
            // Gems at the rates of the packs for $19.99 and $4.99.
            Assert.Equal((long)(42_000 * 24.99m / 19.99m) + (long)(7_500 * 6.99m / 4.99m), Gems);
        }
    }

    [Fact]
    public void Passes_pay_once_a_day_and_increase_stats_only_once()
    {
        Open();
        var stats = hub.player.stats;
        float luck = stats.GetUnCappedStat(Stat.Luck), xp = stats.GetUnCappedStat(Stat.XPBuff);
        Shop.history.AddPurchaseRecord("hero_pass");
        Assert.True(ST.IAPManager.ConsumablePurchaseHeroPass(HeroPassType.HeroPassPlus, 30));
        ST.IAPManager.CheckIfSubscribed();
        Assert.Equal((750, 180_000), (Gems, ST.CurrencyManager.GetAmount(CurrencyType.Gold)));
        Assert.Equal((75, 150), (stats.GetUnCappedStat(Stat.Luck) - luck, stats.GetUnCappedStat(Stat.XPBuff) - xp));
        Assert.False(ST.IAPManager.ConsumablePurchaseHeroPass(HeroPassType.HeroPassPlus, 30));

        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.Date.AddDays(1);
        ST.IAPManager.CheckIfSubscribed();
        Assert.Equal(1500, Gems);
        Assert.Equal(75, stats.GetUnCappedStat(Stat.Luck) - luck);

        hub.Run(SceneObject.Create("StoreOfTheNextStart").Add<ZavikIAPManager>().TryStart());
        online.RunUntil(() => ZavikIAPManager.IsInitialized);
        Assert.True(ZavikIAPManager.IsHeroPassActive && ZavikIAPManager.IsHeroPassPlusActive);
    }

    [Fact]
    public void Trade_skill_pass_is_extended_if_it_is_used_again()
    {
        Open();
        ST.IAPManager.ConsumablePurchaseTradeSkillPass();
        ST.IAPManager.ConsumablePurchaseTradeSkillPass();
        Assert.Equal(60, (ProfessionController.ProfessionData.tradeSkillPassValidUntil!.Value - ZavikTimeManager.ServerTime).TotalDays, 1);
    }

    [Fact]
    public void Progress_of_the_pass_is_reset_every_month()
    {
        Open();
        Shop.heroPass.passXp = 5;
        Shop.heroPass.freePassData.lastClaimedLevelIndex = 3;
        ST.IAPManager.CheckIfSubscribed();
        Assert.Equal((5, 3), (Shop.heroPass.passXp.Value, Shop.heroPass.freePassData.lastClaimedLevelIndex));
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddMonths(1);
        ST.IAPManager.CheckIfSubscribed();
        Assert.Equal((0, -1), (Shop.heroPass.passXp.Value, Shop.heroPass.freePassData.lastClaimedLevelIndex));
    }

    [Theory]
    [InlineData("", true, "success")]
    [InlineData("", false, "fail")]
    [InlineData("show", true, "fail")]
    [InlineData("no-reward", true, "fail")]
    [InlineData("late-reward", true, "fail")]
    [InlineData("none", true, "not available")]
    [InlineData("capped", true, "not available")]
    public void Video_ends_with_one_callback(string fault, bool watches, string expected)
    {
        Open();
        if (fault.Length > 0)
            online.Server.Faults.Set("videos", fault);
        online.AcceptsDialogs = watches;
        var answers = new List<string>();
        ST.AdsManager.ShowRewardedAd(() => answers.Add("success"), () => answers.Add("fail"), "LabyrinthRevive", () => answers.Add("not available"));
        online.Run(0.2);
        Assert.Equal([expected], answers);
        Assert.False(ST.AdsManager.isAdShowing);
    }

    [Fact]
    public void Offer_to_remove_videos_appears_once_after_the_second_video()
    {
        Open();
        foreach (var (placement, mode, isShown) in new[]
        {
            ("TreasureChestEpic", GameMode.OpenWorld, false), ("LabyrinthRevive", GameMode.OpenWorld, false), ("LabyrinthRevive", GameMode.Labyrinth, false),
            ("LabyrinthRevive", GameMode.OpenWorld, true), ("LabyrinthRevive", GameMode.OpenWorld, false)
        })
        {
            hub.gameMode = mode;
            ST.AdsManager.ShowRewardedAd(onAdSuccess: null, onAdFail: null, placement, onNotAvailable: null);
            online.Run(2);
            Assert.Equal(isShown, ZavikAdsManager.isShowingNoAdsPromo);
            Scene.FindAll<NoAdsPromoPopUp>().ForEach(popUp => TestInput.Click(popUp.noThanksButton.Object));
            online.Run(1);
        }
        Assert.False(ZavikAdsManager.isShowingNoAdsPromo);
    }

    [Theory]
    [InlineData("WELCOMETRAVELLER", null)]
    [InlineData("SHORT", "Invalid code. Please try again.")]
    [InlineData("WELCOME TRAVELLR", "Invalid code. Please try again.")]
    [InlineData("welcometraveller", "Hmm, we can't find that code. Make sure you're part of our Discord community to get the latest gift codes!")]
    [InlineData("LASTYEARSHARVEST", "Oops! The code you entered has expired. Stay tuned to our Discord channel for new codes!")]
    [InlineData("FIRSTCOMEFIRSTUP", "All codes have been claimed. Don’t worry! Join our Discord community for more opportunities to snag some codes!")]
    [InlineData("broken-item", "The code you entered is invalid. Please double-check your entry and try again!")]
    [InlineData("no-answer", "Something went wrong. Please try again later.")]
    [InlineData("request", "Something went wrong. Please try again later.")]
    public void Gift_code_is_granted_or_refused_with_a_reason(string codeOrFault, string? refusal)
    {
        Open();
        string code = codeOrFault;
        if (codeOrFault.Contains('-') || codeOrFault == "request")
        {
            online.Server.Faults.Set("cloud", codeOrFault);
            code = "WELCOMETRAVELLER";
        }
        var screen = Redeem(code);
        online.Run(11);

        Assert.Empty(Scene.FindAll<GenericBlockerIndependent>());
        if (refusal is not null)
        {
            Assert.Equal(refusal, OnlineGame.TopPopUp!.message.Text);
            Assert.Equal(0, Gems);
            Assert.True(screen.Alive() && screen.inputField.Interactable);
            return;
        }
        Assert.False(screen.Alive());
        Assert.Equal((500, 50_000), (Gems, ST.CurrencyManager.GetAmount(CurrencyType.Gold)));

        Redeem(code);
        online.Run(1);
        Assert.Equal("You already claimed this code.", OnlineGame.TopPopUp!.message.Text);
        Assert.Equal(500, Gems);
    }

    /// <summary>During a run, the game is paused while the window is open.</summary>
    [Fact]
    public void Mistyped_code_can_be_corrected_during_a_run()
    {
        Open();
        hub.gameMode = GameMode.ProvingGrounds;
        var screen = Redeem("WELCOMETRAVELER!");
        online.Run(6);
        TestInput.Click(OnlineGame.TopPopUp!.buttons[0].Object);
        online.Run(1);
        screen.inputField.Text = "WELCOMETRAVELLER";
        TestInput.Click(screen.claimButton.Object);
        online.Run(1);
        Assert.Equal(500, Gems);
    }

    [Fact]
    public void Gift_code_grants_all_its_rewards()
    {
        Open();
        var jewel = new JewelIdentification { rank = ItemRank.Rare, family = default };
        var screen = Templates.Get("RedeemGiftCode")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<RedeemGiftCodeController>()!;
        screen.CodeSuccess("x", new()
        {
            itemRewards = [new() { itemId = 64, itemGrade = ItemRank.Epic, upgradeLevel = 1 },
                new() { itemId = 2, consumableItemType = ConsumableItemType.Mount }],
            consumableItems = [new(ConsumableItemType.NoAds, 0)],
            masteryXpReward = 10,
            jewelIdentifications = [jewel],
        });
        var progress = ST.SaveManager.playerProgressData;
        var pet = Assert.Single(progress.inventoryData);
        Assert.Equal(64, pet.itemId.Value);
        // The pet's power is random. The window must show what the hero got.
        var slots = Scene.FindFirst<GainedRewardsDisplayer>()!.Object.GetAllInChildren<ItemContainer>(includeInactive: true);
        Assert.Equal(pet.rankRoll, Assert.Single(slots, static slot => slot.itemData is not null).itemData!.rankRoll);
        Assert.Equal([ConsumableItemType.Mount, ConsumableItemType.NoAds], progress.consumableInventoryData.Select(item => item.consumableType));
        Assert.True(progress.jewelsData.IsJewelUnlocked(jewel.rank, jewel.family));
        Assert.True(ST.MasteryManager.GetMasteryCurrentXp() > 0);
    }

    /// <summary>Logs in with a hero in the open world and initializes the store.</summary>
    private void Open()
    {
        online.SignIn();
        hub = TestGame.Start();
        hub.hapticController ??= hub.Object.Add<HapticController>();
        SceneObject.Create("Cloud").Add<ZavikCloudManager>();
        TestGame.AddHero(hub);
        online.LogIn();
        var store = SceneObject.Create("Store").Add<ZavikIAPManager>();
        hub.gameInitialized = true;
        hub.Run(store.TryStart());
        online.RunUntil(() => ZavikIAPManager.IsInitialized);
    }

    /// <summary>Returns whether the player has bought the product, or null if the store didn't answer.</summary>
    private bool? Buy(string product, PackOrder? order = null)
    {
        bool? answer = null;
        ZavikIAPManager.PerformPurchase(product, isBought => answer = isBought, order);
        online.Run(0.2);
        return answer;
    }

    private RedeemGiftCodeController Redeem(string code)
    {
        var entry = SceneObject.Create("MenuEntry").Add<ScreenOpener>();
        entry.template = "RedeemGiftCode";
        entry.Open();
        var screen = Scene.FindFirst<RedeemGiftCodeController>()!;
        online.Run(1);
        screen.inputField.Text = code;
        TestInput.Click(screen.claimButton.Object);
        return screen;
    }
}
