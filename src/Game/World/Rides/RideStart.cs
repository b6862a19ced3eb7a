using System.Numerics;

namespace Game;

/// <summary>Base class for the start of a cart or rope ride.</summary>
public abstract class RideStart : Component
{
    /// <summary>The starts of all open rides in the current world.</summary>
    public static readonly List<RideStart> open = [];

    /// <summary>IDs of the quests that mention this ride. Their arrows lead to the ride even if it doesn't end right next to the goal.</summary>
    public int[] quests = [];

    /// <summary>Position of the end of the ride.</summary>
    public abstract Vector3 End { get; }

    public virtual bool MayRide => true;

    protected override List<RideStart> ActiveList => open;
}
