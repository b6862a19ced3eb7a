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

        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        Rlgl.EnableBackfaceCulling();
        // The picture is mirrored on its way to the screen, which also reverses the direction of all triangles.
        Rlgl.SetCullFace(0);
        SetLight(camera, view, sunView, hasShadows);
        Draw(lit, Camera);
        if (isWorld)
        {
            DrawScenery(lit, frustum, shadowsOnly: false);
            DrawGround();
        }
        DrawOutlines(frustum, view, targetSize);
        if (isWorld)
            DrawSky(camera);
        if (isWorld)
            DrawFlows();
        DrawSeeThrough(camera, view, hasShadows, targetSize);
        DrawFaded();

        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.EnableDepthMask();
        Rlgl.DisableDepthTest();
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.SetCullFace(1);
        Rlgl.EnableBackfaceCulling();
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

    private static void DrawScenery(Pass pass, in Frustum frustum, bool shadowsOnly, bool withFoliage = true)
    {
        ShaderProgram? used = null;
        for (var part = MeshPart.Solid; part <= (withFoliage ? MeshPart.Foliage : MeshPart.Solid); part++)
            foreach (var cell in scenery.Cells)
                if (cell.Mesh is not null && (cell.CastsShadow || !shadowsOnly) && (part == MeshPart.Solid || cell.Mesh.HasFoliage)
                    && frustum.Touches(cell.Bounds))
                {
                    var program = pass.For(part, HidesHero(cell.Bounds));
                    if (program != used)
                        (used = program).Use();
                    // Squares without shadows can contain grass. Its blades have only one side, which must also be visible from behind.
                    if (!cell.CastsShadow)
                        Rlgl.DisableBackfaceCulling();
                    Draw(cell.Mesh, 0, 1, part);
                    if (!cell.CastsShadow)
                        Rlgl.EnableBackfaceCulling();
                }
    }

    private static void DrawOutlines(in Frustum frustum, in Matrix4x4 view, Vector2 targetSize)
    {
        foreach (var program in outline.All)
        {
            program.Use();
            SetAir(program);
            SetWindow(program);
            program.Set("viewProjection", view);
            program.Set("screen", targetSize);
            program.Set("waterline", float.MinValue);
            SetBones(outline, program);
        }
        Rlgl.SetCullFace(1);
        Draw(outline, Camera, outlinedOnly: true);
        if (role == CameraRole.World && Quality.Level > 0)
            DrawScenery(outline, frustum, shadowsOnly: true, withFoliage: false);
        Rlgl.SetCullFace(0);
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
        Rlgl.DisableBackfaceCulling();
        Rlgl.EnableVertexArray(emptyArray);
        Rlgl.DrawVertexArray(0, 3);
        Rlgl.EnableBackfaceCulling();
    }

    private static void DrawSeeThrough(GameCamera camera, in Matrix4x4 view, bool hasShadows, Vector2 targetSize)
    {
        Rlgl.EnableColorBlend();
        UseEffectBlend();
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        effects.Use();
        effects.Set("viewProjection", view);
        SetAir(effects);
        effects.Set("screen", targetSize);
        effects.Set("heroPlace", Vector4.Zero);
        EffectBatch.Begin(camera.Transform);
        var frustum = new Frustum(view);
        EffectPainter.DrawGround(role, frustum, withShadowDiscs: !hasShadows && role == CameraRole.World);
        EffectBatch.Flush();
        if (transparent.Count > 0)
        {
            Rlgl.EnableBackfaceCulling();
            foreach (var program in lit.All)
            {
                program.Use();
                program.Set("opaque", 0f);
            }
            foreach (var (_, mesh, blend, index) in transparent)
            {
                // Set the blending before using the shader, because changing it deactivates the shader.
                UseBlend(SourceAlpha, blend == Blend.Additive ? One : OneMinusSourceAlpha);
                (mesh.IsSkinned ? lit.Skinned : lit.Rigid).Use();
                Draw(mesh, index, 1);
            }
            Rlgl.DisableBackfaceCulling();
            UseEffectBlend();
            effects.Use();
        }
        if (role == CameraRole.World)
            effects.Set("heroPlace", PositionOfHero(camera, view));
        int before = EffectBatch.Drawn;
        EffectPainter.DrawInAir(role);
        EffectBatch.Flush();
        bool areMany = EffectBatch.Drawn - before >= ManyEffects;
        DrawHero();
        // Danger zones must stay visible in front of the hero. Other effects become transparent there.
        effects.Set("heroPlace", Vector4.Zero);
        EffectPainter.DrawWarnings(role, frustum);
        EffectBatch.Flush();
        if (!areMany)
            return;
        // Draw the outlines of actors again, so that the actors stay recognizable among many effects.
        Rlgl.DisableColorBlend();
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(1);
        // The outlines must not be drawn over water that covers the actors.
        foreach (var program in outline.All)
        {
            program.Use();
            program.Set("waterline", FlowHeight());
        }
        Draw(outline, Camera, outlinedOnly: true, bodiesOnly: true);
    }

    /// <summary>Draws a fighting hero in front of all effects except warnings, so that his own abilities never hide him.</summary>
    private static void DrawHero()
    {
        if (Instances.Seen(Hero).Count == 0)
            return;
        Rlgl.DisableColorBlend();
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(1);
        foreach (var program in outline.All)
        {
            program.Use();
            program.Set("waterline", waterAtHero);
        }
        // Leave the depth unchanged at first. Otherwise, the rims of his limbs would cover his body.
        for (int i = 0; i < heroRims.Length; i++)
            Draw(outline, HeroRims + i, outlinedOnly: true);
        Rlgl.EnableDepthMask();
        Rlgl.SetCullFace(0);
        foreach (var program in (ReadOnlySpan<ShaderProgram>)[lit.Rigid, lit.Skinned])
        {
            program.Use();
            program.Set("opaque", 1f);
        }
        Draw(lit, Hero);
        Rlgl.SetCullFace(1);
        Draw(outline, Hero, outlinedOnly: true);
        // Now store the depth of the rims, so that danger zones on the ground don't cover them.
        Rlgl.ColorMask(false, false, false, false);
        Draw(outline, HeroRims, outlinedOnly: true);
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.SetCullFace(0);
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        Rlgl.EnableColorBlend();
        UseEffectBlend();
        effects.Use();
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

    private const int Zero = 0, One = 1, SourceAlpha = 0x0302, OneMinusSourceAlpha = 0x0303;

    /// <summary>Sets the blending for colors that are already multiplied by their opacity.</summary>
    private static void UseEffectBlend() => UseBlend(One, OneMinusSourceAlpha);

    /// <summary>
    /// Sets the blending. The opacity of the render target says how much a pixel glows (see <see cref="PostProcessing"/>), and is reduced
    /// by whatever is in front of it.
    /// </summary>
    private static void UseBlend(int source, int target)
    {
        const int add = 0x8006;
        Rlgl.SetBlendFactorsSeparate(source, target, Zero, OneMinusSourceAlpha, add, add);
        // Switch to another blend mode first. Otherwise the new factors have no effect.
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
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
