namespace Game;

/// <summary>Runs of the Eternal Rift.</summary>
[NotBuilt]
public partial class EternalRiftController : Component
{
    /// <summary>The level of the run.</summary>
    [NotAuthored, NotBuilt] public int activeLevel { get; set; }

    /// <summary>Whether the run is heroic.</summary>
    public bool IsHeroicMode() => activeRiftData?.heroicModeOn == true;

    /// <summary>The hero is on a vault floor.</summary>
    [NotAuthored, NotBuilt] public bool inVaultFloor;

    /// <summary>The present run, or none.</summary>
    [NotAuthored] public ActiveRiftData? activeRiftData;

    [NotAuthored] public EnvironmentSetting levelEnvironmentSetting = new();

    /// <summary>Revives used in this run.</summary>
    [NotAuthored]
    public int reviveCount
    {
        get => activeRiftData?.reviveCount ?? 0;
        set => activeRiftData?.reviveCount = value;
    }

    /// <summary>Leaves the rift.</summary>
    /// <param name="exitedCallback">Hears whether it was left.</param>
    [NotBuilt]
    public void ExitEternalRift(Action<bool>? exitedCallback, bool exitingBecauseOfFailedLevel = false) => NotBuilt.Report();

    /// <summary>The look and the music of a level.</summary>
    public partial class EnvironmentSetting
    {
        public string musicKey = "";
    }

    /// <summary>None outside the rift's scene.</summary>
    public EternalRiftTemporaryAbilityController? temporaryAbilityController;

    [NotBuilt]
    public ERTemporaryAbilityData? GetTemporaryUpgradeData(EternalRiftTemporaryUpgrade upgrade)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>The portals of the loaded world.</summary>
    [NotAuthored] public readonly List<EternalRiftPortalController> activePortalsOnMap = [];

    /// <summary>A level was completed, or swept; says whether it was heroic.</summary>
    public event Action<bool>? OnEternalRiftComplete;

    /// <summary>Counts a level that was swept.</summary>
    public void ExternalEternalRiftCompleteInvoke(bool isHeroic) => OnEternalRiftComplete?.Invoke(isHeroic);

    /// <summary>More time for a heroic run.</summary>
    [NotBuilt]
    public void AddToTimer(float seconds) => NotBuilt.Report();

    /// <summary>The run may be left now.</summary>
    [NotAuthored] public bool canExit;

    /// <summary>The run is over, the hero still there.</summary>
    [NotAuthored] public bool activeRiftEnded;
}

/// <summary>The way into the rift.</summary>
[NotBuilt]
public partial class EternalRiftPortalController : Component;
