namespace Game;

/// <summary>Named cooldowns that outlive the program. They run on the server's clock, which does not stop with the game.</summary>
public partial class CooldownController : Component
{
    private const double CheckInterval = 1;

    private double nextUpdateTime;

    /// <summary>The key of a cooldown that has ended.</summary>
    public event Action<string>? OnCooldownFinish;

    private static OrderedDictionary<string, Cooldown> cooldowns => ST.SaveManager.playerWorldData.Cooldowns;

    /// <summary>Starts a cooldown unless one is stored under the key.</summary>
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

    /// <summary>Seconds.</summary>
    public float TimeRemaining(string key) =>
        cooldowns.TryGetValue(key, out var cooldown) ? MathF.Max(0, cooldown.TimeRemaining(ZavikTimeManager.ServerTime)) : 0;

    public void ForceFinishCooldown(string key)
    {
        if (!cooldowns.Remove(key))
        {
            Log.Warning($"No active cooldown found for {key} to force finish.");
            return;
        }
        OnCooldownFinish?.Invoke(key);
    }

    /// <summary>Ends what has expired.</summary>
    public void CheckCooldowns()
    {
        if (cooldowns.Count == 0)
            return;
        var now = ZavikTimeManager.ServerTime;
        foreach (string key in cooldowns.Where(entry => entry.Value.IsExpired(now)).Select(entry => entry.Key).ToList())
        {
            cooldowns.Remove(key);
            OnCooldownFinish?.Invoke(key);
        }
    }

    protected override void Frame()
    {
        if (ST.GameplayManager is not { gameInitialized: true } || Time.Now < nextUpdateTime)
            return;
        nextUpdateTime = Time.Now + CheckInterval;
        CheckCooldowns();
    }
}
