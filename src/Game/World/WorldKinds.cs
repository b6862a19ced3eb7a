namespace Game;

public enum MapType
{
    Minimap = 0,
    WorldMap = 1,
}

public enum VendorType
{
    ForgingMaterialExchange = 0,
    RefiningMaterialExchange = 1,
    ClanShop = 2,
    MiningVendor = 3,
    LoggingVendor = 4,
    FishingVendor = 5,
    PetVendor = 6,
    AugmentationVendor = 7,
    LeaderboardMedalShop = 8,
    LoyaltyVendor = 9,
    RelicVendor = 10,
    JewelerVendor = 11,
}

public enum QuestListenerType
{
    OnStart = 0,
    OnObjectivesComplete = 1,
    OnQuestComplete = 2,
}

/// <summary>What a <see cref="QuestListener"/> does with its objects.</summary>
public enum TargetMeetAction
{
    Enable = 0,
    Disable = 1,
    Destroy = 2,
}

public enum ConditionalPathBlockerType
{
    Level = 0,
    Quest = 1,
}

public enum WorldInteractableType
{
    None = 0,
    Lever = 1,
}

public enum WorldInteractableAnimationType
{
    Rotate = 0,
    Move = 1,
    LocalMove = 2,
    Scale = 3,
    Destroy = 4,
}

public enum WorldInteractableAvailabilityType
{
    Always = 0,
    Quest = 1,
    Tutorial = 2,
}

/// <summary>Not used by the game.</summary>
public enum PuzzleRuneGenerateType
{
    RandomWithinCircle = 0,
    RandomWithinBox = 1,
    OnEdgeCircle = 2,
    OnEdgeBox = 3,
}

public enum AnimalType
{
    Dog = 0,
    Cat = 1,
    AnimalSheep = 2,
    RabbitA = 3,
    RabbitB = 4,
    Fish = 5,
    Shark = 6,
}

/// <summary>What an animal does at a point of its path.</summary>
public enum AnimalPatrolPointAnimation
{
    Idle = 0,
    Rest = 1,
    Eat = 2,
    Walk = 3,
}
