namespace Game;

/// <summary>A line of a list of stats; the screen that makes it fills it.</summary>
public sealed partial class StatLineController : Component
{
    public Label mainLine = null!;
    public Label? rollLine;
    public Button? button;

    /// <summary>Paper behind dark writing.</summary>
    public Image? strip;
}
