using System.Numerics;

namespace Game;

/// <summary>The flesh monstrosity. Another talent adds a wave of poison to each of its attacks.</summary>
public class AbominationMinion : Component
{
    private const float WaveRadius = 6;

    public QVFollower followerComp = null!;

    /// <summary>The wave of poison.</summary>
    public ParticleSystem poisonAttack = null!;

    /// <summary>Shown on the monstrosity's fists once it has the poison attack.</summary>
    public List<ParticleSystem> poisonHands = [];

    [NotAuthored] public QVHumanoidActor? owner;

    /// <summary>Damage of the poison, as a percentage of the owner's damage.</summary>
    [NotAuthored] public float pestilentPower;

    // Seconds between ticks of the poison, and seconds until it ends.
    [NotAuthored] public float poisonEveryXSeconds;
    [NotAuthored] public float poisonDuration;

    /// <summary>Identifies the source of the damage in statistics.</summary>
    [NotAuthored] public string source = "";

    [NotAuthored] public bool pestilentOn;
    [NotAuthored] public bool isSetup;

    /// <summary>Adds the poison attack. Does nothing if the monstrosity already has it.</summary>
    public void SetUp(QVHumanoidActor owner, float power, string source, float poisonEveryXSeconds, float poisonDuration)
    {
        if (isSetup)
            return;
        this.owner = owner;
        pestilentPower = power;
        this.source = source;
        this.poisonEveryXSeconds = poisonEveryXSeconds;
        this.poisonDuration = poisonDuration;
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
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(Transform.Position + Transform.Forward * 1.5f, WaveRadius))
            followers.FollowerDealDot(hitActor, damage, poisonDuration, poisonEveryXSeconds, DecayingDamageType.Poison, source);
    }
}

/// <summary>
/// The attack that a skeleton wizard calls down from the sky. All wizards share the component of their template, so the latest target also applies to attacks
/// that haven't landed yet.
/// </summary>
public class SkeletonWizardMinion : Component
{
    private const float FallHeight = 20;
    private const float FallSeconds = 1.25f;
    private const float StrikeRadius = 6;

    public SceneObject? projectile;
    public SceneObject? explosion;

    [NotAuthored] public QVHumanoidActor? owner;

    /// <summary>Position that the attack hits.</summary>
    [NotAuthored] public Vector3 target;

    /// <summary>Damage of the attack, as a percentage of the owner's damage.</summary>
    [NotAuthored] public float power;

    /// <summary>Identifies the source of the damage in statistics.</summary>
    [NotAuthored] public string source = "";

    public void SetUp(QVHumanoidActor owner, float power, Vector3 target, string source)
    {
        this.owner = owner;
        this.power = power;
        this.target = target;
        this.source = source;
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
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(target, StrikeRadius))
            followers.FollowerDealDamage(hitActor, damage, source);
        if (explosion is not null)
            ST.GameplayManager.SpawnVfx(explosion, target, Quaternion.Identity, 2);
    }
}
