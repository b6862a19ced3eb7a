namespace Game;

/// <summary>A pumpkin with a fuse. Whoever throws it decides what its end and the hero's touch do.</summary>
public sealed class JackOBomb : Component
{
    public TouchTriggerer touchTriggerer = null!;

    [NotAuthored] public bool touchedByPlayer;

    public event Action<JackOBomb>? OnTimerFinish;

    public void StartTimer(float duration) => this.CallAfter(() => OnTimerFinish?.Invoke(this), duration);
}
