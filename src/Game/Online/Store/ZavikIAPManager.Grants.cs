using System.Collections;

namespace Game;

// Gives the player what they have bought.
public partial class ZavikIAPManager
{
    private static QVInventory Inventory => ST.GameplayManager.player.inventory;

    private static PlayerShopData ShopData => ST.SaveManager.playerAccountData.shopData;

    /// <summary>Grants a product. Returns false if it is a pet that can be bought only once and that the player already owns.</summary>
    /// <param name="order">The pack that the player has bought, or null if the product isn't for packs.</param>
    private bool Grant(string id, PackOrder? order)
    {
        if (GemPacks.TryGetValue(id, out var gems))
            GrantGems(gems);
        else if (OtherConsumables.TryGetValue(id, out var currency))
            Show(new RewardCollection().Grant(currency.currencyType, currency.currencyAmount));
        else if (id == RemoveAdsID)
        {
            _isNoAdsActive = true;
            Announce("ads_removed_title", ST.Text("ads_removed_info"), 500);
        }
        else if (Pets.TryGetValue(id, out var pet))
        {
            if (Inventory.GetInventory().Any(item => item.itemId == pet.itemId))
                return false;
            GrantPet(pet, isSpecial: true);
        }
        else if (ConsumablePets.TryGetValue(id, out pet))
            GrantPet(pet, isSpecial: false);
        else if (Bundles.TryGetValue(id, out var bundle))
            GrantBundle(bundle);
        else if (ItemCaches.TryGetValue(id, out var cache))
            GrantConsumable(new(ConsumableItemType.ItemCache, 0) { itemCacheContent = ItemCacheFactory.DuplicateItemCacheContent(cache) });
        else if (CostumeDefinitions.TryGetValue(id, out var costume))
        {
            if (ST.SaveManager.playerAccountData.ownedCostumes.Contains(costume.costumeId))
                GrantGemsInstead(id);
            else
            {
                Announce("costume_unlocked_title", ST.Text("costume_unlocked_info"), 500);
                ST.SaveManager.playerAccountData.ownedCostumes.Add(costume.costumeId);
            }
        }
        else if (Mounts.TryGetValue(id, out var mount))
        {
            if (ST.SaveManager.playerProgressData.mountData.IsMountUnlocked(mount.mount))
                GrantGemsInstead(id);
            else
                GrantMount(mount.mount);
        }
        else if (order is not null)
            GrantPack(order);
        else
            GrantPremium(id);
        return true;
    }

    private static void GrantPack(PackOrder order)
    {
        var hub = ST.GameplayManager;
        if (order.season is { } season)
            hub.seasonalEventsController.PurchasedEventPackItem(season, order.pack);
        else if (order.shop is { } shop && hub.extraShopController.GetExtraShopData(shop)?.extraShopPackItems.ElementAtOrDefault(order.pack) is { } pack)
            hub.extraShopController.PurchasedPackItem(pack, shop);
    }

    private void GrantPremium(string id)
    {
        switch (id)
        {
            case GrowthFundID:
                Congratulate(ST.Text("growth_fund"), ST.Text("premium_or_pass_activated", ST.Text("growth_fund")), 300);
                ShopData.growthFund.isPremium = true;
                break;
            case WeeklyPremiumID:
                Activate(ShopData.signinTrackers.weekly, "weekly_signin");
                break;
            case MonthlyPremiumID:
                Activate(ShopData.signinTrackers.monthly, "monthly_signin");
                break;
            case ClanBoostTokenID:
                GrantConsumable(new(ConsumableItemType.ClanBoost, 2));
                break;
            case TradeSkillPassTokenID:
                GrantConsumable(new(ConsumableItemType.TradeSkillPass, 1));
                break;
            case HeroPassProductId:
                _isHeroPassActive = true;
                PassesChanged();
                ActivateHeroPass(HeroPassType.HeroPass);
                break;
            case HeroPassPlusProductId:
                _isHeroPassPlusActive = true;
                PassesChanged();
                ActivateHeroPass(HeroPassType.HeroPassPlus);
                break;
            default:
                Log.Warning("This product id: " + id + " is not handled in IAP Manager. make sure its handled in caller method.");
                break;
        }

        static void Activate(PlayerShopData.SigninTrackers.SigninTrackerData tracker, string name)
        {
            string title = ST.Text(name) + " - " + ST.Text("premium");
            Congratulate(title, ST.Text("premium_or_pass_activated", title), 350);
            // If the period is over, start the next one now. This removes the premium rewards, so doing it later would undo the purchase.
            tracker.ShouldResetPeriod();
            tracker.isPremium = true;
        }
    }

