namespace Engine;

/// <summary>
/// Marks where 3D models are drawn on its canvas: in front of the elements before this one and behind those after it.
/// Without a stage, the models are drawn behind the whole canvas of <see cref="CanvasOrder.Main3D"/>.
/// </summary>
public sealed class ModelStage : Graphic
{
    internal static readonly List<ModelStage> Shown = [];

    protected internal override List<ModelStage> ActiveList => Shown;
}
