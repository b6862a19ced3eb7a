namespace Game;

/// <summary>What others need of the hero's body: aim chains, animator, back spot, tools.</summary>
public partial class CharTypeReferences : Component
{
    /// <summary>Where weapons hang.</summary>
    public Transform backSpot = null!;

    public CharDresser charDresser = null!;
    public AimRig? rigActual;
    public List<AimConstraint> leftHandIKs = [];
    public List<AimConstraint> rightHandIKs = [];
    public AimConstraint? waistIK;
    public Animator animatorComponent = null!;

    /// <summary>Legs of other lengths run at another pace.</summary>
    public float animatorSpeedAddition;

    public ParticleSystem? zipLineVfx;

    /// <summary>Wires this body to its actor.</summary>
    public void SyncCharWithHumanoidActor(QVHumanoidActor humanoidActor)
    {
        if (humanoidActor.aimController is { } aim && aim.Alive())
        {
            foreach (var link in leftHandIKs)
                link.Source = aim.leftTargeter;
            foreach (var link in rightHandIKs)
                link.Source = aim.rightTargeter;
            waistIK?.Source = aim.centerTargeter;
            aim.TakeArmsOf(this);
        }
        humanoidActor.bodyTransform = Transform;
        if (humanoidActor is PlayerController player)
        {
            player.oldAnimator.animator = animatorComponent;
            player.bodyScaleCache = Transform.LocalScale;
        }
        humanoidActor.animator.animatorComponent = animatorComponent;
        if (GetInChildren<AnimationEventController>() is { } events)
            events._humanoid = humanoidActor;
    }
}
