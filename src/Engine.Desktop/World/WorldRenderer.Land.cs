using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// Draws the ground, water and lava, and passes their colors and heights to the shaders of other objects.
public static unsafe partial class WorldRenderer
{
    private const int StrokesSlot = 3, MarksSlot = 4, TonesSlot = 5, HeightsSlot = 6, CellsSlot = 7, PaintsSlot = 8, PavingSlot = 10;

    private static readonly List<(GpuMesh Mesh, int Index)> flows = [];
    private static readonly Dictionary<LandFeatures, ShaderProgram> landPrograms = [];
    private static readonly Vector4[] tones = new Vector4[ToneMap.Tones];

    /// <summary>Textures of the default meadow, for scenes without a terrain.</summary>
    private static LandPictures? defaultLand;

    private static Terrain? terrain;
    private static Vector3? hero;
    private static Transform? heroBody;

    /// <summary>Height of the water above or below the hero, or a very low value if there is none.</summary>
    private static float waterAtHero;

    private static Vector3 eye, right, up;
    private static Atmosphere air;
    private static bool hasOwnAir;
    private static int lampCount, meshesKept = 256, framesOfScene;
    private static float depthFrom;

    /// <summary>The textures of a terrain's map and colors.</summary>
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
            ToneTexel = new(1f / colors.Width, 1f / colors.Length);
            paintVersion = newVersion;
        }

        public uint Tones { get; private set; }

        public Vector2 ToneTexel { get; private set; }

        public uint Marks { get; private set; }

        /// <summary>Updates the texture if the map has changed.</summary>
        public void Refresh()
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
            Rlgl.TextureParameters(created, Magnify, Linear);
            Rlgl.TextureParameters(created, Minify, Linear);
            Rlgl.TextureParameters(created, WrapX, Clamp);
            Rlgl.TextureParameters(created, WrapY, Clamp);
            return created;
        }
    }

    private static LandPictures Pictures
    {
        get
        {
            if (terrain is null)
                return defaultLand ??= new(new ToneMap(Land.Parse(Land.Usual), null, default, Vector2.One), null);
            if (terrain.DrawData is LandPictures known && known.Shows(terrain))
            {
                if (!known.HasColorsOf(terrain))
                    known.Paint(ColorsOf(terrain), terrain.PaintVersion);
                return known;
            }
            (terrain.DrawData as LandPictures)?.Free();
            var created = new LandPictures(ColorsOf(terrain), terrain);
            terrain.DrawData = created;
            return created;

            static ToneMap ColorsOf(Terrain terrain) => new(terrain.Land, terrain, terrain.Middle, terrain.Size);
        }
    }

    /// <summary>Number of frames after which everything in a new scene has been copied to the graphics memory.</summary>
    private const int LoadedFrame = 3;

    /// <summary>Whether the loading screen is covering a new scene, and not just a hero who teleports.</summary>
    private static bool isNewScene = true;

    private static void TidyNewScene()
    {
        // This also interrupts the music, so only do it when there is much to free.
        if (isNewScene)
            MemoryTrimmer.GiveBack();
        isNewScene = false;
    }

    /// <summary>Frees unused terrains and meshes if a scene has just started, a terrain has disappeared or there are many meshes.</summary>
    private static void FreeUnused()
    {
        // Loading leaves a lot of unused memory behind. The loading screen is still visible, so nobody notices the delay.
        if (++framesOfScene == LoadedFrame)
            MemoryTrimmer.GiveBack();
        if (framesOfScene > 1 && Terrain.Removed.Count == 0 && GpuMesh.All.Count < meshesKept)
            return;
        if (framesOfScene == 1)
            PictureAtlas.Outdate();
        foreach (var gone in Terrain.Removed)
            ((LandPictures)gone.DrawData!).Free();
        Terrain.Removed.Clear();
        GpuMesh.Sweep();
        meshesKept = Math.Max(256, GpuMesh.All.Count * 2);
    }

    private const float GiantsReach = 4;

    /// <summary>Finds the terrain, the light and the hero for this frame. When the region changes, the light changes gradually.</summary>
    private static void FindLand(GameCamera camera)
    {
        if (role != CameraRole.World)
            return;
        heroBody = CameraRig.Hero.OrNull() ?? CameraRig.Shown?.Follow.OrNull();
        hero = heroBody?.Position;
        var focus = hero ?? camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        // The camera may show a giant. Objects in front of it must get a hole, but not its own arms. So the position that must stay visible
        // is moved toward the camera.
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
        const float blendRate = 1.3f;
        bool isNew = !ReferenceEquals(before, terrain);
        air = isNew || !hasOwnAir ? wanted : Atmosphere.Lerp(air, wanted, 1 - MathF.Exp(-blendRate * frameSeconds));
        if (terrain is not { IsTiled: true })
            return;
        // On terrain with several floors, the mist starts below the hero's floor.
        const float floorBlendRate = 3, maxDifference = 12;
        depthFrom = isNew || MathF.Abs(focus.Y - depthFrom) > maxDifference
            ? focus.Y
            : float.Lerp(depthFrom, focus.Y, 1 - MathF.Exp(-floorBlendRate * frameSeconds));
        air = air with { BelowReach = wanted.BelowReach + new Vector2(depthFrom, 0) };
    }

    /// <summary>Returns the light under trees: greener and darker, with haze that starts closer.</summary>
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

    /// <summary>Returns the height of the highest visible water, or a very low value if there is none.</summary>
    private static float FlowHeight()
    {
        float highest = -1000;
        foreach (var (_, index) in flows)
            highest = MathF.Max(highest, Instances.At(index).Y.W);
        return highest;
    }

    private static void DrawGround()
    {
        RenderState.Set(Blending.None, Sides.Front, Depth.Written);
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
        RenderState.Set(Blending.Transparent, Sides.Front, Depth.Tested);
        // Always include the regions, because the colors of liquids depend on them.
        Begin(LandFeatures.Flow | LandFeatures.Regions | If(Has(null, Tone.Crust), LandFeatures.Crust) | If(Has(null, Tone.Stars), LandFeatures.Stars)
            | If(terrain is { IsTiled: true }, LandFeatures.Tiles), null);
        foreach (var (mesh, index) in flows)
            Draw(mesh, index, 1);
    }

    // Features of a land's shader. Only those that the land has are compiled.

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

        /// <summary>The ground hangs over the edge of cliffs.</summary>
        Hanging = 512,

        /// <summary>The terrain consists of blocks. Only their outer edges are worn.</summary>
        Tiles = 1024,

        /// <summary>Without petals, clouds and patches of light, for the lowest quality level.</summary>
        Plain = 2048,
    }

    private static LandFeatures FeaturesOf(Land? land) =>
        If(terrain!.Calm.W > 0, LandFeatures.Calm) | If(terrain.Laid.Z > 0, LandFeatures.Laid) | If(terrain.IsPaved, LandFeatures.Paved)
        | If(Has(land, Tone.Gap), LandFeatures.Cracks) | If(Has(land, Tone.Ribs), LandFeatures.Ribs) | If(land is null, LandFeatures.Regions)
        | If(Has(land, Tone.Rock), LandFeatures.Hanging) | If(terrain.IsTiled, LandFeatures.Tiles) | If(Quality.Level == 0, LandFeatures.Plain);

    private static LandFeatures If(bool condition, LandFeatures feature) => condition ? feature : 0;

    /// <summary>Returns whether the number stored with a tone is above 0, in one land or, if it is null, in any land of the terrain.</summary>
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
            string name = features.HasFlag(LandFeatures.Flow) ? "Water" : "Ground";
            landPrograms[features] = program = new(name + ".vert", name + ".frag", features.ToString().ToUpperInvariant().Split(", "));
        }
        SetLight(program);
        SetLand(program);
        if (land is null)
            return;
        for (int i = 0; i < tones.Length; i++)
            tones[i] = land[(Tone)i];
        program.Set("tones", tones);
    }

    /// <summary>
    /// Factor for the width of the hole through which the hero is seen. It is wider in boss fights, so that danger zones around him can be
    /// seen, too.
    /// </summary>
    private static float OpenWidth => CameraRig.Hero.Alive() ? 1.9f : 1;

    /// <summary>Returns whether something in a box may be between the camera and the hero.</summary>
    private static bool HidesHero(in Bounds bounds, float opening = 1.7f)
    {
        if (hero is not { } feet)
            return false;
        Vector3 half = bounds.Extents + new Vector3(opening * OpenWidth), from = eye - bounds.Center, line = feet - eye;
        // Find the part of the line that is inside the enlarged box.
        float enter = 0, leave = 1;
        for (int axis = 0; axis < 3; axis++)
        {
            float step = MathF.Abs(line[axis]) < 1e-5f ? 1e-5f : line[axis], a = (-half[axis] - from[axis]) / step, b = (half[axis] - from[axis]) / step;
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        return enter < leave;
    }

    private static void SetWindow(ShaderProgram program)
    {
        program.Set("eye", eye);
        program.Set("hero", hero ?? new(0, -1e5f, 0));
        float feet = CameraRig.Fighter.OrNull()?.Position.Y ?? 0;
        program.Set("heroHeights", new Vector2(feet, MathF.Max(feet, waterAtHero)));
        program.Set("openWidth", OpenWidth);
        program.Set("heroLift", CameraRig.HeroLift);
        program.Set("cameraRight", right);
        program.Set("cameraUp", up);
    }
}
