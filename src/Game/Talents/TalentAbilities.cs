namespace Game;

/// <summary>
/// What the talents of an actor do. Every public operation that takes nothing but <see cref="TalentEffectParams"/> is an ability that
/// content can name; each family of talents has a file of its own.
/// </summary>
public partial class TalentAbilities : Component
{
    /// <summary>Abilities step at least so many seconds, whatever their level has made of the interval.</summary>
    public const float ShortestInterval = 0.1f;

    private QVActor? _owner;
    private QVHumanoidActor? _ownerHumanoidActor;
    private QVFollowerController? _followerController;

    /// <summary>Called in every frame; abilities add and remove what they need.</summary>
    [NotAuthored] public Action? updateTick;

    [NotAuthored]
    public QVActor owner
    {
        get => _owner.OrNull() ?? (_owner = Get<QVActor>()!);
        set => _owner = value;
    }

    /// <summary>None on an actor without a body that carries weapons.</summary>
    public QVHumanoidActor? ownerHumanoid => _ownerHumanoidActor.OrNull() ?? (_ownerHumanoidActor = Get<QVHumanoidActor>());

    public QVFollowerController? followerController => _followerController.OrNull() ?? (_followerController = Get<QVFollowerController>());

    public QVActor GetOwner() => owner;

    public QVHumanoidActor? GetOwnerHumanoid() => ownerHumanoid;

    public QVFollowerController? GetFollowerComponent() => followerController;

    public void SetOwner(QVActor actor) => owner = actor;

    private static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    private static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    /// <summary>A clip of the owner's body; none with a warning when there is none of that name.</summary>
    [NotBuilt]
    public Clip? GetAnimationClip(string clipName)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>Names a talent as the source of damage, and in the panel of buffs.</summary>
    public static string GetDamageSourceKey(int talentId) => "Talent_" + talentId;

    public bool IsFightingSingleTarget() => ST.IsSingleTargetFight(owner.Transform.Position);
}
