namespace Engine;

/// <summary>Draws what its owner builds from triangles with colours; clipped by masks like everything else.</summary>
public abstract class MeshGraphic : Graphic
{
    private readonly UiMesh mesh = new();
    private bool changed = true;
    private float builtFor;

    /// <summary>Builds the picture anew before it is drawn again.</summary>
    public void Rebuild() => changed = true;

    protected abstract void Build(UiMesh mesh);

    /// <param name="unitsPerPixel">The present zoom; lines keep their pixels by it.</param>
    internal UiMesh Built(float unitsPerPixel)
    {
        if (!changed && MathF.Abs(builtFor - unitsPerPixel) < unitsPerPixel * 0.001f)
            return mesh;
        (changed, builtFor) = (false, unitsPerPixel);
        mesh.Clear(unitsPerPixel);
        Lifecycle.Call(this, static c => ((MeshGraphic)c).Build(((MeshGraphic)c).mesh));
        return mesh;
    }
}
