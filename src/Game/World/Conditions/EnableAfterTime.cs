namespace Game;

/// <summary>Shows an object after a delay in seconds.</summary>
public class EnableAfterTime : Component
{
    public SceneObject targetComponent = null!;
    public float delay = 2;

    protected override void Created() => targetComponent.Active = false;

    protected override void FirstFrame() => this.CallAfter(() => targetComponent.OrNull()?.Active = true, delay);
}
