namespace Game;

/// <summary>An area that tells again and again who stands in it.</summary>
[NotBuilt]
public partial class FlamethrowerController : Component
{
    /// <summary>Seconds between two rounds.</summary>
    public float triggerInterval = 0.2f;

    public bool disabled;

    /// <summary>How many it gathers at once.</summary>
    public float maxTargets = 50;

    /// <summary>Who stands in it, in the order of arrival.</summary>
    public readonly List<Collider> activeColliders = [];

    public event Action<Collider, FlamethrowerController>? OnTriggersStay;
    public event Action<Collider>? OnTriggererExit;
    public event Action? OnDestroyed;

    [NotBuilt]
    public void ClearSelf() => NotBuilt.Report();
}
