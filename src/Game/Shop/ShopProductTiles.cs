using System.Globalization;

namespace Game;

/// <summary>A product of the store. Whatever is true of it is asked anew at every look.</summary>
public abstract partial class ShopProductTile : ShopTile
{
    public abstract void SetUpShopItemAsIAP();

    public void TryUpdateIAPStatus() => SetUpShopItemAsIAP();

    protected override void Created() => SetUpShopItemAsIAP();

    protected static bool IsBought(string id) => ZavikIAPManager.IsPurchased(id) || ZavikIAPManager.IsProductPurchased(id);

    /// <summary>Hidden when the store doesn't know it, and until it answers.</summary>
    protected StoreProduct? Show(string? id, bool isShown = true)
    {
        var product = isShown && id is not null && ZavikIAPManager.IsInitialized ? ZavikIAPManager.GetProduct(id) : null;
        Object.Active = product is not null;
        return product;
    }

    protected void Sell(string id, bool keepsCaption)
    {
        button.SetButtonIAP(id, keepsCaption);
        button.PlainAdd(ClickEffect);
    }
}

/// <summary>One product by its id: gems, passes, pets, costumes, mounts and other things.</summary>
public partial class ShopItemContainerIAP : ShopProductTile
{
    private const int NoAdsLevel = 10, ClanBoostLevel = 50, ClanBoostDays = 30;

    public string? iapId;
    public bool ShowOnlyOnTestAccount;
    public bool isConsumable;
    public bool isGemPack;
    public bool OtherConsumablesProduct;
    public bool isMountIAP;
    public MountType mountType;

    /// <summary>A key of the texts.</summary>
    public string descriptionOverride = "";

    public SceneObject deal = null!;
    public Label dealText = null!;
    public Label iapItemName = null!;
    public Label specialityText = null!;
    public SceneObject purchased = null!;
    public ItemContainer itemContainer = null!;

    /// <summary>Instead of the slot.</summary>
    public Image featureImage = null!;

    protected override void Activated() => SetUpShopItemAsIAP();

    public override void SetUpShopItemAsIAP()
    {
        deal.Active = purchased.Active = false;
        bool hasPicture = featureImage.Sprite is not null;
        featureImage.Object.Active = hasPicture;
        itemContainer.Object.Active = !hasPicture;
        specialityText.Text = descriptionOverride.Length == 0 ? "" : ST.Text(descriptionOverride);
        string name = "";
        if (isMountIAP)
        {
            name = ContentDatabase.GetMountName(mountType);
            itemContainer.SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.Mount, (int)mountType));
            itemContainer.HideBadges();
            if (mountType == MountType.Whitemane)
            {
                iapItemName.Text = name;
                SellWhitemane();
                return;
            }
            iapId = ZavikIAPManager.GetMountProductID(mountType);
        }
        if (Show(iapId, IsForThisPlayer()) is not { } product)
            return;
        ShowContent();
        if (iapId == ZavikIAPManager.ClanBoostTokenID)
            name = ST.Text("name_clan_boost_token", ClanBoostDays);
        iapItemName.Text = isGemPack ? ST.FormatNumberWithPeriods(ZavikIAPManager.GetGemPackRewardAmount(iapId!))
            : name.Length > 0 ? name
            : product.LocalizedTitle;
        if (isGemPack)
        {
            specialityText.Text = product.LocalizedTitle;
            deal.Active = ZavikIAPManager.IsFirstPurchase(iapId!);
            dealText.Text = $"+100%<br><size=20>{ST.Text("first_purchase_deal")}</size>";
        }
        button.ResetToDefault();
        if (!isConsumable && IsBought(iapId!) || PassPerks.Owns(iapId))
            ShowBought();
        else
            Sell(iapId!, false);
    }

    private bool IsForThisPlayer()
    {
        var account = ST.SaveManager.playerAccountData;
        if (ShowOnlyOnTestAccount && !account.IsTestAccount())
            return false;
        int level = ST.GameplayManager.playerLevelController.playerLevel;
        return iapId switch
        {
            ZavikIAPManager.RemoveAdsID => !ZavikIAPManager.IsProductPurchased(iapId)
                && (account.IsTestAccount() || level >= NoAdsLevel && ZavikAdsManager.IS_REWARDED_ADS_ACTIVE),
            ZavikIAPManager.ClanBoostTokenID => level >= ClanBoostLevel && ST.GameplayManager.guildController.IsPlayerInGuild(),
            _ => true,
        };
    }

    private void ShowContent()
    {
        if (OtherConsumablesProduct && ZavikIAPManager.GetOtherConsumableData(iapId!) is { } data)
            itemContainer.SetData(data.currencyType, data.currencyAmount);
        else if (ZavikIAPManager.ConsumablePets.GetValueOrDefault(iapId!) is { } pet && ShopTab.PetToShow(pet.itemId) is { } shownPet)
            itemContainer.SetData(shownPet);
        else if (ZavikIAPManager.CostumeDefinitions.GetValueOrDefault(iapId!) is { } costume)
            itemContainer.SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.Costume, (int)costume.costumeId));
        else
            return;
        itemContainer.HideBadges();
    }

    private void ShowBought()
    {
        button.SetButtonInteractivity(false);
        button.SetButtonTitle(ST.Text("purchased"));
        purchased.Active = true;
    }

    private void SellWhitemane()
    {
        button.ResetToDefault();
        if (ST.SaveManager.playerProgressData.mountData.IsMountUnlocked(MountType.Whitemane))
        {
            ShowBought();
            return;
        }
        button.SetCurrencySpender(CurrencyType.Gem, GameProgressConfig.MountSettings.FreeMountGemCost, null);
        button.SetButtonOnClick(success =>
        {
            if (!success)
                return;
            ST.IAPManager.ConsumablePurchaseMount(MountType.Whitemane);
            SetUpShopItemAsIAP();
            ST.SaveManager.ForcedRemoteAndLocalSave();
        });
        button.PlainAdd(ClickEffect);
    }
}

