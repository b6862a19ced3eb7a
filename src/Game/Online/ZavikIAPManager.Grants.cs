using System.Collections;

namespace Game;

// What a completed purchase gives.
public partial class ZavikIAPManager
{
    private static QVInventory Inventory => ST.GameplayManager.player.inventory;

    private static PlayerShopData ShopData => ST.SaveManager.playerAccountData.shopData;

    /// <summary>False when the player owns the pet already: nothing is granted then.</summary>
    private bool Grant(string id, PackOrder? order)
    {
        if (GemPacks.TryGetValue(id, out var gems))
            GrantGems(gems);
        else if (OtherConsumables.TryGetValue(id, out var currency))
            Show(Add(currency.currencyType, currency.currencyAmount));
        else if (id == RemoveAdsID)
        {
            _isNoAdsActive = true;
            Announce("ads_removed_title", ST.Text("ads_removed_info"), 500);
        }
        else if (Pets.TryGetValue(id, out var pet))
        {
            if (Inventory.GetInventory().Any(item => item.itemId == pet.itemId))
                return false;
            GrantPet(pet, isForever: true);
        }
        else if (ConsumablePets.TryGetValue(id, out pet))
            GrantPet(pet, isForever: false);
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
            // First ends a period that has run out: its end takes the bought column away.
            tracker.ShouldResetPeriod();
            tracker.isPremium = true;
        }
    }

    /// <summary>The first purchase of a pack pays twice.</summary>
    private static void GrantGems(ConsumableIapProductDefinition pack)
    {
        var reward = Add(pack.currencyType, pack.currencyAmount);
        if (IsFirstPurchase(pack.id))
            Show(reward, Add(pack.currencyType, pack.currencyAmount));
        else
            Show(reward);
    }

    /// <summary>A payment can come through late, and a voucher has given him the same meanwhile: he gets the gems that are sold for as much money.</summary>
    private static void GrantGemsInstead(string id)
    {
        decimal paid = PriceOf(id);
        Show(Add(CurrencyType.Gem, GemPacks.Values.Where(pack => PriceOf(pack.id) is > 0 and var price && price <= paid)
            .Select(pack => (long)(pack.currencyAmount * paid / PriceOf(pack.id))).DefaultIfEmpty().Max()));

        static decimal PriceOf(string product) => GetProduct(product)?.LocalizedPrice ?? 0;
    }

    /// <param name="isForever">Special, and worn at once.</param>
    private static void GrantPet(PetIapProductDefinition pet, bool isForever)
    {
        if (ContentDatabase.CreateItemData(pet.itemId, pet.itemRank, 1, ItemRefinementQuality.Normal) is not { } record)
            return;
        record.isSpecialItem = isForever;
        record.isSecured = true;
        record.rankRoll = 1.25f;
        Inventory.AddItemToInventory(record, isForever);
        Show(new RewardCollection { itemRewards = [ItemReward.Of(record)] });
    }

    private static void GrantBundle(GameProgressConfig.ShopSettings.Bundles.BundleDefinition bundle)
    {
        var items = new List<ItemReward>();
        foreach (int itemId in bundle.itemsIds)
        {
            if (ContentDatabase.CreateItemData(
                    itemId, bundle.starterPackItemRank, bundle.starterPackItemLevel, bundle.starterPackItemRefinement, 0, bundle.starterPackItemRollProc)
                is not { } record)
                continue;
            record.isSecured = true;
            Inventory.AddItemToInventory(record, false);
            items.Add(ItemReward.Of(record));
        }
        Show(new RewardCollection
        {
            itemRewards = [.. items],
            currencyRewards = [.. bundle.currencies.Select(currency => Add(currency.Key, currency.Value))],
        });
    }

    private static void GrantConsumable(QVInventory.QVConsumableItemData record)
    {
        Inventory.AddConsumableItemToInventory(record);
        Show(new RewardCollection { consumableItems = [record] });
    }

    private static void GrantMount(MountType mount)
    {
        ST.SaveManager.playerProgressData.mountData.UnlockMount(mount, 1, ST.ContentManager.GetMountData(mount).rank);
        string name = ContentDatabase.GetMountName(mount);
        Congratulate(name, ST.Text("mount_unlocked", name), 450);
    }

    private static CurrencyReward Add(CurrencyType currency, long amount)
    {
        ST.CurrencyManager.AddAmount(currency, amount);
        return new() { currencyType = currency, currencyAmount = amount };
    }

    private static void Show(params CurrencyReward[] currencies) => Show(new RewardCollection { currencyRewards = currencies });

    private static void Show(RewardCollection rewards) => ST.UIManager.RewardsClaimed(rewards, false);

    /// <summary>A message that only its button closes. What came with it is looked at first.</summary>
    private void Announce(string titleKey, string text, float height)
    {
        Run(AfterRewards());

        IEnumerator AfterRewards()
        {
            while (GainedRewardsDisplayer.IsOpen)
                yield return null;
            ST.UIManager.ShowGenericPopUpForced(
                ST.Text(titleKey), text, [new(ST.Text("awesome"), ButtonGenericTypes.Positive)], height, hideCloseButtons: true);
        }
    }

    private static void Congratulate(string title, string text, int height) =>
        ST.UIManager.ShowBasicPopUp(ST.Text("great"), title, text, height);
}
