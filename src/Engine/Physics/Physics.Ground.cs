using System.Numerics;

namespace Engine;

/// <summary>A world has half a million faces. In the solver stand those of the pieces around bodies that move; casts never ask it.</summary>
public static partial class Physics
{
    private const float Around = 7, SoughtAgainAfter = 4;

    /// <summary>Steps until pieces go that no body is near to.</summary>
    private const int StepsUntilLeft = 500;

    private static readonly HashSet<Collider> groundUsed = [];
    private static int stepsSinceLeft;

    /// <summary>Ground has come or moved since the last look.</summary>
    private static bool isGroundNew;

    private static void FindGround()
    {
        foreach (var collider in stirred)
            isGroundNew |= collider.IsGround;
        bool isCleaning = ++stepsSinceLeft >= StepsUntilLeft;
        if (isCleaning)
            stepsSinceLeft = 0;
        foreach (var body in bodies)
            if (body.IsKinematic)
                body.GroundSoughtAt = Body.Nowhere;
            else if (body.Rigid is { } rigid)
            {
                Vector3 place = rigid.Position;
                if (!isCleaning && !isGroundNew && Vector3.DistanceSquared(place, body.GroundSoughtAt) < SoughtAgainAfter * SoughtAgainAfter)
                    continue;
                body.GroundSoughtAt = place;
                var near = new GroundNear();
                tree.Overlap(place - new Vector3(Around), place + new Vector3(Around), ref near);
            }
        isGroundNew = false;
        if (!isCleaning)
            return;
        foreach (var collider in groundUsed)
            if (!collider.IsGroundUsed)
            {
                collider.Part?.Remove();
                collider.Part = null;
            }
        groundUsed.RemoveWhere(static collider => collider.Part is null);
        foreach (var collider in groundUsed)
            collider.IsGroundUsed = false;
    }

    private readonly struct GroundNear : ITreeVisitor
    {
        public void Visit(Collider collider)
        {
            if (!collider.IsGround)
                return;
            collider.IsGroundUsed = true;
            if (collider.Part is not null)
                return;
            (collider.Part = new(collider)).Update();
            groundUsed.Add(collider);
        }
    }
}
