using System.Numerics;

namespace Game;

// Showing and hiding canvases, blocking clicks, and positions on the screen.
public partial class UIManager
{
    /// <summary>
    /// Blocks clicks while a window loads, or null. If several windows load at once, they share this object (see <see cref="MenuOpenRequest"/>).
    /// </summary>
    [NotAuthored] public SceneObject? activeGenericBlocker;

    public void HideAllMainCanvas(bool hide) => allCanvasGroup.Active = !hide;

    /// <summary>
    /// Hides the overlay canvases to make space for a page with 3D models, or shows them again. Single canvases, such as the header, can be shown afterward.
    /// </summary>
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

    public void UnHideHeaderCanvas() => HeaderCanvasRect.Get<CanvasGroup>()!.Alpha = 1;

    public void UnHideOverlayCanvas() => Show(OverlayCanvasRect.Get<CanvasGroup>()!, true);

    public void UnHideNotificationCanvas() => SetNotificationsShown(true);

    public void SetNotificationsShown(bool isShown) => notificationCanvasGroup.Alpha = isShown ? 1 : 0;

    /// <summary>Covers the whole game window and fades the cover out.</summary>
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

    /// <summary>Blocks clicks while a window loads, or stops blocking them. All windows share one blocker: the first to finish loading removes it.</summary>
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

    /// <summary>Creates an object that blocks all clicks, even after a scene change. The caller must destroy it.</summary>
    public SceneObject CreateRayCastBlocker()
    {
        var blocker = overallRayCastBlockerPrefab.Instantiate();
        blocker.SurvivesSceneLoads = true;
        return blocker;
    }

    internal readonly List<RectTransform> openPages = [];

    /// <summary>Makes the header and footer as wide as the page between them, and scales them down together with it.</summary>
    internal void FitBars()
    {
        float width = 0, height = 0;
        for (var part = openPages.LastOrDefault(); part is not null; part = part.Parent as RectTransform)
            (width, height) = (MathF.Max(width, MathF.Max(part.Widest, part.Opened)), MathF.Max(height, part.NeededHeight));
        headerController.OrNull()?.FitTo(width, height);
        footer.OrNull()?.FitTo(width, height);
    }

    public Vector2 GetSize() => MainCanvasRect.Size;

    /// <summary>Moves a rectangle back if it extends more than 25 units beyond the edge of the game window.</summary>
    /// <param name="gap">Additional distance that the rectangle is moved back.</param>
    public void KeepWithinScreen(RectTransform rect, float gap) => KeepWithin(GetSize(), rect, gap);

    /// <summary>Like <see cref="KeepWithinScreen"/>, but for a given screen size. Also works while the main canvas is hidden.</summary>
    internal static void KeepWithin(Vector2 screen, RectTransform rect, float gap, float allowance = 25)
    {
        var origin = screen * (rect.AnchorMin + rect.AnchorMax) / 2;
        var position = rect.AnchoredPosition + origin;
        var half = rect.Size / 2 - new Vector2(allowance);
        rect.AnchoredPosition = new Vector2(Clamp(position.X, half.X, screen.X), Clamp(position.Y, half.Y, screen.Y)) - origin;

        float Clamp(float at, float half, float size) =>
            at + half > size ? size - half - gap
            : at - half < 0 ? half + gap
            : at;
    }

    /// <summary>Not used by the game: returns the position and size of a rectangle on the screen.</summary>
    public static Rect RectTransformToScreenSpace(RectTransform r)
    {
        var size = r.Size * new Vector2(r.Scale.X, r.Scale.Y);
        return new(r.Position.X - size.X * r.Pivot.X, r.Position.Y - size.Y * (1 - r.Pivot.Y), size.X, size.Y);
    }

    public void UpdateActiveRewardsTrackPanelRedBadge() => activeRewardTrackPanel.OrNull()?.UpdateRedBadge();
}
