using System.Collections;
using System.Numerics;
using System.Text;

namespace Game;

// The actions of the buttons, and the tutorial.
public partial class ItemPopUp
{
    private const string UpgradeTutorial = "UpgradeItem";
    private const float IconScale = 1.15f;
    private bool isTutorialQueued;
    private GenericPopUp? salvageQuestion;

    private static HeroTab? Tab => ST.UIManager.HeroTab.OrNull();

    private void ShowActions(QVInventory.QVItemData item, int cap)
    {
        upgradeButton.RemoveCurrencySpender();
        upgradeButton.ClearOnClick();
        upgradeToMax.ClearOnClick();
        upgradeToMax.SetButtonInteractivity(false);
        upgradeToMax.SetButtonVisibility(false);

        equipButton.SetButtonGenericType(item.isEquipped ? ButtonGenericTypes.Orange : ButtonGenericTypes.Yellow);
        equipButton.SetButtonTitle(ST.Text(item.isEquipped ? "unequip" : "equip"));
        itemInStashText.Object.Active = item.isStashed;
        moveToStashButton.SetButtonOnClick(MoveToStash);
        moveToStashButton.SetButtonGenericType(item.isStashed ? ButtonGenericTypes.Orange : ButtonGenericTypes.Neutral);
        moveToStashButton.SetButtonTitle(ST.Text(item.isStashed ? "move_to_bag" : "move_to_stash"));
        moveToStashButton.SetButtonVisibility(HeroTab.IsOpenIn(HeroTab.ViewState.Stash));
        if (isRelic)
            return;

        var currencies = ST.CurrencyManager;
        var costs = GameProgressConfig.GetUpgradeCostForItem(item.itemType, item.upgradeLevel);
        CurrencyType scroll = costs[0].currencyType, gold = costs[1].currencyType;
        long needed = costs[0].currencyAmount, owned = currencies.GetAmount(scroll);
        upgradeMaterialContainer.SetData(scroll, needed);
        upgradeMaterialContainer.RemoveOnClick();
        upgradeMaterialText.Text =
            $"{currencies.GetCurrencyName(scroll, (int)Math.Min(needed, int.MaxValue))} <color={(owned < needed ? "red" : "green")}>{owned}</color>/{needed}";
        materialContainerRect.Object.Active = item.upgradeLevel < cap;
        if (item.upgradeLevel >= cap)
        {
            upgradeButton.SetButtonInteractivity(false);
            upgradeButton.SetButtonTitle(ST.Text("max"));
            return;
        }
        upgradeButton.SetButtonInteractivity(true);
        upgradeButton.SetCurrencySpender(costs, ST.Text("upgrade"), 1);
        upgradeButton.WhenPaid(UpgradeItem);
        var (count, scrolls, price) = CalculateMaxPossibleUpgrades(owned, currencies.GetAmount(gold), item.upgradeLevel, cap);
        if (!itemUpgradedOnce || count < 2)
            return;
        upgradeToMax.SetButtonVisibility(true);
        upgradeToMax.SetButtonInteractivity(true);
        UpgradeCostDetails[] totalCosts = [new(scroll, scrolls), new(gold, price)];
        upgradeToMax.SetCurrencySpender(
            [.. totalCosts], $"{ST.Text("max_upgrade")}\n {string.Join("  ", totalCosts.Select(GenericButton.CostText))}", ignoreCostText: true);
        upgradeToMax.WhenPaid(() => UpgradeToMax(count));
    }

    /// <summary>Returns the number of upgrades the player can afford, and their total price.</summary>
    public (int Count, long Scrolls, long Gold) CalculateMaxPossibleUpgrades(
        long playerScrollCount, long playerGoldCount, int currentUpgradeLevel, int maxUpgradeLevel)
    {
        int count = 0;
        long scrolls = 0, gold = 0;
        while (currentUpgradeLevel + count < maxUpgradeLevel)
        {
            var step = GameProgressConfig.GetUpgradeCostForItem(itemData!.itemType, currentUpgradeLevel + count);
            if (playerScrollCount < scrolls + step[0].currencyAmount || playerGoldCount < gold + step[1].currencyAmount)
                break;
            scrolls += step[0].currencyAmount;
            gold += step[1].currencyAmount;
            count++;
        }
        return (count, scrolls, gold);
    }

