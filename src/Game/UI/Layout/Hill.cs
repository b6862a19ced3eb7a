namespace Game;

/// <summary>Draws a round hill as wide and high as its rectangle, with a vertical color gradient.</summary>
public sealed class Hill : MeshGraphic
{
    private const int Parts = 40;

    public Color top = Color.White;
    public Color foot = Color.Black;

    protected override void Build(UiMesh mesh)
    {
        var area = Rect.Area;
        for (int i = 0; i <= Parts; i++)
        {
            float progress = (float)i / Parts, height = MathF.Sin(progress * MathF.PI);
            float x = area.Min.X + progress * area.Size.X;
            int ridge = mesh.Vertex(new(x, area.Min.Y + height * area.Size.Y), Color.Lerp(foot, top, height)), ground = mesh.Vertex(new(x, area.Min.Y), foot);
            if (i == 0)
                continue;
            mesh.Triangle(ground - 2, ridge - 2, ridge);
            mesh.Triangle(ground - 2, ridge, ground);
        }
    }
}
