namespace Game;

// Buttons with a price.
public partial class GenericButton
{
    [NotAuthored] public bool currencySpender;

    /// <summary>All of them are paid.</summary>
    [NotAuthored] public List<UpgradeCostDetails>? upgradeCostDetails;

    /// <summary>Which of the costs the caption shows.</summary>
    [NotAuthored] public int costLineIndex;

    /// <summary>Shown with the cost, mostly the action's name.</summary>
    [NotAuthored] public string? firstLine;

    /// <summary>Cost and first line on one line.</summary>
    [NotAuthored] public bool sideBySide;

    /// <summary>The first line alone.</summary>
    [NotAuthored] public bool ignoreCostText;

    /// <summary>The cost first.</summary>
    [NotAuthored] public bool switchLines;

    /// <summary>Adds the owned amount to the cost.</summary>
    [NotAuthored] public bool showAmountHave;

    [NotAuthored] public bool subscribedToCurrencyChange;
    [NotAuthored] public bool gemConfirmationDisabled;

    /// <summary>Asked before anything is spent; if not, the click fails and costs nothing.</summary>
    [NotAuthored] public Func<bool>? isStillWorthIt;

    /// <summary>Set if a click takes nothing yet: whoever set it calls <see cref="ConsumeCosts"/> later. Tells what else is promised by then.</summary>
    [NotAuthored] public Func<List<UpgradeCostDetails>?>? paysLater;

    [NotAuthored] public bool isRequiresConfirmation;
    [NotAuthored] public string? confirmationTitle;
    [NotAuthored] public string? confirmationText;
    [NotAuthored] public float confirmationHeight;
    private GenericPopUp? confirmation;
    private bool tellsWhatLacks;

    public void SetCurrencySpender(
        List<UpgradeCostDetails>? costDetails, string? firstLine, int costLineIndex = 0, bool sideBySide = false, bool ignoreCostText = false)
    {
        this.ignoreCostText = ignoreCostText;
        BeginCosts(costDetails, firstLine, costLineIndex, sideBySide);
    }

    public void SetCurrencySpender(
        CurrencyType currencyType, long amount, string? firstLine = "", int costLineIndex = 0, bool sideBySide = false,
        bool switchLines = false, bool showAmountHave = false)
    {
        this.switchLines = switchLines;
        this.showAmountHave = showAmountHave;
        BeginCosts([new(currencyType, amount)], firstLine, costLineIndex, sideBySide);
    }

    public void RemoveCurrencySpender()
    {
        currencySpender = false;
        upgradeCostDetails = null;
        paysLater = null;
        UnsubscribeCurrencyChange();
    }

    /// <summary>Takes the costs from the wallet, without looking whether they are there.</summary>
    public void ConsumeCosts()
    {
        if (!currencySpender || upgradeCostDetails is null)
            return;
        foreach (var cost in upgradeCostDetails)
            ST.CurrencyManager.RemoveAmount(cost.currencyType, cost.currencyAmount);
    }

    /// <summary>The wallet holds every cost.</summary>
    public bool ValidateCosts() =>
        currencySpender && upgradeCostDetails is { Count: > 0 } costs && costs.All(CanPay);

    private bool CanPay(UpgradeCostDetails cost)
    {
        long promised = paysLater?.Invoke()?
            .Where(other => other.currencyType.Value == cost.currencyType.Value).Sum(static other => (long)other.currencyAmount) ?? 0;
        return ST.CurrencyManager.GetAmount(cost.currencyType) - promised >= cost.currencyAmount;
    }

    /// <summary>Shows the price, and whether the player can pay it.</summary>
    public void UpdateCanAffordState()
    {
        if (upgradeCostDetails is not { Count: > 0 } costs)
        {
            SetButtonInteractivity(false);
            return;
        }
        var shown = costs[costLineIndex];
        string cost = CostText(shown);
        if (showAmountHave)
            cost += "/" + ST.FormatNumber(ST.CurrencyManager.GetAmount(shown.currencyType));
        bool affordable = ValidateCosts();
        // Short of gems the click leads to where there are more.
        SetButtonInteractivity(affordable || CostsGems);
        // What is shown may be there while another cost is not.
        if (!CanPay(shown))
            cost = $"<color=red>{cost}</color>";
        string separator = sideBySide ? " " : "\n ";
        SetButtonTitle(
            ignoreCostText ? firstLine ?? ""
            : string.IsNullOrEmpty(firstLine) ? cost
            : switchLines ? cost + separator + firstLine
            : firstLine + separator + cost);
    }

    public void UnsubscribeCurrencyChange()
    {
        if (subscribedToCurrencyChange && ST.CurrencyManager is { } wallet)
            wallet.OnCurrencyChange -= CurrencyChanged;
        subscribedToCurrencyChange = false;
    }

