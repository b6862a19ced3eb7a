namespace Game;

/// <summary>Affix hazards.</summary>
[NotBuilt]
public partial class AffixController : Component
{
    /// <summary>Shared draws pick by the order of the members.</summary>
    public enum AffixType
    {
        SawBlades = 0,
        ChokingClouds = 1,
        ShadesOfVengeance = 2,
        Spikes = 3,
        LightningStrikes = 4,
        BeamsOfDoom = 5,
        ChallengersBurden = 6,
        Fortified = 7,
    }

    /// <summary>One that runs already goes on.</summary>
    [NotBuilt]
    public void StartAffix(AffixType affixType) => NotBuilt.Report();

    /// <summary>Ends all.</summary>
    [NotBuilt]
    public void ResetAffixes() => NotBuilt.Report();
}
