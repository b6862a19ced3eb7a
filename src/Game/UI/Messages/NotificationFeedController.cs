namespace Game;

/// <summary>The column of notifications at the lower edge of the game window.</summary>
public class NotificationFeedController : Component
{
    /// <summary>Change in opacity per second.</summary>
    private const float feedSlideSpeed = 5;
    private const float FadeTime = 1 / feedSlideSpeed;
    private const int maxNotifications = 12;
    private const float notificationDisappearTime = 8;

    /// <summary>Height that keeps the feed above prompts, and the speed at which it moves there, in units per second.</summary>
    private const float heightOverPrompt = 610, giveWaySpeed = 1200;

    /// <summary>Height in wide game windows, where a higher feed could reach the side buttons of the menu.</summary>
    private const float heightInWideWindow = 190;

    /// <summary>Height while a page or window is open. There is only space for one line, at the edge of the game window.</summary>
    private const float heightUnderWindow = 6;

    /// <summary>Distance from the left edge while the guild window is open, to the right of its exit button.</summary>
    private const float besideExit = 180;

    public RectTransform _feedRect = null!;
    public NotificationFeedMessageController _notificationPrefab = null!;
    public VerticalGroup layout = null!;

    /// <summary>Oldest first.</summary>
    private readonly List<NotificationFeedMessageController> _notifications = [];
    private readonly Dictionary<CurrencyType, NotificationFeedMessageController> _activeCurrencyNotifications = [];

    private float heightInUprightWindow;
    private bool isUnderWindow;
    private bool isRight;

    /// <summary>
    /// Whether the feed is on the right. While a page is open, it is on the side that is farther from the selected tab. Otherwise the player's options decide.
    /// </summary>
    private bool IsRight =>
        isUnderWindow && ST.UIManager.activeGuildMenu.OrNull()?.activeTabIndex is { } guildTab ? guildTab < 3
        : isUnderWindow && ST.UIManager.footer.OrNull()?.activeTabIndex is { } tab and >= 0 ? tab < 2
        : SaveManager.options.showNotificationFeedMessagesOnRight;

    public void AddNotification(string message)
    {
        var row = AddRow();
        row.tmp.Text = message;
        row.UpdateSize();
        row.canvasGroup.TweenAlpha(1, FadeTime).RealTime();
        row.canvasGroup.TweenAlpha(0, FadeTime).Delay(notificationDisappearTime).RealTime().OnEnd(() => Remove(row));
    }

    /// <summary>Shows a gain. If the currency already has a line, adds the amount to it.</summary>
    public void AddNotification(CurrencyType type, long amount)
    {
        if (_activeCurrencyNotifications.TryGetValue(type, out var running) && running.Alive())
        {
            running.AddCurrencyAmount(amount);
            RestartFade(running, type);
            return;
        }
        // The page's PurposeLine already shows the gain, at the same position.
        if (isUnderWindow && PurposeLine.IsAnyShown)
            return;
        var row = AddRow();
        row.SetCurrency(type, amount);
        _activeCurrencyNotifications[type] = row;
        RestartFade(row, type);
    }

    /// <summary>Makes a row the newest one and restarts its display time.</summary>
    public void RestartFade(NotificationFeedMessageController notif, CurrencyType type)
    {
        Tweens.Stop(notif.canvasGroup);
        notif.canvasGroup.Alpha = 1;
        this.CallAfter(
            () =>
            {
                if (!notif.Alive() || !_notifications.Remove(notif))
                    return;
                _notifications.Add(notif);
                notif.Transform.SetAsLastSibling();
            },
            0);
        notif.canvasGroup.TweenAlpha(0, FadeTime).Delay(notificationDisappearTime).RealTime().OnEnd(() => Remove(notif));
    }

    public void RemoveOldestNotification()
    {
        if (_notifications.Count > 0)
            Remove(_notifications[0]);
    }

    public void ClearNotifications()
    {
        _notifications.DestroyAll();
        _activeCurrencyNotifications.Clear();
    }

    /// <summary>Moves the feed to the left or right edge, see <see cref="IsRight"/>.</summary>
    public void UpdatePosition()
    {
        isRight = IsRight;
        SetSnapPosition(_feedRect, isRight);
        if (!isRight && isUnderWindow && ST.UIManager.activeGuildMenu.Alive())
            _feedRect.AnchoredPosition = _feedRect.AnchoredPosition with { X = besideExit };
        layout.Align = isRight ? TextAlign.BottomRight : TextAlign.BottomLeft;
    }

    /// <summary>Aligns a rectangle with the left or right edge of its parent.</summary>
    public static void SetSnapPosition(RectTransform rect, bool irRightSide)
    {
        float x = irRightSide ? 1 : 0;
        rect.AnchorMin = rect.AnchorMin with { X = x };
        rect.AnchorMax = rect.AnchorMax with { X = x };
        rect.Pivot = rect.Pivot with { X = x };
        rect.AnchoredPosition = rect.AnchoredPosition with { X = 0 };
    }

    protected override void Created() => heightInUprightWindow = _feedRect.AnchoredPosition.Y;

    protected override void FirstFrame() => UpdatePosition();

    protected override void Frame()
    {
        var ui = ST.UIManager.OrNull();
        bool isTalking = ui?.questUiOpen == true;
        bool isNowUnder = !isTalking && (ui?.windows.IsOn == true || ST.Hero?.disabledByUi == true);
        float height = Canvas.IsWide ? heightInWideWindow : heightInUprightWindow;
        var position = _feedRect.AnchoredPosition;
        if (isNowUnder != isUnderWindow)
        {
            // Remove earlier notifications, because they are about the world and not about the window.
            isUnderWindow = isNowUnder;
            if (isUnderWindow)
                ClearNotifications();
            UpdatePosition();
            position.X = _feedRect.AnchoredPosition.X;
            position.Y = isUnderWindow ? heightUnderWindow : height;
            _feedRect.AnchoredPosition = position;
        }
        float targetHeight = isUnderWindow ? heightUnderWindow : isTalking || ui?.IsBottomPopUpShown == true ? heightOverPrompt : height;
        if (position.Y != targetHeight)
            _feedRect.AnchoredPosition = position with { Y = Maths.MoveTowards(position.Y, targetHeight, giveWaySpeed * Time.RealStep) };
    }

    private NotificationFeedMessageController AddRow()
    {
        while (_notifications.Count >= (isUnderWindow ? 1 : maxNotifications))
            RemoveOldestNotification();
        if (isRight != IsRight)
            UpdatePosition();
        var row = _notificationPrefab.Instantiate(_feedRect);
        if (isRight)
        {
            row.SetRightSide();
            SetSnapPosition(row.rectTransform, irRightSide: true);
        }
        row.canvasGroup.Alpha = 0;
        _notifications.Add(row);
        return row;
    }

    private void Remove(NotificationFeedMessageController row)
    {
        _notifications.Remove(row);
        if (row.type != CurrencyType.None && _activeCurrencyNotifications.TryGetValue(row.type, out var current) && ReferenceEquals(current, row))
            _activeCurrencyNotifications.Remove(row.type);
        row.Object.Destroy();
    }
}
