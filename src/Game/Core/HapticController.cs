namespace Game;

/// <summary>Short haptic pulses.</summary>
[NotBuilt]
public partial class HapticController : Component
{
    /// <summary>One pulse, if the player wants any.</summary>
    [NotBuilt]
    public void Haptic() => NotBuilt.Report();
}
