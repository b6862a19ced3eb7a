namespace Engine;

/// <summary>Receives clicks without being visible. Used to block clicks, or to make a small icon easier to hit.</summary>
public sealed class TouchArea : Graphic
{
    public TouchArea() => TakesTouches = true;
}
