namespace Game;

/// <summary>Healing, damage over time and the other effects that every actor shares.</summary>
[NotBuilt]
public partial class CoreAbilities : Component
{
    /// <summary>Heals by a part of the owner's most health.</summary>
    [NotBuilt]
    public void HealPercentage(float amount, bool shouldVfx, bool shouldSfx) => NotBuilt.Report();
}
