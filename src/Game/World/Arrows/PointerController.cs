using System.Numerics;

namespace Game;

/// <summary>Shows arrows next to the hero that lead to the targets of other features, such as a loot goblin.</summary>
public class PointerController : Component
{
    /// <summary>Distance within which the hero has reached a target.</summary>
    public const float ReachedAt = 5;
    private const float ArrowDistance = 5;

    private readonly List<WorldPointerArrow> pointerArrows = [];

    private sealed record WorldPointerArrow(
        PointerArrowController controller, Transform? assignedTransform, Vector3? overridePosition, bool destroyOnReach, string textAbove,
        float remainingDistance)
    {
        private readonly QVActor? actor = assignedTransform?.Object.Get<QVActor>();

        /// <summary>The position that the arrow points to. Null if it points to an object that has been destroyed or an actor that is dead.</summary>
        public Vector3? Target => overridePosition ?? (actor is { IsDead: true } ? null : assignedTransform.OrNull()?.Position);
    }

    /// <summary>
    /// Adds an arrow to an object or a position. If both are given, the arrow points to the position. Replaces an earlier arrow to the same object.
    /// </summary>
    /// <param name="destroyOnReach">Whether to remove the arrow when the hero is near the target.</param>
    /// <param name="textAbove">A line above the distance.</param>
    /// <param name="remainingDistance">Distance between this target and the final one. It is added to the distance that the arrow shows.</param>
    public void AddPointer(
        Transform? targetTransform, Vector3? overridePos = null, bool destroyOnReach = true, string textAbove = "", float remainingDistance = 0)
    {
        if (!targetTransform.Alive() && overridePos is null || PointerArrowController.Make(ST.GameplayManager.player.Transform.Position) is not { } arrow)
            return;
        if (targetTransform is not null)
            RemovePointer(targetTransform);
        arrow.SetLook(arrow.worldArrowMaterial, 0.5f);
        arrow.textComp.Height /= 2;
        pointerArrows.Add(new(arrow, targetTransform, overridePos, destroyOnReach, textAbove, remainingDistance));
    }

    /// <summary>Returns where the arrow to an object leads, or null if there is no such arrow.</summary>
    internal Vector3? GetPosition(Transform target) => pointerArrows.Find(arrow => ReferenceEquals(arrow.assignedTransform, target))?.Target;

    /// <summary>Removes all arrows to an object.</summary>
    public void RemovePointer(Transform target)
    {
        foreach (var arrow in pointerArrows)
            if (ReferenceEquals(arrow.assignedTransform, target))
                arrow.controller.OrNull()?.Object.Destroy();
        pointerArrows.RemoveAll(arrow => ReferenceEquals(arrow.assignedTransform, target));
    }

    protected override void Frame()
    {
        if (pointerArrows.Count == 0 || ST.Hero is not { } player)
            return;
        var hero = player.Transform.Position;
        // Hide the arrows while a window covers the hero, and while he can't be steered. After his death, the camera is close, and they would fill the screen.
        bool isShown = !ST.UIManager.coveredByWindow.IsOn && !player.IsCarried && !player.IsDead;
        for (int i = pointerArrows.Count - 1; i >= 0; i--)
        {
            var pointer = pointerArrows[i];
            var arrow = pointer.controller;
            if (pointer.Target is not { } target || !arrow.Alive() || pointer.destroyOnReach && Vector3.Distance(hero, target) < ReachedAt)
            {
                arrow.OrNull()?.Object.Destroy();
                pointerArrows.RemoveAt(i);
                continue;
            }
            if (arrow.Object.Active != isShown)
                arrow.Object.Active = isShown;
            arrow.FadeText(1, Math.Clamp(5 * Time.Step, 0, 1));
            arrow.HoverBeside(hero, target, ArrowDistance, Math.Clamp(6 * Time.Step, 0, 1));
            arrow.ShowDistance(Vector3.Distance(hero, target) + pointer.remainingDistance, pointer.textAbove);
        }
    }
}
