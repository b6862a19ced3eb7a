using System.Numerics;

namespace Game;

/// <summary>Where one gets on a cart or a rope.</summary>
public abstract partial class RideStart : Component
{
    /// <summary>Those of the present world that are open.</summary>
    public static readonly List<RideStart> open = [];

    /// <summary>They speak of this ride: their arrows lead to it, however far from their places it ends.</summary>
    public int[] quests = [];

    /// <summary>Where the ride ends.</summary>
    public abstract Vector3 End { get; }

    public virtual bool MayRide => true;

    protected override void Activated() => open.Add(this);

    protected override void Deactivated() => open.Remove(this);
}
