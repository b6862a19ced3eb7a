namespace Engine;

/// <summary>Draws its object in front of everything else on the canvas, ignoring all masks. It also receives clicks first.</summary>
public sealed class DrawOnTop : Component
{
    protected internal override List<DrawOnTop> ActiveList => UiEvents.Raised;
}
