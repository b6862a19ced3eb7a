using System.Numerics;

namespace Game;

/// <summary>Manages the hero's followers. They walk behind him in rows and all attack the same enemy. Some of them also fetch loot.</summary>
public partial class QVFollowerController : Component
{
    /// <summary>A follower and its current state.</summary>
    public sealed class Follower
    {
        public QVFollower followerComponent = null!;

        /// <summary>The enemy that it attacks, or null.</summary>
        public QVActor? target;

        public bool attackOnCooldown;

        /// <summary>Whether an attack animation is playing.</summary>
        public bool cantUpdateAnim;

        /// <summary>Damage as a percentage of the hero's. Set by the code that summons the follower.</summary>
        public float power;

        /// <summary>How many seconds the follower has been too far away from the hero or its destination.</summary>
        public float farSince;

        /// <summary>Last destination of a follower without pathfinding.</summary>
        public Vector3 targetPosForTransformMovement;

        public Body? rb;

        public Transform transform => followerComponent.Transform;
    }

    private const float PuffSeconds = 2;

    /// <summary>Oldest first. The index determines the place in the formation.</summary>
    public readonly List<Follower> followers = [];

    /// <summary>The enemy that all followers attack, or null.</summary>
    [NotAuthored] public Enemy? activeTargetForFollowers;

    [NotAuthored] public PlayerController owner = null!;

    /// <summary>Raised when a follower reports something, such as a beam that has hit. Argument: the key of the event.</summary>
    public Event<string> OnEvent = new();

    public Event OnFollowerSpawn = new();

    public Event OnFollowerDespawn = new();

    protected override void FirstFrame()
    {
        owner = Get<PlayerController>() ?? ST.GameplayManager.player;
        owner.OnTeleport += OnHeroTeleport;
        UpdateLootingPetState();
    }

    protected override void Destroyed() => TrackLoot(false);

    protected override void Frame()
    {
        if (owner.Alive())
            ChooseTarget();
    }

    protected override void FixedFrame()
    {
        if (!owner.Alive())
            return;
        followers.RemoveAll(follower => !follower.followerComponent.Alive());
        for (int i = 0; i < followers.Count; i++)
            Step(followers[i], i);
    }

    public int GetCompanionCount() => followers.Count;

    public void InvokeEvent(string eventKey) => OnEvent.Raise(eventKey);

    /// <summary>Creates a follower from a template that is already loaded.</summary>
    /// <param name="randomPos">Position of the follower, or null for a random position near the hero.</param>
    public Follower Spawnfollower(SceneObject template, Vector3? randomPos = null, bool poofOnSpawn = true) =>
        Add(template.Instantiate(randomPos ?? PositionNearHero(), Quaternion.Identity), poofOnSpawn);

    /// <summary>Loads a template and creates a follower from it. If the template doesn't exist, the follower has no body.</summary>
    public async Task<Follower> Spawnfollower(string name)
    {
        var created = await ST.ContentManager.InstantiatePrefab(name, PositionNearHero());
        return Add(created ?? SceneObject.Create(name), puffs: true);
    }

    public void DeleteFollower(Follower follower)
    {
        if (follower is null || !follower.followerComponent.Alive())
            return;
        if (followers.Remove(follower))
        {
            ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", follower.transform.Position)?.Destroy(PuffSeconds);
            follower.followerComponent.Object.Destroy();
        }
        OnFollowerDespawn.Raise();
    }

    private Follower Add(SceneObject created, bool puffs)
    {
        // Followers stay with the hero when the world that they were created in is unloaded.
        created.Transform.SetParent(null);
        created.SurvivesSceneLoads = true;
        var follower = new Follower { followerComponent = created.GetOrAdd<QVFollower>(), rb = created.Get<Body>() };
        if (puffs && ST.ContentManager.GetPrefabNonAsync("EnemyDeathPoof") is { } puff)
            ST.GameplayManager.SpawnVfx(puff, created.Transform.Position, Quaternion.Identity, PuffSeconds, created.Transform);
        followers.Add(follower);
        OnFollowerSpawn.Raise();
        return follower;
    }

    private Vector3 PositionNearHero()
    {
        var offset = Rng.InDisc() * 2;
        return Transform.Position + new Vector3(offset.X, 0, offset.Y);
    }

    private void ChooseTarget()
    {
        if (followers.Count == 0 || !owner.CanOperate || !owner.inCombat)
        {
            activeTargetForFollowers = null;
            return;
        }
        var heroTargets = owner.targeter.activeTargets;
        if (activeTargetForFollowers is { } old
            && (!old.Alive() || !old.CanBeTargeted || old.IsDead || heroTargets.Count > 0 && !heroTargets.Contains(old)))
            activeTargetForFollowers = null;
        if (activeTargetForFollowers is null && heroTargets.Count > 0 && heroTargets.First() is Enemy first)
        {
            activeTargetForFollowers = first;
            return;
        }
        float rangeFactor = owner.activeWeapons.Count > 0 && owner.activeWeapons[0] is QVRangedWeapon ? 1.5f : 2;
        float squaredRange = rangeFactor * rangeFactor * owner.targeter.targetDistance;
        if (activeTargetForFollowers is not { } present || Vector3.DistanceSquared(present.Transform.Position, Transform.Position) > squaredRange)
            activeTargetForFollowers = ST.PickNonObscuredEnemy(Transform.Position, squaredRange);
    }
}
