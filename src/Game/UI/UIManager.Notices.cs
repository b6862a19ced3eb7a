using System.Numerics;

namespace Game;

// Notices that stop nobody: feed lines, bubbles, countdowns, cast bars, rings, flashes.
public partial class UIManager
{
    [NotAuthored] public RadialProgressController? activeRadialProgress;
    [NotAuthored] public HeroPowerIncreased? activeHeroPowerIncrease;
    [NotAuthored] public List<SceneObject> heroicModeVfx = [];

    /// <summary>Mutes gains of currencies.</summary>
    [NotAuthored] public bool disableCurrencyNotification;

    /// <summary>The notice about test items was shown a moment ago.</summary>
    [NotAuthored] public bool testDummyTextShown;

    /// <summary>Adds a line to the notification feed, if the player wants to see its kind.</summary>
    [NotBuilt]
    public void AddNotification(string message, NotificationType notificationType) => NotBuilt.Report();

    /// <summary>Adds a gain to the feed's line of that currency.</summary>
    [NotBuilt]
    public void AddNotification(CurrencyType type, long amount, NotificationType notificationType) => NotBuilt.Report();

    [NotBuilt]
    public void ClearNotifications() => NotBuilt.Report();

    [NotBuilt]
    public void CheckForOptionStatus() => NotBuilt.Report();

    /// <param name="dontDestroy">The line stays; else it goes after 4 s.</param>
    [NotBuilt]
    public void AddMessage(string message, bool dontDestroy = false, bool compact = false) => NotBuilt.Report();

    [NotBuilt]
    public void ShowAnimatedNotification(string message, Color color, float duration = 2.5f) => NotBuilt.Report();

    /// <summary>A speech bubble beside its target.</summary>
    [NotBuilt]
    public void BubbleNotification(
        Transform target, string setText, float duration = 1.5f, Color? colorBg = null, Color? colorText = null, bool attachToTarget = false,
        TutorialTargetType targetType = TutorialTargetType.RectTransformSSCamera, Vector3? offset = null) => NotBuilt.Report();

    [NotBuilt]
    public void ShowTestItemText() => NotBuilt.Report();

    [NotBuilt]
    public Task<GenericWarningUI?> ShowWarningUI(string mainTxt, string detailTxt, Color? color1 = null, Color? color2 = null)
    {
        NotBuilt.Report();
        return Task.FromResult<GenericWarningUI?>(null);
    }

    [NotBuilt]
    public void ShowCountdownNumber(int number) => NotBuilt.Report();

    /// <summary>Counts down to 0, a number a second, at once.</summary>
    [NotBuilt]
    public void CountDownFrom(int seconds) => NotBuilt.Report();

    /// <summary>A bar over an actor; the caller keeps it and ends it.</summary>
    [NotBuilt]
    public GenericCastBar CreateCastBar(
        Transform ownerTransform, Vector3 offset, string text, Color color1, Color color2, float duration, float width = 10, float height = 2,
        int dots = 0, bool fillWithTime = true, bool destroyOnComplete = false)
    {
        NotBuilt.Report();
        return SceneObject.Create("CastBar", WorldCanvasRect, typeof(RectTransform)).Add<GenericCastBar>();
    }

    /// <summary>A ring that fills while the hero stays near; a second one replaces the first.</summary>
    /// <param name="distanceCheck">The largest distance, squared.</param>
    [NotBuilt]
    public void RadialProgress(
        float duration, float startValue, Vector3 position, Action? onComplete, Transform distanceCheckTarget, Transform? attachTo = null,
        float upOffset = 0, float scale = 1, string? iconKey = "", Action? onCancel = null, float distanceCheck = 6.5f,
        Vector3? distanceCheckTargetOverride = null) => NotBuilt.Report();

    [NotBuilt]
    public void CancelRadialProgress() => NotBuilt.Report();

    /// <summary>Flashes the edges of the screen.</summary>
    [NotBuilt]
    public void Pulse(Color pulseColor, float duration = 0.1f, float alpha = 0.85f) => NotBuilt.Report();

    [NotBuilt]
    public void ShowHeroicModeVfx() => NotBuilt.Report();

    [NotBuilt]
    public void RemoveHeroicModeVfx() => NotBuilt.Report();

    [NotBuilt]
    public void ShowHeroPowerIncreased(int newPower, int previousPower) => NotBuilt.Report();
}
