using System.Numerics;

namespace Engine;

public sealed partial class MeshBuilder
{
    /// <summary>A patch of ground from a grid of corners, each face in a colour of its own.</summary>
    /// <param name="corner">The place of a corner by its number across (x) and along (z).</param>
    /// <param name="colorOf">The colour of a face from its middle and its normal.</param>
    public void Ground(int across, int along, Func<int, int, Vector3> corner, Func<Vector3, Vector3, Color> colorOf)
    {
        var corners = new Vector3[(across + 1) * (along + 1)];
        for (int z = 0; z <= along; z++)
            for (int x = 0; x <= across; x++)
                corners[z * (across + 1) + x] = corner(x, z);
        var before = (Color, EndColor, Outlined);
        (EndColor, Outlined) = (null, false);
        for (int z = 0; z < along; z++)
            for (int x = 0; x < across; x++)
            {
                int at = z * (across + 1) + x;
                var (a, b, c, d) = (corners[at], corners[at + 1], corners[at + across + 1], corners[at + across + 2]);
                // The diagonals turn from field to field, or they would show as rows.
                if ((x + z) % 2 == 0)
                {
                    GroundFace(a, c, b, colorOf);
                    GroundFace(b, c, d, colorOf);
                }
                else
                {
                    GroundFace(a, c, d, colorOf);
                    GroundFace(a, d, b, colorOf);
                }
            }
        (Color, EndColor, Outlined) = before;
    }

    private void GroundFace(Vector3 a, Vector3 b, Vector3 c, Func<Vector3, Vector3, Color> colorOf)
    {
        var normal = Vector3.Cross(b - a, c - a).Unit();
        Color = colorOf((a + b + c) / 3, normal);
        Face(a, b, c, 0, 0, 0, Vary());
    }
}
