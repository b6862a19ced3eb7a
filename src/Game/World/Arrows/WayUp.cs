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
    internal static Vector3 FootOf(Vector3 place, Vector3 hero)
    {
        const float around = 16, beside = 90, here = 2;
        foreach (var way in open)
            if (way.IsUpThere(place, around) && !way.IsUpThere(hero, beside) && Vector3.Distance(hero, way.Transform.Position) > here)
                return way.Transform.Position;
        return place;
    }

    private bool IsUpThere(Vector3 place, float around)
    {
        const float below = 3;
        return (place - end).Flat().Length() < around && place.Y > end.Y - below;
    }
}
