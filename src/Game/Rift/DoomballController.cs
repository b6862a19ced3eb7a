using System.Numerics;

namespace Game;

// What the abilities of the rift send out. Each tells whom it has met; the ability knows what that means.

/// <summary>A ball that bounces about; it is squashed at each contact.</summary>
public partial class DoomballController : Component
{
    private const float ContactPause = 0.05f;

    public Body? rb;
    public Transform squashPart = null!;
    public ParticleSystem? hitVfx;
    public ParticleSystem? trailVfx;
    public TrailRenderer? trailRenderer;

    /// <summary>It has just met something.</summary>
    [NotAuthored] public bool collisionDelay;

    /// <summary>Where it flies, of length 1.</summary>
    [NotAuthored] public Vector3 direction;

    public event Action<Contact, DoomballController>? OnCollide;
    public event Action<Collider, DoomballController>? OnTrigger;

    /// <summary>It is still inside.</summary>
    public event Action<Collider, DoomballController>? OnTriggerStay;

    protected override void ContactEntered(Contact contact)
    {
        if (Meet())
            OnCollide?.Invoke(contact, this);
    }

    /// <summary>Whoever met a wall right after something else would press against it for ever.</summary>
    protected override void ContactStayed(Contact contact)
    {
        if (MathF.Abs(contact.Normal.Y) < 0.5f && Vector3.Dot(direction, contact.Normal) < 0)
            Reflect(contact.Normal);
    }

    protected override void TriggerEntered(Collider other)
    {
        if (Meet())
            OnTrigger?.Invoke(other, this);
    }

    protected override void TriggerStayed(Collider other) => OnTriggerStay?.Invoke(other, this);

    private bool Meet()
    {
        if (collisionDelay)
            return false;
        collisionDelay = true;
        this.CallAfter(() => collisionDelay = false, ContactPause);
        hitVfx?.Play();
        Tweens.Stop(squashPart);
        squashPart.TweenScaleZ(1, 0.3).From(0.4f);
        return true;
    }

    /// <summary>Off a wall, and never up or down.</summary>
    public void Reflect(Vector3 normal) => Fly(direction.Reflect(normal).Flat().Unit());

    public void Fly(Vector3 way)
    {
        direction = way;
        if (rb.Alive() && way != default)
            rb.Rotation = Rotations.Look(way);
    }
}
