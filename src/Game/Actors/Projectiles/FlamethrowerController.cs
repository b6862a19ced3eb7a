namespace Game;

/// <summary>An area that reports the colliders inside it at regular intervals.</summary>
public class FlamethrowerController : Component
{
    private const float ShadowAlpha = 0.35f;

    /// <summary>Seconds between two reports.</summary>
    public float triggerInterval = 0.2f;

    /// <summary>Whether reports are paused. The area still keeps track of the colliders inside it.</summary>
    public bool disabled;

    /// <summary>Maximum number of colliders that are tracked at the same time.</summary>
    public float maxTargets = 50;

    /// <summary>The area's visual effect. Its owner controls it.</summary>
    public ParticleSystem? vfx;

    /// <summary>A shadow on the ground, which fades in.</summary>
    public SpriteRenderer? fakeshadow;

    /// <summary>Colliders inside the area, in the order in which they entered.</summary>
    public readonly List<Collider> activeColliders = [];

    private float triggerTimer;

    /// <summary>Raised at each interval, once for every collider inside the area.</summary>
    public Event<Collider, FlamethrowerController> OnTriggersStay = new();
    public Event<Collider> OnTriggererExit = new();
    public Event OnDestroyed = new();

    public void ClearSelf()
    {
        activeColliders.Clear();
        disabled = false;
    }

    protected override void Activated()
    {
        if (fakeshadow is { } shadow)
            Tweens.To(shadow, () => shadow.Color.A, alpha => shadow.Color = shadow.Color.WithAlpha(alpha), ShadowAlpha, 0.5).From(0).Delay(0.075);
    }

    // A deactivated area doesn't notice when colliders leave it, so it must start again with an empty list.
    protected override void Deactivated() => activeColliders.Clear();

    protected override void TriggerStayed(Collider other)
    {
        if (activeColliders.Count < maxTargets && !activeColliders.Contains(other))
            activeColliders.Add(other);
    }

    protected override void TriggerLeft(Collider other)
    {
        activeColliders.Remove(other);
        OnTriggererExit.Raise(other);
    }

    protected override void Frame()
    {
        if (disabled)
            return;
        triggerTimer += Time.Step;
        if (triggerTimer < triggerInterval)
            return;
        triggerTimer = 0;
        for (int i = activeColliders.Count - 1; i >= 0; i--)
        {
            // A listener may have removed other colliders or cleared the whole list.
            if (i >= activeColliders.Count)
                continue;
            if (activeColliders[i].Alive())
                OnTriggersStay.Raise(activeColliders[i], this);
            else
                activeColliders.RemoveAt(i);
        }
    }

    protected override void Destroyed() => OnDestroyed.Raise();
}