    /// <summary>Upgrades the item by one level. Charge the player before calling this.</summary>
    public void UpgradeItem()
    {
        var item = itemData!;
        if (item.upgradeLevel >= GameProgressConfig.GetMaxUpgradeLevelForRank(item.itemGrade))
            return;
        itemUpgradedOnce = true;
        item.upgradeLevel++;
        ST.AudioManager.PlaySound("ItemUpgrade");
        ST.SaveManager.SavePlayerProgressData();
        UpdateContent();
        Inventory.DoItemRelatedUpdates(item.itemId);
        upgradeCoroutine?.Stop();
        upgradeCoroutine = Run(UpgradeEffects());
        item.ItemDataUpdated();
        CountUpgrade();
    }

    private void UpgradeToMax(int levels)
    {
        itemData!.upgradeLevel += levels - 1;
        for (int i = 1; i < levels; i++)
            CountUpgrade();
        UpgradeItem();
    }

    private static void CountUpgrade()
    {
        ST.GameplayManager.OnItemUpgrade.Raise();
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.UpgradeItem, 1);
    }

    public IEnumerator UpgradeEffects()
    {
        foreach (var line in mainUpgradingStatLines)
        {
            Tweens.Stop(line.Transform);
            line.Transform.TweenScale(1.4f, 0.2).From(1).Delay(0.25);
            // Update the layout again at the end, because it may have measured the enlarged line in the meantime.
            line.Transform.TweenScale(1, 0.2).Delay(0.5).OnEnd(statLinesContainer.LayoutChanged);
        }
        var icon = viewingItemContainer.Transform;
        Tweens.Stop(icon);
        Tweens.Stop(itemLevel.Transform);
        Tweens.Stop(glowBg);
        Tweens.Stop(glowBg.Transform);
        Tweens.Stop(groupRect);
        groupRect.LocalScale = Vector3.One;
        groupRect.AnchoredPosition = new(0, -135);
        var rest = groupRect.LocalPosition;
        Tweens.Sequence(this)
            .Append(icon.TweenScale(IconScale * 1.4f, 0.3).From(IconScale))
            .Append(icon.TweenScale(IconScale, 0.15).Ease(Ease.OutBack))
            .Insert(0, groupRect.TweenShakePosition(new(15, 15, 0), 0.4).OnEnd(() => groupRect.LocalPosition = rest))
            .Target(icon);
        yield return Wait.Seconds(0.1);

        Tweens.Sequence(this).Append(itemLevel.Transform.TweenScale(1.5f, 0.3).From(1)).Append(itemLevel.Transform.TweenScale(1, 0.15))
            .Target(itemLevel.Transform);
        Tweens.Sequence(this)
            .Append(glowBg.TweenAlpha(1, 0.3).From(0)).Join(glowBg.Transform.TweenScale(1.5f, 0.3))
            .Append(glowBg.Transform.TweenScale(1, 0.2))
            .Append(glowBg.TweenAlpha(1, 0.1))
            .Target(glowBg);
    }

    /// <summary>
    /// Protects the item from being salvaged, or removes the protection. While it is protected, the secure button replaces the salvage button.
    /// </summary>
    public void SecuredItem(bool active)
    {
        var item = itemData!;
        securedItemGroup.TweenAlpha(active ? 1 : 0, 0.3);
        item.isSecured = active;
        var button = (RectTransform)secureButton.Transform;
        if (active)
        {
            button.TweenAnchored(SalvageButtonPosition, 0.25);
            salvageButton.Object.Active = false;
        }
        else if (!item.isEquipped)
        {
            button.TweenAnchored(new(initialSecureButtonPosition.X, initialSecureButtonPosition.Y), 0.25);
            salvageButton.Object.Active = true;
        }
        ST.SaveManager.SavePlayerProgressData();
    }

    public void SecureButtonOnClick()
    {
        if (isDone)
            return;
        var item = itemData!;
        bool wasSecured = item.isSecured;
        if (!wasSecured)
            ST.AudioManager.PlaySound("SecureItem");
        SecuredItem(!wasSecured);
        viewingItemContainer.SetData(item, ignoreJewelSockets: true);
        viewingItemContainer.RemoveOnClick();
        ST.GameplayManager.OnItemChanged.Raise(item);
        secureButton.Transform.TweenScale(0.85f, 0.075).From(1).OnEnd(() => secureButton.Transform.TweenScale(1, 0.15));
    }

    public void SalvageOnClick()
    {
        // Pop-ups are queued. Two clicks would open two confirmations, and each would give the player the materials.
        if (isDone || salvageQuestion is { IsDestroyed: false, isDone: false })
            return;
        var returns = GameProgressConfig.GetSalvageReturn(itemData!);
        var text = new StringBuilder($"{ST.Text("salvage_desc")}<br><br>{ST.Text("you_will_receive")}<br>");
        Add("", CurrencyType.Gold, returns.TotalGoldSpent);
        Add("   ", returns.ScrollCurrencyType, returns.TotalScrollsSpent);
        foreach (var (currency, amount) in returns.ForgingMaterialReward)
            Add("   ", currency, amount);
        text.Append($"<br><br><size=28><color=red>{ST.Text("item_will_destroyed")}</color></size>");
        ST.AudioManager.PlaySound("SalvageMenu");
        salvageQuestion = ST.UIManager.ShowGenericPopUp(
            ST.Text("salvage_title"), text.ToString(),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("salvage_title"), ButtonGenericTypes.Negative, AcceptSalvage),
            ],
            460);

        void Add(string space, CurrencyType currency, long amount)
        {
            if (amount > 0)
                text.Append($"{space}<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> x {ST.FormatNumber(amount)}");
        }
    }

    private void AcceptSalvage()
    {
        ST.AudioManager.PlaySound("Salvaged");
        if (Tab is { } tab)
            tab.SalvageItem(itemData!, updateBadges: true, doWeaponCheck: true);
        else
            Salvage.Take(itemData!, keepsLastWeapon: true);
        if (this.Alive())
            Close();
    }

    public void EquipButtonOnClick()
    {
        if (isDone)
            return;
        var item = itemData!;
        if (item.isTestItem && ST.GameplayManager.gameMode != GameMode.OpenWorld)
        {
            ST.UIManager.AddNotification($"<color=red>{ST.Text("test_items_only_open_world")}</color>", NotificationType.System);
            return;
        }
        if (item.isEquipped)
        {
            ST.AudioManager.PlaySound("ItemUnEquip");
            // Ask the inventory for the slot. The slots on the hero page are only updated while that page is open.
            if (Inventory.SlotOf(item) is { } slot)
                Inventory.UnequipItem(slot, doUpdates: true);
        }
        else
        {
            if (EquippedCopy(item) is not null)
            {
                ShowError(equipButton, item.itemType == ItemGreaterType.Trinket ? "cant_equip_same_trinket" : "cant_equip_same_pet");
                return;
            }
            ST.AudioManager.PlaySound("ItemEquip");
            Inventory.EquipItem(item);
        }
        OnEquipItem.Raise();
        Close();
    }

    private void MoveToStash(bool isAllowed)
    {
        if (isDone)
            return;
        if (!itemData!.isStashed && Inventory.IsStashFull())
        {
            ShowError(moveToStashButton, "stash_full");
            return;
        }
        if (!isAllowed)
            return;
        ST.AudioManager.PlaySound("ButtonPositive");
        Tab?.MoveItem(itemData);
        Close();
    }

    private static void ShowError(GenericButton button, string key) => ST.UIManager.BubbleNotification(
        button.Transform, ST.Text(key), 4, attachToTarget: true, offset: new(0, 75, 0));

    /// <summary>
    /// Starts the tutorial about items, at most once per window. The last step is to equip the item, so the tutorial needs an item that can be equipped.
    /// </summary>
    public void CheckForTutorial()
    {
        if (isTutorialQueued || !equipButton.Object.Active || itemData is not { isEquipped.Value: false } item || EquippedCopy(item) is not null
            || ST.TutorialManager.IsTutorialCompleted(UpgradeTutorial))
            return;
        isTutorialQueued = true;
        ST.TutorialManager.QueueTutorial(
        [
            // Highlight only the item. Otherwise players would click the window's buttons, which don't react during this step.
            Look(viewingItemContainer.Transform, "ItemPopUpTutorial_01"),
            Look(upgradeButton.Transform, "ItemPopUpTutorial_02"),
            Look(statLinesContainer, "ItemPopUpTutorial_06"),
            // The whole button must be clickable, because clicking it is the only way to continue.
            new(equipButton.Transform, TutorialTargetType.RectTransformSSOverlay, TutorialText("ItemPopUpTutorial_07"), default, default, StepEnd.Action,
                onStart: () => OnEquipItem += static () =>
                {
                    ST.TutorialManager.OnExternalActionTriggered();
                    ST.GameplayManager.RunTutorialAfterFirstItemEquip();
                }),
        ], UpgradeTutorial);

        static TutorialData Look(Transform target, string key) =>
            new(target, TutorialTargetType.RectTransformSSOverlay, TutorialText(key), default, default, StepEnd.Tap);

        static string TutorialText(string key) => ST.GetLocalizedString(LocalizationTable.Tutorial, key);
    }
}
