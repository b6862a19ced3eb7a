using System.Numerics;

namespace Game;

/// <summary>
/// Not used by the game: fits the child "SafeArea" of a canvas to the part of the screen without notches. The first instance also updates the others when the
/// screen changes.
/// </summary>
public class UISafeArea : Component
{
    private static readonly List<UISafeArea> all = [];
    private static Rect lastSafeArea;
    private static Vector2 lastSize;

    private RectTransform? safeArea;

    public static Event OnResolutionOrOrientationChanged = new();

    protected override void Created()
    {
        all.RemoveAll(static other => !other.Alive());
        all.Add(this);
        safeArea = Object.Find("SafeArea")?.Transform as RectTransform;
        if (all.Count == 1)
            (lastSafeArea, lastSize) = (Screen.SafeArea, Screen.Size);
        Apply();
    }

    protected override void Destroyed() => all.Remove(this);

    protected override void Frame()
    {
        if (!ReferenceEquals(all[0], this))
            return;
        if (Screen.SafeArea != lastSafeArea)
        {
            lastSafeArea = Screen.SafeArea;
            foreach (var area in all)
                area.Apply();
        }
        // Rotating the device changes the size as well, so this covers both.
        if (Screen.Size == lastSize)
            return;
        lastSize = Screen.Size;
        OnResolutionOrOrientationChanged.Raise();
    }

    private void Apply()
    {
        if (safeArea is null)
            return;
        var area = Screen.SafeArea;
        safeArea.AnchorMin = new Vector2(area.X, area.Y) / Screen.Size;
        safeArea.AnchorMax = new Vector2(area.X + area.Width, area.Y + area.Height) / Screen.Size;
    }
}
