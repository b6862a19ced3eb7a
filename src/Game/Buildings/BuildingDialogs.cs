namespace Game;

/// <summary>What the window of a building and its card share: how amounts read, and the questions before something is paid.</summary>
internal static class BuildingDialogs
{
    private static CurrencyManager Wallet => ST.CurrencyManager;

    public static string BuildingsText(string key, params object[] arguments) => ST.GetLocalizedString(LocalizationTable.Buildings, key, arguments);

    /// <param name="showsLack">What the player cannot pay is red.</param>
    public static string Amounts<T>(OrderedDictionary<CurrencyType, T> amounts, bool showsLack = false) where T : struct, IConvertible =>
        string.Join("   ", amounts.Select(entry =>
        {
            long amount = entry.Value.ToInt64(null);
            string text = $"<sprite name=\"{Wallet.GetCurrencyTag(entry.Key)}\">{ST.FormatNumber(amount)}";
            return showsLack && !Wallet.CanAffordCurrency(entry.Key, amount) ? $"<color=red>{text}</color>" : text;
        }));

    public static OrderedDictionary<CurrencyType, int> NextPrice(BuildingData building) =>
        BuildingFeatureSettings.GetConstructionCostForLevel(building.presentationData, building.level + 1);

    public static bool CanPay(BuildingData building) => NextPrice(building).All(static price => Wallet.CanAffordCurrency(price.Key, price.Value));

    public static string? WhatLacks(BuildingData building) =>
        GenericButton.WhatLacksFor(NextPrice(building).Select(static price => new UpgradeCostDetails(price.Key, price.Value)));

    /// <summary>Asks, takes the price of the next level and starts to build it.</summary>
    public static void AskToBuild(BuildingData? building, Action? onStart = null)
    {
        if (building is null or { isUnderConstruction: true } or { level: >= BuildingFeatureSettings.maxBuildingLevel })
            return;
        ST.UIManager.ShowGenericPopUpForced(ST.Text("confirmation"), BuildingsText("are_you_sure_to_start"),
            [new(ST.Text("no"), ButtonGenericTypes.Negative), new(ST.Text("yes"), ButtonGenericTypes.Positive, Build) { NeedsClick = true }], 310);

        void Build()
        {
            if (building.isUnderConstruction || !CanPay(building))
                return;
            foreach (var (currency, amount) in NextPrice(building))
                Wallet.RemoveAmount(currency, amount);
            building.StartConstruction(BuildingFeatureSettings.GetBuildDurationForLevel(building.level + 1));
            onStart?.Invoke();
        }
    }

    /// <summary>Offers the one speed-up of a construction for gems. If the building is ready before they are paid, they stay with the player.</summary>
    public static void AskToSpeedUp(BuildingData building, Action? onSkip = null)
    {
        if (building.skippedSeconds > 0)
        {
            ST.UIManager.ShowBasicPopUp(ST.Text("okay"), ST.Text("error"), BuildingsText("construction_speed_up_error"), 300);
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
