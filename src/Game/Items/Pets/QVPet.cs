using System.Numerics;

namespace Game;

/// <summary>
/// Base class of pets. Creates a follower, which <see cref="QVFollowerController"/> moves, and deals damage whenever the follower attacks.
/// The values of a pet's perks are in its definition, by the rank that unlocks them. Talents of its mastery use the same values.
/// </summary>
public abstract class QVPet : QVItem
{
    private const float DefaultVfxSeconds = 1.5f;

    public PetItemData data = null!;

    public SceneObject? muzzlekVfxPrefab;

    /// <summary>The pet's projectile, or a visual effect at the target.</summary>
    public SceneObject? attackVfxPrefab;

    public SceneObject? hitVfxPrefab;

    [NotAuthored] public QVFollowerController? controller;
    [NotAuthored] public QVFollowerController.Follower? follower;

    /// <summary>Number of attacks so far. Some perks trigger after a certain number of attacks.</summary>
    [NotAuthored] public uint attackCounter;

    protected override ItemDefinition? Definition => data;

    /// <summary>The pet's follower in the world, or null if there is none.</summary>
    public QVFollower? petInstance => follower?.followerComponent.OrNull();

    protected Transform Body => follower!.transform;

    /// <summary>Position of the pet's head, from which it shoots.</summary>
    protected Vector3 Head => petInstance!.actor!.head.Position;

    protected override void Equipped()
    {
        if (ownerHumanoid?.followerController is not { } followers || data.petPrefab is not { } body)
            return;
        controller = followers;
        follower = followers.Spawnfollower(body);
        follower.followerComponent.ownerItem = this;
        followers.UpdateLootingPetState();
    }

    protected override void Unequipped()
    {
        if (!controller.Alive() || follower is null)
            return;
        controller.DeleteFollower(follower);
        controller.UpdateLootingPetState();
    }

    /// <summary>Called when an attack of the pet's follower should hit.</summary>
    public void Attack(QVActor? followerTarget)
    {
        if (petInstance is null || !followerTarget.Alive())
            return;
        attackCounter++;
        AttackTarget(followerTarget);
    }

    /// <summary>Performs the pet's own kind of attack.</summary>
    protected abstract void AttackTarget(QVActor target);

    /// <summary>Returns the damage of a hit, without the hero's bonus to follower damage.</summary>
    public float GetDamage() => ST.Percent(
        ST.GameplayManager.player.GetDamage(),
        GameProgressConfig.CalculateUpgradeFactors(data.baseDamagePercent, (int)itemRank, (int)refinementRank, upgradeLevel, ItemGreaterType.Follower));

    /// <summary>Returns a value of the perk that a rank unlocks, even if the pet hasn't reached that rank.</summary>
    protected float PerkValue(ItemRank rank, int number) => data.ItemRankBonus[rank].TalentModifierValue[number];

    protected void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        Hit(actors.receiver, GetDamage());
        ShowVfx(hitVfxPrefab, hitPosition);
    }

    protected void Hit(QVActor target, float damage, string? source = null) => controller!.FollowerDealDamage(target, damage, source ?? damageSourceTag);

    protected void HitArea(Vector3 center, float radius, float damage, string? source = null)
    {
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Hit(hitActor, damage, source);
    }

    protected void Shoot(QVActor target, Action<ProjectileActors, Vector3> onHit, float speed = 10, SceneObject? shot = null, Vector3? from = null) =>
        ST.ProjectileManager.AddGuidedProjectile(new(isGuided: true, shot ?? attackVfxPrefab, from ?? Head, new(owner, target), onHit, travelSpeed: speed));

    protected void ShowMuzzleVfx(Vector3 position, float seconds = DefaultVfxSeconds) => ShowVfx(muzzlekVfxPrefab, position, seconds);

    /// <param name="hitCount">For the effect of a hit: number of enemies hit by the same attack.</param>
    protected void ShowVfx(SceneObject? effect, Vector3 position, float seconds = DefaultVfxSeconds, int hitCount = 1)
    {
        if (effect is not null)
            ST.GameplayManager.ShowVfx(
                effect, position, petInstance is { } body ? body.Transform.Rotation : Quaternion.Identity, seconds, GameplayManager.HitVfxSize(hitCount));
    }
}
