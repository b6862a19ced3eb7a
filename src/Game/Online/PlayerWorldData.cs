namespace Game;

/// <summary>The save's record of the world.</summary>
public partial class PlayerWorldData(
    float[] lastPosition, float[] lastCheckpoint, bool climbUnlocked, bool swimUnlocked, bool ropeSlideUnlocked)
{
    public int lastWorldIndex = 1;

    /// <summary>Where the hero stood in the open world. Replaced as a whole, like the checkpoint.</summary>
    public float[] lastPosition = lastPosition;

    public float[] lastCheckpoint = lastCheckpoint;
    public bool climbUnlocked = climbUnlocked;
    public bool swimUnlocked = swimUnlocked;
    public bool ropeSlideUnlocked = ropeSlideUnlocked;
    public bool brokenRelicPickedUp;
    public bool brokenRelicPickedUpShiverpeak;

    /// <summary>When each chest can be opened again: a date with its kind, on the server's clock.</summary>
    public OrderedDictionary<string, SecureLong> TreasureChestCooldown = [];

    /// <summary>On the ground. He finds it around him when he comes back.</summary>
    public List<LyingLoot> lyingLoot = [];

    public OrderedDictionary<string, List<Spawner.SpawnerData>> Spawners = [];
    public OrderedDictionary<string, SecureInt> WorldObjectStates = [];

    /// <summary>Activated shrines by their id.</summary>
    public OrderedDictionary<string, ShrineType> CollectedShrines = [];

    public OrderedDictionary<string, BuildingData> Buildings = [];
    public OrderedDictionary<string, Cooldown> Cooldowns = [];
    public OrderedDictionary<string, ResourceNodeType> ProfessionResourceNodes = [];
    public OrderedDictionary<string, bool> ProfessionOneTimeUseNodes = [];
    public OrderedDictionary<string, bool> collectedSecretKeys = [];
    public OrderedDictionary<string, PuzzleState> worldPuzzleStates = [];
    public OrderedDictionary<string, bool> mapToyStates = [];
    public OrderedDictionary<string, WorldAltarData> worldAltarStates = [];
    public OrderedDictionary<string, bool> cinematicsPlayed = [];

    /// <summary>Id and new state.</summary>
    public event Action<string, int>? OnWorldObjectStateChange;

    public event Action<string>? OnShrineActivated;

    public void WorldObjectStateChanged(string uniqueID, int state, bool triggerEvent)
    {
        WorldObjectStates[uniqueID] = state;
        if (triggerEvent)
            OnWorldObjectStateChange?.Invoke(uniqueID, state);
    }

    public void ShrineActivated(string uniqueID, bool triggerEvent, ShrineType shrineType)
    {
        CollectedShrines[uniqueID] = shrineType;
        ST.GameplayManager.playerLevelController.OnShrineUpdate();
        if (triggerEvent)
            OnShrineActivated?.Invoke(uniqueID);
    }

    public bool AnythingToClaimFromBuildings() => Buildings.Values.Any(building => building.accumulatedTimes >= 1);
}
