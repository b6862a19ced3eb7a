namespace Game;

/// <summary>Runs of the Eternal Rift.</summary>
[NotBuilt]
public partial class EternalRiftController : Component
{
    /// <summary>The level of the run.</summary>
    [NotAuthored, NotBuilt] public int activeLevel { get; set; }

    /// <summary>Whether the run is heroic.</summary>
    [NotBuilt]
    public bool IsHeroicMode()
    {
        NotBuilt.Report();
        return false;
    }
}
