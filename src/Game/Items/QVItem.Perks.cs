namespace Game;

// Bonuses and cooldowns of perks, and how they are shown to the player.
public partial class QVItem
{
    private readonly Dictionary<Stat, float> perkBonuses = [];

    protected static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    /// <summary>For cooldowns that continue while the item is unequipped or the game is closed.</summary>
    protected static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    /// <summary>Whether the item is equipped by an actor. False for display copies and templates.</summary>
    protected bool IsEquipped => !dummyItem && itemData is not null;

    /// <summary>Replaces the bonus that a perk gives to one of the owner's stats. It ends with an amount of 0, or when the item is unequipped.</summary>
    protected void SetBonus(Stat stat, float amount) => owner.stats.SetBonus(stat, amount, perkBonuses);

    /// <param name="duration">Seconds, or 0 to show the bonus until <see cref="HideBuff"/> is called.</param>
    protected void ShowBuff(float stacks, float duration, string text = "", int? index = null) =>
        auraTracker.AddAuraTracker(AuraType.Buff, damageSourceTag, (int)stacks, duration, text, index);

    protected void ShowCooldown(float duration, string text = "", int? index = null) =>
        auraTracker.AddAuraTracker(AuraType.Cooldown, damageSourceTag, 0, duration, text, index);

    protected void HideBuff(int index) => auraTracker.RemoveAuraTracker(damageSourceTag, index);

    protected static string NameOf(Stat stat) => ST.ContentManager.GetStatName(stat);
}
