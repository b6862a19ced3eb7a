namespace Game;

/// <summary>The arms of a bar that leads around other talents.</summary>
public sealed class TalentBar : Component
{
    public Image start = null!;
    public Image startFilling = null!;
    public Image end = null!;
    public Image endFilling = null!;

    /// <summary>From the talents' column to the middle of the gap beside it.</summary>
    public float Aside => start.Rect.Width - ((RectTransform)Transform).Width / 2;

    public void Show(bool hasArms, bool isBegun, bool isFull)
    {
        start.Object.Active = end.Object.Active = hasArms;
        startFilling.Object.Active = hasArms && isBegun;
        endFilling.Object.Active = hasArms && isFull;
    }
}
