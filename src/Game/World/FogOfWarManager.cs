using System.Numerics;

namespace Game;

/// <summary>The clouds over a map, where nobody has been yet.</summary>
public partial class FogOfWarManager : Component
{
    private const float updateInterval = 0.5f;

    /// <summary>Points across the sheet, and around it, where the clouds go on.</summary>
    private const int Sheet = 192, Size = 3 * Sheet;

    /// <summary>Pixels that the clouds reach into the map where its explored part ends.</summary>
    private const int Fringe = 10;
    private static readonly Color light = Color.Parse("#fff3da"), shade = Color.Parse("#d9bf94");
    private static float[]? puffs;

    public Image fogImage = null!;
    public MapOverlayUI MapOverlayUI = null!;
    private Sprite clouds = null!;
    private float updateTimer;
    private int shown = -1;
    private bool isDrawn;

    protected override void Created() => fogImage.Sprite = clouds = Sprite.FromPixels(Size, Size);

    protected override void Activated()
    {
        ST.MapManager.OnMapChanged += OnMapChanged;
        OnMapChanged();
    }

    protected override void Deactivated() => ST.MapManager?.OnMapChanged -= OnMapChanged;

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
        if (shown == explored.Version)
            return;
        shown = explored.Version;
        puffs ??= MakePuffs();
        var pixels = clouds.Pixels!;
        // Far outside nothing ever changes.
        int from = isDrawn ? Sheet : 0;
        for (int y = from; y < Size - from; y++)
            for (int x = from; x < Size - from; x++)
            {
                float puff = Puff(x, y);
                int outside = Math.Max(Math.Max(Sheet - x, x + 1 - 2 * Sheet), Math.Max(Sheet - y, y + 1 - 2 * Sheet));
                float seen = explored.At((x + 0.5f) / Sheet - 1, 2 - (y + 0.5f) / Sheet).R * Maths.Clamp01(-(float)outside / Fringe);
                // Round edges: where a puff is thick, the cloud reaches further.
                float cover = 1 - seen + (puff - 0.5f) * 0.7f;
                // Lit from the upper left, so that each puff is round.
                var color = Color.Lerp(shade, light, Maths.Clamp01(0.62f + (puff - Puff(x - 2, y - 2)) * 2.2f + (cover - 1) * 0.5f));
                int at = (y * Size + x) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2]) = ((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255));
                pixels[at + 3] = (byte)(Maths.Clamp01((cover - 0.32f) * 5) * 255);
            }
        isDrawn = true;
        clouds.SetPixels();
    }

    /// <summary>The clouds that belong over a part of the map.</summary>
    public static Vector4 PartOver(Vector2 place, Vector2 size) => new((place + Vector2.One) / 3, size.X / 3, size.Y / 3);

    private static float Puff(int x, int y) => puffs![(y + Sheet) % Sheet * Sheet + (x + Sheet) % Sheet];

    /// <summary>Heights of round clouds that lie over one another, 0 to 1.</summary>
    private static float[] MakePuffs()
    {
        var random = new Random(7);
        var made = new float[Sheet * Sheet];
        for (int i = 0; i < 420; i++)
        {
            float radius = 7 + random.NextSingle() * 13;
            int left = random.Next(Sheet), top = random.Next(Sheet);
            for (int y = (int)(top - radius); y <= top + radius; y++)
                for (int x = (int)(left - radius); x <= left + radius; x++)
                {
                    float part = 1 - ((x - left) * (x - left) + (y - top) * (y - top)) / (radius * radius);
                    int at = (y + Sheet) % Sheet * Sheet + (x + Sheet) % Sheet;
                    if (part > 0)
                        made[at] = MathF.Max(made[at], MathF.Sqrt(part));
                }
        }
        return made;
    }
}
