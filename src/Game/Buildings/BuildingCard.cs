using System.Numerics;

namespace Game;

/// <summary>A card in the list of all buildings. Shows the state of one building, and a button for the next step: build, upgrade or speed up.</summary>
public class BuildingCard : Component
{
    private const float SpeedUpPriceScale = 1.3f;

    public Label nameText = null!;
    public Label levelText = null!;
    public Label incomeText = null!;
    public Label priceText = null!;
    public Label progressText = null!;
    public Label statusText = null!;
    public Label heroPowerText = null!;

    /// <summary>Shows the building's description and where to find it. Hidden once the player has discovered the building site.</summary>
    public Label siteText = null!;
    public GenericButton actionButton = null!;
    public Button claimButton = null!;
    public Button detailsButton = null!;
    public Image icon = null!;
    public Image glow = null!;
    public Slider constructionBar = null!;
    public Slider incomeBar = null!;
    public SceneObject constructionHighlight = null!;
    public UiSparks constructionVfx = null!;
    public SceneObject priceBg = null!;

    [NotAuthored] public AllBuildingsPanel allBuildingsPanel = null!;
    [NotAuthored] public BuildingData? bindBuilding;
    [NotAuthored] public string bindUid = "";

    // The building's state at the last full refresh. When one of these values has changed, the card is refreshed again.
    [NotAuthored] public int cachedBuildingLevel = -5;
    [NotAuthored] public bool? cachedBuildingState;
    [NotAuthored] public bool? cachedBuildingDiscovered;

    public bool isDifferent =>
        bindBuilding is { } building
        && (cachedBuildingState != building.isUnderConstruction || cachedBuildingLevel != building.level || cachedBuildingDiscovered != building.isDiscovered);

    public BuildingData GetBoundBuilding() => bindBuilding!;

    public void SetUp(string uid, BuildingData building, AllBuildingsPanel panel)
    {
        if (bindBuilding is not null)
            return;
        bindUid = uid;
        bindBuilding = building;
        allBuildingsPanel = panel;
        nameText.Text = ST.ContentManager.GetBuildingName(building.type);
        icon.Sprite = building.presentationData.icon;
        glow.Color = building.presentationData.uiGlowColor;
        glow.Object.Active = building.isDiscovered;
        claimButton.Click.Add(OnLootClaim);
        detailsButton.Click.Add(() =>
        {
            panel.Close();
            ST.UIManager.OpenBuildingsPanel(bindUid, building.type, openAllBuildingsOnClose: true);
        });
        (incomeBar.Min, incomeBar.Max) = (0, BuildingFeatureSettings.maxIntervalRepeatForGeneration);
        UpdateSelf(forced: true);
    }

    public void UpdateSelf(bool forced)
    {
        if (bindBuilding is not { } building)
            return;
        bool isChanged = forced || isDifferent;
        bool hasIncome = building.accumulatedTimes >= 1;
        incomeBar.Object.Active = claimButton.Object.Active = hasIncome;
        if (hasIncome)
            incomeBar.Value = building.accumulatedTimes;
        if (building.isUnderConstruction)
        {
            float progress = constructionBar.Value = 1 - building.GetRemainingTimeNormalized();
            progressText.Text = $"{progress * 100:F1}%   {ST.FormatSecondsNoZero(building.GetRemainingTime())}";
            // The price of a speed-up falls with the remaining time.
            if (!isChanged && building is { isDiscovered: true, skippedSeconds: < 1 })
                ShowSpeedUpPrice(building);
        }
        else if (isChanged)
            (constructionBar.Value, progressText.Text) = (0, BuildingDialogs.BuildingsText("waiting_for_upgrade"));
        if (!isChanged)
            return;
        siteText.Object.Active = !building.isDiscovered;
        if (building.isDiscovered)
            ShowDiscovered(building);
        else
            ShowUndiscovered(building);
        cachedBuildingLevel = building.level;
        cachedBuildingState = building.isUnderConstruction;
        cachedBuildingDiscovered = building.isDiscovered;
    }

    private void ShowUndiscovered(BuildingData building)
    {
        ShowConstruction(false);
        foreach (var component in (ReadOnlySpan<Component>)[constructionBar, claimButton, incomeBar, incomeText, actionButton, detailsButton, heroPowerText])
            component.Object.Active = false;
        ShowPrice(price: null);
        levelText.Text = ST.Text("undiscovered");
        string site = BuildingDialogs.BuildingsText($"site_in_world_{building.presentationData.world}");
        siteText.Text = $"{ST.ContentManager.GetBuildingDesc(building.type)}\n{site}";
        icon.Grayscale = 1;
    }

