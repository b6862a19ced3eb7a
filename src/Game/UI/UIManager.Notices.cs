using System.Numerics;

namespace Game;

// Notices that stop nobody: feed lines, bubbles, countdowns, cast bars, rings, flashes.
public partial class UIManager
{
    /// <summary>Longer texts of bubbles are broken into several lines.</summary>
    private const int LongestBubbleLine = 50;

    [NotAuthored] public RadialProgressController? activeRadialProgress;
    [NotAuthored] public HeroPowerIncreased? activeHeroPowerIncrease;

    /// <summary>While this is shown, new hero power is told below it: what stands above is being read.</summary>
    [NotAuthored] public RectTransform? powerNoticeBelow;
    [NotAuthored] public List<SceneObject> heroicModeVfx = [];

    /// <summary>Mutes gains of currencies.</summary>
    [NotAuthored] public bool disableCurrencyNotification;

    private AnimatedNotification? shownNotification, bossCall;

    /// <summary>Real time from which the edges may flash again.</summary>
    private double nextPulse;

    /// <summary>The notice about test items was shown a moment ago.</summary>
    [NotAuthored] public bool testDummyTextShown;

    /// <summary>Adds a line to the notification feed, if the player wants to see its kind. System lines are always shown.</summary>
    public void AddNotification(string message, NotificationType notificationType)
    {
        if (IsWanted(notificationType))
            notificationFeedController.OrNull()?.AddNotification(message);
    }

    /// <summary>Adds a gain to the feed's line of that currency.</summary>
    public void AddNotification(CurrencyType type, long amount, NotificationType notificationType)
    {
        bool isMuted = notificationType != NotificationType.System && (viewingSeasonalEventPanel.Count > 0 || disableCurrencyNotification);
        if (!isMuted && IsWanted(notificationType))
            notificationFeedController.OrNull()?.AddNotification(type, amount);
    }

    private static bool IsWanted(NotificationType type)
    {
        var options = SaveManager.options;
        return type == NotificationType.System
            || options.showNotificationFeedMessages
            && (!options.enabledNotificationTypes.TryGetValue(type, out bool isOn) || isOn)
            && ST.GameplayManager.playerLevelController.playerLevel > 3;
    }

    public void ClearNotifications() => notificationFeedController.OrNull()?.ClearNotifications();

    /// <summary>After every change of the options.</summary>
    public void CheckForOptionStatus()
    {
        if (SaveManager.options.showNotificationFeedMessages)
            notificationFeedController.OrNull()?.UpdatePosition();
    }

    /// <param name="dontDestroy">The line stays; else it goes after 4 s.</param>
    public void AddMessage(string message, bool dontDestroy = false, bool compact = false)
    {
        if (Make<LoadingMessageFeedPrefabController>("MessageFeed", overlayMessageFeed) is not { } line)
            return;
        line.dontDestroy = dontDestroy;
        line.text.Text = message;
        if (compact)
            line.SetCompact();
    }

    /// <summary>At once, in place of the one before: it may be about the seconds that are left.</summary>
    public void ShowAnimatedNotification(string message, Color color, float duration = 2.5f)
    {
        // What a boss calls may save the hero's life.
        if (bossCall.Alive() && ST.GameplayManager.IsInBossFight())
            ST.FloatingTextManager.ShowFloatingText(
                ST.GameplayManager.player.Transform.Position, message, duration, 8, color: color, type: FloatingTextType.Notification);
        else
            ShowBanner(message, color, duration);
    }

    /// <summary>Only the next call of a boss takes its place.</summary>
    public AnimatedNotification? ShowBossCall(string message, Color color, float duration) => bossCall = ShowBanner(message, color, duration);

    private AnimatedNotification? ShowBanner(string message, Color color, float duration)
    {
        shownNotification.OrNull()?.Object.Destroy();
        shownNotification = Make<AnimatedNotification>("AnimatedNotification", MessageFeedCanvas);
        if (shownNotification is not null)
        {
            banner.While(shownNotification);
            // Under a tall header the boss's name stands below his bar.
            if (ST.GameplayManager.OrNull()?.Rules.header == ModeHeader.Tall && bossHeaderController.OrNull()?.Object.Active == true)
                ((RectTransform)shownNotification.Transform).AnchoredPosition -= new Vector2(0, 105);
            shownNotification.ShowNotification(message, color, duration);
        }
        return shownNotification;
    }

    public void RemoveAnimatedNotification() => shownNotification.OrNull()?.Object.Destroy();

