namespace Game;

/// <summary>Short haptic pulses.</summary>
public partial class HapticController : Component
{
    private const float Cooldown = 0.05f;
    private bool hapticOnCooldown;

    /// <summary>One pulse, if the player wants any; closer ones fall together.</summary>
    public void Haptic()
    {
        if (hapticOnCooldown || !SaveManager.options.hapticOn)
            return;
        hapticOnCooldown = true;
        Device.Pulse();
        this.CallAfter(() => hapticOnCooldown = false, Cooldown);
    }
}
