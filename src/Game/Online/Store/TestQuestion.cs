namespace Game;

/// <summary>Base class of windows that appear on top of everything and pause the game until the player answers.</summary>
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
