using System.Numerics;

namespace Engine;

/// <summary>Moves all agents. Runs every physics step, before the bodies.</summary>
public static class Navigation
{
    /// <summary>Maximum number of path searches in one physics step. The other agents wait for the next step.</summary>
    private const int MaxPlansPerStep = 16;

    /// <summary>Distance in units to a destination within which agents spread out around it.</summary>
    internal const float SurroundFrom = 9;

    /// <summary>
    /// Distance in units to a destination within which agents wait for each other. Agents that stop farther away, to shoot for example, don't block the others.
    /// </summary>
    private const float WaitFrom = 6;

    /// <summary>Distance in units between two bodies within which an agent slows down to stop in time.</summary>
    private const float SlowDistance = 0.5f;

    /// <summary>Distance in units by which bodies may overlap. Otherwise agents would stop too early, and a crowd would take up too much space.</summary>
    private const float Squeeze = 0.1f;

    /// <summary>Angle in radians that each agent tries to keep free of others on its side of a destination.</summary>
    private const float SideWidth = 2;

    internal static readonly List<PathAgent> Agents = [];
    private static int remainingPlans;

    /// <summary>Position and radius of each agent in this step.</summary>
    private static (Vector2 Position, float Radius)[] places = new (Vector2, float)[64];

    /// <summary>Whether agents keep a distance from each other.</summary>
    public static bool Avoidance { get; set; } = true;

    internal static void Step()
    {
        remainingPlans = MaxPlansPerStep;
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

    internal static bool TakePlan() => remainingPlans-- > 0;

    /// <summary>Returns a velocity that moves an agent away from others that are too close.</summary>
    internal static Vector3 KeepApart(int index, float speed)
    {
        var (own, radius) = places[index];
        var push = Vector2.Zero;
        for (int i = 0; i < Agents.Count; i++)
        {
            var away = own - places[i].Position;
            float space = radius + places[i].Radius + 0.25f, squared = away.LengthSquared();
            if (squared >= space * space || squared < 1e-6f)
                continue;
            float distance = MathF.Sqrt(squared);
            push += away / distance * (speed * (1 - distance / space) * 1.5f);
        }
        return new(push.X, 0, push.Y);
    }

    /// <summary>Returns an agent's velocity without the part that would push it into others of the pack around a destination.</summary>
    internal static Vector3 WithoutPushing(int index, Vector3 velocity, float speed, Vector3 around)
    {
        var own = places[index].Position;
        float radius = Agents[index].BodyRadius;
        var middle = new Vector2(around.X, around.Z);
        var free = new Vector2(velocity.X, velocity.Z);
        for (int i = 0; i < Agents.Count; i++)
        {
            var toward = places[i].Position - own;
            float reach = radius + Agents[i].BodyRadius - Squeeze, squared = toward.LengthSquared();
            if (squared >= (reach + SlowDistance) * (reach + SlowDistance) || squared < 1e-6f || !Agents[i].Surrounds
                || Vector2.DistanceSquared(places[i].Position, middle) > WaitFrom * WaitFrom)
                continue;
            float distance = MathF.Sqrt(squared);
            toward /= distance;
            free -= toward * MathF.Max(0, Vector2.Dot(free, toward) - (distance - reach) / SlowDistance * speed);
        }
        return new(free.X, 0, free.Y);
    }

    /// <summary>
    /// Returns the direction in which an agent should move around a destination, away from other agents on the same side: from −1 (left) to 1 (right), as seen
    /// by the agent.
    /// </summary>
    internal static float FreeSide(int index, Vector3 around)
    {
        var middle = new Vector2(around.X, around.Z);
        var own = places[index].Position - middle;
        float side = 0;
        for (int i = 0; i < Agents.Count; i++)
        {
            var other = places[i].Position - middle;
            if (i == index || other.LengthSquared() > SurroundFrom * SurroundFrom)
                continue;
            float angle = MathF.Atan2(other.X * own.Y - other.Y * own.X, Vector2.Dot(own, other));
            if (MathF.Abs(angle) < SideWidth)
                // Two agents at exactly the same angle move to opposite sides.
                side += (1 - MathF.Abs(angle) / SideWidth) * (angle == 0 ? MathF.Sign(index - i) : MathF.Sign(angle));
        }
        return Math.Clamp(side, -1, 1);
    }

    internal static void Reset() => Avoidance = true;
}
