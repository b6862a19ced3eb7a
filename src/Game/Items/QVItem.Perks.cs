namespace Game;

// Temporary bonuses and cooldowns, and how they are shown to the player.
public partial class QVItem
{
    protected static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    /// <summary>For cooldowns that continue while the item is unequipped or the game is closed.</summary>
    protected static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    /// <summary>Whether the item is equipped by an actor. False for display copies and templates.</summary>
    protected bool IsEquipped => !dummyItem && itemData is not null;

    /// <param name="duration">Seconds, or 0 to show the bonus until <see cref="HideBuff"/> is called.</param>
    protected void ShowBuff(float stacks, float duration, string text = "", int? index = null) =>
        auraTracker.AddAuraTracker(AuraType.Buff, damageSourceTag, (int)stacks, duration, text, index);

    protected void ShowCooldown(float duration, string text = "", int? index = null) =>
        auraTracker.AddAuraTracker(AuraType.Cooldown, damageSourceTag, 0, duration, text, index);

    protected void HideBuff(int index) => auraTracker.RemoveAuraTracker(damageSourceTag, index);

    protected static string NameOf(Stat stat) => ST.ContentManager.GetStatName(stat);
}