    /// <summary>Whether a name, a new level or a win can have the middle of the world now.</summary>
    public bool HasRoomForBanner => IsOnWorldTab && !banner.IsOn && !windows.IsOn && !questUiOpen && ST.GameplayManager.OrNull() is not { specialBossEffectIsActive: true };

    /// <summary>A speech bubble beside its target.</summary>
    /// <param name="offset">Its negative is added; without one the bubble hangs 200 below.</param>
    public void BubbleNotification(
        Transform target, string setText, float duration = 1.5f, Color? colorBg = null, Color? colorText = null, bool attachToTarget = false,
        TutorialTargetType targetType = TutorialTargetType.RectTransformSSCamera, Vector3? offset = null)
    {
        var parent = targetType switch
        {
            TutorialTargetType.RectTransformSSCamera or TutorialTargetType.TransformWorld => MainCanvasRect3D,
            TutorialTargetType.RectTransformSSOverlay => OverlayCanvasRect,
            _ => throw new ArgumentOutOfRangeException(nameof(targetType), targetType, null),
        };
        var lines = BubbleLines(setText);
        var bubble = bubbleNotifPrefab.Instantiate(parent);
        // Each further line takes room, and time to be read.
        bubble.bubbleRectSizeY = 150 + 40 * (lines.Count - 1);
        bubble.text.Text = string.Join('\n', lines);
        (bubble.targetRect, bubble.calculationRect, bubble.duration) = (target, parent, duration + 1.1f * (lines.Count - 1));
        (bubble.attachToTarget, bubble.targetType) = (attachToTarget, targetType);
        bubble.offset = offset is { } way ? new(-way.X, -way.Y, 0) : new(0, -200, 0);
        if (attachToTarget)
            bubble.attachToTargetTransform = target;
        if (colorBg is { } ground)
            bubble.bg.Color = ground;
        if (colorText is { } letters)
            bubble.text.Color = letters;
        bubble.Pop();
        bubble.Transform.SetAsLastSibling();
    }

    private static List<string> BubbleLines(string text)
    {
        // A few letters too many are better than a line of them.
        const int longestLast = LongestBubbleLine + 8;
        List<string> lines = [];
        while (RichText.Strip(text).Length > (lines.Count == 0 ? LongestBubbleLine : longestLast))
        {
            int blank = text.LastIndexOf(' ', LongestBubbleLine);
            if (blank <= 0 || blank == text.Length - 1)
                break;
            lines.Add(text[..blank]);
            text = text[(blank + 1)..];
        }
        lines.Add(text);
        return lines;
    }

    /// <summary>At most every 2 s, however often the forbidden is tried.</summary>
    public void ShowTestItemText()
    {
        if (testDummyTextShown)
            return;
        testDummyTextShown = true;
        AddNotification($"<color=red>{ST.Text("test_items_forbid_that")}</color>", NotificationType.System);
        this.CallAfter(() => testDummyTextShown = false, 2);
    }

    /// <summary>A banner that warns and removes itself.</summary>
    public async Task<GenericWarningUI?> ShowWarningUI(string mainTxt, string detailTxt, Color? color1 = null, Color? color2 = null)
    {
        var made = await ST.ContentManager.InstantiatePrefab("GenericWarning", parent: OverlayCanvasRect, source: PrefabSource.UI);
        var warning = made?.Get<GenericWarningUI>();
        if (warning is null)
            return null;
        // In a wide window a new level and the hero's power stand in its place.
        if (isCelebrating && Canvas.IsWide)
            ((RectTransform)warning.Transform).AnchoredPosition -= new Vector2(0, 270);
        banner.While(warning);
        warning.SetText(mainTxt, detailTxt, color1, color2);
        return warning;
    }

    public void ShowCountdownNumber(int number)
    {
        if (Make<Label>("CountDown", OverlayCanvasRect) is not { } label)
            return;
        label.Text = number.ToString();
        label.TweenAlpha(1, 0.25).From(0).OnEnd(() => label.TweenAlpha(0, 0.25).Delay(0.5));
        label.Transform.TweenScale(1, 0.25).From(new Vector3(1.5f)).Ease(Ease.OutBack);
        label.Object.Destroy(1.1);
    }

    /// <summary>Counts down to 0, a number a second, at once.</summary>
    public void CountDownFrom(int seconds)
    {
        for (int i = seconds; i >= 0; i--)
        {
            int number = i;
            this.CallAfter(
                () =>
                {
                    ST.AudioManager.PlaySound(number > 0 ? "CountdownTick" : "CountdownEnd");
                    ShowCountdownNumber(number);
                },
                seconds - i);
        }
    }

