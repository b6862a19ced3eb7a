using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Base of all bosses: engagement, rotations, berserk, stagger, rewards. A fight brings the rotations and answers the hooks.</summary>
public partial class EnemyBoss : Enemy
{
    public ParticleSystem? berserkVfx;

    /// <summary>The music of the fight comes from its event.</summary>
    public bool isEventBoss;

    public SeasonalEventType seasonalEventType;

    /// <summary>Played after a stagger and a reset. Set by the fight's start routine, like the next.</summary>
    public string defaultAnim = "";

    public string staggerAnim = "";
    public bool playIdleAfterStagger = true;

    /// <summary>Share of a hit that fills the stagger meter.</summary>
    public float staggerResistance = 0.95f;

    public float damageMultiplier = 1;
    public float staggerDecaySpeed = 1.15f;

    /// <summary>Squared, from the place of birth.</summary>
    public float resetDistance = 1800;

    public float defaultRotationSpeed = 15;

    [NotAuthored] public float rotationSpeed;
    [NotAuthored] public bool canRotate;
    [NotAuthored] public bool engaged;
    [NotAuthored] public Vector3 birthPosition;
    [NotAuthored] public Quaternion birthRotation;
    [NotAuthored] public bool resetting;
    [NotAuthored] public bool staggerOnCd;

    /// <summary>Marks on the ground that go with a stagger or a reset.</summary>
    [NotAuthored] public List<SceneObject> dangerZones = [];

    /// <summary>Tag of this boss's own delayed calls.</summary>
    [NotAuthored] public string actionAnimTag = "";

    /// <summary>What its attacks have made and a stagger or a reset takes away.</summary>
    [NotAuthored] public List<SceneObject> activeObjectsTiedToBoss = [];

    /// <summary>0 to 1; 1.1 after a forced stagger.</summary>
    [NotAuthored] public float currentStagger;

    [NotAuthored] public bool bossDisabledForRaid;
    [NotAuthored] public bool isBerserk;
    [NotAuthored] public Routine? activeEngageRoutine;

    /// <summary>Refuses forced staggers.</summary>
    [NotAuthored] public bool stunImmune;

    /// <summary>The boss has lost its balance.</summary>
    [NotAuthored] public Action? OnStagger;

    /// <summary>Raised by fights when something great begins.</summary>
    [NotAuthored] public Action? OnBigAbility;

    // What a fight answers. Outside this class the name of the first means the enemy's list of listeners.

    protected new virtual void OnDeath() { }

    /// <summary>Every frame of the fight.</summary>
    protected virtual void OnUpdate() { }

    protected virtual void OnStaggerFinished() { }

    protected virtual void OnEngaged() { }

    protected virtual void OnBossReset() { }

    protected virtual void OnStaggered() { }

    protected virtual void OnBerserk() { }

    /// <summary>The attacks in their order; ends by beginning anew with <see cref="StartEngageRoutine"/>.</summary>
    protected virtual IEnumerator EngagedNormal()
    {
        yield break;
    }

    /// <inheritdoc cref="EngagedNormal"/>
    protected virtual IEnumerator EngagedBerserk()
    {
        yield break;
    }

    /// <summary>Squared.</summary>
    [NotBuilt]
    public float GetResetDistance()
    {
        NotBuilt.Report();
        return resetDistance;
    }

    /// <summary>Milder attacks.</summary>
    [NotBuilt]
    public bool isEasyMode => false;

    public string bossName => EnemyManager.GetEnemyName(type, 1);

    public bool isWorldBoss => spawner.Alive();

    public GameMode ActiveGameMode => ST.GameplayManager.gameMode;

    public float playerLuck => ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck);

    [NotBuilt]
    public void StartEngageRoutine() => NotBuilt.Report();

    /// <summary>Back to full health at its place of birth.</summary>
    /// <param name="dead">Only tidies up.</param>
    [NotBuilt]
    public void ResetBoss(bool dead) => NotBuilt.Report();

    /// <summary>A call that a stagger or a reset cancels.</summary>
    [NotBuilt]
    public void DelayedAction(Action? action, float delay) => NotBuilt.Report();

    [NotBuilt]
    public void ForceCancelAllActions() => NotBuilt.Report();

    [NotBuilt]
    public void ClearActiveEntities() => NotBuilt.Report();

    /// <summary>Something of the boss has landed.</summary>
    [NotBuilt]
    public void TryProjectileHit(
        ProjectileActors actors, Vector3 hitPosition, float hitRadius, SceneObject? hitVfx = null, SceneObject? dangerZone = null, string? audioOnHit = null) =>
        NotBuilt.Report();

    [NotBuilt]
    public new void DieInstantly() => NotBuilt.Report();

    [NotBuilt]
    public void DisableBossBySystem() => NotBuilt.Report();

    public void SetImmune(bool active) => isImmune = active;

    [NotBuilt]
    public void Staggered() => NotBuilt.Report();

    /// <summary>Knocks the boss out of its attacks, unless it is protected.</summary>
    [NotBuilt]
    public bool ForcedStagger()
    {
        NotBuilt.Report();
        return false;
    }

    [NotBuilt]
    public void FinishStagger() => NotBuilt.Report();

    // Marks on the ground. A stagger or a reset takes them away, and what they would have told.

    private const float RectangleHeight = 0.075f;

    /// <inheritdoc cref="ContentDatabase.ShowDangerZoneCircle"/>
    public SceneObject? ShowDangerZoneCircle(
        Vector3 pos, float duration, float initialVal, float finalVal, Transform? snapTo = null, float stopSnapAfter = 0, Vector3? snapOffset = null)
    {
        var circle = ST.ContentManager.ShowDangerZoneCircle(pos, duration, initialVal, finalVal, snapTo, stopSnapAfter, snapOffset);
        if (circle is not null)
            dangerZones.Add(circle);
        return circle;
    }

    /// <inheritdoc cref="RectangularDangerZoneController.Appear"/>
    public RectangularDangerZoneController? ShowDangerZoneRect(
        Vector3 position, Quaternion direction, float castTime, float height, float width, float alpha = 0.3f, bool animatedSize = false,
        Action? onComplete = null, Action? onStart = null, Transform? snapTo = null, bool matchRotation = false, Vector3? snapOffset = null,
        DangerZoneAnimationType animationType = DangerZoneAnimationType.FadeIn, Transform? targetForHeight = null)
    {
        position += Vector3.UnitY * RectangleHeight;
        if (ST.ContentManager.CreateDangerZoneRect(position, direction) is not { } strip)
            return null;
        dangerZones.Add(strip.Object);
        strip.Appear(
            position, Vector3.Zero, castTime, height, width, alpha, animatedSize, onComplete, onStart, snapTo, matchRotation, snapOffset, animationType, direction,
            targetForHeight);
        return strip;
    }

    public void ClearDangerZones()
    {
        foreach (var mark in dangerZones)
            if (mark.Alive())
                mark.Destroy();
        dangerZones.Clear();
    }
}
