namespace Engine;

/// <summary>
/// Here the interface's 3D models are drawn: over what stands before it on its canvas, under what follows.
/// Without one they stand behind the whole canvas of <see cref="CanvasOrder.Main3D"/>.
/// </summary>
public sealed class ModelStage : Graphic
{
    internal static readonly List<ModelStage> Shown = [];

    protected override void Activated() => Shown.Add(this);

    protected override void Deactivated() => Shown.Remove(this);
}
