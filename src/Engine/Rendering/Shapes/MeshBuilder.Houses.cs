using System.Numerics;

namespace Engine;

// Shapes that consist of many similar pieces. Each piece is placed slightly differently.
public sealed partial class MeshBuilder
{
    /// <summary>
    /// Adds a roof with rows of tiles on both sides of a ridge along z. The roof curves outward toward its eaves, and the ridge sags slightly.
    /// </summary>
    /// <param name="ridge">Center of the ridge.</param>
    /// <param name="halfWidth">Horizontal distance from the ridge to the eaves.</param>
    /// <param name="fall">Vertical distance from the ridge to the eaves.</param>
    public void Roof(Vector3 ridge, float halfWidth, float fall, float length, int rows = 6, int columns = 8)
    {
        const float curve = 0.86f, sag = 0.14f, thickness = 0.09f, overlap = 1.25f;
        float tile = length / columns;
        for (int side = -1; side <= 1; side += 2)
            for (int row = 0; row < rows; row++)
            {
                Boards(side, (float)row / rows, (row + 1f) / rows);
                // Neighboring tiles share the height of their corners. Otherwise the boards would be visible as dots between them.
                float leftLift = 1;
                for (int i = row % 2 == 0 ? 0 : -1; i < columns; i++)
                {
                    float tone = Vary(), rightLift = 3 * Vary() - 2;
                    float from = MathF.Max(0, i + (row % 2) * 0.5f), to = MathF.Min(columns, i + 1 + (row % 2) * 0.5f);
                    float top = (float)row / rows, bottom = MathF.Min(1.04f, (row + overlap) / rows);
                    Vector3 a = At(top, from, 0), b = At(top, to, 0), c = At(bottom, to, thickness * rightLift), d = At(bottom, from, thickness * leftLift);
                    leftLift = rightLift;
                    Tile(a, b, c, d);
                    // Add the lower edge of the tile. The other edges are covered.
                    var edgeOffset = new Vector3(0, -thickness, 0);
                    Tile(d, c, c + edgeOffset, d + edgeOffset);

                    void Tile(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
                    {
                        if (side < 0)
                            (a, b, c, d) = (b, a, d, c);
                        Face(a, b, c, 0.4f * top, 0.4f * top, bottom, tone);
                        Face(a, c, d, 0.4f * top, bottom, bottom, tone);
                    }

                    Vector3 At(float progress, float place, float lift) => On(side, progress, place / columns, lift);
                }
            }

        // Adds the boards that are visible between the tiles and from below.
        void Boards(int side, float top, float bottom)
        {
            var (color, end) = (Color, EndColor);
            Color = color * 0.6f;
            EndColor = null;
            for (int piece = 0; piece < 2; piece++)
            {
                Vector3 a = On(side, top, piece / 2f, -0.04f), b = On(side, top, (piece + 1) / 2f, -0.04f), c = On(side, bottom, (piece + 1) / 2f, -0.04f),
                    d = On(side, bottom, piece / 2f, -0.04f);
                Face(a, b, c, 0, 0, 0, 1);
                Face(a, c, d, 0, 0, 0, 1);
                Face(a, c, b, 0, 0, 0, 1);
                Face(a, d, c, 0, 0, 0, 1);
            }
            Color = color;
            EndColor = end;
        }

        Vector3 On(int side, float progress, float place, float lift)
        {
            float position = place * 2 - 1;
            return ridge + new Vector3(
                side * halfWidth * progress, lift - fall * MathF.Pow(progress, curve) - sag * (1 - position * position), position * length / 2);
        }
    }

    /// <summary>Adds a row of rough stones between two points.</summary>
    /// <param name="size">Height and thickness of the stones.</param>
    public void Course(Vector3 from, Vector3 to, Vector2 size, float stone = 0.55f)
    {
        var row = to - from;
        int count = Math.Max(1, (int)MathF.Round(row.Length() / stone));
        var rotation = Rotations.Look(Vector3.Cross(row, Vector3.UnitY));
        float oldVariety = Variety, length = row.Length() / count;
        for (int i = 0; i < count; i++)
        {
            // Vary the brightness between the stones, but hardly between the faces of one stone.
            Variety = oldVariety;
            float tone = Vary(), height = size.X * (0.85f + 0.3f * Random());
            Variety = 0.02f;
            var (color, end) = (Color, EndColor);
            Color = color * tone;
            EndColor = end * tone;
            Box(from + row * ((i + 0.5f) / count) + new Vector3(0, height / 2, 0), new(length * 0.97f, height, size.Y * (0.9f + 0.25f * Random())), 0.9f,
                rotation);
            Color = color;
            EndColor = end;
        }
        Variety = oldVariety;
    }

    /// <summary>
    /// Adds the upper side of a square tile, with extra corners along its rim, which the terrain wears down. If the depth is above 0, adds the sides of the
    /// tile instead.
    /// </summary>
    public void Tile(float size, float rim, float depth)
    {
        float half = size / 2;
        float[] steps = [-half, rim - half, half - rim, half];
        for (int i = 0; i < 3; i++)
            for (int k = 0; k < (depth > 0 ? 4 : 3); k++)
            {
                float from = steps[i], to = steps[i + 1];
                if (depth <= 0)
                {
                    Quad(new(from, 0, steps[k]), new(to, 0, steps[k]), new(to, 0, steps[k + 1]), new(from, 0, steps[k + 1]), new(0, -1, 0));
                    continue;
                }
                var rotation = Rotations.Yaw(k * 90);
                Quad(At(from, 0), At(to, 0), At(to, -depth), At(from, -depth), new(0, -depth / 2, 0));

                Vector3 At(float x, float y) => Vector3.Transform(new(x, y, half), rotation);
            }
    }
}
