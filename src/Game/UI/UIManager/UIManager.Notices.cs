using System.Numerics;

namespace Game;

// Notifications, banners, bubbles, countdowns, cast bars, rings and flashes. They don't interrupt the game.
public partial class UIManager
{
    /// <summary>Maximum number of characters in a line of a bubble. Only the last line may be slightly longer.</summary>
    private const int MaxBubbleLine = 50;

    [NotAuthored] public RadialProgressController? activeRadialProgress;
    [NotAuthored] public HeroPowerIncreased? activeHeroPowerIncrease;

    /// <summary>Notifications about the hero's power appear below this rectangle while it is shown, so that the player can read both.</summary>
    [NotAuthored] public RectTransform? powerNoticeBelow;
    [NotAuthored] public List<SceneObject> heroicModeVfx = [];

    /// <summary>Whether to hide notifications about currencies that the player gains.</summary>
    [NotAuthored] public bool disableCurrencyNotification;

    private AnimatedNotification? shownNotification, bossCall;

    /// <summary>Real time from which the edges of the screen may flash again.</summary>
    private double nextPulse;

    /// <summary>Whether the notification about test items has just been shown.</summary>
    [NotAuthored] public bool testDummyTextShown;

    /// <summary>Adds a line to the notification feed if the player's options allow its type. System notifications are always shown.</summary>
    public void AddNotification(string message, NotificationType notificationType)
    {
        if (IsWanted(notificationType))
            notificationFeedController.OrNull()?.AddNotification(message);
    }

    /// <summary>Shows in the notification feed that the player has gained a currency.</summary>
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

    /// <summary>Called after each change of the options.</summary>
    public void CheckForOptionStatus()
    {
        if (SaveManager.options.showNotificationFeedMessages)
            notificationFeedController.OrNull()?.UpdatePosition();
    }

    /// <param name="dontDestroy">Whether the message stays until other code removes it. Otherwise it disappears after 4 seconds.</param>
    public void AddMessage(string message, bool dontDestroy = false, bool compact = false)
    {
        if (Create<LoadingMessageFeedPrefabController>("MessageFeed", overlayMessageFeed) is not { } line)
            return;
        line.dontDestroy = dontDestroy;
        line.text.Text = message;
        if (compact)
            line.SetCompact();
    }

    /// <summary>
    /// Shows a banner immediately, in place of the previous one. While a boss's warning is shown, the message appears above the hero instead.
    /// </summary>
    public void ShowAnimatedNotification(string message, Color color, float duration = 2.5f)
    {
        // Don't replace the boss's warning, because it may save the hero's life.
        if (bossCall.Alive() && ST.GameplayManager.IsInBossFight())
            ST.FloatingTextManager.ShowFloatingText(
                ST.GameplayManager.player.Transform.Position, message, duration, 8, color: color, type: FloatingTextType.Notification);
        else
            ShowBanner(message, color, duration);
    }

    /// <summary>Shows a boss's warning as a banner. During the fight, only the boss's next warning replaces it.</summary>
    public AnimatedNotification? ShowBossCall(string message, Color color, float duration) => bossCall = ShowBanner(message, color, duration);

    private AnimatedNotification? ShowBanner(string message, Color color, float duration)
    {
        shownNotification.OrNull()?.Object.Destroy();
        shownNotification = Create<AnimatedNotification>("AnimatedNotification", MessageFeedCanvas);
        if (shownNotification is not null)
        {
            banner.While(shownNotification);
            // In game modes with a tall header, the boss's name is where the banner normally appears.
            if (ST.GameplayManager.OrNull()?.Rules.header == ModeHeader.Tall && bossHeaderController.OrNull()?.Object.Active == true)
                ((RectTransform)shownNotification.Transform).AnchoredPosition -= new Vector2(0, 105);
            shownNotification.ShowNotification(message, color, duration);
        }
        return shownNotification;
    }

    public void RemoveAnimatedNotification() => shownNotification.OrNull()?.Object.Destroy();

    /// <summary>Whether there is space for a banner in the center, for example for a region's name or a new level.</summary>
    public bool HasRoomForBanner => IsOnWorldTab && !banner.IsOn && !windows.IsOn && !questUiOpen && ST.GameplayManager.OrNull() is not { specialBossEffectIsActive: true };

