using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Draws the 3D scene as the engine describes it, without changing the scene.</summary>
public static unsafe partial class WorldRenderer
{
    private const int Camera = 0, Sunlight = 1, Ground = 2, Hero = 3, HeroRims = 4;

    /// <summary>Height of the window in pixels for which the widths of outlines are specified.</summary>
    private const float OutlineHeight = 960;

    /// <summary>Height above which actors and objects get a hole through which the hero can be seen.</summary>
    private const float GiantHeight = 3.1f;

    /// <summary>How many units closer to the camera the hero is drawn in a crowd for each unit of height, so that other actors don't cover him.</summary>
    private const float CrowdDepth = 5.5f;

    /// <summary>
    /// Rims around the hero in a crowd and in boss fights, the outer one first. On every background, one of them is visible. `Width` is a factor for the width of
    /// his own outline.
    /// </summary>
    private static readonly (Vector3 Color, float Width)[] heroRims = [(new(0.07f, 0.05f, 0.12f), 7.5f), (new(1, 0.9f, 0.66f), 5.5f)];

    private static bool isLoaded;
    private static CameraRole role;

    /// <summary>
    /// The shaders of a render pass. Foliage, and the hole through which the hero is seen, have separate shaders, so that other objects are
    /// drawn faster.
    /// </summary>
    internal sealed record Pass(
        ShaderProgram Rigid, ShaderProgram Skinned, ShaderProgram Foliage, ShaderProgram OpenRigid, ShaderProgram OpenSkinned, ShaderProgram OpenFoliage)
    {
        public readonly ShaderProgram[] All = [.. new[] { Rigid, Skinned, Foliage, OpenRigid, OpenSkinned, OpenFoliage }.Distinct()];

        public ShaderProgram For(MeshPart part, bool isOpen) =>
            part == MeshPart.Foliage ? isOpen ? OpenFoliage : Foliage : isOpen ? OpenRigid : Rigid;
    }

    private static Pass lit = null!, depth = null!, outline = null!;

    /// <summary>Material of particles that are 3D models. They have an outline, as actors do.</summary>
    private static readonly Material particleMaterial = new() { Name = "Particles", Outline = 1.3f };

    private static ShaderProgram sky = null!, effects = null!;
    private static uint emptyArray;
    private static readonly StaticScenery scenery = new();
    private static readonly List<(float Distance, GpuMesh Mesh, Blend Blend, int Index)> transparent = [];
    private static readonly Vector4[] lamps = new Vector4[MaxLamps], lampLights = new Vector4[MaxLamps];

    /// <summary>Number of draw calls and triangles in the last frame, including shadows and outlines.</summary>
    public static (int Calls, int Triangles) Load { get; private set; }

    internal static StaticScenery Scenery => scenery;

    /// <summary>Called for every draw call. Arguments: the mesh, the index of the first instance, the number of instances, the part of the mesh.</summary>
    internal static Action<GpuMesh, int, int, MeshPart>? Watcher { get; set; }

    internal static bool IsOutline(ShaderProgram program) => outline.All.Contains(program);

    /// <summary>Whether the layer that is drawn over everything else contains objects.</summary>
    public static bool HasThingsInFront { get; private set; }

    /// <summary>Seconds of real time since the last rendered frame. It can include several frames of game logic.</summary>
    private static float frameSeconds;
    private static double lastFrame;

    private static bool Shows(Layer layer) => GameCamera.RoleFor(layer) == role;

