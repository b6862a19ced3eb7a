namespace Game;

/// <summary>Defines the columns of all reward tracks.</summary>
public static class GenericRewardTracksFactory
{
    private static readonly GenericRewardTrackColumn free = new() { titleKey = "free" };

    private static readonly Dictionary<GenericRewardTrackType, GenericRewardTrackDefinition> definitions = new()
    {
        [GenericRewardTrackType.HeroPass] = new()
        {
            trackTitleKey = "level",
            columns =
            [
                free,
                new() { titleKey = "hero_pass", iconKey = "HeroPassBadge", color = new(1, 0.8f, 0.36f), product = ZavikIAPManager.HeroPassProductId },
                new()
                {
                    titleKey = "hero_pass_plus", iconKey = "HeroPassPlusBadge", color = new(0.915f, 0.535f, 0.135f), textColor = new(0.4f, 0, 0),
                    product = ZavikIAPManager.HeroPassPlusProductId,
                },
            ],
        },
        [GenericRewardTrackType.GrowthFund] = new()
        {
            trackTitleKey = "level",
            columns = [free, Premium(ZavikIAPManager.GrowthFundID, new(0.27f, 0.75f, 0.7f), new(0, 0.15f, 0.25f), "GrowthFundBadge")],
        },
        [GenericRewardTrackType.WeeklySignIn] = new()
        {
            trackTitleKey = "day",
            columns = [free, Premium(ZavikIAPManager.WeeklyPremiumID, new(1, 0.4f, 0.4f), new(0.2f, 0, 0))],
        },
        [GenericRewardTrackType.MonthlySignIn] = new()
        {
            trackTitleKey = "day",
            columns = [free, Premium(ZavikIAPManager.MonthlyPremiumID, new(0.75f, 0.45f, 1), new(0.125f, 0, 0.125f))],
        },
    };

    public static GenericRewardTrackDefinition? GetDefinition(GenericRewardTrackType type)
    {
        if (definitions.TryGetValue(type, out var definition))
            return definition;
        Log.Warning($"GenericRewardTrackType '{type}' not found.");
        return null;
    }

    /// <summary>Not used by the game.</summary>
    public static int GetColumnCount(GenericRewardTrackType type) => GetDefinition(type)?.columns.Count ?? 0;

    private static GenericRewardTrackColumn Premium(string product, Color color, Color textColor, string iconKey = "") =>
        new() { titleKey = "premium", iconKey = iconKey, color = color, textColor = textColor, product = product };
}

public sealed class GenericRewardTrackDefinition
{
    public string trackTitleKey = "";
    public List<GenericRewardTrackColumn> columns = [];

    /// <summary>Name of the steps, such as "Level" or "Day".</summary>
    public string trackTitle => ST.Text(trackTitleKey);
}

public sealed class GenericRewardTrackColumn
{
    public string titleKey = "";

    /// <summary>Key of the icon, or empty if there is none.</summary>
    public string iconKey = "";

    public Color? color;
    public Color? textColor;

    /// <summary>ID of the product that unlocks the column, or null if it is free.</summary>
    public string? product;

    public string title => ST.Text(titleKey);
}

/// <summary>Data for a reward track whose steps are levels.</summary>
public sealed class RewardTrack
{
    /// <summary>Rewards by step and column.</summary>
    public List<List<GenericTrackReward>> rewards = [];

    /// <summary>Index of the last claimed step for each column, or -1 if nothing has been claimed.</summary>
    public List<int> lastClaimedIndexes = [];
}

/// <summary>Data for a reward track whose steps are days.</summary>
public sealed class RewardTrackSignIn
{
    /// <summary>Rewards by day and column.</summary>
    public List<List<GenericTrackReward>> rewards = [];

    public List<DateTime> claimedDaysFree = [];
    public List<DateTime> claimedDaysPremium = [];
}

public enum TrackRewardStepState
{
    /// <summary>The step that the player is working toward.</summary>
    Next = 0,
    Locked = 1,
    Completed = 2,
}

public enum TrackRewardStepStateSignIn
{
    Missed = 0,
    SignedIn = 1,
    NotCameYet = 2,
    Today = 3,
}
