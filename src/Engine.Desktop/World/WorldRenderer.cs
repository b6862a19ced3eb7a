using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// Draws the 3D scene as the engine describes it, without changing the scene. <see cref="Draw(GameCamera, Vector2, CameraRole?)"/> calls the
/// render passes in order. Each pass first sets the whole <see cref="RenderState"/>, and what its shaders must know about the pass.
/// </summary>
public static unsafe partial class WorldRenderer
{
    /// <summary>Minimum number of quads in the air for drawing the outlines of actors again, on top of the effects.</summary>
    private const int ManyEffects = 150;

    private static bool isLoaded;
    private static ObjectShaders lit = null!, depth = null!, outline = null!;
    private static ShaderProgram sky = null!, effects = null!;
    private static uint emptyArray;

    internal static readonly StaticScenery Scenery = new();
    private static readonly FadingObjects fading = new(Scenery);

    /// <summary>The frame that is being drawn.</summary>
    private static Frame frame;

    /// <summary>Time of the last frame of the world.</summary>
    private static double lastTime;

    /// <summary>Number of draw calls and triangles in the last frame, including shadows and outlines.</summary>
    public static (int Calls, int Triangles) Statistics { get; private set; }

    /// <summary>Whether the layer that is drawn over everything else contains objects.</summary>
    public static bool HasThingsInFront { get; private set; }

    /// <summary>Called for every draw call. Arguments: the mesh, the index of the first instance, the number of instances, the part of the mesh.</summary>
    internal static Action<GpuMesh, int, int, MeshPart>? Watcher { get; set; }

    internal static bool IsOutline(ShaderProgram program) => outline.All.Contains(program);

    /// <summary>Returns a factor for the opacity of an effect on an object that may be faded.</summary>
    internal static float OpacityOf(Component effect) => fading.OpacityOf(effect) * StepsBack.OpacityOf(effect);

    /// <summary>Draws what a camera sees to the current render target, whose size is given in pixels.</summary>
    /// <param name="drawnAs">Role whose objects are drawn, or null for the camera's own role.</param>
    public static void Draw(GameCamera camera, Vector2 targetSize, CameraRole? drawnAs = null)
    {
        if (!isLoaded)
            Load();
        Rlgl.DrawRenderBatchActive();
        BeginFrame(camera, drawnAs ?? camera.Role, targetSize);
        Collect();
        if (frame.HasShadows)
            ShadowMap.Draw(targetSize, DrawShadows);
        PrepareShaders();
        DrawObjects();
        // Draw the ground after the objects, because pixels behind them then don't have to be computed.
        if (frame.IsWorld)
            DrawGround();
        DrawOutlines();
        if (frame.IsWorld)
        {
            DrawSky();
            DrawFlows();
        }
        DrawEffectsOnGround();
        DrawTransparent();
        bool areMany = DrawEffectsInAir();
        DrawHero();
        DrawWarnings();
        if (areMany)
            DrawOutlinesAgain();
        DrawDangerousProjectiles();
        // Draw this last, so that everything behind the faded objects is visible through them.
        DrawFaded();
        RenderState.Reset();
    }

    private static void BeginFrame(GameCamera camera, CameraRole role, Vector2 targetSize)
    {
        if (role != CameraRole.World)
        {
            frame = new(camera, role, targetSize, frame.Seconds, frame.Surroundings);
            return;
        }
        HasThingsInFront = false;
        Statistics = default;
        MemoryCleanup.RunFrame();
        // The difference is negative in a new game, where the time starts at 0 again.
        float seconds = (float)Math.Max(0, Time.RealNow - lastTime);
        lastTime = Time.RealNow;
        frame = new(camera, role, targetSize, seconds, Surroundings.Find(camera, frame.Surroundings, seconds));
        Scenery.Refresh(frame.Frustum, frame.SunFrustum);
        fading.Update(frame);
    }