    /// <summary>Draws what a camera sees to the current render target, whose size is given in pixels.</summary>
    /// <param name="drawnAs">Role whose objects are drawn, or null for the camera's own role.</param>
    public static void Draw(GameCamera camera, Vector2 targetSize, CameraRole? drawnAs = null)
    {
        if (!isLoaded)
            LoadShaders();
        role = drawnAs ?? camera.Role;
        bool isWorld = role == CameraRole.World;
        if (isWorld)
        {
            HasThingsInFront = false;
            Load = default;
            // The difference is negative in a new game, where the time starts at 0 again.
            frameSeconds = (float)Math.Max(0, Time.RealNow - lastFrame);
            lastFrame = Time.RealNow;
            FreeUnused();
        }
        Rlgl.DrawRenderBatchActive();
        eye = camera.Transform.Position;
        right = camera.Transform.Right;
        up = camera.Transform.Up;
        FindLand(camera);

        var view = camera.View * camera.Projection;
        var frustum = new Frustum(view);
        var sunView = SunView(camera);
        bool hasShadows = isWorld && hasShadowMap && Quality.Shadows && (Sun.Current?.Shadows ?? true);
        Frustum? sunFrustum = hasShadows ? new Frustum(sunView) : null;
        if (isWorld)
        {
            scenery.Refresh(frustum, sunFrustum);
            FadeObjectsCoveringHero();
        }
        Collect(camera, frustum, sunFrustum, targetSize.Y / OutlineHeight);
        if (hasShadows)
            DrawShadows(sunView, targetSize);

        SetLight(camera, view, sunView, hasShadows);
        DrawObjects(frustum);
        // Draw the ground after the objects, because pixels behind them then don't have to be computed.
        if (isWorld)
            DrawGround();
        DrawOutlines(frustum, view, targetSize);
        if (isWorld)
        {
            DrawSky(camera);
            DrawFlows();
        }
        // Effects on the ground are below transparent objects, and all others are above them.
        BeginEffects(camera, view, targetSize);
        EffectPainter.DrawGround(role, frustum, withShadowDiscs: !hasShadows && isWorld);
        EffectBatch.Flush();
        DrawTransparent();
        bool areMany = DrawEffectsInAir(isWorld ? PositionOfHero(camera, view) : default);
        DrawHero();
        DrawWarnings(frustum);
        // Among many effects, the outlines of actors are drawn again, so that the actors stay recognizable.
        if (areMany)
            DrawOutlinesOfActors();
        DrawFaded();
        RenderState.Reset();
    }

    private static void Collect(GameCamera camera, in Frustum frustum, Frustum? sunFrustum, float pixelScale)
    {
        Instances.Begin();
        transparent.Clear();
        faded.Clear();
        flows.Clear();
        waterAtHero = float.MinValue;
        bool isWorld = role == CameraRole.World;
        // The first instance is for the merged scenery.
        Instances.Add(Instance.At(Matrix4x4.Identity, Material.Default, null, 0, pixelScale));
        var renderers = Renderer.Active;
        // Objects that are hidden by walls must also be removed from the merged scenery, so the loop includes those at rest. It runs
        // backward, because objects that come to rest move to the end.
        for (int i = isWorld && terrain?.IsHidden is not null ? renderers.Count - 1 : Renderer.Awake - 1; i >= 0; i--)
        {
            var renderer = renderers[i];
            var layer = renderer.Object.Layer;
            HasThingsInFront |= layer == Layer.RenderFront0;
            bool isShown = Shows(layer);
            if (!isShown && !isWorld)
                continue;
            var bounds = renderer.Bounds;
            bool isSeen = isShown && frustum.Touches(bounds);
            if (isSeen && isWorld && terrain?.IsHidden is { } isHidden && IsLeftOut(renderer, isHidden))
                continue;
            Fade? fade = null;
            if (renderer is MeshRenderer rigid && isWorld && !fades.TryGetValue(rigid, out fade) && scenery.Holds(rigid))
                continue;
            bool isInSun = isShown && renderer.CastsShadow && sunFrustum is { } sun && sun.Touches(bounds);
            if (!isSeen && !isInSun)
                continue;
            float distance = Vector3.DistanceSquared(bounds.Center, eye);
            if (renderer is MeshRenderer { Mesh: { } mesh })
            {
                bool isGiant = isWorld && fade is not { Opens: false } && (renderer.MakesWay || bounds.Size.Y > GiantHeight);
                Add(renderer, mesh, 0, renderer.Transform, 0, isSeen, isInSun, isGiant, distance, pixelScale, fade?.Share ?? 1);
            }
            else if (renderer is SkinnedRenderer { Skeleton: { } skeleton } skinned && skinned.Surfaces is { Count: > 0 } surfaces)
            {
                int firstBone = Instances.AddBones(skinned, skeleton);
                bool isGiant = isWorld && (skinned.MakesWay || skeleton.Model!.Bounds.Size.Y > GiantHeight && !BelongsToHero(skeleton.Transform));
                for (int s = 0; s < surfaces.Count; s++)
                    Add(renderer, surfaces[s].Mesh, surfaces[s].Slot, skeleton.Transform, firstBone, isSeen, isInSun, isGiant, distance, pixelScale);
            }
        }
        CollectParticles(camera, frustum, sunFrustum, pixelScale);
        transparent.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        Instances.Upload();
    }

