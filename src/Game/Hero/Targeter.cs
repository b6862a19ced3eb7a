using System.Numerics;

namespace Game;

/// <summary>Targets the nearest visible enemies and marks them on the ground.</summary>
public class Targeter : Component
{
    /// <summary>Diameter of the ring under targets that don't have their own size, in units.</summary>
    private const float DefaultCircle = 3;

    private const float CircleHeight = 0.075f;

    public TargetingStyle targetingStyle = TargetingStyle.Closest;

    /// <summary>Squared distance within which enemies are targeted.</summary>
    public float targetDistance = 10;

    public int maxTargetCount = 1;

    [NotAuthored] public QVActor owner = null!;

    /// <summary>The current targets. Other components must not change this set.</summary>
    public readonly HashSet<QVActor> activeTargets = [];

    /// <summary>Seconds without a target, or 0 while there is one.</summary>
    [NotAuthored] public float timePassedSinceNoTargets;

    private readonly List<TargetWorker> targeters = [];
    private Predicate<QVActor>? isLost;

    /// <summary>Raised when the hero has a new target.</summary>
    public Event<QVActor> OnTargetAcquired = new();

    private sealed class TargetWorker(TargetCircle? circle)
    {
        public readonly TargetCircle? circle = circle;
        public QVActor? target;
    }

    /// <summary>Returns the center of all targets, or null if there are none.</summary>
    public Vector3? GetCenterOfTargets() => ST.GetCenterPosition(activeTargets);

    protected override void Created() => owner = Get<QVActor>()!;

    protected override void Destroyed() => ClearTargeters();

    protected override void Frame()
    {
        if (maxTargetCount < 1)
        {
            ClearTargeters();
            timePassedSinceNoTargets = 0;
            return;
        }
        SearchForTarget();
        CheckTargetDistance();
        AssignTargeters();
        timePassedSinceNoTargets = activeTargets.Count == 0 ? timePassedSinceNoTargets + Time.Step : 0;
    }

    private void SearchForTarget()
    {
        activeTargets.RemoveWhere(isLost ??= target => !target.Alive() || !target.CanBeTargeted);
        for (int i = targeters.Count - 1; i >= 0; i--)
            if (targetingStyle == TargetingStyle.Closest)
                ClosestTypeTargeting(targeters[i]);
    }

    /// <summary>Assigns the nearest enemy that isn't targeted yet to a slot, unless the slot's current target is closer.</summary>
    private void ClosestTypeTargeting(TargetWorker slot)
    {
        var position = Transform.Position;
        if (ST.PickNonObscuredEnemy(position, targetDistance, activeTargets) is not { } candidate || !CanAttackThisTargetWhileUsingTestItems(candidate))
            return;
        if (slot.target.Alive()
            && Vector3.DistanceSquared(position, slot.target.Transform.Position) > Vector3.DistanceSquared(position, candidate.Transform.Position))
            Release(slot);
        if (slot.target.Alive() && slot.target.CanBeTargeted)
            return;
        slot.target = candidate;
        activeTargets.Add(candidate);
        if (owner.team == CharacterTeam.Player)
            OnTargetAcquired.Raise(candidate);
    }

    private static bool CanAttackThisTargetWhileUsingTestItems(Enemy enemy)
    {
        if (enemy.isTestDummy || ST.Hero?.IsUsingTestItem != true)
            return true;
        ST.UIManager.ShowTestItemText();
        return false;
    }

    private void CheckTargetDistance()
    {
        foreach (var slot in targeters)
        {
            if (slot.target is not { } target)
                continue;
            if (target.Alive() && target.CanBeTargeted
                && Vector3.DistanceSquared(Transform.Position, target.Transform.Position) <= SizeOf(target, 0) * SizeOf(target, 0) + targetDistance
                && !ST.IsTargetObscured(owner.Transform.Position, target.Transform.Position))
                continue;
            Release(slot);
            slot.circle?.Active(false);
        }
    }

    private void AssignTargeters()
    {
        while (targeters.Count < maxTargetCount)
            AddNewTargeter();
        while (targeters.Count > maxTargetCount)
            RemoveTargeter(targeters[^1]);
        foreach (var slot in targeters)
            if (slot.target is { CanBeTargeted: true } target && target.Alive())
            {
                slot.circle?.Active(true, SizeOf(target, DefaultCircle));
                slot.circle?.StickTo(target.Transform.Position + Vector3.UnitY * CircleHeight, target.Transform.Position);
            }
            else
                slot.circle?.Active(false);
    }

    private void AddNewTargeter()
    {
        var circle = ST.ContentManager.InstantiatePrefabNonAsync("TargetPrefab", Transform.Position);
        circle?.Transform.SetParent(null);
        circle?.SurvivesSceneLoads = true;
        var slot = new TargetWorker(circle?.Get<TargetCircle>());
        slot.circle?.Active(false);
        targeters.Add(slot);
    }

    private void RemoveTargeter(TargetWorker slot)
    {
        if (slot.circle.Alive())
            slot.circle.Object.Destroy();
        Release(slot);
        targeters.Remove(slot);
    }

    private void ClearTargeters()
    {
        while (targeters.Count > 0)
            RemoveTargeter(targeters[^1]);
    }

    private void Release(TargetWorker slot)
    {
        if (slot.target is not null)
            activeTargets.Remove(slot.target);
        slot.target = null;
    }

    private static float SizeOf(QVActor target, float defaultSize) => target is Enemy enemy ? enemy.hitboxRadius : defaultSize;
}
