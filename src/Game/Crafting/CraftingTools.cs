namespace Game;

/// <summary>What forge, refining and their neighbours share: how prices read, and what an item would become.</summary>
internal static class CraftingTools
{
    /// <summary>A price with a tick, or a cross when the player lacks it.</summary>
    public static string Describe(UpgradeCostDetails cost) =>
        $"<size=48><sprite name=\"{ST.CurrencyManager.GetCurrencyTag(cost.currencyType)}\"></size> x {ST.FormatNumber(cost.currencyAmount)} "
        + Mark(ST.CurrencyManager.GetAmount(cost.currencyType) >= cost.currencyAmount);

    public static string Mark(bool isMet) => isMet ? "<sprite name=\"checkMark\">" : "<sprite name=\"crossMark\">";

    public static string Line(CurrencyType currency, long amount) =>
        $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> {ST.FormatNumber(amount)}";

    public static string Owned(CurrencyType currency) => Line(currency, ST.CurrencyManager.GetAmount(currency)) + "\n";

    /// <summary>From red over yellow to green.</summary>
    public static string ChanceColor(float percent)
    {
        var yellow = new Color(1, 0.92156863f, 0.015686275f);
        return ST.ColorToHex(percent < 50 ? Color.Lerp(Color.Red, yellow, percent / 50) : Color.Lerp(yellow, Color.Green, (percent - 50) / 50));
    }

    public static Color ColorOf(ItemRank rank) => ST.ContentManager.GetItemGradePresentationData(rank).color;

    /// <summary>Sparks that are born nearly white and glow out in the colour.</summary>
    public static void SetParticleColor(UiSparks sparks, Color color)
    {
        sparks.Color = color;
        sparks.FreshColor = Color.Lerp(color.Brightness(1.75f).Saturation(1.25f), Color.White, 0.6f);
    }

    /// <summary>A copy to look at, which nobody owns.</summary>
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

    /// <summary>Puts another item into a view, which from then on follows its changes instead of those of the one before.</summary>
    public static void Swap(ItemContainer place, QVInventory.QVItemData? next, Action onUpdate)
    {
        if (place.itemData is { } before)
            before.OnUpdate -= onUpdate;
        if (next is null)
            place.SetEmpty(null);
        else
        {
            place.SetData(next);
            next.OnUpdate += onUpdate;
        }
        place.HideBadges();
    }

    /// <summary>Puts an item into a slot of a workshop, or empties the slot.</summary>
    public static void Fill(ItemContainer slot, QVInventory.QVItemData? item)
    {
        if (item is null)
            slot.SetEmpty(null);
        else
            slot.SetData(item);
        slot.opensOnOverlay = true;
        slot.RemoveSubscriptions();
        slot.HideBadges();
        slot.ItemChangedEffect(0, false);
    }

    public static void ScrollBagUp()
    {
        if (ST.UIManager.HeroTab?.ScrollView is not { } view)
            return;
        Tweens.Stop(view);
        Tweens.To(view, () => view.VerticalPosition, at => view.VerticalPosition = at, 1, 0.5).Delay(0.1);
    }

    /// <summary>Asks; yes takes the price, then acts.</summary>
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

    public static void Explain(string titleKey, string textKey, float height) => ST.UIManager.ShowGenericPopUpForced(
        ST.Text(titleKey), ST.Text(textKey), [new(ST.Text("i_understand"), ButtonGenericTypes.Positive)], height, hideCloseButtons: true);

    public static void Celebrate()
    {
        ST.AudioManager.PlaySound("RefiningSuccess");
        ST.AudioManager.PlaySound("ForgingSuccess");
    }
}
