using System.Numerics;

namespace Game;

/// <summary>Arrows beside the hero that point at anything a feature names.</summary>
public partial class PointerController : Component
{
    public const float ReachedAt = 5;
    private const float Ahead = 5;

    private readonly List<WorldPointerArrow> pointerArrows = [];

    private sealed record WorldPointerArrow(
        PointerArrowController controller, Transform? assignedTransform, Vector3? overridePosition, bool destroyOnReach, string textAbove, float beyond)
    {
        private readonly QVActor? actor = assignedTransform?.Object.Get<QVActor>();

        /// <summary>Nothing once it is gone, or dead.</summary>
        public Vector3? Target => overridePosition ?? (actor is { IsDead: true } ? null : assignedTransform.OrNull()?.Position);
    }

    /// <summary>At least one of the two says where it points; the point counts first. It takes the place of an earlier arrow to the same thing.</summary>
    /// <param name="destroyOnReach">Gone once the hero is near.</param>
    /// <param name="textAbove">A line above the distance.</param>
    /// <param name="beyond">So far the way goes on behind the point; the distance counts it.</param>
    public void AddPointer(
        Transform? targetTransform, Vector3? overridePos = null, bool destroyOnReach = true, string textAbove = "", float beyond = 0)
    {
        if (!targetTransform.Alive() && overridePos is null || PointerArrowController.Make(ST.GameplayManager.player.Transform.Position) is not { } arrow)
            return;
        if (targetTransform is not null)
            RemovePointer(targetTransform);
        arrow.Dress(arrow.worldArrowMaterial, 0.5f);
        arrow.textComp.Height /= 2;
        pointerArrows.Add(new(arrow, targetTransform, overridePos, destroyOnReach, textAbove, beyond));
    }

    /// <summary>Ends all arrows to something.</summary>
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
        // The arrows are hidden while a window covers the hero: the camera may then stand right before him. Who is carried along has no way to choose.
        bool isShown = !ST.UIManager.coveredByWindow.IsOn && !player.IsCarried;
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
            arrow.HoverBeside(hero, target, Ahead, Math.Clamp(6 * Time.Step, 0, 1));
            arrow.ShowDistance(Vector3.Distance(hero, target) + pointer.beyond, pointer.textAbove);
        }
    }
}
