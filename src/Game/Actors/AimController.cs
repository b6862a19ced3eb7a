namespace Game;

/// <summary>Points the arms of a pistol hero at his enemies.</summary>
public partial class AimController : Component
{
    [NotAuthored] public QVHumanoidActor owner = null!;
    [NotAuthored] public QVActor? leftTarget;
    [NotAuthored] public QVActor? rightTarget;

    // What the arms and the waist point at.
    public Transform leftTargeter = null!;
    public Transform rightTargeter = null!;
    public Transform centerTargeter = null!;

    // The chains of the body that is worn; the first link of a hand is its shoulder.
    [NotAuthored] public AimConstraint[] leftHandIKs = [];
    [NotAuthored] public AimConstraint[] rightHandIKs = [];
    [NotAuthored] public AimConstraint? waistIK;
    [NotAuthored] public AimRig? rig;

    [NotBuilt]
    public void SetUp() => NotBuilt.Report();

    [NotBuilt]
    public void Enable() => NotBuilt.Report();

    [NotBuilt]
    public void Disable() => NotBuilt.Report();

    /// <summary>The recoil of a shot.</summary>
    [NotBuilt]
    public void ShootHandKnockBack(Hand hand, float duration, float multiplier = 1) => NotBuilt.Report();

    public QVActor? GetTargetFor(Hand hand) => hand switch
    {
        Hand.Left => leftTarget,
        Hand.Right => rightTarget,
        _ => null,
    };
}
