namespace Game;

/// <summary>State of the open world, as stored in the save.</summary>
public class PlayerWorldData(
    float[] lastPosition, float[] lastCheckpoint, bool climbUnlocked, bool swimUnlocked, bool ropeSlideUnlocked)
{
    public int lastWorldIndex = 1;

    /// <summary>
    /// Last position of the hero in the open world. Replace the array instead of changing it, because in a new save the checkpoint uses the same one.
    /// </summary>
    public float[] lastPosition = lastPosition;

    public float[] lastCheckpoint = lastCheckpoint;
    public bool climbUnlocked = climbUnlocked;
    public bool swimUnlocked = swimUnlocked;
    public bool ropeSlideUnlocked = ropeSlideUnlocked;
    public bool brokenRelicPickedUp;
    public bool brokenRelicPickedUpShiverpeak;

    /// <summary>Server time at which each chest can be opened again (see <see cref="DateTime.ToBinary"/>), by id.</summary>
    public OrderedDictionary<string, SecureLong> TreasureChestCooldown = [];

    /// <summary>Loot that was on the ground or had yet to drop when the game was saved. The next session places it around the hero.</summary>
    public List<LyingLoot> lyingLoot = [];

    public OrderedDictionary<string, List<Spawner.SpawnerData>> Spawners = [];
    public OrderedDictionary<string, SecureInt> WorldObjectStates = [];

    /// <summary>Activated shrines, by id.</summary>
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

    /// <summary>Raised when the state of an object has changed. Arguments: its id and its new state.</summary>
    public Event<string, int> OnWorldObjectStateChange = new();

    public Event<string> OnShrineActivated = new();

    public void WorldObjectStateChanged(string uniqueID, int state, bool triggerEvent)
    {
        WorldObjectStates[uniqueID] = state;
        if (triggerEvent)
            OnWorldObjectStateChange.Raise(uniqueID, state);
    }

    public void ShrineActivated(string uniqueID, bool triggerEvent, ShrineType shrineType)
    {
        CollectedShrines[uniqueID] = shrineType;
        ST.GameplayManager.playerLevelController.OnShrineUpdate();
        if (triggerEvent)
            OnShrineActivated.Raise(uniqueID);
    }

    public bool AnythingToClaimFromBuildings() => Buildings.Values.Any(building => building.accumulatedTimes >= 1);
}