    /// <summary>Returns whether an object belongs to the hero, including his weapon and his mount. They never get a hole.</summary>
    private static bool BelongsToHero(Transform part) => heroBody is { } body && part.IsChildOf(body);

    private static bool IsLeftOut(Renderer renderer, Func<Vector3, bool> isHidden)
    {
        if (renderer.Material.Surface != Surface.Thing || !isHidden((renderer as SkinnedRenderer)?.Skeleton?.Transform.Position ?? renderer.Transform.Position))
            return false;
        if (renderer is MeshRenderer rigid)
            scenery.CutOut(rigid);
        return true;
    }

    /// <summary>Adds the particles that are 3D models. All others are drawn by <see cref="EffectPainter"/>.</summary>
    private static void CollectParticles(GameCamera camera, in Frustum frustum, Frustum? sunFrustum, float pixelScale)
    {
        foreach (var system in ParticleSystem.Active)
        {
            if (system.Count == 0 || system.Mesh is not { Count: > 0 } mesh || !Shows(system.Object.Layer))
                continue;
            var gpu = GpuMesh.Of(mesh);
            var transform = system.Transform;
            for (int i = 0; i < system.Count; i++)
            {
                ref readonly var p = ref system.Particles[i];
                float part = p.Age / p.Life, size = p.Size * (system.SizeOverLife?[part] ?? 1);
                if (size <= 0.001f)
                    continue;
                var rotation = system.Aims ? Rotations.Look(p.Axis) : Quaternion.CreateFromAxisAngle(p.Turn == 0 ? Vector3.UnitY : p.Axis.Unit(), p.Turn);
                var matrix = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(p.Position);
                if (system.IsLocal)
                    matrix *= transform.WorldMatrix;
                var bounds = new Bounds(matrix.Translation, new(size * 2));
                var color = system.ColorOverLife is { } colors ? p.Color * colors[part] : p.Color;
                var item = Instance.At(matrix, particleMaterial, null, 0, pixelScale);
                item.Base *= new Vector4(color.R, color.G, color.B, 1);
                if (frustum.Touches(bounds))
                    Instances.Add(Camera, gpu, item);
                if (sunFrustum is { } sun && sun.Touches(bounds))
                    Instances.Add(Sunlight, gpu, item);
            }
        }
    }

    private static void Add(
        Renderer renderer, Mesh mesh, int slot, Transform transform, int firstBone, bool isSeen, bool isInSun, bool isGiant, float distance,
        float pixelScale, float share = 1)
    {
        if (mesh.Count == 0)
            return;
        var material = renderer.GetMaterial(slot);
        var item = Instance.At(transform.WorldMatrix, material, renderer, firstBone, pixelScale);
        var gpu = GpuMesh.Of(mesh);
        if (material.Surface != Surface.Thing && role == CameraRole.World)
        {
            if (isSeen && material.Surface == Surface.Ground)
                Instances.Add(Ground, gpu, item, land: material.Land);
            else if (isSeen)
            {
                flows.Add((gpu, Instances.Add(item)));
                if (IsHeroAboveOrBelow(renderer))
                    waterAtHero = MathF.Max(waterAtHero, item.Y.W);
            }
            if (isInSun && material.Surface == Surface.Ground)
                Instances.Add(Sunlight, gpu, item);
            return;
        }
        if (material.Blend != Blend.Opaque || item.Base.W < 0.995f)
        {
            if (isSeen)
                transparent.Add((distance, gpu, material.Blend == Blend.Additive ? Blend.Additive : Blend.Alpha, Instances.Add(item)));
            return;
        }
        if (isSeen && share < 1)
            faded.Add((distance, gpu, Instances.Add(item with { Base = item.Base with { W = share } }), isGiant));
        else if (isSeen)
            Instances.Add(Camera, gpu, item, isGiant);
        if (isSeen && CameraRig.HeroAhead > 0 && role == CameraRole.World && CameraRig.Fighter.OrNull() is { } fighter && transform.IsChildOf(fighter))
            AddHero(gpu, item with { Edge = item.Edge with { W = CrowdDepth * CameraRig.HeroAhead } });
        if (isInSun)
            Instances.Add(Sunlight, gpu, item, isGiant);
    }

