namespace Game;

// What perks give for a while, and how the player sees it.
public partial class QVItem
{
    protected static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    /// <summary>For what must not begin anew with the next equipping or start of the game.</summary>
    protected static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    /// <summary>By somebody: neither a display copy nor a template.</summary>
    protected bool IsWorn => !dummyItem && itemData is not null;

    /// <param name="chance">In percent.</param>
    protected static bool Rolls(float chance) => Rng.Value * 100 <= chance;

    /// <param name="duration">0 stays until it is taken away.</param>
    protected void ShowBuff(float stacks, float duration, string words = "", int? index = null) =>
        auraTracker.AddAuraTracker(AuraType.Buff, damageSourceTag, (int)stacks, duration, words, index);

    protected void ShowCooldown(float duration, string words = "", int? index = null) =>
        auraTracker.AddAuraTracker(AuraType.Cooldown, damageSourceTag, 0, duration, words, index);

    protected void HideBuff(int index) => auraTracker.RemoveAuraTracker(damageSourceTag, index);

    protected static string NameOf(Stat stat) => ST.ContentManager.GetStatName(stat);

    /// <summary>Gives the owner stats for some seconds. They go in time even if the item has come off by then.</summary>
    protected void Lend(float seconds, (Stat Stat, float Amount)[] bonuses, Action? ended = null)
    {
        var stats = owner.stats;
        foreach (var (stat, amount) in bonuses)
            stats.AddStat(stat, amount);
        ST.GameplayManager.CallAfter(
            () =>
            {
                foreach (var (stat, amount) in bonuses)
                    stats.RemoveStat(stat, amount);
                ended?.Invoke();
            },
            seconds);
    }
}
