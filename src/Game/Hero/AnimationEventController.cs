using System.Numerics;

namespace Game;

/// <summary>Receives the events of the hero's animation clips, which call these methods by name.</summary>
public class AnimationEventController : Component
{
    private const float MinWeight = 0.5f;
    private const int LeftFoot = 1;
    private const double FootstepSeconds = 3;

    [NotAuthored] public QVHumanoidActor? _humanoid;

    public SceneObject? leftF;
    public SceneObject? rightF;

    /// <summary>Template of the footprint that a step leaves.</summary>
    public SceneObject? footstepPrefab;

    /// <summary>Does nothing. For clips that must contain an event without an effect.</summary>
    public void Void() { }

    public void FootStep(AnimationEvent step)
    {
        if (step.Weight < MinWeight)
            return;
        if ((step.Number == LeftFoot ? leftF : rightF) is { } foot && foot.Alive())
            footstepPrefab?.Instantiate(foot.Transform.Position, Quaternion.Identity).Destroy(FootstepSeconds);
        ST.AudioManager.PlayStep("FootStep", Transform.Position);
    }

    public void Climb() => ST.AudioManager.PlaySound("Climb");

    public void AttackStart() => _humanoid.OrNull()?.AttackStart();

    /// <summary>Not used by the game.</summary>
    public void AttackHitStop() => _humanoid.OrNull()?.AttackHitStop();

    public void AttackHit(AnimationEvent hit) => _humanoid.OrNull()?.AttackHit(hit);

    public void AttackEnd() => _humanoid.OrNull()?.AttackEnd();

    public void OnProfessionHit() => _humanoid.OrNull()?.OnProfessionHit.Raise();
}
