using System.Numerics;

namespace Game;

/// <summary>A floating gun that follows a slot next to the hero and fires at nearby enemies. It deals no damage.</summary>
public sealed class PetController : Component
{
    private const float Bob = 0.15f, KickBack = 0.15f, FirstShot = 0.25f;

    /// <summary>The slot next to the hero that the floating gun follows.</summary>
    public Transform? petSlot;

    /// <summary>The part that moves up and down.</summary>
    public Transform hoverChild = null!;

    /// <summary>The part that recoils with each shot.</summary>
    public Transform kickBackChild = null!;

    public ParticleSystem muzzleVfx = null!;
    public float turnSpeed = 25;

    /// <summary>The gun fires when the angle between its direction and its target is at most this many degrees.</summary>
    public float startFiringAngle = 6;

    public float targetDist = 6;

    /// <summary>Seconds between shots.</summary>
    public float attackSpeed = 0.1f;

    [NotAuthored] public Enemy? target;

    private Vector3 velocity;

    /// <summary>How many seconds the gun lags behind its slot. This value changes continuously.</summary>
    private float followSpeed;

    /// <summary>Not used by the game.</summary>
    public void AssignToPetSlot(Transform slot) => petSlot = slot;

    protected override void FirstFrame()
    {
        hoverChild.TweenLocalPosition(-Vector3.UnitY * Bob, Rng.Between(0.5f, 1)).Relative().Loops(-1, LoopMode.BackAndForth).Delay(Rng.Between(0.15f, 0.25f));
        followSpeed = NewLag();
        this.CallAfter(Drift, NewDrift());
        Calls.Every(this, FirstShot, attackSpeed, Attack);
    }

    private static float NewLag() => Rng.Between(0.15f, 0.4f);

    private static float NewDrift() => Rng.Between(0.75f, 2.5f);

    private void Drift() => Tweens.To(this, () => followSpeed, lag => followSpeed = lag, NewLag(), NewDrift()).Ease(Ease.InOutSine).OnEnd(Drift);

    protected override void Frame()
    {
        if (!petSlot.Alive())
            return;
        Transform.Position = Maths.Smooth(Transform.Position, petSlot.Position, ref velocity, followSpeed, Time.Step);
        if (target.Alive())
        {
            TurnTo(Rotations.Look(target.center.Position - Transform.Position));
            if (Distance(target) > targetDist)
                target = null;
            return;
        }
        if (ST.Hero is not { } hero)
            return;
        TurnTo(hero.Transform.Rotation);
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && enemy.CanBeTargeted && Distance(enemy) < targetDist)
                target = enemy;
    }

    private float Distance(QVActor other) => Vector3.Distance(other.Transform.Position, Transform.Position);

    private void TurnTo(Quaternion rotation) => Transform.Rotation = Rotations.Towards(Transform.Rotation, rotation, Time.Step * turnSpeed * 10);

    private void Attack()
    {
        if (!petSlot.Alive() || !target.Alive())
            return;
        if (!target.CanBeTargeted)
        {
            target = null;
            return;
        }
        if (Vectors.Angle(Transform.Forward, target.center.Position - Transform.Position) > startFiringAngle)
            return;
        kickBackChild.TweenLocalX(-KickBack, attackSpeed * 0.25).OnEnd(() => kickBackChild.TweenLocalX(0, attackSpeed * 0.75));
        muzzleVfx.Play();
    }
}
