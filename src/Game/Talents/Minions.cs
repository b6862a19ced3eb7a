using System.Numerics;

namespace Game;

/// <summary>The flesh monstrosity: for those who have learned it each of its blows sends a wave of poison.</summary>
public partial class AbominationMinion : Component
{
    private const float WaveRadius = 6;

    public QVFollower followerComp = null!;

    /// <summary>The wave.</summary>
    public ParticleSystem poisonAttack = null!;

    /// <summary>On its fists, as long as it lives.</summary>
    public List<ParticleSystem> poisonHands = [];

    [NotAuthored] public QVHumanoidActor? owner;

    /// <summary>Percent of the owner's damage.</summary>
    [NotAuthored] public float pestilentPower;

    // Seconds.
    [NotAuthored] public float poisonEveryXSeconds;
    [NotAuthored] public float poisonDuration;

    /// <summary>By which the damage is known.</summary>
    [NotAuthored] public string source = "";

    [NotAuthored] public bool pestilentOn;
    [NotAuthored] public bool isSetup;

    /// <summary>Only the first call counts.</summary>
    public void SetUp(QVHumanoidActor owner, float power, string source, float poisonEveryXSeconds, float poisonDuration)
    {
        if (isSetup)
            return;
        (this.owner, pestilentPower, this.source, this.poisonEveryXSeconds, this.poisonDuration) = (owner, power, source, poisonEveryXSeconds, poisonDuration);
        isSetup = true;
        followerComp.OnAttackStart += OnAttackStart;
        foreach (var hand in poisonHands)
            hand.Play();
    }

    public void OnAttackStart(QVActor? target)
    {
        if (isSetup && pestilentOn)
            ST.GameplayManager.CallAfter(SendWave, 0.25f);
    }

    private void SendWave()
    {
        if (!this.Alive() || !owner.Alive() || owner.talentAbilities.followerController is not { } followers)
            return;
        poisonAttack.Play();
        float damage = ST.Percent(owner.GetDamage(), pestilentPower);
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(Transform.Position + Transform.Forward * 1.5f, WaveRadius))
            followers.FollowerDealDot(struck, damage, poisonDuration, poisonEveryXSeconds, DecayingDamageType.Poison, source);
    }
}

/// <summary>The skeleton wizard's strike out of the sky. All wizards share the one of their template: the last call counts.</summary>
public partial class SkeletonWizardMinion : Component
{
    private const float FallHeight = 20;
    private const float FallSeconds = 1.25f;
    private const float StrikeRadius = 6;

    public SceneObject? projectile;
    public SceneObject? explosion;

    [NotAuthored] public QVHumanoidActor? owner;

    /// <summary>The place that is struck.</summary>
    [NotAuthored] public Vector3 target;

    /// <summary>Percent of the owner's damage.</summary>
    [NotAuthored] public float power;

    /// <summary>By which the damage is known.</summary>
    [NotAuthored] public string source = "";

    public void SetUp(QVHumanoidActor owner, float power, Vector3 target, string source)
    {
        (this.owner, this.power, this.target, this.source) = (owner, power, target, source);
        CastAttack();
    }

    public void CastAttack()
    {
        if (projectile is not null)
            ST.GameplayManager.SpawnVfx(projectile, target + Vector3.UnitY * FallHeight, Quaternion.Identity, FallSeconds).Transform
                .TweenPosition(target, FallSeconds);
        ST.GameplayManager.CallAfter(Land, FallSeconds);
    }

    private void Land()
    {
        if (!owner.Alive() || owner.talentAbilities.followerController is not { } followers)
            return;
        float damage = ST.Percent(owner.GetDamage(), power);
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(target, StrikeRadius))
            followers.FollowerDealDamage(struck, damage, source);
        if (explosion is not null)
            ST.GameplayManager.SpawnVfx(explosion, target, Quaternion.Identity, 2);
    }
}
