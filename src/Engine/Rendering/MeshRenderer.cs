namespace Engine;

/// <summary>
/// Draws a rigid mesh, or a model below <c>content/models</c> at rest. What stands still for a while is merged with its neighbours by itself.
/// </summary>
public sealed class MeshRenderer : Renderer
{
    [Authored] private string model = "";
    private Mesh? mesh;

    /// <summary>Never moves: merged from the first moment on.</summary>
    public bool IsStatic { get; set; }

    [NotAuthored]
    public string Model
    {
        get => model;
        set
        {
            (model, mesh) = (value, null);
            ShapeChanged();
        }
    }

    /// <summary>The triangles; setting them replaces the model's.</summary>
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
