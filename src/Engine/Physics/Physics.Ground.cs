using System.Numerics;

namespace Engine;

// A world has half a million triangles. To keep the solver fast, it only contains the pieces of ground near moving bodies. Queries don't use the solver.
public static partial class Physics
{
    private const float GroundRadius = 7, GroundRefreshDistance = 4;

    /// <summary>Number of physics steps between cleanups. A cleanup removes ground from the solver if no moving body is near it.</summary>
    private const int StepsBetweenCleanups = 500;

    private static readonly HashSet<Collider> groundUsed = [];
    private static int stepsSinceCleanup;

    /// <summary>Whether ground has been added or moved since <see cref="FindGround"/> last ran.</summary>
    private static bool isGroundNew;

    private static void FindGround()
    {
        foreach (var collider in movedColliders)
            isGroundNew |= collider.IsGround;
        bool isCleaning = ++stepsSinceCleanup >= StepsBetweenCleanups;
        if (isCleaning)
            stepsSinceCleanup = 0;
        foreach (var body in bodies)
            if (body.IsKinematic)
                body.GroundLoadedAt = Body.Nowhere;
            else if (body.Rigid is { } rigid)
            {
                Vector3 position = rigid.Position;
                if (!isCleaning && !isGroundNew && Vector3.DistanceSquared(position, body.GroundLoadedAt) < GroundRefreshDistance * GroundRefreshDistance)
                    continue;
                body.GroundLoadedAt = position;
                var near = new GroundNear();
                tree.Overlap(position - new Vector3(GroundRadius), position + new Vector3(GroundRadius), ref near);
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
