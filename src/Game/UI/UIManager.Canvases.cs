using System.Numerics;

namespace Game;

// Showing and hiding canvases, touch blockers, places on the screen.
public partial class UIManager
{
    /// <summary>Stops touches while a screen loads; one object, not a count.</summary>
    [NotAuthored] public SceneObject? activeGenericBlocker;

    [NotBuilt]
    public void HideAllMainCanvas(bool hide) => NotBuilt.Report();

    [NotBuilt]
    public void HideOverlayCanvas(bool hide) => NotBuilt.Report();

    [NotBuilt]
    public void Enable3dUI(bool enable) => NotBuilt.Report();

    [NotBuilt]
    public void UnHideHeaderCanvas() => NotBuilt.Report();

    [NotBuilt]
    public void UnHideOverlayCanvas() => NotBuilt.Report();

    [NotBuilt]
    public void UnHideNotificationCanvas() => NotBuilt.Report();

    /// <summary>Fades a cover over the whole screen away.</summary>
    [NotBuilt]
    public void FadeOut(float duration = 0.4f) => NotBuilt.Report();

    [NotBuilt]
    public void FadeInMainMenuElements() => NotBuilt.Report();

    /// <summary>Stops touches while a screen loads, and lets them through again.</summary>
    [NotBuilt]
    public void MenuOpenRequest(bool active) => NotBuilt.Report();

    /// <summary>A touch blocker that outlives scenes; the caller destroys it.</summary>
    [NotBuilt]
    public SceneObject CreateRayCastBlocker()
    {
        NotBuilt.Report();
        return SceneObject.Create("Blocker");
    }

    public Vector2 GetSize() => MainCanvasRect.Size;

    /// <summary>Place and size of a rectangle on the screen.</summary>
    public static Rect RectTransformToScreenSpace(RectTransform r)
    {
        var size = r.Size * new Vector2(r.Scale.X, r.Scale.Y);
        return new(r.Position.X - size.X * r.Pivot.X, r.Position.Y - size.Y * (1 - r.Pivot.Y), size.X, size.Y);
    }

    [NotBuilt]
    public void UpdateActiveRewardsTrackPanelRedBadge() => NotBuilt.Report();
}
