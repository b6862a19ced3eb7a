using System.Numerics;

namespace Game;

// All contents except items: currencies, consumables, experience, jewels, chests and rewards.
public partial class ItemContainer
{
    private const float JewelScale = 4.65f;

    public void SetData(CurrencyType currencyType, long quantity, TutorialTargetType targetType = Overlay)
    {
        var currencies = ST.CurrencyManager;
        var currency = currencies.GetCurrencyData(currencyType);
        itemData = null;
        currencyData = currencyType;
        currencyQuantity = quantity;
        ShowResource(currency.grade, quantity);
        itemIcon.Sprite = currency.icon;
        OnClick(() => Explain(itemIcon.Transform, ST.CurrencyManager.GetExplanation(currencyType), targetType));
        ShouldShowBadges();
        AdjustGradeRelatedStuff();
    }

    /// <summary>Not used by the game: shows a resource with its own icon and description.</summary>
    public void SetData(string spriteKey, string description, int amount, ItemRank itemRank, float iconScale)
    {
        itemData = null;
        ShowResource(itemRank, amount);
        ST.UIManager.SetSpriteAsync(itemIcon, spriteKey);
        SetIconSize(iconScale);
        OnClick(() => Explain(itemIcon.Transform, description, CameraCanvas));
        ShouldShowBadges();
        AdjustGradeRelatedStuff();
    }

    public void SetData(QVInventory.QVConsumableItemData consumableItemData)
    {
        var content = ST.ContentManager;
        var look = content.GetConsumableItemPresentation(consumableItemData);
        consumableData = consumableItemData;
        itemData = null;
        currencyData = CurrencyType.None;
        currencyQuantity = 0;
        ShowResource(look.itemRank, quantity: null);
        if (look.iconSprite is { } sprite)
            itemIcon.Sprite = sprite;
        else
            ST.UIManager.SetSpriteAsync(itemIcon, look.iconKey);
        SetIconSize(1.15f);
        redDot.Active = false;
        OnClick(() =>
        {
            ClickEffect();
            HideNewTag();
            PlaySound();
            ST.UIManager.ConsumableItemPopUp(consumableData);
        });
        RemoveSubscriptions();
        Show(secondaryIcon, consumableItemData.itemCacheContent is not null);
        if (consumableItemData.itemCacheContent is not { } cache)
            return;
        ShowRankPower(cache.cacheQuality, cache.cacheRankPower);
        if (secondaryIcon is not null)
            secondaryIcon.Sprite = content.GetItemTypePresentationData(ContentDatabase.GetCacheContentType(cache)).icon;
    }

    /// <summary>Shows experience for the hero or for a mastery.</summary>
    public void SetData(int xpAmount, bool masteryXp)
    {
        itemData = null;
        currencyData = CurrencyType.None;
        ShowPlain(masteryXp ? "MasteryXp" : "Xp");
        ShowQuantity(xpAmount);
        HideGlow();
        HideBadges();
        RemoveOnClick();
    }

    public void SetData(ShopTreasureChestType chest)
    {
        var look = ST.ContentManager.GetShopTreasurePresentationData(chest);
        bg.Sprite = ST.ContentManager.GetItemGradePresentationData(look.rank).slotBg;
        ShowPlain(null);
        itemIcon.Sprite = look.icon;
        Show(quantityText, false);
        OnClick(ClickEffect);
        AdjustGradeRelatedStuff();
        UnsubscribeCurrencies();
    }

    /// <summary>Shows a random item of a rank.</summary>
    public void SetData(ItemRank itemRank)
    {
        randomItemRank = itemRank;
        bg.Sprite = ST.ContentManager.GetItemGradePresentationData(itemRank).slotBg;
        ShowPlain("RandomItem");
        Show(quantityText, false);
        redDot.Active = false;
        OnClick(() => Explain(Transform, ST.ContentManager.GetItemRankName(itemRank), Overlay, duration: 2, isAttached: true));
        AdjustGradeRelatedStuff();
        UnsubscribeCurrencies();
    }

    public void SetData(ItemRank jewelTier, JewelFamily jewelFamily)
    {
        activeJewelSocketDisplayer.OrNull()?.Object.Destroy();
        activeJewelSocketDisplayer = null;
        itemData = null;
        consumableData = null;
        randomItemRank = null;
        emptySlot = null;
        currencyData = CurrencyType.None;
        currencyQuantity = 0;
        isEquipmentSlot = false;
        RemoveSubscriptions();
        ShowPlain(null);
        Show(quantityText, false);
        Show(gradeText, false);
        Show(relicBg.OrNull(), false);
        sGradeIcon.Active = false;
        claimedGroup?.Active = false;
        HideBadges();
        newItemBadge.Active = true;
        RemoveOnClick();

        var grade = ST.ContentManager.GetItemGradePresentationData(jewelTier);
        if (jewelSocketDisplayerPrefab is not null)
        {
            activeJewelSocketDisplayer = jewelSocketDisplayerPrefab.Instantiate(Transform);
            activeJewelSocketDisplayer.SetJewel(jewelTier, jewelFamily, enlargeIcon: false);
            activeJewelSocketDisplayer.Transform.Position = itemIcon.Transform.Position;
            activeJewelSocketDisplayer.Transform.LocalScale *= JewelScale;
            activeJewelSocketDisplayer.GetBg().Color = grade.color;
            itemIcon.Alpha = 0;
        }
        if (secureGlow is not null)
        {
            secureGlow.Color = grade.color.WithAlpha(0.5f);
            secureGlow.Rect.LocalScale *= 0.75f;
        }
        bg.Sprite = grade.slotBg;
        Show(bg, false);
        lightSweepVfx.Active = jewelTier >= ItemRank.Celestial;
        sparkleVfx.Active = jewelTier > ItemRank.Celestial3;
    }

