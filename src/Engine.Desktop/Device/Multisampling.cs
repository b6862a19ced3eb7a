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
        int bottom = Raylib.GetScreenHeight();
        Raylib.DrawTriangle(new(0, bottom - Side), new(0, bottom), new Vector2(Side * 0.7f, bottom), Raylib_cs.Color.White);
        Rlgl.DrawRenderBatchActive();
        byte* pixels = Rlgl.ReadScreenPixels(Side, Side);
        bool hasGrey = false;
        for (int i = 0; i < Side * Side; i++)
            hasGrey |= pixels[i * 4] is > 0 and < byte.MaxValue;
        Raylib.MemFree(pixels);
        Raylib.EndDrawing();
        return hasGrey;
    }
}
