using System.Globalization;

namespace Game;

// Announces active events, one at a time: once a day, and whenever the player starts the game.
public partial class SeasonalEventsController
{
    private const float Delay = 1;

    /// <summary>Events to announce, in order. The first one's announcement is open.</summary>
    private readonly Queue<SeasonalEventType> pendingPopups = [];
    private bool isPopupOpen;

    public static string GetPopupShownKey(SeasonalEventType type) => $"KSeasonalEventPopupShown_{type}";

    /// <summary>Returns the key of the preference that stores the last day for which the player turned off the event's announcement.</summary>
    public static string GetPopupBlockedKey(SeasonalEventType type) => $"KSeasonalEventPopupBlocked_{type}";

    /// <summary>Today's date (server time), formatted for the preferences above.</summary>
    public static string Today => ZavikTimeManager.ServerTime.Date.ToBinary().ToString(CultureInfo.InvariantCulture);

    /// <summary>Announces the active events that haven't been announced today. Calls within a second are combined.</summary>
    public void CheckForEventPopUps()
    {
        this.OnceSoon(() =>
        {
            CheckEvents();
            if (Hub is { gameState: GameState.InGame, gameMode: GameMode.OpenWorld })
                foreach (var type in GetActiveEvents())
                    TryShowEventPopup(type, force: false);
        }, Delay);
    }

    private void OnLevelUp()
    {
        if (!IsPlayerEligibleForEvents)
            return;
        UpdateMainMenuEventButtons();
        CheckForEventPopUps();
    }

    private void OnGameStart()
    {
        foreach (var type in GetActiveEvents())
            this.CallAfter(() => TryShowEventPopup(type, force: true), Delay);
    }

    /// <param name="force">Whether to show the announcement even if it has already been shown today.</param>
    public void TryShowEventPopup(SeasonalEventType type, bool force)
    {
        if (!IsPlayerEligibleForEvents || !force && WasShownToday(type) || Preferences.GetString(GetPopupBlockedKey(type)) == Today)
            return;
        // On the first start of the day, entering a region and starting the game both request the announcement.
        if (pendingPopups.Contains(type))
            return;
        Preferences.SetString(GetPopupShownKey(type), Today);
        Preferences.Flush();
        pendingPopups.Enqueue(type);
        TryShowNextPopup();
    }

    private static bool WasShownToday(SeasonalEventType type) =>
        long.TryParse(Preferences.GetString(GetPopupShownKey(type), "0"), CultureInfo.InvariantCulture, out long day)
        && ToDate(day) == ZavikTimeManager.ServerTime.Date;

    private static DateTime ToDate(long day)
    {
        try
        {
            return DateTime.FromBinary(day).Date;
        }
        catch (ArgumentException)
        {
            return default;
        }
    }

    private void TryShowNextPopup()
    {
        if (isPopupOpen || !pendingPopups.TryPeek(out var type))
            return;
        isPopupOpen = true;
        ST.UIManager.OpenSeasonalEventPopUp(type);
        ST.UIManager.OnSeasonalPopupClosed += OnPopupClosed;
    }

    private void OnPopupClosed()
    {
        isPopupOpen = false;
        pendingPopups.Dequeue();
        ST.UIManager.OnSeasonalPopupClosed -= OnPopupClosed;
        TryShowNextPopup();
    }
}
