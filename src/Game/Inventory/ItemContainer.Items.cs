using System.Numerics;

namespace Game;

// Items and empty equipment slots.
public partial class ItemContainer
{
    private const float FullRankRoll = 2;
    private static readonly Vector2 StateAboveBar = new(61.2f, 50.4f), StateWithoutBar = new(61.2f, 32.8f);
    private static readonly Color EmptyRelicFrame = new(0.36f, 0.4f, 0.44f);

    public void SetData(QVInventory.QVItemData itemData, bool ignoreJewelSockets = false)
    {
        this.itemData = itemData;
        var content = ST.ContentManager;
        var grade = content.GetItemGradePresentationData(itemData.itemGrade);
        var type = itemData.itemType.Value;
        bool isRelic = type == ItemGreaterType.Relic;

        Show(itemIcon, true);
        Show(circleBg, true);
        Show(itemTypeIcon, true);
        Show(levelText, true);
        Show(quantityText, false);
        ShowRankPower(itemData.itemRefinementQuality, itemData.rankRoll);
        // The rank power hasn't been rolled yet.
        if (itemData.rankRoll <= 0)
            HideRankPowerBar();

        itemIcon.Color = Color.White;
        itemIcon.Sprite = content.GetItemPresentation(itemData.itemId)?.icon;
        bg.Sprite = grade.slotBg;
        circleBg.Sprite = grade.typeBg;
        itemTypeIcon.Sprite = content.GetItemTypePresentationData(type).icon;
        levelText.Text = $"{ST.Text("abbr_level")} {itemData.upgradeLevel}";
        Show(locked, itemData.isSecured);
        locked.Sprite = grade.typeBg;
        ShowState(itemData, grade.color);
        OnClick(() =>
        {
            ClickEffect();
            HideNewTag();
            ST.UIManager.ItemPopUp(itemData, opensOnOverlay);
        });
        ShouldShowBadges();
        AdjustGradeRelatedStuff();
        if (!SaveManager.options.showItemDetailsOnIcons)
            HideDetails();
        Show(timerIcon, itemData.isTimedItem);
        Show(testIcon, itemData.isTestItem);
        sGradeIcon.Active = GameProgressConfig.SGradeItemIds.Contains(itemData.itemId);
        if (isRelic)
        {
            Show(refineText, false);
            if (isEquipmentSlot)
            {
                Show(itemTypeIcon, false);
                Show(circleBg, false);
                Show(locked, false);
                ShowRelicFrame(grade.color, isFilled: true);
            }
        }
        if (!ignoreJewelSockets)
            ShowSockets(itemData);
    }

    /// <summary>Shows an empty equipment slot with its icon, or without an icon if the slot is null.</summary>
    public void SetEmpty(EquipmentSlot? slot)
    {
        var looks = ST.ContentManager;
        bg.Sprite = looks.itemPresentationData.emptySlotData.slotBg;
        if (slot is { } equipmentSlot)
        {
            emptySlot = equipmentSlot;
            itemIcon.Sprite = looks.GetItemSlotPresentationData(equipmentSlot).icon;
            OnClick(() =>
            {
                ClickEffect();
                ST.UIManager.BubbleNotification(Transform, looks.GetSlotName(equipmentSlot), 1.5f, attachToTarget: true, targetType: CameraCanvas);
            });
            if (equipmentSlot == EquipmentSlot.Relic)
                ShowRelicFrame(EmptyRelicFrame, isFilled: false);
        }
        else
        {
            RemoveOnClick();
            Show(itemIcon, false);
        }
        if (slot != EquipmentSlot.Relic)
            RemoveRelicFrame();

        itemIcon.Color = emptySlotColorIconColor;
        HideRankPowerBar();
        Show(circleBg, false);
        Show(levelText, false);
        Show(quantityText, false);
        Show(refineText, false);
        Show(gradeText, false);
        Show(stateText, false);
        Show(testIcon, false);
        Show(timerIcon, false);
        Show(locked, false);
        sGradeIcon.Active = sparkleVfx.Active = lightSweepVfx.Active = false;
        HideGlow();

        itemData = null;
        randomItemRank = null;
        currencyData = CurrencyType.None;
        currencyQuantity = 0;
        ShouldShowBadges();
        RemoveSockets();
    }

    /// <summary>Updates the visual effects of high ranks, and the number that distinguishes ranks of the same color.</summary>
    public void AdjustGradeRelatedStuff()
    {
        var rank = itemData?.itemGrade.Value;
        string number = rank switch
        {
            ItemRank.RadiantEpic or ItemRank.RadiantAscended or ItemRank.Divine1 or ItemRank.Celestial1 => "1",
            ItemRank.Divine2 or ItemRank.Celestial2 => "2",
            ItemRank.Celestial3 => "3",
            _ => "",
        };
        Show(gradeText, number.Length > 0);
        gradeText.Text = number;
        lightSweepVfx.Active = rank > ItemRank.Divine2;
        sparkleVfx.Active = rank > ItemRank.Celestial3;
    }