    /// <summary>Shows a speech bubble next to its target.</summary>
    /// <param name="targetType">The canvas that contains the target. The hero tab and pages with 3D models are on the canvas for 3D models.</param>
    /// <param name="offset">Only Y is used: distance in units below the target (200 by default). Ignored on the canvas for 3D models.</param>
    public void BubbleNotification(
        Transform target, string setText, float duration = 1.5f, Color? colorBg = null, Color? colorText = null, bool attachToTarget = false,
        TutorialTargetType targetType = TutorialTargetType.RectTransformSSOverlay, Vector3? offset = null)
    {
        var parent = targetType switch
        {
            TutorialTargetType.RectTransformSSCamera or TutorialTargetType.TransformWorld => MainCanvasRect3D,
            TutorialTargetType.RectTransformSSOverlay => OverlayCanvasRect,
            _ => throw new ArgumentOutOfRangeException(nameof(targetType), targetType, null),
        };
        var lines = BubbleLines(setText);
        var bubble = bubbleNotifPrefab.Instantiate(parent);
        bubble.bubbleRectSizeY = 150 + 40 * (lines.Count - 1);
        bubble.text.Text = string.Join('\n', lines);
        bubble.targetRect = target;
        bubble.calculationRect = parent;
        bubble.duration = duration;
        bubble.readingSeconds = ST.ReadingSeconds(setText);
        bubble.attachToTarget = attachToTarget;
        bubble.targetType = targetType;
        bubble.offset = offset is { } direction ? new(-direction.X, -direction.Y, 0) : new(0, -200, 0);
        if (attachToTarget)
            bubble.attachToTargetTransform = target;
        if (colorBg is { } background)
            bubble.bg.Color = background;
        if (colorText is { } textColor)
            bubble.text.Color = textColor;
        bubble.Pop();
        bubble.Transform.SetAsLastSibling();
    }

    private static List<string> BubbleLines(string text)
    {
        // A last line that is slightly too long looks better than an additional line with a few characters.
        const int maxLastLine = MaxBubbleLine + 8;
        List<string> lines = [];
        while (RichText.Strip(text).Length > (lines.Count == 0 ? MaxBubbleLine : maxLastLine))
        {
            int blank = text.LastIndexOf(' ', MaxBubbleLine);
            if (blank <= 0 || blank == text.Length - 1)
                break;
            lines.Add(text[..blank]);
            text = text[(blank + 1)..];
        }
        lines.Add(text);
        return lines;
    }

    /// <summary>Tells the player that something isn't possible with test items, at most once every 2 seconds.</summary>
    public void ShowTestItemText()
    {
        if (testDummyTextShown)
            return;
        testDummyTextShown = true;
        AddNotification($"<color=red>{ST.Text("test_items_forbid_that")}</color>", NotificationType.System);
        this.CallAfter(() => testDummyTextShown = false, 2);
    }

    /// <summary>Shows a warning that disappears after a few seconds. Returns null if its template is missing.</summary>
    public async Task<GenericWarningUI?> ShowWarningUI(string mainTxt, string detailTxt, Color? color1 = null, Color? color2 = null)
    {
        var created = await ST.ContentManager.InstantiatePrefab("GenericWarning", parent: OverlayCanvasRect, source: PrefabSource.UI);
        var warning = created?.Get<GenericWarningUI>();
        if (warning is null)
            return null;
        // Move the warning down. In a wide game window, it would otherwise cover the celebration of a new level and the hero's power.
        if (isCelebrating && Canvas.IsWide)
            ((RectTransform)warning.Transform).AnchoredPosition -= new Vector2(0, 270);
        banner.While(warning);
        warning.SetText(mainTxt, detailTxt, color1, color2);
        return warning;
    }

    public void ShowCountdownNumber(int number)
    {
        if (Create<Label>("CountDown", OverlayCanvasRect) is not { } label)
            return;
        label.Text = number.ToString();
        label.TweenAlpha(1, 0.25).From(0).OnEnd(() => label.TweenAlpha(0, 0.25).Delay(0.5));
        label.Transform.TweenScale(1, 0.25).From(new Vector3(1.5f)).Ease(Ease.OutBack);
        label.Object.Destroy(1.1);
    }

    /// <summary>Immediately starts a countdown to 0 that shows one number per second.</summary>
    public void CountDownFrom(int seconds)
    {
        for (int i = seconds; i >= 0; i--)
        {
            int number = i;
            this.CallAfterStringTag(
                () =>
                {
                    ST.AudioManager.PlaySound(number > 0 ? "CountdownTick" : "CountdownEnd");
                    ShowCountdownNumber(number);
                },
                seconds - i, nameof(CountDownFrom));
        }
    }

