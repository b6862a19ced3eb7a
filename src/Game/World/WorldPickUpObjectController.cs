namespace Game;

/// <summary>Something that can be picked up once: gear, a key, a relic.</summary>
[NotBuilt]
public partial class WorldPickUpObjectController : Component
{
    /// <summary>Taken, or about to go.</summary>
    [NotAuthored] public bool picked;

    /// <summary>Off the map, and without effect.</summary>
    public bool disabled;

    /// <summary>Handler that hides what was taken before.</summary>
    public string OnStartMethodName = "";

    /// <summary>Handler of the touch.</summary>
    public string OnPickUpMethodName = "";

    public string tutorialKey = "";

    /// <summary>What its tutorial shows next.</summary>
    public string markedObjectId = "";

    /// <summary>Names it in the save.</summary>
    public string uniqueID = "";
}