    private void ShowDiscovered(BuildingData building)
    {
        int level = building.level;
        bool isBuilt = level >= 1, isLast = level >= BuildingFeatureSettings.maxBuildingLevel, isBeingBuilt = building.isUnderConstruction;
        icon.Grayscale = 0;
        glow.Object.Active = detailsButton.Object.Active = incomeText.Object.Active = heroPowerText.Object.Active = true;
        ShowConstruction(isBeingBuilt);
        constructionBar.Object.Active = !isLast && (isBuilt || isBeingBuilt);
        actionButton.Object.Active = !isLast;
        if (isLast)
            ShowPrice(price: null);
        else if (isBeingBuilt)
            OfferSpeedUp(building);
        else
            OfferConstruction(building);

        string next = isBeingBuilt ? $" -> {(isBuilt ? level + 1 : ST.Text("level_x", 1))}" : "";
        levelText.Text = isBuilt ? ST.Text("level_x", level) + next : isBeingBuilt ? next : BuildingDialogs.BuildingsText("not_built_yet");
        incomeText.Text = !isBuilt ? "" : BuildingDialogs.Amounts(BuildingFeatureSettings.GetGenerationAmountForLevel(building.presentationData, level))
            + $"\n<size=25>/{ST.FormatToMinutes(BuildingFeatureSettings.generationInterval, abbreviated: true)}</size>";
        heroPowerText.Text = !isBuilt ? "" : ST.HeroPowerText(ST.GameplayManager.buildingsController.GetBuildingPower(building));
    }

    private void ShowConstruction(bool show)
    {
        constructionVfx.Object.Active = constructionHighlight.Active = statusText.Object.Active = show;
        if (show)
            statusText.Text = BuildingDialogs.BuildingsText("construction_in_progress");
    }

    private void ShowPrice(string? price, float scale = 1)
    {
        priceText.Object.Active = priceBg.Active = price is not null;
        priceText.Text = price ?? "";
        priceText.Transform.LocalScale = new Vector3(scale);
    }

    private void OfferSpeedUp(BuildingData building)
    {
        actionButton.Object.Active = building.skippedSeconds < 1;
        if (building.skippedSeconds >= 1)
        {
            ShowPrice(price: null);
            return;
        }
        ShowSpeedUpPrice(building);
        Offer(ButtonGenericTypes.Positive, ST.Text("speed_up"), OnSkipDurationClick);
    }

    private void ShowSpeedUpPrice(BuildingData building)
    {
        var price = new OrderedDictionary<CurrencyType, int> { [CurrencyType.Gem] = BuildingFeatureSettings.GetSkipConstructionCost(building) };
        ShowPrice(BuildingDialogs.Amounts(price, marksMissing: true), SpeedUpPriceScale);
    }

    private void OfferConstruction(BuildingData building)
    {
        ShowPrice(BuildingDialogs.Amounts(BuildingDialogs.NextPrice(building), marksMissing: true));
        Offer(
            ButtonGenericTypes.Neutral, building.level < 1 ? BuildingDialogs.BuildingsText("build") : ST.Text("upgrade"),
            BuildingDialogs.CanPay(building) ? OnConstructionStartClick : () => ShowWhatIsMissing(building));
    }

    private void Offer(ButtonGenericTypes style, string caption, Action onClick)
    {
        actionButton.SetButtonInteractivity(true);
        actionButton.SetButtonGenericType(style);
        actionButton.SetButtonTitle(caption);
        actionButton.SetButtonOnClick(_ => onClick());
    }

    /// <summary>Adds the stored income directly to the player's currencies, without dropping it on the ground.</summary>
    public void OnLootClaim()
    {
        if (bindBuilding is not { accumulatedIncome.Count: > 0 } building)
            return;
        var rewards = new RewardCollection();
        foreach (var (currency, amount) in building.GetAndConsumeAccumulatedIncome())
            rewards.Grant(currency, amount);
        ST.UIManager.RewardsClaimed(rewards);
        ST.AudioManager.PlaySound("GenericClaimSuccess");
        Refresh();
    }

    public void OnConstructionStartClick() => BuildingDialogs.AskToBuild(bindBuilding, () =>
    {
        ST.AudioManager.PlaySound("ConstructionUi");
        ST.AudioManager.PlaySound("ConstructionStart");
        Refresh();
    });

    public void OnSkipDurationClick() => BuildingDialogs.AskToSpeedUp(GetBoundBuilding(), () =>
    {
        ST.AudioManager.PlaySound("ConstructionStart");
        Refresh();
    });

    /// <summary>Opens the shop tab if it sells one of the missing currencies. Otherwise a bubble on the button says what is missing.</summary>
    private void ShowWhatIsMissing(BuildingData building)
    {
        var missing = BuildingDialogs.NextPrice(building).Where(static price => !ST.CurrencyManager.CanAffordCurrency(price.Key, price.Value)).ToList();
        var sold = ST.GameplayManager.extraShopController.GetExtraShopData(ExtraShopType.BuildingResources)?.extraShopPackItems
            .SelectMany(static pack => pack.rewards).Select(static reward => reward.currencyData?.currencyType).ToHashSet();
        if (sold is not null && missing.Any(price => sold.Contains(price.Key)))
            RedirectToShop();
        else if (BuildingDialogs.WhatLacks(building) is { } text)
            ST.UIManager.BubbleNotification(actionButton.Transform, text, 2.5f);
    }

    public void RedirectToShop() => allBuildingsPanel.SwitchToTab(AllBuildingsPanel.BuildingsPanelTab.Shop);

    /// <summary>Updates this card and sorts the list. Does nothing if the list was closed while the player was asked for confirmation.</summary>
    private void Refresh()
    {
        if (!this.Alive())
            return;
        UpdateSelf(forced: true);
        allBuildingsPanel.SortBuildingCards();
    }
}
