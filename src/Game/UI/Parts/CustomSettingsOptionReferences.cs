namespace Game;

/// <summary>One row of the options window, which sets its texts and controls.</summary>
public sealed class CustomSettingsOptionReferences : Component
{
    public Image icon = null!;

    /// <summary>Not used by the code.</summary>
    public Label title = null!;

    /// <summary>0 = off, 1 = on.</summary>
    public Slider toggle = null!;
    public TouchEvents? eventTrigger;
}