    public void SetData(GenericTrackReward reward)
    {
        RemoveOnClick();
        switch (reward.rewardType)
        {
            case TrackRewardType.RandomItem:
                SetData(reward.itemRank);
                break;
            case TrackRewardType.Currency:
                SetData(reward.currencyType, reward.amount);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(reward), reward.rewardType, null);
        }
        CompactModeQuantity(iconScale: 1.1f, iconY: 0.5f, quantityFontSize: 50, Overlay, ignoreQuantityTextPosChange: false);
        SetBottomCenterQuantityText(scaleMultiplier: 1, fontSize: 40, addAnchorPosY: 15, hideQuantityIfOne: true);
        RemoveSubscriptions();
    }

    public void SetData(SeasonalEventReward seasonalRewardData, bool setOpenOverlay, bool hideQuantityText)
    {
        switch (seasonalRewardData.itemType)
        {
            case SeasonalEventRewardItemType.Item:
                if (seasonalRewardData.itemData.CreateItem() is { } record)
                    SetData(record);
                break;
            case SeasonalEventRewardItemType.ConsumableItem:
                var consumable = seasonalRewardData.consumableItemData;
                SetData(new QVInventory.QVConsumableItemData(consumable.consumableType, consumable.itemId));
                break;
            case SeasonalEventRewardItemType.Currency:
                var currency = seasonalRewardData.currencyData;
                SetData(currency.currencyType, currency.amount, setOpenOverlay ? Overlay : CameraCanvas);
                Show(quantityText, !hideQuantityText);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(seasonalRewardData), seasonalRewardData.itemType, null);
        }
        opensOnOverlay = setOpenOverlay;
    }

    public void SetData(SeasonalEventAttemptReward seasonalRewardData) => SetData(seasonalRewardData.reward, setOpenOverlay: true, hideQuantityText: false);

    public void SetHeroPower(int tierHeroPower)
    {
        itemData = null;
        currencyData = CurrencyType.None;
        bg.Sprite = ST.ContentManager.itemPresentationData.emptySlotData.slotBg;
        ShowPlain("HeroPower");
        ShowQuantity(tierHeroPower);
        HideGlow();
        HideBadges();
        RemoveOnClick();
        // Wait, because windows remove all click handlers immediately after filling the slot.
        this.CallAfter(() => button.Click.Add(() => Explain(itemIcon.Transform, ST.Text("hero_power"), Overlay, offset: new(0, 80, 0), animates: false)), 0);
        RemoveSubscriptions();
    }

    private void ShowResource(ItemRank rank, long? quantity)
    {
        var grade = ST.ContentManager.GetItemGradePresentationData(rank);
        HideExtras();
        HideGlow();
        bg.Sprite = grade.slotBg;
        circleBg.Sprite = grade.typeBg;
        Show(circleBg, true);
        Show(itemTypeIcon, true);
        itemTypeIcon.Sprite = ST.ContentManager.GetItemTypePresentationData(ItemGreaterType.Resource).icon;
        itemIcon.Color = Color.White;
        Show(itemIcon, true);
        if (quantity is { } amount)
            ShowQuantity(amount);
        else
            Show(quantityText, false);
    }

    private void ShowPlain(string? spriteKey)
    {
        HideExtras();
        Show(circleBg, false);
        Show(itemTypeIcon, false);
        itemIcon.Color = Color.White;
        Show(itemIcon, true);
        if (spriteKey is not null)
            ST.UIManager.SetSpriteAsync(itemIcon, spriteKey);
    }

    private void ShowQuantity(long amount)
    {
        Show(quantityText, true);
        quantityText.Text = "x " + ST.FormatNumber(amount);
    }

    private void HideExtras()
    {
        Show(levelText, false);
        Show(stateText, false);
        Show(refineText, false);
        HideRankPowerBar();
        Show(testIcon, false);
        Show(timerIcon, false);
        Show(locked, false);
    }

    /// <summary>Shows a bubble with a description. Used for contents without a window for their details.</summary>
    private void Explain(
        Transform target, string text, TutorialTargetType targetType, float duration = 1.5f,
        bool isAttached = false, Vector3? offset = null, bool animates = true)
    {
        if (animates)
            ClickEffect();
        PlaySound();
        ST.UIManager.BubbleNotification(target, text, duration, attachToTarget: isAttached, targetType: targetType, offset: offset);
    }

    private static void PlaySound() => ST.AudioManager.PlaySound("ButtonPositive");
}
