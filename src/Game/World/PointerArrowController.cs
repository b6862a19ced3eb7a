namespace Game;

/// <summary>An arrow that shows the way and the distance.</summary>
public partial class PointerArrowController : Component
{
    public Material mainArrowMaterial = null!;
    public Material sideArrowMaterial = null!;
    public Material worldArrowMaterial = null!;
    public WorldLabel textComp = null!;
    public MeshRenderer arrowRenderer = null!;
    public Transform arrowTransform = null!;
}
