namespace Game;

/// <summary>Shows a product of the store, such as gems, passes, pets, costumes or mounts.</summary>
public class ShopItemContainerIAP : ShopProductTile
{
    private const int NoAdsLevel = 10, ClanBoostLevel = 50, ClanBoostDays = 30;

    public string? iapId;
    public bool ShowOnlyOnTestAccount;
    public bool isConsumable;
    public bool isGemPack;
    public bool OtherConsumablesProduct;
    public bool isMountIAP;
    public MountType mountType;

    /// <summary>Text key of an additional line, or empty if there is none.</summary>
    public string descriptionOverride = "";

    public SceneObject deal = null!;
    public Label dealText = null!;
    public Label iapItemName = null!;
    public Label specialityText = null!;
    public SceneObject purchased = null!;
    public ItemContainer itemContainer = null!;

    /// <summary>Replaces the item slot if it has an image.</summary>
    public Image featureImage = null!;

    protected override void Activated() => SetUpShopItemAsIAP();

    public override void SetUpShopItemAsIAP()
    {
        deal.Active = purchased.Active = false;
        bool hasImage = featureImage.Sprite is not null;
        featureImage.Object.Active = hasImage;
        itemContainer.Object.Active = !hasImage;
        specialityText.Text = descriptionOverride.Length == 0 ? "" : ST.Text(descriptionOverride);
        string name = "";
        if (isMountIAP)
        {
            name = ContentDatabase.GetMountName(mountType);
            itemContainer.SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.Mount, (int)mountType));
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
            dealText.Text = $"+100%<br><size=80%>{ST.Text("first_purchase_deal")}</size>";
        }
        button.ResetToDefault();
        if (!isConsumable && IsBought(iapId!) || PassPerks.Owns(iapId))
            ShowBought();
        else
            Sell(iapId!, keepsCaption: false);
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
        else if (ZavikIAPManager.ConsumablePets.GetValueOrDefault(iapId!) is { } pet && ShopTab.CreatePetForDisplay(pet.itemId) is { } shownPet)
            itemContainer.SetData(shownPet);
        else if (ZavikIAPManager.CostumeDefinitions.GetValueOrDefault(iapId!) is { } costume)
            itemContainer.SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.Costume, (int)costume.costumeId));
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
        button.SetCurrencySpender(CurrencyType.Gem, GameProgressConfig.MountSettings.FreeMountGemCost, firstLine: null);
        button.WhenPaid(() =>
        {
            ST.IAPManager.ConsumablePurchaseMount(MountType.Whitemane);
            SetUpShopItemAsIAP();
            ST.SaveManager.ForcedRemoteAndLocalSave();
        });
        button.PlainAdd(ClickEffect);
    }
}