    /// <summary>Ends the countdown if it is still running. The current number fades out.</summary>
    public void StopCountdown() => this.StopCall(nameof(CountDownFrom));

    /// <summary>Creates a bar above an actor. It disappears together with the actor, or when the caller destroys it.</summary>
    public GenericCastBar CreateCastBar(
        Transform ownerTransform, Vector3 offset, string text, Color color1, Color color2, float duration, float width = 10, float height = 2,
        int dots = 0, bool fillWithTime = true, bool destroyOnComplete = false)
    {
        var bar = Create<GenericCastBar>("CastBar", WorldCanvasRect)!;
        bar.ownerTransform = ownerTransform;
        bar.offset = offset;
        bar.SetDots(dots);
        bar.FillBar(duration, text, color1, color2, fillWithTime, destroyOnComplete);
        bar.SetSize(new(width, height));
        bar.SetPos();
        bar.ready = true;
        return bar;
    }

    /// <summary>Shows a ring that fills while the hero stays near. It replaces the previous ring.</summary>
    /// <param name="distanceCheck">Squared distance from the ring within which <paramref name="distanceCheckTarget"/> must stay.</param>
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

    /// <summary>Flashes the edges of the screen. Ignores calls in quick succession, because more than three flashes per second can cause seizures.</summary>
    public void Pulse(Color pulseColor, float duration = 0.1f, float alpha = 0.85f)
    {
        const double minInterval = 0.4;
        if (!SaveManager.options.screenFlashesOn || Time.RealNow < nextPulse)
            return;
        nextPulse = Time.RealNow + minInterval;
        Tweens.Stop(feedBackVignette);
        feedBackVignette.Color = pulseColor;
        Tweens.Sequence(feedBackVignette).Target(feedBackVignette)
            .Append(feedBackVignette.TweenAlpha(alpha, duration).From(0))
            .Append(feedBackVignette.TweenAlpha(0, duration * 2));
    }

    /// <summary>Shows the glow around the screen in heroic modes.</summary>
    public void ShowHeroicModeVfx()
    {
        RemoveHeroicModeVfx();
        if (GameCamera.World.OrNull() is { } camera)
            LoadHeroicModeVfx(camera).Forget();
    }

    private async Task LoadHeroicModeVfx(GameCamera camera)
    {
        var created = await ST.ContentManager.InstantiatePrefab("HeroicScreenVfx", parent: camera.Transform);
        if (created is null)
            return;
        RemoveHeroicModeVfx();
        created.Transform.LocalPosition = new(0, 0, 0.2f);
        created.Transform.Rotation = camera.Transform.Rotation;
        heroicModeVfx.Add(created);
    }

    public void RemoveHeroicModeVfx() => heroicModeVfx.DestroyAll();

    /// <summary>How far to move banners to the left in play mode, in units. Otherwise they would overlap the quest tracker in a narrow game window.</summary>
    internal float TrackerOffset => uiHidden && GetSize().X < 1.6f * Canvas.ReferenceSize.X ? 200 : 0;

    /// <summary>Shows a new maximum of the hero's power. If the previous maximum is still shown, updates it instead.</summary>
    public void ShowHeroPowerIncreased(int newPower, int previousPower)
    {
        if (!activeHeroPowerIncrease.Alive())
        {
            activeHeroPowerIncrease = Create<HeroPowerIncreased>("HeroPowerIncreased", FinalLayerCanvas);
            // Stay below the guild's name, the rift's progress bar or a boss's health bar.
            if (activeHeroPowerIncrease?.Transform is RectTransform notice)
                activeHeroPowerIncrease.place = notice.AnchoredPosition -= activeGuildMenu.Alive() ? new Vector2(0, 285)
                    : ST.GameplayManager.Rules.header == ModeHeader.Bar ? new(0, 225)
                    : ST.GameplayManager.IsInBossFight() ? new(0, 190) : new(TrackerOffset, 0);
            activeHeroPowerIncrease?.FadeIn();
        }
        activeHeroPowerIncrease?.UpdateTargetPower(newPower, previousPower);
    }

    /// <summary>Creates an instance of a template, or returns null if there is no such template.</summary>
    private static T? Create<T>(string key, RectTransform parent) where T : class =>
        ST.ContentManager.InstantiatePrefabNonAsync(key, parent: parent)?.Get<T>();
}
