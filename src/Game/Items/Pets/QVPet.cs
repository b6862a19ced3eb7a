using System.Numerics;

namespace Game;

/// <summary>
/// A pet: calls its follower, which the hero's follower controller moves, and strikes whenever that one attacks. The numbers of its perks stand in its
/// definition beside the ranks that unlock them; talents of its mastery read the same ones.
/// </summary>
public abstract partial class QVPet : QVItem
{
    private const float ShortVfx = 1.5f;

    public PetItemData data = null!;

    public SceneObject? muzzlekVfxPrefab;

    /// <summary>The shot, or what is seen at the target.</summary>
    public SceneObject? attackVfxPrefab;

    public SceneObject? hitVfxPrefab;

    [NotAuthored] public QVFollowerController? controller;
    [NotAuthored] public QVFollowerController.Follower? follower;

    /// <summary>Attacks against a present target; some perks come with every so-manieth.</summary>
    [NotAuthored] public uint attackCounter;

    protected override ItemDefinition? Definition => data;

    /// <summary>The pet's body in the world.</summary>
    public QVFollower? petInstance => follower?.followerComponent.OrNull();

    protected Transform Body => follower!.transform;

    /// <summary>From where it shoots.</summary>
    protected Vector3 Head => petInstance!.actor!.head.Position;

    protected override void Started()
    {
        base.Started();
        if (!IsWorn || ownerHumanoid?.followerController is not { } followers || data.petPrefab is not { } body)
            return;
        controller = followers;
        follower = followers.Spawnfollower(body);
        follower.followerComponent.ownerItem = this;
        followers.UpdateLootingPetState();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        base.Destroyed();
        if (!controller.Alive() || follower is null)
            return;
        controller.DeleteFollower(follower);
        controller.UpdateLootingPetState();
    }

    /// <summary>The follower's blow lands.</summary>
    public void Attack(QVActor? followerTarget)
    {
        if (petInstance is null || !followerTarget.Alive())
            return;
        attackCounter++;
        Strike(followerTarget);
    }

    /// <summary>What this pet does to the target of its follower.</summary>
    protected abstract void Strike(QVActor target);

    /// <summary>The damage of one hit, before the hero's bond with his allies counts.</summary>
    public float GetDamage() => ST.Percent(
        ST.GameplayManager.player.GetDamage(),
        GameProgressConfig.CalculateUpgradeFactors(data.baseDamagePercent, (int)itemRank, (int)refinementRank, upgradeLevel, ItemGreaterType.Follower));

    /// <summary>A number of the perk that comes with a rank, also before it is reached.</summary>
    protected float Perk(ItemRank rank, int number) => data.ItemRankBonus[rank].TalentModifierValue[number];

    protected void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        Hit(actors.receiver, GetDamage());
        Show(hitVfxPrefab, hitPosition);
    }

    // What pets strike with.

    protected void Hit(QVActor target, float damage, string? source = null) => controller!.FollowerDealDamage(target, damage, source ?? damageSourceTag);

    protected void StrikeArea(Vector3 center, float radius, float damage, string? source = null)
    {
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Hit(struck, damage, source);
    }

    protected void Shoot(QVActor target, Action<ProjectileActors, Vector3> onHit, float speed = 10, SceneObject? shot = null, Vector3? from = null) =>
        ST.ProjectileManager.AddGuidedProjectile(new(true, shot ?? attackVfxPrefab, from ?? Head, new(owner, target), onHit, travelSpeed: speed));

    protected void Flash(Vector3 place, float seconds = ShortVfx) => Show(muzzlekVfxPrefab, place, seconds);

    protected void Show(SceneObject? effect, Vector3 place, float seconds = ShortVfx)
    {
        if (effect is not null)
            ST.GameplayManager.ShowVfx(effect, place, petInstance is { } body ? body.Transform.Rotation : Quaternion.Identity, seconds);
    }
}
