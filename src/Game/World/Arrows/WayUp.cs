using System.Numerics;

namespace Game;

/// <summary>Marks a door or a vent that leads the hero up to a separate place. Arrows to that place lead here first.</summary>
public sealed class WayUp : Component
{
    private static readonly List<WayUp> open = [];

    /// <summary>Where the hero arrives.</summary>
    public Vector3 end;

    protected override List<WayUp> ActiveList => open;

    /// <summary>Returns the way up that leads the hero to a position, or null if he doesn't need one.</summary>
    internal static WayUp? Find(Vector3 position, Vector3 hero)
    {
        const float goalRadius = 16, heroRadius = 90;
        foreach (var way in open)
            if (way.IsUpThere(position, goalRadius) && !way.IsUpThere(hero, heroRadius))
                return way;
        return null;
    }

    private bool IsUpThere(Vector3 position, float radius)
    {
        const float heightTolerance = 3;
        return (position - end).Flat().Length() < radius && position.Y > end.Y - heightTolerance;
    }
}
