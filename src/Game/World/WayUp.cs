using System.Numerics;

namespace Game;

/// <summary>Before a door or a vent that brings the hero up to what stands apart from the land: arrows lead here first.</summary>
public sealed partial class WayUp : Component
{
    private static readonly List<WayUp> open = [];

    public Vector3 end;

    protected override void Activated() => open.Add(this);

    protected override void Deactivated() => open.Remove(this);

    /// <summary>Where to go first for a place up there; else the place itself. Who is as high beside it, as on a pier, goes straight on.</summary>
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
