namespace Game;

/// <summary>The horizontal ends of the bar between two talents. Shown if the bar has to go around other talents.</summary>
public sealed class TalentBar : Component
{
    public Image start = null!;
    public Image startFilling = null!;
    public Image end = null!;
    public Image endFilling = null!;

    /// <summary>Horizontal distance from the center of the talents' column to the center of the gap next to it.</summary>
    public float DetourOffset => start.Rect.Width - ((RectTransform)Transform).Width / 2;

    public void Show(bool hasArms, bool isBegun, bool isFull)
    {
        start.Object.Active = end.Object.Active = hasArms;
        startFilling.Object.Active = hasArms && isBegun;
        endFilling.Object.Active = hasArms && isFull;
    }
}