/// <summary>A bundle of items and currencies, sold once to those whom it suits.</summary>
public partial class ShopBundleContainerIAP : ShopProductTile
{
    public BundleType bundleID;
    public RectTransform rewardGrid = null!;
    public Label iapPriceBeforeDeal = null!;
    public Label iapTitle = null!;

    public string iapId => bundleID switch
    {
        BundleType.WarriorsLegacy => ZavikIAPManager.WarriorsLegacyBundleId,
        BundleType.HuntersLegacy => ZavikIAPManager.HuntersLegacyBundleId,
        BundleType.WarriorsAscendance => ZavikIAPManager.WarriorsAscendanceBundleId,
        BundleType.HuntersAscendance => ZavikIAPManager.HuntersAscendanceBundleId,
        BundleType.KnightsDivine => ZavikIAPManager.KnightsDivineBundleId,
        BundleType.HuntersDivine => ZavikIAPManager.HuntersDivineBundleId,
        BundleType.WarriorsDivine => ZavikIAPManager.WarriorsDivineBundleId,
        _ => throw new ArgumentOutOfRangeException(nameof(bundleID), bundleID, null),
    };

    public int ItemLevel => GameProgressConfig.ShopSettings.Bundles.GetBundleDefinition(iapId)!.starterPackItemLevel;

    /// <summary>In the form in which the store writes its own price.</summary>
    private static string Doubled(StoreProduct product)
    {
        string price = product.LocalizedPrice.ToString(CultureInfo.InvariantCulture),
            doubled = (product.LocalizedPrice * 2).ToString(CultureInfo.InvariantCulture);
        return product.LocalizedPriceText?.Contains(price) == true ? product.LocalizedPriceText.Replace(price, doubled) : doubled;
    }

    public override void SetUpShopItemAsIAP()
    {
        var save = ST.SaveManager;
        bool isOffered = !IsBought(iapId) && (save.playerAccountData.shopData.IsEligibleForShopBundle(iapId) || save.playerAccountData.IsTestAccount());
        if (Show(iapId, isOffered) is not { } product)
            return;
        iapTitle.Text = product.LocalizedTitle;
        iapPriceBeforeDeal.Text = $"<s>{Doubled(product)}</s>";
        if (rewardGrid.Children.Count == 0)
        {
            var bundle = GameProgressConfig.ShopSettings.Bundles.GetBundleDefinition(iapId)!;
            foreach (int id in bundle.itemsIds)
                ShopTab.AddSlot(rewardGrid, ContentDatabase.CreateItemData(
                    id, bundle.starterPackItemRank, bundle.starterPackItemLevel, bundle.starterPackItemRefinement, 0, bundle.starterPackItemRollProc));
            foreach (var (currency, amount) in bundle.currencies)
            {
                var slot = ShopTab.AddSlot(rewardGrid);
                slot.SetData(currency, amount);
                slot.SetQuantityScale(1.5f);
            }
        }
        Sell(iapId, false);
    }
}

/// <summary>A cache from which the player chooses one item.</summary>
public partial class ShopItemCacheIAP : ShopProductTile
{
    public ShopCacheType cacheID;
    public RectTransform contentGrid = null!;
    public ItemContainer consumableContainer = null!;
    public Label iapTitle = null!;
    public Label note = null!;

    public string iapId => cacheID switch
    {
        ShopCacheType.UniqueWeapon => ZavikIAPManager.UniqueWeaponCache,
        ShopCacheType.NormalWeapon => ZavikIAPManager.NormalWeaponCache,
        ShopCacheType.UniqueBelt => ZavikIAPManager.UniqueBeltCache,
        ShopCacheType.UniqueRing => ZavikIAPManager.UniqueRingCache,
        _ => throw new ArgumentOutOfRangeException(nameof(cacheID), cacheID, null),
    };

    public override void SetUpShopItemAsIAP()
    {
        if (Show(iapId) is not { } product)
            return;
        var content = GameProgressConfig.ShopSettings.GetItemCacheContent(iapId);
        iapTitle.Text = product.LocalizedTitle;
        note.Text = ST.Text("note_upon_opening_the_cache");
        consumableContainer.SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.ItemCache, 0) { itemCacheContent = content });
        consumableContainer.HideBadges();
        contentGrid.DestroyAllChildren();
        foreach (int id in content.itemIds)
            ShopTab.AddSlot(
                contentGrid, ContentDatabase.CreateItemData(id, content.cacheRank, content.cacheItemLevel, content.cacheQuality, 0, content.cacheRankPower));
        Sell(iapId, false);
    }
}
