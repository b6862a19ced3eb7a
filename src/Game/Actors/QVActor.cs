namespace Game;

/// <summary>Base of every fighter: team, stats, auras, damage, death.</summary>
[NotBuilt]
public abstract partial class QVActor : Component
{
    public CharStats stats = null!;

    /// <summary>The effects that every actor shares.</summary>
    public CoreAbilities coreAbilities => Object.GetOrAdd<CoreAbilities>();
}
