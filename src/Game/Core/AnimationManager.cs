namespace Game;

/// <summary>The one place that schedules delayed calls.</summary>
public partial class AnimationManager : Component
{
    protected override void Created() => RootManager.animManager = this;
}
