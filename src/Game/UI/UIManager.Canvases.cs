using System.Numerics;

namespace Game;

// Showing and hiding canvases, touch blockers, places on the screen.
public partial class UIManager
{
    /// <summary>Stops touches while a screen loads; one object, not a count.</summary>
    [NotAuthored] public SceneObject? activeGenericBlocker;

    public void HideAllMainCanvas(bool hide) => allCanvasGroup.Active = !hide;

    /// <summary>Clears the view for a screen with 3D models; the header and others can be shown again one by one.</summary>
    public void HideOverlayCanvas(bool hide)
    {
        Behind3DCanvas.Object.Active = !hide;
        foreach (var group in overlayCanvasGroups)
        {
            Tweens.Stop(group);
            Show(group, !hide);
        }
        if (activeGuildMenu.OrNull()?.generalCanvasGroup is { } guild)
            Show(guild, !hide);
        if (!hide)
            headerController.OrNull()?.SwitchBack();
    }

    private static void Show(CanvasGroup group, bool show)
    {
        group.Alpha = show ? 1 : 0;
        group.Interactable = group.BlocksTouches = show;
    }

    public void Enable3dUI(bool enable) => MainCanvasRect3D.Object.Active = enable;

    /// <summary>For a page with figures that closes: of the tabs behind it only the world has none.</summary>
    public void Leave3dUI()
    {
        if (footer.OrNull()?.activeTabIndex == FooterController.World)
            Enable3dUI(false);
    }

    public void UnHideHeaderCanvas() => HeaderCanvasRect.Get<CanvasGroup>()!.Alpha = 1;

    public void UnHideOverlayCanvas() => Show(OverlayCanvasRect.Get<CanvasGroup>()!, true);

    public void UnHideNotificationCanvas() => SetNotificationsShown(true);

    public void SetNotificationsShown(bool isShown) => notificationCanvasGroup.Alpha = isShown ? 1 : 0;

    /// <summary>Fades a cover over the whole screen away.</summary>
    public void FadeOut(float duration = 0.4f)
    {
        var cover = fadeOutPrefab.Instantiate();
        cover.Transform.SetAsLastSibling();
        cover.TweenAlpha(0, duration).From(1).Delay(0.2).Ease(Ease.InSine);
        cover.Object.Destroy(duration + 0.1);
    }

    public void FadeInMainMenuElements()
    {
        foreach (var group in mainMenuElements)
            group.TweenAlpha(1, 0.5).From(0);
    }

    /// <summary>Stops touches while a screen loads, and lets them through again.</summary>
    public void MenuOpenRequest(bool active)
    {
        if (active)
        {
            if (!activeGenericBlocker.Alive())
                activeGenericBlocker = independentHiddenBlocker.Instantiate(Transform);
            return;
        }
        activeGenericBlocker.OrNull()?.Destroy();
        activeGenericBlocker = null;
    }

    /// <summary>A touch blocker that outlives scenes; the caller destroys it.</summary>
    public SceneObject CreateRayCastBlocker()
    {
        var blocker = overallRayCastBlockerPrefab.Instantiate();
        blocker.SurvivesSceneLoads = true;
        return blocker;
    }

    internal readonly List<RectTransform> openPages = [];

    /// <summary>Header and footer are as wide as the page between them, also where that is shown smaller.</summary>
    internal void FitBars()
    {
        float width = 0, height = 0;
        for (var part = openPages.LastOrDefault(); part is not null; part = part.Parent as RectTransform)
            (width, height) = (MathF.Max(width, MathF.Max(part.Widest, part.Opened)), MathF.Max(height, part.NeededHeight));
        headerController.OrNull()?.FitTo(width, height);
        footer.OrNull()?.FitTo(width, height);
    }

    public Vector2 GetSize() => MainCanvasRect.Size;

    /// <summary>Pushes back what stands too far over the screen's edge.</summary>
    /// <param name="gap">Between it and the edge then.</param>
    public void KeepWithinScreen(RectTransform rect, float gap) => KeepWithin(GetSize(), rect, gap);

    /// <summary>The same for what can be seen while the main canvas is hidden, and doesn't know the window's size.</summary>
    internal static void KeepWithin(Vector2 screen, RectTransform rect, float gap, float allowance = 25)
    {
        var origin = screen * (rect.AnchorMin + rect.AnchorMax) / 2;
        var place = rect.AnchoredPosition + origin;
        var half = rect.Size / 2 - new Vector2(allowance);
        rect.AnchoredPosition = new Vector2(Held(place.X, half.X, screen.X), Held(place.Y, half.Y, screen.Y)) - origin;

        float Held(float at, float half, float size) =>
            at + half > size ? size - half - gap
            : at - half < 0 ? half + gap
            : at;
    }

    /// <summary>Place and size of a rectangle on the screen.</summary>
    public static Rect RectTransformToScreenSpace(RectTransform r)
    {
        var size = r.Size * new Vector2(r.Scale.X, r.Scale.Y);
        return new(r.Position.X - size.X * r.Pivot.X, r.Position.Y - size.Y * (1 - r.Pivot.Y), size.X, size.Y);
    }

    public void UpdateActiveRewardsTrackPanelRedBadge() => activeRewardTrackPanel.OrNull()?.UpdateRedBadge();
}
