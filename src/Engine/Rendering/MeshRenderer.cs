namespace Engine;

/// <summary>
/// Draws a rigid mesh, or a model from <c>content/models</c> in its rest pose. Objects that haven't moved for a while are merged with their neighbors
/// automatically.
/// </summary>
public sealed class MeshRenderer : Renderer
{
    [Authored] private string model = "";
    private Mesh? mesh;

    /// <summary>Whether the object never moves. It can then be merged immediately.</summary>
    public bool IsStatic { get; set; }

    [NotAuthored]
    public string Model
    {
        get => model;
        set
        {
            model = value;
            mesh = null;
            ShapeChanged();
        }
    }

    /// <summary>The mesh to draw. Setting it replaces the mesh of the model.</summary>
    [NotAuthored]
    public Mesh? Mesh
    {
        get => mesh ??= model.Length > 0 ? RestingMeshes.Get(model) : null;
        set
        {
            mesh = value;
            ShapeChanged();
        }
    }

    public override Bounds LocalBounds => Mesh?.Bounds ?? default;
}
