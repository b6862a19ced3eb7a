namespace Game;

/// <summary>The save's record of the world.</summary>
[NotBuilt]
public partial class PlayerWorldData
{
    /// <summary>Activated shrines by their id.</summary>
    public Dictionary<string, ShrineType> CollectedShrines = [];

    public Dictionary<string, Cooldown> Cooldowns = [];
}
