using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Checks whether the window's antialiasing works. The game always requests it, but some drivers only claim to support it.</summary>
internal static unsafe class Multisampling
{
    private const int Side = 16;

    /// <summary>
    /// Draws a slanted edge and looks for pixels that are neither black nor white. Call this after opening the window and before drawing
    /// the first frame.
    /// </summary>
    public static bool IsThere()
    {
        Raylib.BeginDrawing();
        Raylib.ClearBackground(Raylib_cs.Color.Black);
        // Draw from corner to corner in clip space. The projection for pixels can still have the size that the window had before it was
        // resized, and the edge would then miss the corner that is read below.
        var projection = Rlgl.GetMatrixProjection();
        Rlgl.SetMatrixProjection(Matrix4x4.CreateScale(1, 1, 0));
        Raylib.DrawTriangle(new(-1, -1), new(1, 1), new(-1, 1), Raylib_cs.Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.SetMatrixProjection(projection);
        byte* pixels = Rlgl.ReadScreenPixels(Side, Side);
        bool hasGrey = false;
        for (int i = 0; i < Side * Side; i++)
            hasGrey |= pixels[i * 4] is > 0 and < byte.MaxValue;
        Raylib.MemFree(pixels);
        Raylib.ClearBackground(Raylib_cs.Color.Black);
        Raylib.EndDrawing();
        return hasGrey;
    }
}
