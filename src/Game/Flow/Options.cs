namespace Game;

/// <summary>The choices of the options window, kept on the device.</summary>
[NotBuilt]
public partial class Options
{
    /// <summary>Warnings when a stat of the hero nears its cap.</summary>
    public bool showStatCapWarnings;
}
