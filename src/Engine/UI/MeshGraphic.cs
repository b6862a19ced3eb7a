namespace Engine;

/// <summary>Base class of graphics that consist of colored triangles.</summary>
public abstract class MeshGraphic : Graphic
{
    private readonly UiMesh mesh = new();
    private bool changed = true;
    private float builtFor;

    /// <summary>Rebuilds the triangles the next time they are drawn.</summary>
    public void Rebuild() => changed = true;

    protected abstract void Build(UiMesh mesh);

    /// <param name="unitsPerPixel">
    /// Size of a screen pixel in units. The triangles are rebuilt when it changes, so that lines keep their width in pixels.
    /// </param>
    internal UiMesh Built(float unitsPerPixel)
    {
        if (!changed && MathF.Abs(builtFor - unitsPerPixel) < unitsPerPixel * 0.001f)
            return mesh;
        changed = false;
        builtFor = unitsPerPixel;
        mesh.Clear(unitsPerPixel);
        Lifecycle.Call(this, static c => ((MeshGraphic)c).Build(((MeshGraphic)c).mesh));
        return mesh;
    }
}
