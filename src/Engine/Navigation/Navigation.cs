using System.Numerics;

namespace Engine;

/// <summary>Moves all agents, once every fixed step before the bodies.</summary>
public static class Navigation
{
    /// <summary>Paths that may be sought in one step; the others wait for the next.</summary>
    private const int PlansAStep = 16;

    /// <summary>Nearer than this to a place, agents share its sides.</summary>
    internal const float SurroundFrom = 9;

    /// <summary>Radians of a side that one agent wants for itself.</summary>
    private const float SideWidth = 1.2f;

    internal static readonly List<PathAgent> Agents = [];
    private static int plansLeft;

    /// <summary>Where each agent stands in this step, and the room it takes.</summary>
    private static (Vector2 Place, float Radius)[] places = new (Vector2, float)[64];

    /// <summary>Agents keep out of each other's way.</summary>
    public static bool Avoidance { get; set; } = true;

    internal static void Step()
    {
        plansLeft = PlansAStep;
        if (places.Length < Agents.Count)
            Array.Resize(ref places, Agents.Count * 2);
        for (int i = 0; i < Agents.Count; i++)
        {
            var position = Agents[i].Transform.Position;
            places[i] = (new(position.X, position.Z), Agents[i].Radius);
        }
        for (int i = 0; i < Agents.Count; i++)
            Agents[i].Step(i);
    }

    internal static bool TakePlan() => plansLeft-- > 0;

    /// <summary>A push away from agents that are too near.</summary>
    internal static Vector3 KeepApart(int index, float speed)
    {
        var (own, radius) = places[index];
        var push = Vector2.Zero;
        for (int i = 0; i < Agents.Count; i++)
        {
            var away = own - places[i].Place;
            float room = radius + places[i].Radius + 0.25f, squared = away.LengthSquared();
            if (squared >= room * room || squared < 1e-6f)
                continue;
            float distance = MathF.Sqrt(squared);
            push += away / distance * (speed * (1 - distance / room) * 1.5f);
        }
        return new(push.X, 0, push.Y);
    }

    /// <summary>
    /// Sideways around a place, away from whoever is nearest to the same side of it: 1 is to the right, seen from the place.
    /// </summary>
    internal static float FreeSide(int index, Vector3 around)
    {
        var middle = new Vector2(around.X, around.Z);
        var own = places[index].Place - middle;
        float side = 0;
        for (int i = 0; i < Agents.Count; i++)
        {
            var other = places[i].Place - middle;
            if (i == index || other.LengthSquared() > SurroundFrom * SurroundFrom)
                continue;
            float angle = MathF.Atan2(other.X * own.Y - other.Y * own.X, Vector2.Dot(own, other));
            if (MathF.Abs(angle) < SideWidth)
                // Of two on one line each takes its own side.
                side += (1 - MathF.Abs(angle) / SideWidth) * (angle == 0 ? MathF.Sign(index - i) : MathF.Sign(angle));
        }
        return Math.Clamp(side, -1, 1);
    }

    internal static void Reset()
    {
        Agents.Clear();
        Avoidance = true;
    }
}