    /// <summary>Grants a gem pack. The first purchase of each pack gives twice the amount.</summary>
    private static void GrantGems(ConsumableIapProductDefinition pack)
    {
        var rewards = new RewardCollection().Grant(pack.currencyType, pack.currencyAmount);
        if (IsFirstPurchase(pack.id))
            rewards.Grant(pack.currencyType, pack.currencyAmount, isSeparate: true);
        Show(rewards);
    }

    /// <summary>
    /// Grants gems worth the price of a product that the player already owns. That happens if a payment is completed late and the player has used a voucher for
    /// the same product in the meantime.
    /// </summary>
    private static void GrantGemsInstead(string id)
    {
        decimal amount = PriceOf(id);
        Show(new RewardCollection().Grant(CurrencyType.Gem, GemPacks.Values.Where(pack => PriceOf(pack.id) is > 0 and var price && price <= amount)
            .Select(pack => (long)(pack.currencyAmount * amount / PriceOf(pack.id))).DefaultIfEmpty().Max()));

        static decimal PriceOf(string product) => GetProduct(product)?.LocalizedPrice ?? 0;
    }

    /// <param name="isSpecial">Whether the pet becomes a special item and is equipped immediately.</param>
    private static void GrantPet(PetIapProductDefinition pet, bool isSpecial)
    {
        if (ContentDatabase.CreateItemData(pet.itemId, pet.itemRank, 1, ItemRefinementQuality.Normal) is not { } record)
            return;
        record.isSpecialItem = isSpecial;
        record.isSecured = true;
        record.rankRoll = 1.25f;
        Show(new RewardCollection().Grant(record, alsoEquip: isSpecial));
    }

    private static void GrantBundle(GameProgressConfig.ShopSettings.Bundles.BundleDefinition bundle)
    {
        var rewards = new RewardCollection();
        foreach (int itemId in bundle.itemsIds)
        {
            if (ContentDatabase.CreateItemData(
                    itemId, bundle.starterPackItemRank, bundle.starterPackItemLevel, bundle.starterPackItemRefinement, 0, bundle.starterPackItemRollProc)
                is not { } record)
                continue;
            record.isSecured = true;
            rewards.Grant(record);
        }
        foreach (var (currency, amount) in bundle.currencies)
            rewards.Grant(currency, amount);
        Show(rewards);
    }

    private static void GrantConsumable(QVInventory.QVConsumableItemData record) => Show(new RewardCollection().Grant(record));

    private static void GrantMount(MountType mount)
    {
        ST.SaveManager.playerProgressData.mountData.UnlockMount(mount, 1, ST.ContentManager.GetMountData(mount).rank);
        string name = ContentDatabase.GetMountName(mount);
        Congratulate(name, ST.Text("mount_unlocked", name), 450);
    }

    private static void Show(RewardCollection rewards) => ST.UIManager.RewardsClaimed(rewards);

    /// <summary>Shows a message that can only be closed with its button. If a window with rewards is open, the message waits until that is closed.</summary>
    private void Announce(string titleKey, string text, int height)
    {
        Run(AfterRewards());

        IEnumerator AfterRewards()
        {
            while (GainedRewardsDisplayer.IsOpen)
                yield return null;
            ST.UIManager.ShowBasicPopUp(ST.Text("awesome"), ST.Text(titleKey), text, height);
        }
    }

    private static void Congratulate(string title, string text, int height) =>
        ST.UIManager.ShowBasicPopUp(ST.Text("great"), title, text, height);
}
