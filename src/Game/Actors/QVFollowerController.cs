using System.Numerics;

namespace Game;

/// <summary>The hero's pets and minions.</summary>
[NotBuilt]
public partial class QVFollowerController : Component
{
    /// <summary>One of them.</summary>
    public sealed class Follower
    {
        public QVFollower followerComponent = null!;

        /// <summary>The present enemy.</summary>
        public QVActor? target;

        public bool attackOnCooldown;

        /// <summary>Its damage in percent of the hero's, set by whoever called it.</summary>
        public float power;
    }

    /// <summary>In the order in which they came.</summary>
    public readonly List<Follower> followers = [];

    [NotBuilt]
    public Follower Spawnfollower(SceneObject template, Vector3? randomPos = null, bool poofOnSpawn = true)
    {
        NotBuilt.Report();
        return new() { followerComponent = template.Instantiate(randomPos ?? Transform.Position).GetOrAdd<QVFollower>() };
    }

    /// <summary>From a template by name, which is loaded first.</summary>
    [NotBuilt]
    public async Task<Follower> Spawnfollower(string name)
    {
        NotBuilt.Report();
        var made = await ST.ContentManager.InstantiatePrefab(name, Transform.Position);
        return new() { followerComponent = (made ?? SceneObject.Create(name)).GetOrAdd<QVFollower>() };
    }

    [NotBuilt]
    public void DeleteFollower(Follower follower)
    {
        NotBuilt.Report();
        follower.followerComponent.Object.Destroy();
    }

    /// <summary>On behalf of the hero.</summary>
    [NotBuilt]
    public void FollowerDealDamage(QVActor receiver, float damage, string damageSource) => NotBuilt.Report();

    [NotBuilt]
    public void FollowerDealDot(QVActor receiver, float damage, float duration, float interval, DecayingDamageType type, string damageSource) =>
        NotBuilt.Report();
}
