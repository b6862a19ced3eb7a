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
    internal static Vector3 FootOf(Vector3 position, Vector3 hero)
    {
        const float around = 16, beside = 90, here = 2;
        foreach (var way in open)
            if (way.IsUpThere(position, around) && !way.IsUpThere(hero, beside) && Vector3.Distance(hero, way.Transform.Position) > here)
                return way.Transform.Position;
        return position;
    }

    private bool IsUpThere(Vector3 position, float around)
    {
        const float below = 3;
        return (position - end).Flat().Length() < around && position.Y > end.Y - below;
    }
}