    /// <summary>A bar over an actor; the caller keeps it and ends it.</summary>
    public GenericCastBar CreateCastBar(
        Transform ownerTransform, Vector3 offset, string text, Color color1, Color color2, float duration, float width = 10, float height = 2,
        int dots = 0, bool fillWithTime = true, bool destroyOnComplete = false)
    {
        var bar = Make<GenericCastBar>("CastBar", WorldCanvasRect)!;
        (bar.ownerTransform, bar.offset) = (ownerTransform, offset);
        bar.SetDots(dots);
        bar.FillBar(duration, text, color1, color2, fillWithTime, destroyOnComplete);
        bar.SetSize(new(width, height));
        bar.SetPos();
        bar.ready = true;
        return bar;
    }

    /// <summary>A ring that fills while the hero stays near; a second one replaces the first.</summary>
    /// <param name="distanceCheck">The largest distance, squared.</param>
    public void RadialProgress(
        float duration, float startValue, Vector3 position, Action? onComplete, Transform distanceCheckTarget, Transform? attachTo = null,
        float upOffset = 0, float scale = 1, string? iconKey = "", Action? onCancel = null, float distanceCheck = 6.5f,
        Vector3? distanceCheckTargetOverride = null)
    {
        CancelRadialProgress();
        activeRadialProgress = radialProgressPrefab.Instantiate(WorldCanvasRect);
        activeRadialProgress.SetRadialProgress(
            duration, startValue, position, attachTo, onComplete, distanceCheckTarget, upOffset, scale, iconKey, onCancel, distanceCheck,
            distanceCheckTargetOverride);
    }

    public void CancelRadialProgress() => activeRadialProgress.OrNull()?.Cancel();

    /// <summary>Flashes the edges of the screen, but not for every blow of a crowd: more than three flashes a second can bring on a seizure.</summary>
    public void Pulse(Color pulseColor, float duration = 0.1f, float alpha = 0.85f)
    {
        const double between = 0.4;
        if (!SaveManager.options.screenFlashesOn || Time.RealNow < nextPulse)
            return;
        nextPulse = Time.RealNow + between;
        Tweens.Stop(feedBackVignette);
        feedBackVignette.Color = pulseColor;
        Tweens.Sequence(feedBackVignette).Target(feedBackVignette)
            .Append(feedBackVignette.TweenAlpha(alpha, duration).From(0))
            .Append(feedBackVignette.TweenAlpha(0, duration * 2));
    }

    /// <summary>The glow around the view in heroic modes.</summary>
    public void ShowHeroicModeVfx()
    {
        RemoveHeroicModeVfx();
        if (GameCamera.World.OrNull() is { } camera)
            LoadHeroicModeVfx(camera).Forget();
    }

    private async Task LoadHeroicModeVfx(GameCamera camera)
    {
        var made = await ST.ContentManager.InstantiatePrefab("HeroicScreenVfx", parent: camera.Transform);
        if (made is null)
            return;
        RemoveHeroicModeVfx();
        made.Transform.LocalPosition = new(0, 0, 0.2f);
        made.Transform.Rotation = camera.Transform.Rotation;
        heroicModeVfx.Add(made);
    }

    public void RemoveHeroicModeVfx() => heroicModeVfx.DestroyAll();

    /// <summary>How far to the left news stand: in a narrow window beside the quest tracker, which a new quest may open meanwhile.</summary>
    internal float AsideForTracker => uiHidden && GetSize().X < 1.6f * Canvas.ReferenceSize.X ? 200 : 0;

    /// <summary>Counts to a new best hero power. A notice that is still shown goes on counting.</summary>
    public void ShowHeroPowerIncreased(int newPower, int previousPower)
    {
        if (!activeHeroPowerIncrease.Alive())
        {
            activeHeroPowerIncrease = Make<HeroPowerIncreased>("HeroPowerIncreased", FinalLayerCanvas);
            // Under the guild's name, the rift's bar or the boss's.
            if (activeHeroPowerIncrease?.Transform is RectTransform notice)
                activeHeroPowerIncrease.place = notice.AnchoredPosition -= activeGuildMenu.Alive() ? new Vector2(0, 285)
                    : ST.GameplayManager.Rules.header == ModeHeader.Bar ? new(0, 225)
                    : ST.GameplayManager.IsInBossFight() ? new(0, 190) : new(AsideForTracker, 0);
            activeHeroPowerIncrease?.FadeIn();
        }
        activeHeroPowerIncrease?.UpdateTargetPower(newPower, previousPower);
    }

    /// <summary>A copy of a template, at once.</summary>
    private static T? Make<T>(string key, RectTransform parent) where T : class =>
        ST.ContentManager.InstantiatePrefabNonAsync(key, parent: parent)?.Get<T>();
}
