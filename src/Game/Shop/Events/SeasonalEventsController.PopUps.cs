using System.Globalization;

namespace Game;

// The announcements: one at a time, once a day and at each start of play.
public partial class SeasonalEventsController
{
    private const string Scheduled = "CheckForEventPopUpsScheduled";
    private const float Delay = 1;

    /// <summary>The open one is the first.</summary>
    private readonly Queue<SeasonalEventType> pendingPopups = [];
    private bool isPopupOpen;

    public static string GetPopupShownKey(SeasonalEventType type) => $"KSeasonalEventPopupShown_{type}";

    /// <summary>The player wants to hear no more of it on the day that is kept there.</summary>
    public static string GetPopupBlockedKey(SeasonalEventType type) => $"KSeasonalEventPopupBlocked_{type}";

    /// <summary>As preferences keep a day.</summary>
    public static string Today => ZavikTimeManager.ServerTime.Date.ToBinary().ToString(CultureInfo.InvariantCulture);

    /// <summary>However much happens at once, there is one look.</summary>
    public void CheckForEventPopUps()
    {
        this.OnceSoon(Scheduled, () =>
        {
            CheckEvents();
            if (Hub is { gameState: GameState.InGame, gameMode: GameMode.OpenWorld })
                foreach (var type in GetActiveEvents())
                    TryShowEventPopup(type, false);
        }, Delay);
    }

    private void LevelledUp()
    {
        if (!IsPlayerEligibleForEvents)
            return;
        UpdateMainMenuEventButtons();
        CheckForEventPopUps();
    }

    private void GameStarted()
    {
        foreach (var type in GetActiveEvents())
            this.CallAfter(() => TryShowEventPopup(type, true), Delay);
    }

    /// <param name="force">Also when it was shown today.</param>
    public void TryShowEventPopup(SeasonalEventType type, bool force)
    {
        if (!IsPlayerEligibleForEvents || !force && WasShownToday(type) || Preferences.GetString(GetPopupBlockedKey(type)) == Today)
            return;
        // At the day's first start the land and the start of play both ask for it.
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
