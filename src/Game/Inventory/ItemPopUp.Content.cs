using System.Numerics;

namespace Game;

// The contents of the window.
public partial class ItemPopUp
{
    private const float WeaponHeight = 1200, OtherHeight = 1120;

    /// <summary>Updates the window, even while the game is paused. Calls within the same frame are combined.</summary>
    public void UpdateContent()
    {
        if (itemData is null)
        {
            Log.Error("Item data is null for this popup");
            return;
        }
        this.StopCall(RefreshCall);
        this.CallAfter(RefreshContent, 0, RefreshCall);
    }

    /// <summary>Not used by the game.</summary>
    public void ShouldShowBadges() { }

    /// <summary>Not used by the game.</summary>
    public void AdjustGradeRelatedStuff() { }

    private void RefreshContent()
    {
        if (isDone || itemData is not { } item)
            return;
        var content = ST.ContentManager;
        var grade = content.GetItemGradePresentationData(item.itemGrade);
        WithBehavior(behavior => descriptionText.Text = behavior.GetFormattedDescription());
        viewingItemContainer.SetData(item, ignoreJewelSockets: true);
        viewingItemContainer.RemoveOnClick();

        titleName.Text = ContentDatabase.GetItemName(item.itemId);
        itemRank.Text = content.GetItemRankName(item.itemGrade);
        int cap = isRelic ? RelicSettings.GetMaxLevelForItemRank(item.itemGrade) : GameProgressConfig.GetMaxUpgradeLevelForRank(item.itemGrade);
        itemLevel.Text = $"{ST.Text("level")}: {item.upgradeLevel}/{cap}";
        itemRefinement.Text = isRelic ? ST.Text("relic")
            : $"{content.GetRefinementName(item.itemRefinementQuality)} {ContentDatabase.GetRefinementBuff(item.itemRefinementQuality)}";
        titleBg.Color = grade.color.Brightness(0.9f);
        glowBg.Color = grade.color.WithAlpha(glowBg.Alpha);
        rankBg.Color = grade.color.Brightness(1.1f);

        bool isWeapon = item.itemType == ItemGreaterType.Weapon;
        if (isWeapon && content.GetItemPrefab(item.itemId)?.Get<QVWeapon>() is { } weapon)
            masteryText.Text = ST.Text("activates_mastery", MasteryManager.GetMasteryName(weapon.data.masteryType));
        else if (EquippedCopy(item) is { } copy)
            masteryText.Text = Name("take_off_first", copy);
        else if (ReplacedItem(item) is { } equippedItem)
            masteryText.Text = Name("takes_the_place_of", equippedItem);
        else
            masteryText.Text = "";
        bool hasMasteryText = masteryText.Text.Length > 0;
        window.Height = hasMasteryText ? WeaponHeight : OtherHeight;
        seperator.Object.Active = masteryText.Object.Active = hasMasteryText;

        ShowActions(item, cap);
        UpdateMainStatLines();
        UpdateBonusStatLines();
        UpdateItemPower();
        if (item.isSpecialItem || item.isStashed || item.isTestItem || item.isTimedItem)
            HideSalvage();
        if (isRelic)
            SetForRelic(item);
        if (readOnly)
            SetReadOnly();
        CheckForTutorial();

        string Name(string key, QVInventory.QVItemData equippedItem) =>
            ST.Text(key, $"<color={HexOf(equippedItem.itemGrade)}>{ContentDatabase.GetItemName(equippedItem.itemId)}</color>", equippedItem.upgradeLevel);
    }

    /// <summary>Returns the equipped copy of this trinket or pet, or null if there is none. The hero can't equip the same one twice.</summary>
    private QVInventory.QVItemData? EquippedCopy(QVInventory.QVItemData item) =>
        !item.isEquipped && !readOnly && item.itemType.Value is ItemGreaterType.Trinket or ItemGreaterType.Follower
            ? Inventory.activeEquipment.Values.FirstOrDefault(equippedItem => equippedItem?.itemId == item.itemId)
            : null;

