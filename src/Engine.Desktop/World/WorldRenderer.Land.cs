using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// The ground, what flows around it, and what both mean for the things on them.
public static unsafe partial class WorldRenderer
{
    private const int StrokesSlot = 3, MarksSlot = 4, TonesSlot = 5, HeightsSlot = 6, CellsSlot = 7, PaintsSlot = 8, PavingSlot = 10;

    private static readonly List<(GpuMesh Mesh, int Place)> flows = [];
    private static readonly Dictionary<LandFeatures, ShaderProgram> landPrograms = [];
    private static readonly Vector4[] tones = new Vector4[ToneMap.Tones];

    /// <summary>For scenes without a terrain: the usual meadow.</summary>
    private static LandPictures? usualLand;

    private static Terrain? terrain;
    private static Vector3? hero;
    private static Transform? heroBody;
    private static Vector3 eye, right, up;
    private static Atmosphere air;
    private static bool hasOwnAir;
    private static int lampCount, meshesKept = 256, picturesOfScene;
    private static float depthFrom;

    /// <summary>A terrain's map and colours in the graphics memory.</summary>
    private sealed class LandPictures
    {
        private const int Magnify = 0x2800, Minify = 0x2801, Linear = 0x2601, WrapX = 0x2802, WrapY = 0x2803, Clamp = 0x812F;
        public readonly uint Heights, Paving;
        private readonly GroundMap? map;
        private int version = -1, paintVersion;

        public LandPictures(ToneMap colors, Terrain? terrain)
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

        public bool Shows(Terrain terrain) => map == terrain.Map;

        public bool HasColorsOf(Terrain terrain) => paintVersion == terrain.PaintVersion;

        public void Paint(ToneMap colors, int newVersion)
        {
            Unload(Tones);
            Tones = Load(colors.Pixels, colors.Width, colors.Length * ToneMap.Tones, PixelFormat.UncompressedR8G8B8A8);
            (ToneTexel, paintVersion) = (new(1f / colors.Width, 1f / colors.Length), newVersion);
        }

        public uint Tones { get; private set; }

        public Vector2 ToneTexel { get; private set; }

        public uint Marks { get; private set; }

        /// <summary>Takes over what has changed on the map.</summary>
        public void Refresh()
        {
            if (map is null || version == map.Version)
                return;
            version = map.Version;
            Unload(Marks);
            Marks = Load(map.Marks, map.Width, map.Length, PixelFormat.UncompressedR8G8B8A8);
            // By then everything stands on it.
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
            uint made;
            fixed (T* data = pixels)
                made = Rlgl.LoadTexture(data, width, height, format, 1);
            Rlgl.TextureParameters(made, Magnify, Linear);
            Rlgl.TextureParameters(made, Minify, Linear);
            Rlgl.TextureParameters(made, WrapX, Clamp);
            Rlgl.TextureParameters(made, WrapY, Clamp);
            return made;
        }
    }

    private static LandPictures Pictures
    {
        get
        {
            if (terrain is null)
                return usualLand ??= new(new ToneMap(Land.Parse(Land.Usual), null, default, Vector2.One), null);
            if (terrain.Drawn is LandPictures known && known.Shows(terrain))
            {
                if (!known.HasColorsOf(terrain))
                    known.Paint(ColorsOf(terrain), terrain.PaintVersion);
                return known;
            }
            (terrain.Drawn as LandPictures)?.Free();
            var made = new LandPictures(ColorsOf(terrain), terrain);
            terrain.Drawn = made;
            return made;

            static ToneMap ColorsOf(Terrain terrain) => new(terrain.Land, terrain, terrain.Middle, terrain.Size);
        }
    }

    /// <summary>The picture of a new scene after which all that belongs to it lies in the graphics memory.</summary>
    private const int Settled = 3;

    /// <summary>Lands and meshes that only an earlier scene has shown leave the graphics memory.</summary>
    private static void ForgetWhatIsGone()
    {
        // Loading leaves much behind, and something still covers the picture.
        if (++picturesOfScene == Settled)
            MemoryTrimmer.GiveBack();
        if (picturesOfScene > 1 && Terrain.Left.Count == 0 && GpuMesh.All.Count < meshesKept)
            return;
        if (picturesOfScene == 1)
            PictureAtlas.Outdate();
        foreach (var gone in Terrain.Left)
            ((LandPictures)gone.Drawn!).Free();
        Terrain.Left.Clear();
        GpuMesh.Sweep();
        meshesKept = Math.Max(256, GpuMesh.All.Count * 2);
    }

    private const float GiantsReach = 4;

