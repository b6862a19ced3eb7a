namespace Game;

/// <summary>What forge, refining and their neighbours share: how prices read, and what an item would become.</summary>
internal static class CraftingTools
{
    /// <summary>A price with a tick, or a cross when the player lacks it.</summary>
    public static string Describe(UpgradeCostDetails cost) =>
        $"<size=55><sprite name=\"{ST.CurrencyManager.GetCurrencyTag(cost.currencyType)}\"></size> x {ST.FormatNumber(cost.currencyAmount)} "
        + Mark(ST.CurrencyManager.GetAmount(cost.currencyType) >= cost.currencyAmount);

    public static string Mark(bool isMet) => isMet ? "<sprite name=\"checkMark\">" : "<sprite name=\"crossMark\">";

    public static string Line(CurrencyType currency, long amount) => $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> {ST.FormatNumber(amount)}";

    public static string Owned(CurrencyType currency) => Line(currency, ST.CurrencyManager.GetAmount(currency)) + "\n";

    /// <summary>From red over yellow to green.</summary>
    public static string ChanceColor(float percent)
    {
        Color red = new(1, 0, 0), yellow = new(1, 0.92156863f, 0.015686275f), green = new(0, 1, 0);
        return "#" + ST.ColorToHex(percent < 50 ? Color.Lerp(red, yellow, percent / 50) : Color.Lerp(yellow, green, (percent - 50) / 50));
    }

    public static Color Glow(ItemRank rank) => ST.ContentManager.GetItemGradePresentationData(rank).color.Brightness(1.75f);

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

    /// <summary>An item that lies in a view shows what changes about it, and lets go when it is taken away.</summary>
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

    public static void ScrollBagUp()
    {
        if (ST.UIManager.HeroTab?.ScrollView is not { } view)
            return;
        Tweens.Stop(view);
        Tweens.To(view, () => view.VerticalPosition, at => view.VerticalPosition = at, 1, 0.5).Delay(0.1);
    }
}