    private static void DrawObjects()
    {
        RenderState.Set(Blending.None, Sides.Front, Depth.Written);
        SetOpacity(isOpaque: true);
        Draw(lit, DrawGroup.Camera);
        if (!frame.IsWorld)
            return;
        DrawScenery(lit, frame.Frustum);
        // Blades of grass have only one side, which must also be visible from behind.
        RenderState.Set(Blending.None, Sides.Both, Depth.Written);
        DrawScenery(lit, frame.Frustum, withShadows: false);
    }

    /// <summary>Tells the shaders of objects whether the opacity matters.</summary>
    /// <param name="fadedShare">Opacity of objects that fade because they hide the hero, or 0 for all others.</param>
    private static void SetOpacity(bool isOpaque, float fadedShare = 0)
    {
        foreach (var program in lit.All)
        {
            program.Use();
            program.Set("opaque", isOpaque ? 1f : 0f);
            program.Set("fadedShare", fadedShare);
        }
    }

    private static void DrawOutlines()
    {
        RenderState.Set(Blending.None, Sides.Back, Depth.Written);
        SetWaterline(NoWater);
        Draw(outline, DrawGroup.Camera, outlinedOnly: true);
        Draw(outline, DrawGroup.Marks);
        if (frame.IsWorld && Quality.Level > 0)
            DrawScenery(outline, frame.Frustum, withFoliage: false);
    }

    /// <summary>Draws the outlines of actors again, so that the actors stay recognizable among many effects.</summary>
    private static void DrawOutlinesAgain()
    {
        RenderState.Set(Blending.None, Sides.Back, Depth.Tested);
        // The outlines must not be drawn over water that covers the actors.
        SetWaterline(WaterHeight());
        Draw(outline, DrawGroup.Marks, bodiesOnly: true);
        Draw(outline, DrawGroup.Camera, outlinedOnly: true, bodiesOnly: true);
    }

    /// <summary>Sets the height below which water hides the outlines.</summary>
    private static void SetWaterline(float height)
    {
        foreach (var program in outline.All)
        {
            program.Use();
            program.Set("waterline", height);
        }
    }

    private static void DrawSky()
    {
        RenderState.Set(Blending.None, Sides.Both, Depth.Written);
        var (camera, look) = (frame.Camera, frame.Look);
        float half = MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        sky.Use();
        sky.Set("forward", camera.Transform.Forward);
        sky.Set("right", frame.Right * (half * camera.Aspect));
        sky.Set("up", frame.Up * half);
        sky.Set("toSun", frame.ToSun);
        sky.Set("sunLight", frame.Air.Sun / 1.6f);
        sky.Set("top", look.SkyTop);
        sky.Set("bottom", look.SkyBottom);
        sky.Set("haze", frame.Air.Haze);
        sky.Set("clouds", look.Clouds);
        sky.Set("stars", look.Stars);
        sky.Set("time", (float)(Time.Now % 100000));
        Rlgl.EnableVertexArray(emptyArray);
        Rlgl.DrawVertexArray(0, 3);
    }

    private static void DrawEffectsOnGround()
    {
        EffectBatch.Begin(frame.Camera.Transform);
        UseEffects();
        EffectPainter.DrawGround(frame.Role, frame.Frustum, withShadowDiscs: !frame.HasShadows && frame.IsWorld);
        EffectBatch.Flush();
    }

    private static void DrawTransparent()
    {
        if (transparent.Count == 0)
            return;
        SetOpacity(isOpaque: false);
        foreach (var (_, mesh, blend, index) in transparent)
        {
            RenderState.Set(blend == Blend.Additive ? Blending.Additive : Blending.Transparent, Sides.Front, Depth.Tested);
            (mesh.IsSkinned ? lit.Skinned : lit.Rigid).Use();
            Draw(mesh, index, 1);
        }
    }

    /// <summary>Draws the effects above the ground, except for warnings. Returns whether there are many.</summary>
    private static bool DrawEffectsInAir()
    {
        UseEffects(frame.IsWorld ? PositionOfHero() : default);
        int before = EffectBatch.Drawn;
        EffectPainter.DrawInAir(frame.Role);
        EffectBatch.Flush();
        return EffectBatch.Drawn - before >= ManyEffects;
    }