    private static bool IsHeroAboveOrBelow(Renderer water)
    {
        if (CameraRig.Fighter.OrNull()?.Position is not { } feet)
            return false;
        var bounds = water.Bounds;
        var offset = Vector3.Abs(feet - bounds.Center);
        return offset.X < bounds.Extents.X && offset.Z < bounds.Extents.Z;
    }

    private static void AddHero(GpuMesh mesh, in Instance item)
    {
        Instances.Add(Hero, mesh, item);
        if (CameraRig.HeroMarked > 0 && item.Ink.X >= 0)
            for (int i = 0; i < heroRims.Length; i++)
            {
                var (color, width) = heroRims[i];
                Instances.Add(HeroRims + i, mesh, item with { Ink = new(color, item.Ink.W * float.Lerp(1, width, CameraRig.HeroMarked)) });
            }
    }

    private static void Draw(Pass pass, int seenBy, bool outlinedOnly = false, bool bodiesOnly = false)
    {
        var batches = Instances.Seen(seenBy);
        ShaderProgram? used = null;
        // Draw actors first, because pixels behind them then don't have to be computed.
        for (int kind = 0; kind < (bodiesOnly ? 1 : 3); kind++)
        {
            var (program, part) = kind switch { 0 => (pass.Skinned, MeshPart.All), 1 => (pass.Rigid, MeshPart.Solid), _ => (pass.Foliage, MeshPart.Foliage) };
            for (int i = 0; i < batches.Count; i++)
            {
                var batch = batches[i];
                if (batch.Mesh.IsSkinned != (kind == 0) || outlinedOnly && !batch.HasOutline || part == MeshPart.Foliage && !batch.Mesh.HasFoliage)
                    continue;
                var fitting = !batch.IsOfGiants ? program : kind == 0 ? pass.OpenSkinned : pass.For(part, isOpen: true);
                if (fitting != used)
                    (used = fitting).Use();
                Draw(batch.Mesh, batch.First, batch.Count, part);
            }
        }
    }

    private static void Draw(GpuMesh mesh, int first, int count, MeshPart part = MeshPart.All)
    {
        Watcher?.Invoke(mesh, first, count, part);
        int triangles = mesh.Draw(Instances.Buffer, first, count, part);
        if (triangles > 0)
            Load = (Load.Calls + 1, Load.Triangles + triangles * count);
    }

    /// <summary>Draws the merged scenery.</summary>
    /// <param name="withShadows">Whether to draw the squares whose objects cast shadows, or the others, which can contain grass.</param>
    private static void DrawScenery(Pass pass, in Frustum frustum, bool withShadows = true, bool withFoliage = true)
    {
        ShaderProgram? used = null;
        for (var part = MeshPart.Solid; part <= (withFoliage ? MeshPart.Foliage : MeshPart.Solid); part++)
            foreach (var cell in scenery.Cells)
                if (cell.Mesh is not null && cell.CastsShadow == withShadows && (part == MeshPart.Solid || cell.Mesh.HasFoliage)
                    && frustum.Touches(cell.Bounds))
                {
                    var program = pass.For(part, HidesHero(cell.Bounds));
                    if (program != used)
                        (used = program).Use();
                    Draw(cell.Mesh, 0, 1, part);
                }
    }