    /// <summary>Which land the picture is about, its light, and who must be seen. Light goes over into that of the next region by and by.</summary>
    private static void FindLand(GameCamera camera)
    {
        if (role != CameraRole.World)
            return;
        heroBody = CameraRig.Hero.OrNull() ?? CameraRig.Shown?.Follow.OrNull();
        hero = heroBody?.Position;
        var focus = hero ?? camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        // Whom the camera looks at may be a giant: what hides him opens, his own arms do not.
        if (hero is { } subject && !CameraRig.Hero.Alive() && CameraRig.Shown?.LookAt.Alive() == true)
            hero = subject + (camera.Transform.Position - subject).Unit() * GiantsReach;
        var before = terrain;
        terrain = Terrain.At(focus);
        var wanted = SceneAir(Look, Sun.Current);
        hasOwnAir = false;
        if (terrain?.AirAt(focus) is { } own)
        {
            hasOwnAir = true;
            wanted = UnderTrees(own, terrain.WoodsAt(focus));
        }
        const float pace = 1.3f;
        bool isNew = !ReferenceEquals(before, terrain);
        air = isNew || !hasOwnAir ? wanted : Atmosphere.Lerp(air, wanted, 1 - MathF.Exp(-pace * pictureSeconds));
        if (terrain is not { IsTiled: true })
            return;
        // On blocks of many floors the mist begins below the one on which he stands.
        const float floorPace = 3, farthest = 12;
        depthFrom = isNew || MathF.Abs(focus.Y - depthFrom) > farthest ? focus.Y : float.Lerp(depthFrom, focus.Y, 1 - MathF.Exp(-floorPace * pictureSeconds));
        air = air with { BelowReach = wanted.BelowReach + new Vector2(depthFrom, 0) };
    }

    /// <summary>Green, dim and near.</summary>
    private static Atmosphere UnderTrees(in Atmosphere open, float woods) => Atmosphere.Lerp(open, open with
    {
        Sun = open.Sun * new Vector3(0.74f, 0.88f, 0.78f),
        Sky = open.Sky * new Vector3(0.85f, 1.25f, 1.15f),
        Haze = open.Haze * new Vector3(0.38f, 0.75f, 0.62f),
        HazeReach = open.HazeReach * new Vector2(1, 0.58f),
    }, woods);

    private static void SetLand(ShaderProgram program)
    {
        var pictures = Pictures;
        pictures.Refresh();
        program.SetTexture("strokes", StrokesSlot, BrushTextures.Ground);
        program.SetTexture("marks", MarksSlot, pictures.Marks);
        program.SetTexture("toneMap", TonesSlot, pictures.Tones);
        program.SetTexture("heights", HeightsSlot, pictures.Heights);
        program.SetTexture("paving", PavingSlot, pictures.Paving);
        program.SetTexture("cells", CellsSlot, BrushTextures.Cells);
        program.SetTexture("paints", PaintsSlot, BrushTextures.Things);
        program.Set("toneTexel", pictures.ToneTexel);
        if (terrain is null)
            return;
        Matrix4x4.Invert(terrain.Transform.WorldMatrix, out var home);
        Vector2 corner = terrain.Map.Corner, size = terrain.Map.Size;
        program.Set("landX", new Vector3(home.M11, home.M31, home.M41 - corner.X) / size.X);
        program.Set("landZ", new Vector3(home.M13, home.M33, home.M43 - corner.Y) / size.Y);
        program.Set("landHeight", terrain.Transform.Position.Y);
        program.Set("waterline", FlowHeight());
        program.Set("calm", InWorld(terrain.Calm));
        program.Set("laid", InWorld(terrain.Laid));
    }

    private static Vector4 InWorld(Vector4 circle) =>
        terrain!.Transform.Point(new(circle.X, 0, circle.Y)) is var middle ? circle with { X = middle.X, Y = middle.Z } : default;

    /// <summary>How high the water stands that is seen; without any, far below.</summary>
    private static float FlowHeight()
    {
        float highest = -1000;
        foreach (var (_, place) in flows)
            highest = MathF.Max(highest, Instances.At(place).Y.W);
        return highest;
    }

    private static void DrawGround()
    {
        (LandFeatures, Land?)? used = null;
        var batches = Instances.Seen(Ground);
        for (int i = 0; i < batches.Count; i++)
        {
            var batch = batches[i];
            var wanted = (FeaturesOf(batch.Land), batch.Land);
            if (used != wanted)
                Begin(wanted.Item1, batch.Land);
            used = wanted;
            Draw(batch.Mesh, batch.First, batch.Count);
        }
    }

