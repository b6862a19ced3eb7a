namespace Engine;

/// <summary>Draws its object after everything else on the canvas, outside all masks, and lets it be touched first.</summary>
public sealed class DrawOnTop : Component
{
    protected override void Activated() => UiEvents.Raised.Add(this);

    protected override void Deactivated() => UiEvents.Raised.Remove(this);
}