    /// <summary>Draws danger zones. Unlike other effects, they must stay visible in front of the hero.</summary>
    private static void DrawWarnings()
    {
        UseEffects();
        EffectPainter.DrawWarnings(frame.Role, frame.Frustum);
        EffectBatch.Flush();
    }

    /// <summary>Draws dangerous projectiles. Do this after the outlines, because those of actors behind a projectile would cross it.</summary>
    private static void DrawDangerousProjectiles()
    {
        UseEffects();
        EffectPainter.DrawDangerousProjectiles();
        EffectBatch.Flush();
    }

    /// <summary>Prepares the graphics card for the <see cref="EffectBatch"/>.</summary>
    /// <param name="positionOfHero">Where effects become transparent, see <see cref="PositionOfHero"/>. Zeros for nowhere.</param>
    private static void UseEffects(Vector4 positionOfHero = default)
    {
        RenderState.Set(Blending.Premultiplied, Sides.Both, Depth.Tested);
        effects.Use();
        effects.Set("heroPlace", positionOfHero);
    }

    /// <summary>
    /// Returns the hero's position on the screen (from -1 to 1), half his height there, and his distance. Returns zeros if there is no hero,
    /// if he is behind the camera, or if the camera is orthographic.
    /// </summary>
    private static Vector4 PositionOfHero()
    {
        const float halfHeight = 1.05f, bodyRadius = 0.35f;
        if (frame.Surroundings.Hero is not { } feet || frame.Camera.IsOrthographic)
            return default;
        var at = Vector4.Transform(new Vector4(feet + new Vector3(0, halfHeight, 0), 1), frame.View);
        if (at.W <= 0.1f)
            return default;
        float halfScreenHeight = at.W * MathF.Tan(frame.Camera.FieldOfView * MathF.PI / 360);
        return new(at.X / at.W, at.Y / at.W, halfHeight / halfScreenHeight, at.W - bodyRadius);
    }

    /// <summary>Draws a fighting hero in front of all effects except warnings, so that his own abilities never hide him.</summary>
    private static void DrawHero()
    {
        if (Instances.In(DrawGroup.Hero).Count == 0)
            return;
        // Leave the depth unchanged at first. Otherwise, the rims of his limbs would cover his body.
        RenderState.Set(Blending.None, Sides.Back, Depth.Tested);
        SetWaterline(WaterHeight(isAtHero: true));
        Draw(outline, DrawGroup.OuterRim, outlinedOnly: true);
        Draw(outline, DrawGroup.InnerRim, outlinedOnly: true);
        RenderState.Set(Blending.None, Sides.Front, Depth.Written);
        SetOpacity(isOpaque: true);
        Draw(lit, DrawGroup.Hero);
        RenderState.Set(Blending.None, Sides.Back, Depth.Written);
        Draw(outline, DrawGroup.Hero, outlinedOnly: true);
        // Now store the depth of the rims, so that danger zones on the ground don't cover them.
        RenderState.Set(Blending.None, Sides.Back, Depth.OnlyWritten);
        Draw(outline, DrawGroup.OuterRim, outlinedOnly: true);
    }

    /// <summary>Draws each faded object as a whole: first only its depth, then the parts in front.</summary>
    private static void DrawFaded()
    {
        if (faded.Count == 0)
            return;
        SetOpacity(isOpaque: false, FadingObjects.FadedOpacity);
        foreach (var (_, mesh, index, hasHole) in faded)
        {
            RenderState.Set(Blending.None, Sides.Front, Depth.OnlyWritten);
            DrawParts(mesh, index, hasHole);
            RenderState.Set(Blending.Transparent, Sides.Front, Depth.Tested);
            DrawParts(mesh, index, hasHole);
        }

        static void DrawParts(GpuMesh mesh, int index, bool hasHole)
        {
            lit.For(MeshPart.Solid, hasHole).Use();
            Draw(mesh, index, 1, MeshPart.Solid);
            if (!mesh.HasFoliage)
                return;
            lit.For(MeshPart.Foliage, hasHole).Use();
            Draw(mesh, index, 1, MeshPart.Foliage);
        }
    }

