namespace Game;

public partial class GenericButton
{
    [NotAuthored] public bool currencySpender;

    /// <summary>The price. If it has several entries, all of them are paid.</summary>
    [NotAuthored] public List<UpgradeCostDetails>? upgradeCostDetails;

    /// <summary>Index of the cost that the caption shows.</summary>
    [NotAuthored] public int costLineIndex;

    /// <summary>Text shown with the cost, usually the name of the action.</summary>
    [NotAuthored] public string? firstLine;

    /// <summary>Whether the cost and <see cref="firstLine"/> are shown on one line.</summary>
    [NotAuthored] public bool sideBySide;

    /// <summary>Whether the caption shows only <see cref="firstLine"/>, without the cost.</summary>
    [NotAuthored] public bool ignoreCostText;

    /// <summary>Whether the cost comes before <see cref="firstLine"/>.</summary>
    [NotAuthored] public bool switchLines;

    /// <summary>Whether the caption also shows how much of the currency the player has.</summary>
    [NotAuthored] public bool showAmountHave;

    [NotAuthored] public bool subscribedToCurrencyChange;
    [NotAuthored] public bool gemConfirmationDisabled;

    /// <summary>Checked before the price is paid. If it returns false, the click fails and costs nothing.</summary>
    [NotAuthored] public Func<bool>? isStillWorthIt;

    /// <summary>
    /// If this is set, a click doesn't charge the player. Call <see cref="ConsumeCosts"/> later instead. Returns what the player has
    /// already agreed to spend elsewhere, or null if nothing. Those amounts can't be used for this price.
    /// </summary>
    [NotAuthored] public Func<List<UpgradeCostDetails>?>? paysLater;

    [NotAuthored] public bool isRequiresConfirmation;
    [NotAuthored] public string? confirmationTitle;
    [NotAuthored] public string? confirmationText;
    [NotAuthored] public float confirmationHeight;
    private GenericPopUp? confirmation;
    private bool explainsLock;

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

    /// <summary>Charges the player the whole price. Returns false, and charges nothing, if there is no price or the player can't afford it.</summary>
    public bool ConsumeCosts() => currencySpender && upgradeCostDetails is { Count: > 0 } costs && ST.CurrencyManager.TryPay(costs);

    /// <summary>Returns whether there is a price and the player can pay all of it.</summary>
    public bool ValidateCosts() => currencySpender && upgradeCostDetails is { Count: > 0 } && !GetMissing().Any();

    /// <summary>Returns what the player lacks to pay the price. What they have agreed to spend elsewhere doesn't count as theirs.</summary>
    private IEnumerable<UpgradeCostDetails> GetMissing() =>
        ST.CurrencyManager.GetMissing([.. upgradeCostDetails ?? [], .. paysLater?.Invoke() ?? []]);

    /// <summary>Updates the price in the caption, and enables the button if it can be used.</summary>
    public void UpdateCanAffordState()
    {
        if (upgradeCostDetails is not { Count: > 0 } costs)
        {
            SetButtonInteractivity(false);
            return;
        }
        var line = costs[costLineIndex];
        string cost = CostText(line);
        if (showAmountHave)
            cost += "/" + ST.FormatNumber(ST.CurrencyManager.GetAmount(line.currencyType));
        bool affordable = ValidateCosts();
        // Leave the button enabled if the price includes gems. If the player doesn't have enough, a click opens the gem shop.
        SetButtonInteractivity(affordable || CostsGems);
        // Red only means that the player lacks the displayed currency. The other costs don't affect its color.
        if (GetMissing().Any(missing => missing.currencyType.Value == line.currencyType.Value))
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
        ST.CurrencyManager.OrNull()?.OnCurrencyChange -= CurrencyChanged;
        subscribedToCurrencyChange = false;
    }

    public void DisableGemConfirmation() => gemConfirmationDisabled = true;

    /// <summary>Makes the button ask for confirmation before the price is paid.</summary>
    public void RequireConfirmation(string title, string text, float height = 475)
    {
        isRequiresConfirmation = true;
        confirmationTitle = title;
        confirmationText = text;
        confirmationHeight = height;
    }

    public void RemoveConfirmation()
    {
        isRequiresConfirmation = false;
        confirmationTitle = null;
        confirmationText = null;
    }

    private bool CostsGems => upgradeCostDetails?.Any(c => c.currencyType == CurrencyType.Gem) == true;

    internal static string CostText(UpgradeCostDetails cost) =>
        $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(cost.currencyType)}\"> {ST.FormatNumber((long)cost.currencyAmount)}";

    private void BeginCosts(List<UpgradeCostDetails>? costs, string? line, int lineIndex, bool onOneLine)
    {
        upgradeCostDetails = costs;
        firstLine = line;
        costLineIndex = lineIndex;
        sideBySide = onOneLine;
        currencySpender = true;
        UpdateCanAffordState();
        SubscribeCurrencyChange();
        if (explainsLock)
            return;
        explainsLock = true;
        button.ExplainLock(GetMissingCosts);
    }

    /// <summary>Returns what the player lacks, or null if the button has no price or the player can pay it.</summary>
    private string? GetMissingCosts() => currencySpender ? MissingCostsText(upgradeCostDetails ?? []) : null;

    /// <summary>Returns a text such as "Still missing: 11 scrolls", or null if the player can pay.</summary>
    public static string? MissingCostsText(IEnumerable<UpgradeCostDetails> costs)
    {
        string missing = string.Join("  ", ST.CurrencyManager.GetMissing(costs).Select(CostText));
        return missing.Length == 0 ? null : ST.Text("still_missing_x", missing);
    }

    private void SubscribeCurrencyChange()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        subscribedToCurrencyChange = true;
    }

    private void CurrencyChanged(CurrencyType type, long before, long after) => UpdateCanAffordState();

    private void Spend(Action<bool>? callback)
    {
        // Ignore the click while the confirmation for the previous one is open.
        if (confirmation is { IsDestroyed: false, isDone: false })
            return;
        if (isStillWorthIt?.Invoke() == false)
        {
            callback?.Invoke(false);
            return;
        }
        if (!ValidateCosts())
        {
            Fail(callback);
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

    /// <summary>
    /// Charges the player and reports success. First checks again whether the offer is still valid and affordable, because this may have changed
    /// while the confirmation was open.
    /// </summary>
    private void SpendAndSucceed(Action<bool>? callback)
    {
        if (isStillWorthIt?.Invoke() == false)
        {
            callback?.Invoke(false);
            return;
        }
        if (!(paysLater is null ? ConsumeCosts() : ValidateCosts()))
        {
            Fail(callback);
            return;
        }
        callback?.Invoke(true);
    }

    private void Fail(Action<bool>? callback)
    {
        if (CostsGems)
            ST.UIManager.GemsPopUp();
        callback?.Invoke(false);
        ClickEffect();
    }
}
