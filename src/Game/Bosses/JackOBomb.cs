namespace Game;

/// <summary>A pumpkin with a fuse. Whoever throws it decides what its end and the hero's touch do.</summary>
public sealed class JackOBomb : Component
{
    public TouchTriggerer touchTriggerer = null!;

    /// <summary>The mark around it, if it has one; it stays on the ground.</summary>
    public SceneObject? mark;

    [NotAuthored] public bool touchedByPlayer;

    public event Action<JackOBomb>? OnTimerFinish;

    public void StartTimer(float duration) => this.CallAfter(() => OnTimerFinish?.Invoke(this), duration);
}
