namespace Engine;

/// <summary>Draws its object in front of everything else on the canvas, ignoring all masks. It also receives clicks first.</summary>
public sealed class DrawOnTop : Component
{
    protected override void Activated() => UiEvents.Raised.Add(this);

    protected override void Deactivated() => UiEvents.Raised.Remove(this);
}
