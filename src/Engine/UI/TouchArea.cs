namespace Engine;

/// <summary>Takes touches without showing anything: a blocker, or a large target for a small picture.</summary>
public sealed class TouchArea : Graphic
{
    public TouchArea() => TakesTouches = true;
}