    public void DisableGemConfirmation() => gemConfirmationDisabled = true;

    /// <summary>Asks before the costs are spent.</summary>
    public void RequireConfirmation(string title, string text, float height = 475) =>
        (isRequiresConfirmation, confirmationTitle, confirmationText, confirmationHeight) = (true, title, text, height);

    public void RemoveConfirmation() => (isRequiresConfirmation, confirmationTitle, confirmationText) = (false, null, null);

    private bool CostsGems => upgradeCostDetails?.Any(c => c.currencyType == CurrencyType.Gem) == true;

    internal static string CostText(UpgradeCostDetails cost) =>
        $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(cost.currencyType)}\"> {ST.FormatNumber((long)cost.currencyAmount)}";

    private void BeginCosts(List<UpgradeCostDetails>? costs, string? line, int lineIndex, bool onOneLine)
    {
        (upgradeCostDetails, firstLine, costLineIndex, sideBySide, currencySpender) = (costs, line, lineIndex, onOneLine, true);
        UpdateCanAffordState();
        SubscribeCurrencyChange();
        if (tellsWhatLacks)
            return;
        tellsWhatLacks = true;
        button.ExplainLock(WhatLacks);
    }

    /// <summary>Nothing if the price is not what locks the button.</summary>
    private string? WhatLacks() => currencySpender ? WhatLacksFor(upgradeCostDetails ?? []) : null;

    /// <summary>"Still missing: 11 scrolls", or nothing.</summary>
    public static string? WhatLacksFor(IEnumerable<UpgradeCostDetails> costs)
    {
        var missing =
            (from cost in costs
             let more = (long)cost.currencyAmount - ST.CurrencyManager.GetAmount(cost.currencyType)
             where more > 0
             select CostText(new(cost.currencyType, more))).ToList();
        return missing.Count == 0 ? null : ST.Text("still_missing_x", string.Join("  ", missing));
    }

    private void SubscribeCurrencyChange()
    {
        // One that is hidden asks when it is shown. If that never happens nobody would tell the wallet that it is gone.
        if (subscribedToCurrencyChange || !IsActiveAndEnabled)
            return;
        ST.CurrencyManager.OnCurrencyChange += CurrencyChanged;
        subscribedToCurrencyChange = true;
    }

    private void CurrencyChanged(CurrencyType type, long before, long after) => UpdateCanAffordState();

    private void Spend(Action<bool>? callback)
    {
        // The question about the last click is still open.
        if (confirmation is { IsDestroyed: false, isDone: false })
            return;
        if (isStillWorthIt?.Invoke() == false)
        {
            callback?.Invoke(false);
            return;
        }
        if (!ValidateCosts())
        {
            Refuse(callback);
            return;
        }
        if (!gemConfirmationDisabled && CostsGems && SaveManager.options.confirmationOnGemSpend)
            confirmation = ST.UIManager.ShowGenericPopUp(
                ST.Text("purchase_confirmation_title"),
                ST.Text("are_you_sure_purchase_confirmation", $"\n<size=45>{string.Join("\n", upgradeCostDetails!.Select(CostText))}</size>")
                    + $"\n\n<color=#3C5269><size=28>{ST.Text("you_can_disable_this_confirmation")}</size></color>",
                [
                    new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                    new(ST.Text("purchase"), ButtonGenericTypes.Positive, () => SpendAndSucceed(callback)) { NeedsClick = true },
                ],
                475);
        else if (isRequiresConfirmation)
            confirmation = ST.UIManager.ShowGenericPopUp(
                confirmationTitle ?? "", confirmationText ?? "",
                [
                    new(ST.Text("no"), ButtonGenericTypes.Negative),
                    new(ST.Text("yes"), ButtonGenericTypes.Positive, () => SpendAndSucceed(callback)) { NeedsClick = true },
                ],
                confirmationHeight);
        else
            SpendAndSucceed(callback);
        ClickEffect();
    }

    /// <summary>Wallet and offer may have changed while the player was asked.</summary>
    private void SpendAndSucceed(Action<bool>? callback)
    {
        if (isStillWorthIt?.Invoke() == false)
        {
            callback?.Invoke(false);
            return;
        }
        if (!ValidateCosts())
        {
            Refuse(callback);
            return;
        }
        if (paysLater is null)
            ConsumeCosts();
        callback?.Invoke(true);
    }

    private void Refuse(Action<bool>? callback)
    {
        if (CostsGems)
            ST.UIManager.GemsPopUp();
        callback?.Invoke(false);
        ClickEffect();
    }
}
