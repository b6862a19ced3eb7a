namespace Game;

/// <summary>What others need of the hero's body: aim chains, animator, back spot, tools.</summary>
[NotBuilt]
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
    public float animatorSpeedAddition;

    /// <summary>Wires this body to its actor.</summary>
    [NotBuilt]
    public void SyncCharWithHumanoidActor(QVHumanoidActor humanoidActor) => NotBuilt.Report();
}