    private static void DrawObjects(in Frustum frustum)
    {
        RenderState.Set(Blending.None, Sides.Front, Depth.Written);
        SetOpacity(isOpaque: true);
        Draw(lit, Camera);
        if (role != CameraRole.World)
            return;
        DrawScenery(lit, frustum);
        // Blades of grass have only one side, which must also be visible from behind.
        RenderState.Set(Blending.None, Sides.Both, Depth.Written);
        DrawScenery(lit, frustum, withShadows: false);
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

    private static void DrawOutlines(in Frustum frustum, in Matrix4x4 view, Vector2 targetSize)
    {
        RenderState.Set(Blending.None, Sides.Back, Depth.Written);
        foreach (var program in outline.All)
        {
            program.Use();
            SetAir(program);
            SetWindow(program);
            program.Set("viewProjection", view);
            program.Set("screen", targetSize);
            SetBones(outline, program);
        }
        SetWaterline(float.MinValue);
        Draw(outline, Camera, outlinedOnly: true);
        if (role == CameraRole.World && Quality.Level > 0)
            DrawScenery(outline, frustum, withFoliage: false);
    }

    /// <summary>Sets the height below which outlines are hidden by water.</summary>
    private static void SetWaterline(float height)
    {
        foreach (var program in outline.All)
        {
            program.Use();
            program.Set("waterline", height);
        }
    }

    /// <summary>
    /// Passes the bones to a shader and returns true if it is one for actors. Call this for every shader of the pass, while it is in use.
    /// </summary>
    private static bool SetBones(Pass pass, ShaderProgram program)
    {
        if (program != pass.Skinned && program != pass.OpenSkinned)
            return false;
        program.SetTexture("boneRows", 2, Instances.BoneTexture);
        return true;
    }

    private static void DrawSky(GameCamera camera)
    {
        RenderState.Set(Blending.None, Sides.Both, Depth.Written);
        var look = Look;
        float half = MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        sky.Use();
        sky.Set("forward", camera.Transform.Forward);
        sky.Set("right", camera.Transform.Right * (half * camera.Aspect));
        sky.Set("up", camera.Transform.Up * half);
        sky.Set("toSun", ToSun(camera));
        sky.Set("sunLight", SunLight / 1.6f);
        sky.Set("top", look.SkyTop);
        sky.Set("bottom", look.SkyBottom);
        sky.Set("haze", Atmosphere.Haze);
        sky.Set("clouds", look.Clouds);
        sky.Set("stars", look.Stars);
        sky.Set("time", (float)(Time.Now % 100000));
        Rlgl.EnableVertexArray(emptyArray);
        Rlgl.DrawVertexArray(0, 3);
    }

    private static void BeginEffects(GameCamera camera, in Matrix4x4 view, Vector2 targetSize)
    {
        effects.Use();
        effects.Set("viewProjection", view);
        SetAir(effects);
        effects.Set("screen", targetSize);
        EffectBatch.Begin(camera.Transform);
        UseEffects();
    }

    /// <summary>Prepares the graphics card for the <see cref="EffectBatch"/>.</summary>
    /// <param name="positionOfHero">See <see cref="PositionOfHero"/>. Effects become transparent there.</param>
    private static void UseEffects(Vector4 positionOfHero = default)
    {
        RenderState.Set(Blending.Premultiplied, Sides.Both, Depth.Tested);
        effects.Use();
        effects.Set("heroPlace", positionOfHero);
    }

    private static void DrawTransparent()
    {
        if (transparent.Count == 0)
            return;
        SetOpacity(isOpaque: false);
        Blend? used = null;
        foreach (var (_, mesh, blend, index) in transparent)
        {
            if (blend != used)
                RenderState.Set(blend == Blend.Additive ? Blending.Additive : Blending.Transparent, Sides.Front, Depth.Tested);
            used = blend;
            (mesh.IsSkinned ? lit.Skinned : lit.Rigid).Use();
            Draw(mesh, index, 1);
        }
    }

    /// <summary>Draws the effects above the ground, except for warnings. Returns whether there are many.</summary>
    private static bool DrawEffectsInAir(Vector4 positionOfHero)
    {
        UseEffects(positionOfHero);
        int before = EffectBatch.Drawn;
        EffectPainter.DrawInAir(role);
        EffectBatch.Flush();
        return EffectBatch.Drawn - before >= ManyEffects;
    }

    /// <summary>Draws danger zones, which must stay visible in front of the hero.</summary>
    private static void DrawWarnings(in Frustum frustum)
    {
        UseEffects();
        EffectPainter.DrawWarnings(role, frustum);
        EffectBatch.Flush();
    }

    private static void DrawOutlinesOfActors()
    {
        RenderState.Set(Blending.None, Sides.Back, Depth.Tested);
        // The outlines must not be drawn over water that covers the actors.
        SetWaterline(FlowHeight());
        Draw(outline, Camera, outlinedOnly: true, bodiesOnly: true);
    }

    /// <summary>Draws a fighting hero in front of all effects except warnings, so that his own abilities never hide him.</summary>
    private static void DrawHero()
    {
        if (Instances.Seen(Hero).Count == 0)
            return;
        // Leave the depth unchanged at first. Otherwise, the rims of his limbs would cover his body.
        RenderState.Set(Blending.None, Sides.Back, Depth.Tested);
        SetWaterline(waterAtHero);
        for (int i = 0; i < heroRims.Length; i++)
            Draw(outline, HeroRims + i, outlinedOnly: true);
        RenderState.Set(Blending.None, Sides.Front, Depth.Written);
        SetOpacity(isOpaque: true);
        Draw(lit, Hero);
        RenderState.Set(Blending.None, Sides.Back, Depth.Written);
        Draw(outline, Hero, outlinedOnly: true);
        // Now store the depth of the rims, so that danger zones on the ground don't cover them.
        RenderState.Set(Blending.None, Sides.Back, Depth.OnlyWritten);
        Draw(outline, HeroRims, outlinedOnly: true);
    }

    /// <summary>Minimum number of quads in the air for drawing the outlines of actors again, on top of the effects.</summary>
    private const int ManyEffects = 150;

    /// <summary>
    /// Returns the hero's position on the screen (from -1 to 1), half his height there, and his distance. Returns zeros if there is no hero,
    /// if he is behind the camera, or if the camera is orthographic.
    /// </summary>
    private static Vector4 PositionOfHero(GameCamera camera, in Matrix4x4 view)
    {
        const float halfHeight = 1.05f, bodyRadius = 0.35f;
        if (hero is not { } feet || camera.IsOrthographic)
            return default;
        var at = Vector4.Transform(new Vector4(feet + new Vector3(0, halfHeight, 0), 1), view);
        return at.W <= 0.1f ? default : new(at.X / at.W, at.Y / at.W, halfHeight / (at.W * MathF.Tan(camera.FieldOfView * MathF.PI / 360)), at.W - bodyRadius);
    }

    private static void LoadShaders()
    {
        isLoaded = true;
        ParticlePictures.Prepare();
        GroundPictures.Prepare();
        const string painted = "PAINTED", foliage = "FOLIAGE", skinned = "SKINNED", window = "WINDOW";
        lit = new(Lit(painted), Lit(skinned), Lit(painted, foliage), Lit(painted, window), Lit(skinned, window), Lit(painted, foliage, window));
        ShaderProgram rigidDepth = Depth(), skinnedDepth = Depth(skinned), line = Line(), openLine = Line(window);
        depth = new(rigidDepth, skinnedDepth, rigidDepth, rigidDepth, skinnedDepth, rigidDepth);
        outline = new(line, Line(skinned), line, openLine, Line(skinned, window), openLine);
        sky = new("FullScreen.vert", "Sky.frag");
        effects = new("Effect.vert", "Effect.frag");
        emptyArray = Rlgl.LoadVertexArray();
        Scene.Unloaded += static _ =>
        {
            framesOfScene = 0;
            isNewScene = true;
        };
        Scene.Covered += TidyNewScene;

        static ShaderProgram Lit(params string[] features) => new("Lit.vert", "Lit.frag", features);
        static ShaderProgram Depth(params string[] features) => new("Depth.vert", "Depth.frag", features);
        static ShaderProgram Line(params string[] features) => new("Outline.vert", "Outline.frag", features);
    }
}
