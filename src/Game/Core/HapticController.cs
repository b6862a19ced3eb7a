namespace Game;

/// <summary>Short haptic pulses.</summary>
[NotBuilt]
public partial class HapticController : Component
{
}
