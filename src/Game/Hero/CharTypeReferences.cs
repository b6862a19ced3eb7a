namespace Game;

/// <summary>References to the parts of the hero's body that other components need.</summary>
public class CharTypeReferences : Component
{
    /// <summary>Position of holstered weapons.</summary>
    public Transform backSpot = null!;

    public CharDresser charDresser = null!;
    public AimRig? rigActual;
    public List<AimConstraint> leftHandIKs = [];
    public List<AimConstraint> rightHandIKs = [];
    public AimConstraint? waistIK;
    public Animator animatorComponent = null!;

    /// <summary>Added to the speed of the running animation, to match the length of the body's legs.</summary>
    public float animatorSpeedAddition;

    public ParticleSystem? zipLineVfx;

    /// <summary>Connects this body to its actor.</summary>
    public void SyncCharWithHumanoidActor(QVHumanoidActor humanoidActor)
    {
        if (humanoidActor.aimController is { } aim && aim.Alive())
        {
            foreach (var link in leftHandIKs)
                link.Source = aim.leftTargeter;
            foreach (var link in rightHandIKs)
                link.Source = aim.rightTargeter;
            waistIK?.Source = aim.centerTargeter;
            aim.UseConstraintsOf(this);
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

    /// <summary>Puts the tool for a profession in the hero's hands and removes any other tool. The fishing line stays hidden until it is cast.</summary>
    public void EnableProfessionTool(ProfessionType professionType)
    {
        if (!charDresser.professionTools.TryGetValue(professionType, out var tool))
            return;
        DisableAllProfessionTools();
        foreach (var part in tool.toolParts)
            part.Active = true;
        if (professionType == ProfessionType.Fishing)
            tool.toolComponent?.Enabled = false;
    }

    public void DisableAllProfessionTools()
    {
        foreach (var tool in charDresser.professionTools.Values)
            foreach (var part in tool.toolParts)
                part.Active = false;
    }

    public Transform? GetProfessionToolTip(ProfessionType professionType) => charDresser.professionTools.GetValueOrDefault(professionType)?.toolTip;

    public T? GetProfessionToolComponent<T>(ProfessionType professionType) where T : Component =>
        charDresser.professionTools.GetValueOrDefault(professionType)?.toolComponent as T;
}
