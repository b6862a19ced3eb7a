using System.Diagnostics.CodeAnalysis;

namespace Game;

/// <summary>Seasonal events.</summary>
[NotBuilt]
public partial class SeasonalEventsController : Component
{
    /// <summary>None without an event.</summary>
    [NotBuilt]
    public string? GetMusicTypeForFirstActiveEvent(EventMusicType type)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>The event need not be running.</summary>
    [NotBuilt]
    public string? GetMusicForEventAndType(EventMusicType musicType, SeasonalEventType eventType)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>The start menu's scenery during an event; none without one.</summary>
    [NotBuilt]
    public string? GetStartMenuDesignKeyForFirstActiveEvent()
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public SeasonalEventDefinition? GetEventDefinition(SeasonalEventType eventType)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>Only for an event that is running.</summary>
    [NotBuilt]
    public bool TryGetValidEventData(SeasonalEventType type, [NotNullWhen(true)] out SeasonalEventDefinition? definition, [NotNullWhen(true)] out PlayerSeasonalEventData? record)
    {
        NotBuilt.Report();
        (definition, record) = (null, null);
        return false;
    }

    /// <summary>Pays every count that is reached, and shows it on the bar.</summary>
    [NotBuilt]
    public void ClaimThresholdRewards(SeasonalEventType eventType, RewardSliderBar bar) => NotBuilt.Report();

    /// <summary>From level 40 on.</summary>
    public static bool IsPlayerEligibleForEvents => ST.GameplayManager.playerLevelController.playerLevel >= 40;

    [NotBuilt]
    public bool IsEventActive(SeasonalEventType eventType)
    {
        NotBuilt.Report();
        return false;
    }

    /// <summary>An event was running at the last look.</summary>
    [NotAuthored] public bool anyEventActiveInSession;

    [NotBuilt]
    public List<SeasonalEventType> GetActiveEvents()
    {
        NotBuilt.Report();
        return [];
    }

    /// <summary>None without a configuration.</summary>
    [NotBuilt]
    public SeasonalEventButton? GetMainMenuButtonPrefab()
    {
        NotBuilt.Report();
        return null;
    }
}
