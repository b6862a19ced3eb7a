using System.Numerics;

namespace Game;

/// <summary>
/// A ball that bounces around and is squashed by every impact. It only reports what it touches. The ability that created it deals the damage.
/// </summary>
public class DoomballController : Component
{
    private const float ContactSeconds = 0.05f;

    public Body? rb;
    public Transform squashPart = null!;
    public ParticleSystem? hitVfx;

    // Not used by the code.
    public ParticleSystem? trailVfx;
    public TrailRenderer? trailRenderer;

    /// <summary>Whether the ball has just touched something. It then ignores other contacts for a moment.</summary>
    [NotAuthored] public bool collisionDelay;

    /// <summary>Direction of flight, with a length of 1.</summary>
    [NotAuthored] public Vector3 direction;

    public Event<Contact, DoomballController> OnCollide = new();
    public Event<Collider, DoomballController> OnTrigger = new();

    /// <summary>Raised repeatedly while the ball is inside a trigger.</summary>
    public Event<Collider, DoomballController> OnTriggerStay = new();

    protected override void ContactEntered(Contact contact)
    {
        if (StartContact())
            OnCollide.Raise(contact, this);
    }

    /// <summary>Reflects the ball if it has touched a wall while it ignored contacts. Otherwise it would push against the wall forever.</summary>
    protected override void ContactStayed(Contact contact)
    {
        if (MathF.Abs(contact.Normal.Y) < 0.5f && Vector3.Dot(direction, contact.Normal) < 0)
            Reflect(contact.Normal);
    }

    protected override void TriggerEntered(Collider other)
    {
        if (StartContact())
            OnTrigger.Raise(other, this);
    }

    protected override void TriggerStayed(Collider other) => OnTriggerStay.Raise(other, this);

    private bool StartContact()
    {
        if (collisionDelay)
            return false;
        collisionDelay = true;
        this.CallAfter(() => collisionDelay = false, ContactSeconds);
        hitVfx?.Play();
        Tweens.Stop(squashPart);
        squashPart.TweenScaleZ(1, 0.3).From(0.4f);
        return true;
    }

    /// <summary>Reflects the ball horizontally.</summary>
    public void Reflect(Vector3 normal) => Fly(direction.Reflect(normal).Flat().Unit());

    public void Fly(Vector3 newDirection)
    {
        direction = newDirection;
        if (rb.Alive() && newDirection != default)
            rb.Rotation = Rotations.Look(newDirection);
    }
}
