namespace Game;

/// <summary>An area that tells again and again who stands in it.</summary>
public partial class FlamethrowerController : Component
{
    private const float ShadowAlpha = 0.35f;

    /// <summary>Seconds between two rounds.</summary>
    public float triggerInterval = 0.2f;

    /// <summary>Gathers on, but tells nothing.</summary>
    public bool disabled;

    /// <summary>How many it gathers at once.</summary>
    public float maxTargets = 50;

    /// <summary>The area's effect, for its owner to steer.</summary>
    public ParticleSystem? vfx;

    /// <summary>A shadow on the ground that fades in.</summary>
    public SpriteRenderer? fakeshadow;

    /// <summary>Who stands in it, in the order of arrival.</summary>
    public readonly List<Collider> activeColliders = [];

    private float triggerTimer;

    public event Action<Collider, FlamethrowerController>? OnTriggersStay;
    public event Action<Collider>? OnTriggererExit;
    public event Action? OnDestroyed;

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

    /// <summary>Nobody leaves an area that has vanished: the next time it begins anew.</summary>
    protected override void Deactivated() => activeColliders.Clear();

    protected override void TriggerStayed(Collider other)
    {
        if (activeColliders.Count < maxTargets && !activeColliders.Contains(other))
            activeColliders.Add(other);
    }

    protected override void TriggerLeft(Collider other)
    {
        activeColliders.Remove(other);
        OnTriggererExit?.Invoke(other);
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
            // What is told may have ended others, or the whole area.
            if (i >= activeColliders.Count)
                continue;
            if (activeColliders[i].Alive())
                OnTriggersStay?.Invoke(activeColliders[i], this);
            else
                activeColliders.RemoveAt(i);
        }
    }

    protected override void Destroyed() => OnDestroyed?.Invoke();
}