    public void ShouldShowBadges()
    {
        ShouldShowRedBadge();
        if (greenArrow is not null)
            greenArrow.Active = false;
    }

    /// <summary>Shows the red badge if the item can be upgraded or equipped, or if the bag contains an item for this empty slot.</summary>
    public void ShouldShowRedBadge() =>
        redDot.Active = currencyQuantity < 1 && !HeroTab.IsOpenIn(HeroTab.ViewState.Refining) && NeedsAttention();

    private bool NeedsAttention()
    {
        if (itemData is not { } item)
            return DoesPlayerHaveAnyItemToEquipForSlot();
        return item.isEquipped ? IsUpgradable(item) : FitsFreeSlot(item);
    }

    /// <summary>Returns whether the bag contains an item for this empty equipment slot.</summary>
    public bool DoesPlayerHaveAnyItemToEquipForSlot()
    {
        if (itemData is not null || emptySlot is not { } slot || ST.Hero?.inventory is not { } inventory)
            return false;
        foreach (var item in inventory.GetInventory())
            if (!item.isEquipped && !item.isStashed && item.itemType != ItemGreaterType.Resource && ST.ContentManager.GetAppropriateSlot(item.itemId) == slot
                && !inventory.HasEquivalentEquipped(item))
                return true;
        return false;
    }

    private static bool IsUpgradable(QVInventory.QVItemData item) =>
        !item.isStarterItem && item.upgradeLevel < GameProgressConfig.GetMaxUpgradeLevelForRank(item.itemGrade)
            && GameProgressConfig.CanAffordCostDetails(GameProgressConfig.GetUpgradeCostForItem(item.itemType, item.upgradeLevel));

    /// <summary>Returns whether the item can be equipped in a free slot. This is false for items that the player doesn't own, such as rewards.</summary>
    private static bool FitsFreeSlot(QVInventory.QVItemData item) =>
        item.itemType != ItemGreaterType.Resource && ST.Hero?.inventory is { } inventory
            && inventory.activeEquipment.GetValueOrDefault(ST.ContentManager.GetAppropriateSlot(item.itemId)) is null
            && !inventory.HasEquivalentEquipped(item) && inventory.GetInventory().Contains(item);

    private void ShowRankPower(ItemRefinementQuality quality, float roll)
    {
        Show(refineText, true);
        if (refineText is not null)
            refineText.Text = ContentDatabase.GetRefinementRomanNumeral(quality);
        bool isFull = roll >= FullRankRoll;
        Show(fillBarBg, true);
        Show(fillbarFullRp, isFull);
        Show(fillBar, !isFull);
        if (isFull)
            return;
        fillBar.FillAmount = ContentDatabase.GetRankRollNormalized(roll);
        fillBar.Color = ContentDatabase.GetRankRollColor(roll);
    }

    private void HideDetails()
    {
        HideRankPowerBar();
        stateText.Rect.AnchoredPosition = StateWithoutBar;
    }

    private void ShowState(QVInventory.QVItemData item, Color color)
    {
        string? state = isEquipmentSlot ? null
            : item.isEquipped ? "equipped"
            : item.isStashed && !HeroTab.IsOpenIn(HeroTab.ViewState.Stash) ? "stash"
            : null;
        Show(stateText, state is not null);
        if (state is null)
        {
            HideGlow();
            return;
        }
        stateText.Text = ST.Text(state);
        if (secureGlow is not null)
            secureGlow.Color = color.WithAlpha(0);
    }

    private void ShowRelicFrame(Color color, bool isFilled)
    {
        if (!relicBg.Alive())
        {
            relicBg = relicBgPrefab.Instantiate(Transform);
            relicBg.Transform.SetAsFirstSibling();
        }
        relicBg.Color = color;
        if (relicBg.Transform.ChildCount == 0 || relicBg.Transform.Child(0).Get<Image>() is not { } filling)
            return;
        filling.Color = color;
        filling.Object.Active = isFilled;
    }

    private void RemoveRelicFrame()
    {
        relicBg.OrNull()?.Object.Destroy();
        relicBg = null;
    }

    private void ShowSockets(QVInventory.QVItemData item)
    {
        if (jewelSocketDisplayerGroupPrefab is null)
            return;
        if (!JewelFeatureSettings.CanHaveSocket(item.itemGrade))
        {
            RemoveSockets();
            return;
        }
        int count = JewelFeatureSettings.GetSocketCount(item);
        if (!activeJewelSocketDisplayerGroup.Alive())
            activeJewelSocketDisplayerGroup = jewelSocketDisplayerGroupPrefab.Instantiate(Transform);
        activeJewelSocketDisplayerGroup.SetUp(item.jewels, count, enlargeIcon: true, showStars: false, shouldOpenJewelPopUp: false, openOverlay: false);
    }

    private void RemoveSockets()
    {
        activeJewelSocketDisplayerGroup.OrNull()?.Object.Destroy();
        activeJewelSocketDisplayerGroup = null;
    }
}
