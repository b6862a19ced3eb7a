namespace Game;

public partial class MainMenuView
{
    private bool wasCovered;

    public void UpdateBadges()
    {
        foreach (var type in _spawnedButtons.Keys)
            RefreshSpecificBadge(type);
        UpdateSeasonalEventRedBadges();
    }

    public void RefreshSpecificBadge(MenuButtonType type)
    {
        if (loaded && isGroupsVisible && GetButtonInstance(type) is { } button)
            button.redDot.Object.Active = ShouldShowRedBadge(type, checkInSpawnedButtons: true);
    }

    /// <summary>Updates the badges when the last window has closed, because the player may have claimed or spent something there.</summary>
    private void UpdateBadgesAfterWindow()
    {
        bool isCovered = ST.UIManager.windows.IsOn;
        if (wasCovered && !isCovered)
            UpdateBadges();
        wasCovered = isCovered;
    }

    private void UpdateDailyBadges()
    {
        UpdateBadges();
        ST.UIManager.footer.OrNull()?.CheckForShopTabRedBadge();
    }

    /// <param name="checkInSpawnedButtons">Whether to return false if the button is at a side of the menu and still locked.</param>
    public bool ShouldShowRedBadge(MenuButtonType type, bool checkInSpawnedButtons)
    {
        if (checkInSpawnedButtons && GetButtonInstance(type) is { isLocked: true })
            return false;
        var save = ST.SaveManager;
        var shop = save.playerAccountData.shopData;
        return type switch
        {
            MenuButtonType.HeroPass => shop.heroPass.AnyRewardAvailable(),
            MenuButtonType.Rewards => Any(MenuButtonType.WeeklyLogin, MenuButtonType.MonthlyLogin, MenuButtonType.GrowthFund),
            MenuButtonType.WeeklyLogin => shop.signinTrackers.weekly.AnyRewardAvailable(),
            MenuButtonType.MonthlyLogin => shop.signinTrackers.monthly.AnyRewardAvailable(),
            MenuButtonType.GrowthFund => shop.growthFund.AnyRewardAvailable(),
            MenuButtonType.Adventure => Any(MenuButtonType.EternalRift, MenuButtonType.Labyrinth, MenuButtonType.TheTower, MenuButtonType.ProvingGrounds),
            MenuButtonType.EternalRift => HasEntriesLeft(type, LimitedUseageContent.EternalRift, EternalRiftController.DailyEntries),
            MenuButtonType.Labyrinth => HasEntriesLeft(type, LimitedUseageContent.Labyrinth, GameProgressConfig.LabyrinthSettings.dailyFreeLabyrinth),
            MenuButtonType.TheTower => HasEntriesLeft(type, LimitedUseageContent.BossTower, BossTowerController.BossTowerFeatureSettings.dailyFreeEntries),
            MenuButtonType.ProvingGrounds => IsRequirementsMetForButton(type) && ProvingGroundsController.ProvingGroundsFeatureSettings.ShouldShowRedBadge(),
            MenuButtonType.HallOfMight => HasHallOfMightBadge(),
            MenuButtonType.Stables => save.playerProgressData.mountData.AnyMountUpgradeAvailable(),
            MenuButtonType.Buildings =>
                Hub.extraShopController.OrNull()?.AnyFreePacksAvailableForClaim(ExtraShopType.BuildingResources) == true
                    || save.playerWorldData.AnythingToClaimFromBuildings(),
            MenuButtonType.Jewels => JewelFeatureSettings.AnyRedDotAvailable(),
            MenuButtonType.PathOfAscension => save.playerProgressData.playerSkillTreeData.AnyUpgradePossible(),
            MenuButtonType.Tasks => HasMissionReward(),
            MenuButtonType.Professions or MenuButtonType.Map or MenuButtonType.TeleportBook or MenuButtonType.Loadout or MenuButtonType.Leaderboard => false,
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };

        bool Any(params ReadOnlySpan<MenuButtonType> types)
        {
            foreach (var member in types)
                if (ShouldShowRedBadge(member, checkInSpawnedButtons: false))
                    return true;
            return false;
        }

        bool HasEntriesLeft(MenuButtonType button, LimitedUseageContent limit, int entries) =>
            IsRequirementsMetForButton(button) && entries - save.playerProgressData.GetUsedLimit(limit) > 0;
    }

    /// <summary>
    /// Returns whether the Hall of Might needs a badge. Only the first button in its radial menu that needs one counts, and only if that button is
    /// unlocked.
    /// </summary>
    private bool HasHallOfMightBadge()
    {
        foreach (var member in new[] { MenuButtonType.Stables, MenuButtonType.Buildings, MenuButtonType.Jewels, MenuButtonType.PathOfAscension })
            if (ShouldShowRedBadge(member, checkInSpawnedButtons: false))
                return IsRequirementsMetForButton(member);
        return false;
    }

    private static bool HasMissionReward()
    {
        var loyalty = ST.SaveManager.playerProgressData.loyaltyData;
        return loyalty.rewardsAvailable > 0 || loyalty.AnyRewardAvailable(PlayerLoyaltyData.LoyaltyDataKey_Daily)
            || loyalty.AnyRewardAvailable(PlayerLoyaltyData.LoyaltyDataKey_Weekly);
    }

    [NotAuthored] public readonly Dictionary<SeasonalEventType, SeasonalEventButton> seasonalEventButtons = [];

    /// <summary>Creates missing buttons for active events, and removes the buttons of events that are over.</summary>
    public void UpdateSeasonalEventButtons()
    {
        if (!SeasonalEventsController.IsPlayerEligibleForEvents || Hub.seasonalEventsController.OrNull() is not { } events)
            return;
        var running = events.GetActiveEvents();
        foreach (var (over, button) in seasonalEventButtons.Where(entry => !running.Contains(entry.Key)).ToList())
        {
            button.Object.Destroy();
            seasonalEventButtons.Remove(over);
        }
        foreach (var type in running)
            if (!seasonalEventButtons.ContainsKey(type) && events.GetMainMenuButtonPrefab()?.Instantiate(seasonalEventsButtonGroup) is { } created)
            {
                created.Object.Active = true;
                seasonalEventButtons[type] = created;
                created.SetUp(type);
            }
    }

    public void UpdateSeasonalEventRedBadges()
    {
        if (!SeasonalEventsController.IsPlayerEligibleForEvents)
            return;
        foreach (var button in seasonalEventButtons.Values)
            button.UpdateRedBadge();
    }
}
