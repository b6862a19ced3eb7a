using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The textures of a terrain's map and colors.</summary>
internal sealed unsafe class LandPictures
{
    public readonly uint Heights, Paving;
    private readonly GroundMap? map;
    private int version = -1, paintVersion;

    /// <summary>Textures of the default meadow, for scenes without a terrain.</summary>
    private static LandPictures? defaultLand;

    private LandPictures(ToneMap colors, Terrain? terrain)
    {
        map = terrain?.Map;
        Paint(colors, terrain?.PaintVersion ?? 0);
        Heights = map is null
            ? Load<Half>([default], 1, 1, PixelFormat.UncompressedR16)
            : Load(terrain!.HeightsToPaint(), map.Width, map.Length, PixelFormat.UncompressedR16);
        Paving = map is not { Paving.Length: > 0 }
            ? Load<Half>([default], 1, 1, PixelFormat.UncompressedR16)
            : Load(map.Paving, map.Width, map.Length, PixelFormat.UncompressedR16);
        if (map is null)
            Marks = Load<byte>([0, 0, 0, 0], 1, 1, PixelFormat.UncompressedR8G8B8A8);
    }

    /// <summary>Returns the textures of a terrain, or those of the default meadow if it is null. Updates them if the terrain has changed.</summary>
    public static LandPictures Of(Terrain? terrain)
    {
        if (terrain is null)
            return defaultLand ??= new(new ToneMap(Land.Parse(Land.Usual), null, default, Vector2.One), null);
        if (terrain.DrawData is not LandPictures pictures || pictures.map != terrain.Map)
        {
            (terrain.DrawData as LandPictures)?.Free();
            terrain.DrawData = pictures = new(ColorsOf(terrain), terrain);
        }
        else if (pictures.paintVersion != terrain.PaintVersion)
            pictures.Paint(ColorsOf(terrain), terrain.PaintVersion);
        pictures.Refresh();
        return pictures;

        static ToneMap ColorsOf(Terrain terrain) => new(terrain.Land, terrain, terrain.Middle, terrain.Size);
    }

    private void Paint(ToneMap colors, int newVersion)
    {
        Unload(Tones);
        Tones = Load(colors.Pixels, colors.Width, colors.Length * ToneMap.Tones, PixelFormat.UncompressedR8G8B8A8);
        ToneTexel = new(1f / colors.Width, 1f / colors.Length);
        paintVersion = newVersion;
    }

    public uint Tones { get; private set; }

    public Vector2 ToneTexel { get; private set; }

    public uint Marks { get; private set; }

    private void Refresh()
    {
        if (map is null || version == map.Version)
            return;
        version = map.Version;
        Unload(Marks);
        Marks = Load(map.Marks, map.Width, map.Length, PixelFormat.UncompressedR8G8B8A8);
        // The first change adds the shade of all objects. The map's drawing data is no longer needed after that.
        if (version > 0)
            map.LetGo();
    }

    public void Free() => Unload(Tones, Heights, Paving, Marks);

    private static void Unload(params ReadOnlySpan<uint> textures)
    {
        foreach (uint texture in textures)
            if (texture != 0)
                Rlgl.UnloadTexture(texture);
    }

    private static uint Load<T>(T[] pixels, int width, int height, PixelFormat format) where T : unmanaged
    {
        uint created;
        fixed (T* data = pixels)
            created = Rlgl.LoadTexture(data, width, height, format, 1);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(created, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
        return created;
    }
}
