using System.Numerics;

namespace Game;

/// <summary>Draws the clouds over the unexplored parts of a map.</summary>
public class FogOfWarManager : Component
{
    private const float updateInterval = 0.5f;

    /// <summary>Widths in pixels: the part of the cloud image that covers the map, and the whole image. The clouds continue beyond the map.</summary>
    private const int MapSize = 192, Size = 3 * MapSize;

    /// <summary>Number of pixels over which the clouds fade out from the edge of the map toward its center.</summary>
    private const int FadeWidth = 10;
    private static readonly Color light = Color.Parse("#fff3da"), shade = Color.Parse("#d9bf94");
    private static float[]? puffs;

    public Image fogImage = null!;
    public MapOverlayUI MapOverlayUI = null!;
    private Sprite clouds = null!;
    private float updateTimer;
    private int drawnVersion = -1;
    private bool isDrawn;

    protected override void Created() => fogImage.Sprite = clouds = Sprite.FromPixels(Size, Size);

    protected override void Activated()
    {
        ST.MapManager.OnMapChanged.While(this, OnMapChanged);
        OnMapChanged();
    }

    private void OnMapChanged()
    {
        UpdateFogTexture();
        CenterOnPlayerOnce();
    }

    protected override void Frame()
    {
        if ((updateTimer += Time.RealStep) < updateInterval)
            return;
        updateTimer = 0;
        UpdateFogTexture();
    }

    public void CenterOnPlayerOnce() => MapOverlayUI.CenterOnPlayer();

    public void UpdateFogTexture()
    {
        if (ST.MapManager.GetExploredRT() is not { } explored)
        {
            Log.Warning("[FogOfWarManager] No explored RT available.");
            return;
        }
        if (drawnVersion == explored.Version)
            return;
        drawnVersion = explored.Version;
        puffs ??= MakePuffs();
        var pixels = clouds.Pixels!;
        // Draw the clouds around the map only once, because they never change.
        int from = isDrawn ? MapSize : 0;
        for (int y = from; y < Size - from; y++)
            for (int x = from; x < Size - from; x++)
            {
                float puff = Puff(x, y);
                int outsideDistance = Math.Max(Math.Max(MapSize - x, x + 1 - 2 * MapSize), Math.Max(MapSize - y, y + 1 - 2 * MapSize));
                float visibility = explored.At((x + 0.5f) / MapSize - 1, 2 - (y + 0.5f) / MapSize).R * Maths.Clamp01(-(float)outsideDistance / FadeWidth);
                // Thick puffs extend farther, which makes the edges of the clouds look round.
                float cover = 1 - visibility + (puff - 0.5f) * 0.7f;
                // The light comes from the upper left, which makes each puff look round.
                var color = Color.Lerp(shade, light, Maths.Clamp01(0.62f + (puff - Puff(x - 2, y - 2)) * 2.2f + (cover - 1) * 0.5f));
                int at = (y * Size + x) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2]) = ((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255));
                pixels[at + 3] = (byte)(Maths.Clamp01((cover - 0.32f) * 5) * 255);
            }
        isDrawn = true;
        clouds.SetPixels();
    }

    /// <summary>Returns the part of the cloud image that covers a part of the map. Position and size are relative to the map (0 to 1).</summary>
    public static Vector4 PartOver(Vector2 position, Vector2 size) => new((position + Vector2.One) / 3, size.X / 3, size.Y / 3);

    private static float Puff(int x, int y) => puffs![(y + MapSize) % MapSize * MapSize + (x + MapSize) % MapSize];

    /// <summary>Creates a seamless height map (0 to 1) of round, overlapping puffs.</summary>
    private static float[] MakePuffs()
    {
        var random = new Random(7);
        var heights = new float[MapSize * MapSize];
        for (int i = 0; i < 420; i++)
        {
            float radius = 7 + random.NextSingle() * 13;
            int centerX = random.Next(MapSize), centerY = random.Next(MapSize);
            for (int y = (int)(centerY - radius); y <= centerY + radius; y++)
                for (int x = (int)(centerX - radius); x <= centerX + radius; x++)
                {
                    float height = 1 - ((x - centerX) * (x - centerX) + (y - centerY) * (y - centerY)) / (radius * radius);
                    int at = (y + MapSize) % MapSize * MapSize + (x + MapSize) % MapSize;
                    if (height > 0)
                        heights[at] = MathF.Max(heights[at], MathF.Sqrt(height));
                }
        }
        return heights;
    }
}