    private static void DrawFlows()
    {
        if (flows.Count == 0)
            return;
        Rlgl.EnableColorBlend();
        UseBlend(SourceAlpha, OneMinusSourceAlpha);
        Rlgl.DisableDepthMask();
        // It has the colours of each place.
        Begin(LandFeatures.Flow | LandFeatures.Regions | If(Has(null, Tone.Crust), LandFeatures.Crust) | If(Has(null, Tone.Stars), LandFeatures.Stars)
            | If(terrain is { IsTiled: true }, LandFeatures.Tiles), null);
        foreach (var (mesh, place) in flows)
            Draw(mesh, place, 1);
        Rlgl.EnableDepthMask();
    }

    // Only what a land has is compiled into its program.

    [Flags]
    private enum LandFeatures
    {
        None = 0,
        Calm = 1,
        Laid = 2,
        Paved = 4,
        Cracks = 8,
        Ribs = 16,
        Regions = 32,
        Crust = 64,
        Stars = 128,
        Flow = 256,

        /// <summary>The ground hangs over its cliffs.</summary>
        Hanging = 512,

        /// <summary>Single blocks; only their outer edges are worn.</summary>
        Tiles = 1024,

        /// <summary>Without petals, clouds and pools of light: for the lowest quality.</summary>
        Plain = 2048,
    }

    private static LandFeatures FeaturesOf(Land? land) =>
        If(terrain!.Calm.W > 0, LandFeatures.Calm) | If(terrain.Laid.Z > 0, LandFeatures.Laid) | If(terrain.IsPaved, LandFeatures.Paved)
        | If(Has(land, Tone.Gap), LandFeatures.Cracks) | If(Has(land, Tone.Ribs), LandFeatures.Ribs) | If(land is null, LandFeatures.Regions)
        | If(Has(land, Tone.Rock), LandFeatures.Hanging) | If(terrain.IsTiled, LandFeatures.Tiles) | If(Quality.Level == 0, LandFeatures.Plain);

    private static LandFeatures If(bool condition, LandFeatures feature) => condition ? feature : 0;

    /// <summary>Whether the number of a tone is above 0: in one land, or in any of the terrain's.</summary>
    private static bool Has(Land? land, Tone tone)
    {
        if (land is not null || terrain is null)
            return land?[tone].W > 0;
        bool has = terrain.Land[tone].W > 0;
        foreach (var region in terrain.Regions)
            has |= region.land[tone].W > 0;
        return has;
    }

    private static void Begin(LandFeatures features, Land? land)
    {
        if (!landPrograms.TryGetValue(features, out var program))
        {
            string code = string.Concat(features.ToString().Split(", ").Select(feature => $"#define {feature.ToUpperInvariant()}\n"));
            landPrograms[features] = program = features.HasFlag(LandFeatures.Flow)
                ? new(LandShaders.FlowVertex(code), LandShaders.FlowFragment(code))
                : new(LandShaders.GroundVertex(code), LandShaders.GroundFragment(code));
        }
        SetLight(program);
        SetLand(program);
        if (land is null)
            return;
        for (int i = 0; i < tones.Length; i++)
            tones[i] = land[(Tone)i];
        program.Set("tones", tones);
    }

    // The window to the hero.

    /// <summary>In a great fight one has to see the marks around him as well.</summary>
    private static float OpenWidth => CameraRig.Hero.Alive() ? 1.9f : 1;

    /// <summary>Whether something of a box may lie between the eye and the hero.</summary>
    private static bool HidesHero(in Bounds bounds, float opening = 1.7f)
    {
        if (hero is not { } feet)
            return false;
        Vector3 half = bounds.Extents + new Vector3(opening * OpenWidth), from = eye - bounds.Center, way = feet - eye;
        // The part of the line that lies in the grown box.
        float enter = 0, leave = 1;
        for (int axis = 0; axis < 3; axis++)
        {
            float step = MathF.Abs(way[axis]) < 1e-5f ? 1e-5f : way[axis], a = (-half[axis] - from[axis]) / step, b = (half[axis] - from[axis]) / step;
            (enter, leave) = (MathF.Max(enter, MathF.Min(a, b)), MathF.Min(leave, MathF.Max(a, b)));
        }
        return enter < leave;
    }

    private static void SetWindow(ShaderProgram program)
    {
        program.Set("eye", eye);
        program.Set("hero", hero ?? new(0, -1e5f, 0));
        program.Set("openWidth", OpenWidth);
        program.Set("heroLift", CameraRig.HeroLift);
        program.Set("cameraRight", right);
        program.Set("cameraUp", up);
    }
}
