using System.Numerics;

namespace Game;

/// <summary>Marks a door or a vent that leads the hero up to a separate place. Arrows to that place lead here first.</summary>
public sealed class WayUp : Component
{
    private static readonly List<WayUp> open = [];

    /// <summary>Where the hero arrives.</summary>
    public Vector3 end;

    protected override List<WayUp> ActiveList => open;

    /// <summary>
    /// Returns where the hero should go first to reach a place: to the start of a way up, or to the place itself. A hero who is already up there can go
    /// straight to it.
    /// </summary>
    /// <param name="minDistance">Distance from the start of the way up below which the hero is sent straight to the place.</param>
    internal static Vector3 FootOf(Vector3 position, Vector3 hero, float minDistance = 2)
    {
        const float goalRadius = 16, heroRadius = 90;
        foreach (var way in open)
            if (way.IsUpThere(position, goalRadius) && !way.IsUpThere(hero, heroRadius) && Vector3.Distance(hero, way.Transform.Position) > minDistance)
                return way.Transform.Position;
        return position;
    }

    private bool IsUpThere(Vector3 position, float radius)
    {
        const float heightTolerance = 3;
        return (position - end).Flat().Length() < radius && position.Y > end.Y - heightTolerance;
    }
}