    /// <summary>
    /// Returns the equipped ring, trinket or pet that this item would replace, or null if there is none. Also returns null for items with only one slot,
    /// because players know which item these replace.
    /// </summary>
    private QVInventory.QVItemData? ReplacedItem(QVInventory.QVItemData item) =>
        !item.isEquipped && !readOnly && ST.ContentManager.GetAppropriateSlot(item.itemId) is var slot
        && slot is EquipmentSlot.Jewelry2 or EquipmentSlot.Trinket2 or EquipmentSlot.Follower2 ? Inventory.activeEquipment[slot] : null;

    /// <summary>Calls the action with the behavior of the equipped item, or with a temporary one if the item isn't equipped.</summary>
    private void WithBehavior(Action<QVItem> action)
    {
        if (itemData!.itemInstance?.FirstOrDefault().OrNull() is { } equipped)
        {
            action(equipped);
            return;
        }
        var (behavior, _) = ST.ContentManager.CreateDummyItem(itemData.itemId, itemData);
        if (behavior is null)
            return;
        action(behavior);
        behavior.Object.DestroyNow();
    }

    private void HandleSockets()
    {
        if (itemData is not { } item || activeJewelSocketDisplayerGroup is not { } sockets)
            return;
        sockets.Object.Active = JewelFeatureSettings.CanHaveSocket(item.itemGrade);
        if (sockets.Object.Active)
            sockets.SetUp(
                item.jewels, JewelFeatureSettings.GetSocketCount(item), enlargeIcon: false, showStars: true, shouldOpenJewelPopUp: true, openOverlay);
    }

    private void UpdateItemPower()
    {
        var item = itemData!;
        int power = GameProgressConfig.CalculateItemPower(item);
        itemPowerText.Object.Active = true;
        itemPowerText.Text = $"<sprite name=\"heroPower\">{power}";
        var position = itemPowerBaseAnchorPos;
        if (isRelic)
            position += new Vector2(0, 5);
        if (item.itemGrade.Value is ItemRank.RadiantEpic or ItemRank.RadiantAscended or ItemRank.Divine1 or ItemRank.Divine2 or > ItemRank.Celestial)
            position += itemPowerAnchorPossAddIfRankSpecific;
        itemPowerText.Rect.AnchoredPosition = position;
        itemPowerButton.Click.Clear();
        itemPowerButton.Click.Add(() => ST.UIManager.BubbleNotification(
            itemPowerButton.Transform, $"{ST.Text("item_power")}: {power}", 1.5f, offset: new(0, 50, 0)));
    }

    /// <summary>Adapts the window to relics, which get stronger with experience instead of upgrades.</summary>
    private void SetForRelic(QVInventory.QVItemData item)
    {
        materialContainerRect.Object.Active = false;
        upgradeButton.ClearOnClick();
        secureButton.Click.Clear();
        salvageButton.Click.Clear();
        upgradeButton.SetButtonVisibility(false);
        HideSalvage();
        xpSlider.Object.Active = true;
        securedItemGroup.Object.Active = false;
        viewingItemContainer.SetItemPopUpContainerForRelic();
        statContainerRect.AnchoredPosition = statContainerRectRelicPos;
        statContainerRect.Height = 515;
        var equip = (RectTransform)equipButton.Transform;
        equip.AnchoredPosition = equip.AnchoredPosition with { X = 0 };

        int level = item.upgradeLevel;
        if (level >= RelicSettings.maxRelicLevel)
        {
            descriptionText.Text = ST.Text("relic_at_max");
            xpSlider.Value = 1;
            xpText.Text = "";
        }
        else if (level >= RelicSettings.GetMaxLevelForItemRank(item.itemGrade))
        {
            var rank = RelicSettings.GetRequiredRank(level);
            descriptionText.Text = ST.Text("relic_required_rank", $"<b><color={HexOf(rank)}>{ST.ContentManager.GetItemRankName(rank)}</color></b>");
            xpSlider.Value = 0;
            xpText.Text = "";
        }
        else
        {
            descriptionText.Text = ST.Text("relic_upgrade");
            int required = RelicSettings.GetRequiredXp(level);
            item.itemXp ??= 0;
            xpSlider.Value = (float)item.itemXp.Value / required;
            xpText.Text = $"{item.itemXp.Value} / {required}";
        }
    }

    private static string HexOf(ItemRank rank) => ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(rank).color);
}
