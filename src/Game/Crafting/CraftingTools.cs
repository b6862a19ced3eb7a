namespace Game;

/// <summary>Texts, previews and dialogs shared by the crafting windows.</summary>
internal static class CraftingTools
{
    /// <summary>Returns the text for a price, with a check mark if the player can pay it, or a cross if not.</summary>
    public static string Describe(UpgradeCostDetails cost) =>
        $"<size=48><sprite name=\"{ST.CurrencyManager.GetCurrencyTag(cost.currencyType)}\"></size> x {ST.FormatNumber(cost.currencyAmount)} "
        + Mark(ST.CurrencyManager.GetAmount(cost.currencyType) >= cost.currencyAmount);

    public static string Mark(bool isMet) => isMet ? "<sprite name=\"checkMark\">" : "<sprite name=\"crossMark\">";

    public static string Line(CurrencyType currency, long amount) =>
        $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> {ST.FormatNumber(amount)}";

    public static string Owned(CurrencyType currency) => Line(currency, ST.CurrencyManager.GetAmount(currency)) + "\n";

    /// <summary>Returns the color for a chance, from red through yellow to green.</summary>
    public static string ChanceColor(float percent)
    {
        var yellow = new Color(1, 0.92156863f, 0.015686275f);
        return ST.ColorToHex(percent < 50 ? Color.Lerp(Color.Red, yellow, percent / 50) : Color.Lerp(yellow, Color.Green, (percent - 50) / 50));
    }

    public static Color ColorOf(ItemRank rank) => ST.ContentManager.GetItemGradePresentationData(rank).color;

    /// <summary>Tints the sparks. They are almost white at first and then take on the color.</summary>
    public static void SetParticleColor(UiSparks sparks, Color color)
    {
        sparks.Color = color;
        sparks.FreshColor = Color.Lerp(color.Brightness(1.75f).Saturation(1.25f), Color.White, 0.6f);
    }

    /// <summary>Creates a copy of an item for display, optionally with another rank and refinement quality.</summary>
    public static QVInventory.QVItemData Preview(QVInventory.QVItemData item, int rankSteps = 0, int qualitySteps = 0) => new()
    {
        itemId = item.itemId,
        itemGrade = item.itemGrade.Value + rankSteps,
        itemRefinementQuality = item.itemRefinementQuality.Value + qualitySteps,
        upgradeLevel = item.upgradeLevel,
        isEquipped = item.isEquipped,
        itemType = item.itemType,
        isSecured = item.isSecured,
        isSpecialItem = item.isSpecialItem,
        rankRoll = item.rankRoll,
    };

    /// <summary>Shows an item in a slot, or empties the slot if the item is null.</summary>
    public static void Place(ItemContainer slot, QVInventory.QVItemData? item)
    {
        if (item is null)
            slot.SetEmpty(null);
        else
            slot.SetData(item);
        slot.HideBadges();
    }

    /// <summary>Like <see cref="Place"/>, for windows above the hero page. The slot plays an animation.</summary>
    public static void Fill(ItemContainer slot, QVInventory.QVItemData? item)
    {
        Place(slot, item);
        slot.opensOnOverlay = true;
        slot.RemoveSubscriptions();
        slot.ItemChangedEffect(0, changeSibling: false);
    }

    public static void ScrollBagUp()
    {
        if (ST.UIManager.HeroTab?.ScrollView is not { } view)
            return;
        Tweens.Stop(view);
        view.TweenScrollY(1, 0.5).Delay(0.1);
    }

    /// <summary>Asks the player to confirm a purchase. Charges them if they accept, and then calls the action.</summary>
    public static void Confirm(string message, float height, CurrencyType currency, long amount, Action onPaid, Func<bool>? isStillWorthIt = null) =>
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"), message,
            [
                new(ST.Text("no"), ButtonGenericTypes.Negative),
                new(
                    ST.Text("yes") + "  ", ButtonGenericTypes.Positive, onPaid, currencyType: currency, currencyAmount: amount,
                    isCurrencySpender: true, gemSpendConfirmationPopUpDisabled: true, isStillWorthIt: isStillWorthIt),
            ],
            height);

    public static void Celebrate()
    {
        ST.AudioManager.PlaySound("RefiningSuccess");
        ST.AudioManager.PlaySound("ForgingSuccess");
    }
}
