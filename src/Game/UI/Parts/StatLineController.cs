namespace Game;

/// <summary>One line in a list of stats. The window that creates it also fills it.</summary>
public sealed class StatLineController : Component
{
    public Label mainLine = null!;
    public Label? rollLine;
    public Button? button;

    /// <summary>Paper background for dark text.</summary>
    public Image? strip;
}