    private static void Draw(ObjectShaders shaders, DrawGroup group, bool outlinedOnly = false, bool bodiesOnly = false)
    {
        var batches = Instances.In(group);
        ShaderProgram? used = null;
        // Draw actors first, because pixels behind them then don't have to be computed.
        for (int kind = 0; kind < (bodiesOnly ? 1 : 3); kind++)
        {
            var part = kind switch { 0 => MeshPart.All, 1 => MeshPart.Solid, _ => MeshPart.Foliage };
            for (int i = 0; i < batches.Count; i++)
            {
                var batch = batches[i];
                if (batch.Mesh.IsSkinned != (kind == 0) || outlinedOnly && !batch.HasOutline || part == MeshPart.Foliage && !batch.Mesh.HasFoliage)
                    continue;
                var program = kind > 0 ? shaders.For(part, batch.HasHole) : batch.HasHole ? shaders.SkinnedWithHole : shaders.Skinned;
                if (program != used)
                    (used = program).Use();
                Draw(batch.Mesh, batch.First, batch.Count, part);
            }
        }
    }

    /// <summary>Draws the merged scenery.</summary>
    /// <param name="withShadows">Whether to draw the squares whose objects cast shadows, or the others, which can contain grass.</param>
    private static void DrawScenery(ObjectShaders shaders, in Frustum frustum, bool withShadows = true, bool withFoliage = true)
    {
        ShaderProgram? used = null;
        for (var part = MeshPart.Solid; part <= (withFoliage ? MeshPart.Foliage : MeshPart.Solid); part++)
            foreach (var cell in Scenery.Cells)
                if (cell.Mesh is not null && cell.CastsShadow == withShadows && (part == MeshPart.Solid || cell.Mesh.HasFoliage)
                    && frustum.Touches(cell.Bounds))
                {
                    var program = shaders.For(part, frame.MayHideHero(cell.Bounds));
                    if (program != used)
                        (used = program).Use();
                    Draw(cell.Mesh, 0, 1, part);
                }
    }

    private static void Draw(GpuMesh mesh, int first, int count, MeshPart part = MeshPart.All)
    {
        Watcher?.Invoke(mesh, first, count, part);
        int triangles = mesh.Draw(Instances.Buffer, first, count, part);
        if (triangles > 0)
            Statistics = (Statistics.Calls + 1, Statistics.Triangles + triangles * count);
    }

    private static void Load()
    {
        isLoaded = true;
        ParticlePictures.Prepare();
        GroundPictures.Prepare();
        const string painted = "PAINTED", foliage = "FOLIAGE", skinned = "SKINNED", hole = "HOLE";
        lit = new(Lit(painted), Lit(skinned), Lit(painted, foliage), Lit(painted, hole), Lit(skinned, hole), Lit(painted, foliage, hole));
        ShaderProgram rigidDepth = Depth(), skinnedDepth = Depth(skinned), line = Line(), lineWithHole = Line(hole);
        depth = new(rigidDepth, skinnedDepth, rigidDepth, rigidDepth, skinnedDepth, rigidDepth);
        outline = new(line, Line(skinned), line, lineWithHole, Line(skinned, hole), lineWithHole);
        sky = new("FullScreen.vert", "Sky.frag");
        effects = new("Effect.vert", "Effect.frag");
        emptyArray = Rlgl.LoadVertexArray();
        MemoryCleanup.Start();

        static ShaderProgram Lit(params string[] features) => new("Lit.vert", "Lit.frag", features);
        static ShaderProgram Depth(params string[] features) => new("Depth.vert", "Depth.frag", features);
        static ShaderProgram Line(params string[] features) => new("Outline.vert", "Outline.frag", features);
    }
}
