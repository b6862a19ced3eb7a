using System.Numerics;

namespace Engine.Desktop;

// Draws the ground, water and lava, and passes their colors and heights to the shaders of other objects.
public static unsafe partial class WorldRenderer
{
    private const int StrokesSlot = 3, MarksSlot = 4, TonesSlot = 5, HeightsSlot = 6, CellsSlot = 7, PaintsSlot = 8, PavingSlot = 10;

    private static readonly Dictionary<LandFeatures, ShaderProgram> landPrograms = [];
    private static readonly Vector4[] tones = new Vector4[ToneMap.Tones];

    private static void DrawGround()
    {
        RenderState.Set(Blending.None, Sides.Front, Depth.Written);
        (LandFeatures, Land?)? currentFeatures = null;
        var batches = Instances.In(DrawGroup.Ground);
        for (int i = 0; i < batches.Count; i++)
        {
            var batch = batches[i];
            var features = (FeaturesOf(batch.Land), batch.Land);
            if (currentFeatures != features)
                UseLandProgram(features.Item1, batch.Land);
            currentFeatures = features;
            Draw(batch.Mesh, batch.First, batch.Count);
        }
    }

    /// <summary>Draws water and lava.</summary>
    private static void DrawFlows()
    {
        if (flows.Count == 0)
            return;
        RenderState.Set(Blending.Transparent, Sides.Front, Depth.Tested);
        // Always include the regions, because the colors of liquids depend on them.
        UseLandProgram(LandFeatures.Flow | LandFeatures.Regions | If(Has(null, Tone.Crust), LandFeatures.Crust) | If(Has(null, Tone.Stars), LandFeatures.Stars)
            | If(frame.Terrain is { IsTiled: true }, LandFeatures.Tiles), null);
        foreach (var (mesh, index, _) in flows)
            Draw(mesh, index, 1);
    }

    private static void UseLandProgram(LandFeatures features, Land? land)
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

    private static void SetLand(ShaderProgram program)
    {
        var pictures = LandPictures.Of(frame.Terrain);
        program.SetTexture("strokes", StrokesSlot, BrushTextures.Ground);
        program.SetTexture("marks", MarksSlot, pictures.Marks);
        program.SetTexture("toneMap", TonesSlot, pictures.Tones);
        program.SetTexture("heights", HeightsSlot, pictures.Heights);
        program.SetTexture("paving", PavingSlot, pictures.Paving);
        program.SetTexture("cells", CellsSlot, BrushTextures.Cells);
        program.SetTexture("paints", PaintsSlot, BrushTextures.Things);
        program.Set("toneTexel", pictures.ToneTexel);
        if (frame.Terrain is not { } terrain)
            return;
        Matrix4x4.Invert(terrain.Transform.WorldMatrix, out var home);
        Vector2 corner = terrain.Map.Corner, size = terrain.Map.Size;
        program.Set("landX", new Vector3(home.M11, home.M31, home.M41 - corner.X) / size.X);
        program.Set("landZ", new Vector3(home.M13, home.M33, home.M43 - corner.Y) / size.Y);
        program.Set("landHeight", terrain.Transform.Position.Y);
        program.Set("waterline", WaterHeight());
        program.Set("calm", InWorld(terrain, terrain.Calm));
        program.Set("laid", InWorld(terrain, terrain.Laid));
    }

    private static Vector4 InWorld(Terrain terrain, Vector4 circle) =>
        terrain.Transform.Point(new(circle.X, 0, circle.Y)) is var middle ? circle with { X = middle.X, Y = middle.Z } : default;

    // Features of a land's shader. Only those that the land has are compiled.

    [Flags]
    internal enum LandFeatures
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

    private static LandFeatures FeaturesOf(Land? land)
    {
        var terrain = frame.Terrain!;
        return If(terrain.Calm.W > 0, LandFeatures.Calm) | If(terrain.Laid.Z > 0, LandFeatures.Laid) | If(terrain.IsPaved, LandFeatures.Paved)
            | If(Has(land, Tone.Gap), LandFeatures.Cracks) | If(Has(land, Tone.Ribs), LandFeatures.Ribs) | If(land is null, LandFeatures.Regions)
            | If(Has(land, Tone.Rock), LandFeatures.Hanging) | If(terrain.IsTiled, LandFeatures.Tiles) | If(Quality.Level == 0, LandFeatures.Plain);
    }

    private static LandFeatures If(bool condition, LandFeatures feature) => condition ? feature : 0;

    /// <summary>Returns whether the number stored with a tone is above 0, in one land or, if it is null, in any land of the terrain.</summary>
    private static bool Has(Land? land, Tone tone)
    {
        if (land is not null || frame.Terrain is not { } terrain)
            return land?[tone].W > 0;
        bool has = terrain.Land[tone].W > 0;
        foreach (var region in terrain.Regions)
            has |= region.land[tone].W > 0;
        return has;
    }
}
