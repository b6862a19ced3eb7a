namespace Game;

/// <summary>A question over everything; the game stands still until it is answered.</summary>
public abstract class TestQuestion : Component
{
    private readonly TaskCompletionSource<bool> answer = new();

    protected Task<bool> Answer => answer.Task;

    protected override void Created() => Time.Stopped.While(this);

    protected override void Destroyed() => answer.TrySetResult(false);

    protected void End(bool isYes)
    {
        answer.TrySetResult(isYes);
        Object.Destroy();
    }
}
