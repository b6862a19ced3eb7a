using System.Numerics;

namespace Game;

/// <summary>Hears the events of the hero's clips, which call these operations by name.</summary>
public partial class AnimationEventController : Component
{
    private const float LeastWeight = 0.5f;
    private const int LeftFoot = 1;
    private const double FootstepLife = 3;

    [NotAuthored] public QVHumanoidActor? _humanoid;

    public SceneObject? leftF;
    public SceneObject? rightF;

    /// <summary>The mark that a step leaves.</summary>
    public SceneObject? footstepPrefab;

    /// <summary>For clips that only have to carry an event.</summary>
    public void Void() { }

    public void FootStep(AnimationEvent step)
    {
        if (step.Weight < LeastWeight)
            return;
        if ((step.Number == LeftFoot ? leftF : rightF) is { } foot && foot.Alive())
            footstepPrefab?.Instantiate(foot.Transform.Position, Quaternion.Identity).Destroy(FootstepLife);
        ST.AudioManager.PlayStep("FootStep", Transform.Position);
    }

    public void Climb() => ST.AudioManager.PlaySound("Climb");

    public void AttackStart() => _humanoid.OrNull()?.AttackStart();

    public void AttackHitStop() => _humanoid.OrNull()?.AttackHitStop();

    public void AttackHit(AnimationEvent hit) => _humanoid.OrNull()?.AttackHit(hit);

    public void AttackEnd() => _humanoid.OrNull()?.AttackEnd();

    public void OnProfessionHit() => _humanoid.OrNull()?.OnProfessionHit?.Invoke();
}
