using System.Numerics;

namespace Game;

/// <summary>Base class for the start of a cart or rope ride.</summary>
public abstract class RideStart : Component
{
    /// <summary>How far the hero could walk while he gets on and off, and during one unit of the ride.</summary>
    private const float GetOnDistance = 7, LengthShare = 0.65f;

    /// <summary>The starts of all open rides in the current world.</summary>
    public static readonly List<RideStart> open = [];

    /// <summary>IDs of the quests that mention this ride. Their arrows lead to the ride even if it doesn't end right next to the goal.</summary>
    public int[] quests = [];

    /// <summary>Position of the end of the ride.</summary>
    public abstract Vector3 End { get; }

    public virtual bool MayRide => true;

    /// <summary>How far the hero could walk in the time that the ride takes.</summary>
    public float WalkingLength => GetOnDistance + Length * LengthShare;

    /// <summary>Length of the path from the start to the end.</summary>
    protected virtual float Length => Vector3.Distance(Transform.Position, End);

    protected override List<RideStart> ActiveList => open;

    protected static float LengthOf(List<Transform> points)
    {
        float length = 0;
        for (int i = 1; i < points.Count; i++)
            length += Vector3.Distance(points[i - 1].Position, points[i].Position);
        return length;
    }
}
