using System.Numerics;

namespace Game;

// What the window says.
public partial class ItemPopUp
{
    private const float WeaponHeight = 1200, OtherHeight = 1120;

    /// <summary>However often it is asked for in a frame, the window is filled once, also while the game stands still.</summary>
    public void UpdateContent()
    {
        if (itemData is null)
        {
            Log.Error("Item data is null for this popup");
            return;
        }
        this.StopCall(RefreshCall);
        this.CallAfter(ScheduledSet, 0, RefreshCall, isTimeScaleDependent: false);
    }

    public void ShouldShowBadges() { }

    public void AdjustGradeRelatedStuff() { }

    private void ScheduledSet()
    {
        if (isDone || itemData is not { } item)
            return;
        var content = ST.ContentManager;
        var grade = content.GetItemGradePresentationData(item.itemGrade);
        WithBehaviour(behaviour => descriptionText.Text = behaviour.GetFormattedDescription());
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
        else if (WornCopy(item) is { } copy)
            masteryText.Text = Name("take_off_first", copy);
        else if (WhatMakesWay(item) is { } worn)
            masteryText.Text = Name("takes_the_place_of", worn);
        else
            masteryText.Text = "";
        bool hasLine = masteryText.Text.Length > 0;
        window.Height = hasLine ? WeaponHeight : OtherHeight;
        seperator.Object.Active = masteryText.Object.Active = hasLine;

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

        string Name(string key, QVInventory.QVItemData worn) =>
            ST.Text(key, $"<color={HexOf(worn.itemGrade)}>{ContentDatabase.GetItemName(worn.itemId)}</color>", worn.upgradeLevel);
    }

    /// <summary>Nobody wears two trinkets or pets of a kind.</summary>
    private QVInventory.QVItemData? WornCopy(QVInventory.QVItemData item) =>
        !item.isEquipped && !readOnly && item.itemType.Value is ItemGreaterType.Trinket or ItemGreaterType.Follower
            ? Inventory.activeEquipment.Values.FirstOrDefault(worn => worn?.itemId == item.itemId)
            : null;

    /// <summary>The item that makes way for a new one; null with two rings, trinkets or pets, because nobody could guess which goes.</summary>
    private QVInventory.QVItemData? WhatMakesWay(QVInventory.QVItemData item) =>
        !item.isEquipped && !readOnly && ST.ContentManager.GetAppropriateSlot(item.itemId) is var slot
        && slot is EquipmentSlot.Jewelry2 or EquipmentSlot.Trinket2 or EquipmentSlot.Follower2 ? Inventory.activeEquipment[slot] : null;

    /// <summary>Asks the worn item's own behaviour, or one that is made for the question.</summary>
    private void WithBehaviour(Action<QVItem> ask)
    {
        if (itemData!.itemInstance?.FirstOrDefault().OrNull() is { } live)
        {
            ask(live);
            return;
        }
        var (behaviour, _) = ST.ContentManager.CreateDummyItem(itemData.itemId, itemData);
        if (behaviour is null)
            return;
        ask(behaviour);
        behaviour.Object.DestroyNow();
    }

    private void HandleSockets()
    {
        if (itemData is not { } item || activeJewelSocketDisplayerGroup is not { } sockets)
            return;
        sockets.Object.Active = JewelFeatureSettings.CanHaveSocket(item.itemGrade);
        if (sockets.Object.Active)
            sockets.SetUp(
                item.jewels, JewelFeatureSettings.GetSocketCountForEquipment(ST.ContentManager.GetAppropriateSlot(item.itemId), item.itemGrade),
                enlargeIcon: false, showStars: true, shouldOpenJewelPopUp: true, openOverlay);
    }

    private void UpdateItemPower()
    {
        var item = itemData!;
        int power = GameProgressConfig.CalculateItemPower(item);
        itemPowerText.Object.Active = true;
        itemPowerText.Text = $"<sprite name=\"heroPower\">{power}";
        var place = itemPowerBaseAnchorPos;
        if (isRelic)
            place += new Vector2(0, 5);
        if (item.itemGrade.Value is ItemRank.RadiantEpic or ItemRank.RadiantAscended or ItemRank.Divine1 or ItemRank.Divine2 or > ItemRank.Celestial)
            place += itemPowerAnchorPossAddIfRankSpecific;
        itemPowerText.Rect.AnchoredPosition = place;
        itemPowerButton.Click.Clear();
        itemPowerButton.Click.Add(() =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            ST.UIManager.BubbleNotification(
                itemPowerButton.Transform, $"{ST.Text("item_power")}: {power}", 1.5f,
                targetType: TutorialTargetType.RectTransformSSOverlay, offset: new(0, 50, 0));
        });
    }

    /// <summary>Relics grow by experience, not by upgrades.</summary>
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
            (xpSlider.Value, xpText.Text) = (1, "");
        }
        else if (level >= RelicSettings.GetMaxLevelForItemRank(item.itemGrade))
        {
            var rank = RelicSettings.GetRequiredRank(level);
            descriptionText.Text = ST.Text("relic_required_rank", $"<b><color={HexOf(rank)}>{ST.ContentManager.GetItemRankName(rank)}</color></b>");
            (xpSlider.Value, xpText.Text) = (0, "");
        }
        else
        {
            descriptionText.Text = ST.Text("relic_upgrade");
            int needed = RelicSettings.GetRequiredXp(level);
            item.itemXp ??= 0;
            xpSlider.Value = (float)item.itemXp.Value / needed;
            xpText.Text = $"{item.itemXp.Value} / {needed}";
        }
    }

    private static string HexOf(ItemRank rank) => ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(rank).color);
}
