namespace Game;

/// <summary>Named cooldowns that are saved. They use server time, so they continue while the game is closed.</summary>
public class CooldownController : Component
{
    private const double CheckInterval = 1;

    private double nextUpdateTime;

    /// <summary>Raised when a cooldown has ended, unless <see cref="IsOnCooldown"/> has already removed it. Argument: its key.</summary>
    public Event<string> OnCooldownFinish = new();

    private static OrderedDictionary<string, Cooldown> cooldowns => ST.SaveManager.playerWorldData.Cooldowns;

    /// <summary>Starts a cooldown, unless one with the same key already exists.</summary>
    public void StartCooldown(string key, float durationSeconds)
    {
        cooldowns.TryAdd(key, new Cooldown(key, ZavikTimeManager.ServerTime, durationSeconds));
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    public bool IsOnCooldown(string key)
    {
        if (!cooldowns.TryGetValue(key, out var cooldown))
            return false;
        if (!cooldown.IsExpired(ZavikTimeManager.ServerTime))
            return true;
        cooldowns.Remove(key);
        return false;
    }

    /// <summary>Returns the remaining seconds, or 0 if there is no such cooldown.</summary>
    public float TimeRemaining(string key) =>
        cooldowns.TryGetValue(key, out var cooldown) ? MathF.Max(0, cooldown.TimeRemaining(ZavikTimeManager.ServerTime)) : 0;

    /// <summary>Not used by the game.</summary>
    public void ForceFinishCooldown(string key)
    {
        if (!cooldowns.Remove(key))
        {
            Log.Warning($"No active cooldown found for {key} to force finish.");
            return;
        }
        OnCooldownFinish.Raise(key);
    }

    /// <summary>Removes all cooldowns that have ended, and raises the event for them.</summary>
    public void CheckCooldowns()
    {
        if (cooldowns.Count == 0)
            return;
        var now = ZavikTimeManager.ServerTime;
        foreach (string key in cooldowns.Where(entry => entry.Value.IsExpired(now)).Select(entry => entry.Key).ToList())
        {
            cooldowns.Remove(key);
            OnCooldownFinish.Raise(key);
        }
    }

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameInitialized: true } || Time.Now < nextUpdateTime)
            return;
        nextUpdateTime = Time.Now + CheckInterval;
        CheckCooldowns();
    }
}
