using System.Numerics;

namespace Game;

/// <summary>The hero's pets and minions: they walk behind him in rows, fight one enemy together and fetch loot.</summary>
public partial class QVFollowerController : Component
{
    /// <summary>One of them.</summary>
    public sealed class Follower
    {
        public QVFollower followerComponent = null!;

        /// <summary>The present enemy.</summary>
        public QVActor? target;

        public bool attackOnCooldown;

        /// <summary>An attack is being played.</summary>
        public bool cantUpdateAnim;

        /// <summary>Its damage in percent of the hero's, set by whoever called it.</summary>
        public float power;

        /// <summary>Seconds out of the hero's reach.</summary>
        public float farSince;

        /// <summary>Where it last headed without finding ways.</summary>
        public Vector3 targetPosForTransformMovement;

        public Body? rb;

        public Transform transform => followerComponent.Transform;
    }

    private const float PuffSeconds = 2;

    /// <summary>In the order in which they came; the index is the place in the formation.</summary>
    public readonly List<Follower> followers = [];

    /// <summary>The one enemy that all of them attack.</summary>
    [NotAuthored] public Enemy? activeTargetForFollowers;

    [NotAuthored] public PlayerController owner = null!;

    /// <summary>Signals of followers to whoever listens, such as a beam that strikes.</summary>
    public event Action<string>? OnEvent;

    public event Action? OnFollowerSpawn;

    public event Action? OnFollowerDespawn;

    protected override void Started()
    {
        owner = Get<PlayerController>() ?? ST.GameplayManager.player;
        owner.OnTeleport += BringAlong;
        UpdateLootingPetState();
    }

    protected override void Destroyed()
    {
        if (owner is not null)
            owner.OnTeleport -= BringAlong;
        TrackLoot(false);
    }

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

    public void InvokeEvent(string eventKey) => OnEvent?.Invoke(eventKey);

    /// <param name="randomPos">Without it near the hero.</param>
    public Follower Spawnfollower(SceneObject template, Vector3? randomPos = null, bool poofOnSpawn = true) =>
        Add(template.Instantiate(randomPos ?? PlaceNearHero(), Quaternion.Identity), poofOnSpawn);

    /// <summary>From a template by name, which is loaded first.</summary>
    public async Task<Follower> Spawnfollower(string name)
    {
        var made = await ST.ContentManager.InstantiatePrefab(name, PlaceNearHero());
        return Add(made ?? SceneObject.Create(name), true);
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
        OnFollowerDespawn?.Invoke();
    }

    private Follower Add(SceneObject made, bool puffs)
    {
        made.SurvivesSceneLoads = true;
        var follower = new Follower { followerComponent = made.GetOrAdd<QVFollower>(), rb = made.Get<Body>() };
        if (puffs && ST.ContentManager.GetPrefabNonAsync("EnemyDeathPoof") is { } puff)
            ST.GameplayManager.SpawnVfx(puff, made.Transform.Position, Quaternion.Identity, PuffSeconds, made.Transform);
        followers.Add(follower);
        OnFollowerSpawn?.Invoke();
        return follower;
    }

    private Vector3 PlaceNearHero()
    {
        var aside = Rng.InDisc() * 2;
        return Transform.Position + new Vector3(aside.X, 0, aside.Y);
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
        float reach = owner.activeWeapons.Count > 0 && owner.activeWeapons[0] is QVRangedWeapon ? 1.5f : 2;
        float squaredRange = reach * reach * owner.targeter.targetDistance;
        if (activeTargetForFollowers is not { } present || Vector3.DistanceSquared(present.Transform.Position, Transform.Position) > squaredRange)
            activeTargetForFollowers = ST.PickNonObscuredEnemy(Transform.Position, squaredRange);
    }
}
