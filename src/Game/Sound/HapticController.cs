namespace Game;

/// <summary>Makes the device vibrate.</summary>
public class HapticController : Component
{
    private const float Cooldown = 0.05f;
    private bool hapticOnCooldown;

    /// <summary>Vibrates once, if the player has enabled this. Calls within 0.05 seconds after the last vibration are ignored.</summary>
    public void Haptic()
    {
        if (hapticOnCooldown || !SaveManager.options.hapticOn)
            return;
        hapticOnCooldown = true;
        Device.Pulse();
        this.CallAfter(() => hapticOnCooldown = false, Cooldown);
    }
}
