namespace Game;

/// <summary>Formats prices and asks for confirmation before the player pays. Used by the building window and the building cards.</summary>
internal static class BuildingDialogs
{
    private static CurrencyManager Currencies => ST.CurrencyManager;

    public static string BuildingsText(string key, params object[] arguments) => ST.GetLocalizedString(LocalizationTable.Buildings, key, arguments);

    /// <param name="marksMissing">Whether amounts that the player can't afford are red.</param>
    public static string Amounts<T>(OrderedDictionary<CurrencyType, T> amounts, bool marksMissing = false) where T : struct, IConvertible =>
        string.Join("   ", amounts.Select(entry =>
        {
            long amount = entry.Value.ToInt64(null);
            string text = $"<sprite name=\"{Currencies.GetCurrencyTag(entry.Key)}\">{ST.FormatNumber(amount)}";
            return marksMissing && !Currencies.CanAffordCurrency(entry.Key, amount) ? $"<color=red>{text}</color>" : text;
        }));

    public static OrderedDictionary<CurrencyType, int> NextPrice(BuildingData building) =>
        BuildingFeatureSettings.GetConstructionCostForLevel(building.presentationData, building.level + 1);

    private static List<UpgradeCostDetails> NextCosts(BuildingData building) =>
        [.. NextPrice(building).Select(static price => new UpgradeCostDetails(price.Key, price.Value))];

    public static bool CanPay(BuildingData building) => GameProgressConfig.CanAffordCostDetails(NextCosts(building));

    public static string? WhatLacks(BuildingData building) => GenericButton.MissingCostsText(NextCosts(building));

    /// <summary>Asks for confirmation, then charges the player for the next level and starts its construction.</summary>
    public static void AskToBuild(BuildingData? building, Action? onStart = null)
    {
        if (building is null or { isUnderConstruction: true } or { level: >= BuildingFeatureSettings.maxBuildingLevel })
            return;
        ST.UIManager.ShowGenericPopUpForced(ST.Text("confirmation"), BuildingsText("are_you_sure_to_start"),
            [new(ST.Text("no"), ButtonGenericTypes.Negative), new(ST.Text("yes"), ButtonGenericTypes.Positive, Build) { NeedsClick = true }], 310);

        void Build()
        {
            if (building.isUnderConstruction || !Currencies.TryPay(NextCosts(building)))
                return;
            building.StartConstruction(BuildingFeatureSettings.GetBuildDurationForLevel(building.level + 1));
            onStart?.Invoke();
        }
    }

    /// <summary>
    /// Offers to speed up a construction for gems. This is possible only once. If the building is finished before the player confirms, they keep their gems.
    /// </summary>
    public static void AskToSpeedUp(BuildingData building, Action? onSkip = null)
    {
        if (building.skippedSeconds > 0)
        {
            ST.UIManager.ShowError(BuildingsText("construction_speed_up_error"), 300);
            return;
        }
        int price = BuildingFeatureSettings.GetSkipConstructionCost(building);
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"),
            BuildingsText(
                "construction_speed_up_confirmation", BuildingFeatureSettings.MaxSkipPercentage,
                Amounts(new OrderedDictionary<CurrencyType, int> { [CurrencyType.Gem] = price })),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("skip") + " ", ButtonGenericTypes.Positive, Skip, currencyType: CurrencyType.Gem, currencyAmount: price,
                    isCurrencySpender: true, gemSpendConfirmationPopUpDisabled: true, isStillWorthIt: () => building.CanSkip),
            ],
            300, hideCloseButtons: true);

        void Skip()
        {
            building.SkipConstructionDuration();
            onSkip?.Invoke();
        }
    }
}
