using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>Draws the 3D scene as the engine describes it. Reads only.</summary>
public static unsafe class WorldRenderer
{
    private const int ShadowPixels = 2048;

    /// <summary>Half the width of the land around the focus that has shadows.</summary>
    private const float ShadowReach = 26;

    private static bool isLoaded;
    private static ShaderProgram lit = null!, depth = null!, outline = null!, sky = null!, effects = null!;
    private static uint shadowBuffer, shadowMap, nothing;
    private static readonly StaticScenery scenery = new();
    private static readonly List<Renderer> visible = [];
    private static readonly List<(float Distance, Renderer Renderer)> clear = [];
    private static readonly Vector4[] bones = new Vector4[WorldShaders.MostBones * 3];
    private static readonly Vector4[] lamps = new Vector4[WorldShaders.MostLamps], lampLights = new Vector4[WorldShaders.MostLamps];

    /// <summary>Draw calls and triangles of the last frame, shadows included.</summary>
    public static (int Calls, int Triangles) Load { get; private set; }

    /// <summary>Draws what a camera sees into the present target, whose size is given in pixels.</summary>
    public static void Draw(GameCamera camera, Vector2 targetSize, bool withSky = true)
    {
        if (!isLoaded)
            LoadShaders();
        Load = default;
        GpuMesh.Sweep();
        Rlgl.DrawRenderBatchActive();
        scenery.Refresh(Renderer.Active);

        var view = camera.View * camera.Projection;
        var sun = Sun.DirectionToSun;
        bool hasShadows = withSky && Quality.Shadows && (Sun.Current?.Shadows ?? true);
        var sunView = SunView(camera, sun);
        if (hasShadows)
            DrawShadows(sunView, targetSize);
        Collect(camera, view);

        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        // The world is mirrored on its way to the screen, and with it the turn of all triangles.
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(0);
        if (withSky)
            DrawSky(camera, sun);

        lit.Use();
        SetAir(lit, camera);
        SetLight(sun, hasShadows, sunView, view, camera);
        DrawScenery(lit, new ViewCone(view), coloured: true);
        foreach (var renderer in visible)
            Draw(renderer, Blend.Opaque);
        DrawOutlines(camera, view, targetSize);

        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        effects.Use();
        effects.Set("viewProjection", view);
        effects.Set("eye", camera.Transform.Position);
        effects.Set("hazeReach", HazeReach);
        EffectBatch.Begin(camera.Transform);
        EffectPainter.DrawGround();
        EffectBatch.Flush();
        DrawClear(view);
        effects.Use();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        EffectPainter.DrawInAir();
        EffectBatch.Flush();

        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.EnableDepthMask();
        Rlgl.DisableDepthTest();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.SetCullFace(1);
        Rlgl.EnableBackfaceCulling();
    }

    private static Vector2 HazeReach => SceneLook.Current is { Fog: true } look ? new(look.FogStart, look.FogEnd) : new(1e6f, 2e6f);

    private static void Collect(GameCamera camera, Matrix4x4 view)
    {
        visible.Clear();
        clear.Clear();
        var cone = new ViewCone(view);
        foreach (var renderer in Renderer.Active)
        {
            bool isSeen = camera.Sees.Has(renderer.Object.Layer) && cone.Touches(renderer.Bounds);
            Lifecycle.SetVisible(renderer, isSeen);
            if (!isSeen || renderer is MeshRenderer { IsStatic: true } && renderer.Material.Blend == Blend.Opaque)
                continue;
            visible.Add(renderer);
            for (int slot = 0; slot < renderer.SlotCount; slot++)
                if (renderer.GetMaterial(slot).Blend != Blend.Opaque)
                {
                    clear.Add((Vector3.DistanceSquared(renderer.Bounds.Center, camera.Transform.Position), renderer));
                    break;
                }
        }
        clear.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
    }

    // One thing.

    private static void Draw(Renderer renderer, Blend blend)
    {
        switch (renderer)
        {
            case MeshRenderer { Mesh: { } mesh }:
                if (renderer.Material.Blend != blend)
                    return;
                SetBones(lit, renderer.Transform);
                SetMaterial(renderer.Material, renderer);
                Draw(mesh);
                break;
            case SkinnedRenderer { Skeleton: { } skeleton } skinned:
                bool isPlaced = false;
                for (int i = 0; i < skinned.Surfaces.Count; i++)
                {
                    var material = skinned.GetMaterial(i);
                    if (material.Blend != blend)
                        continue;
                    if (!isPlaced)
                        SetBones(lit, skeleton);
                    isPlaced = true;
                    SetMaterial(material, renderer);
                    Draw(skinned.Surfaces[i].Mesh);
                }
                break;
        }
    }

    private static void Draw(Mesh mesh) => Draw(GpuMesh.Of(mesh));

    private static void Draw(GpuMesh mesh)
    {
        mesh.Draw();
        Load = (Load.Calls + 1, Load.Triangles + mesh.Triangles);
    }

    private static void DrawScenery(ShaderProgram shader, ViewCone cone, bool coloured)
    {
        Matrix4x4 resting = Matrix4x4.Identity;
        SetBone(0, resting);
        shader.Set("bones", bones.AsSpan(0, 3));
        foreach (var cell in scenery.Cells)
        {
            if (cell.Mesh is null || !cone.Touches(cell.Bounds))
                continue;
            if (coloured)
                SetMaterial(cell.Material, null);
            Draw(cell.Mesh);
        }
    }

    private static void DrawClear(Matrix4x4 view)
    {
        if (clear.Count == 0)
            return;
        lit.Use();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        foreach (var (_, renderer) in clear)
            Draw(renderer, Blend.Alpha);
        Rlgl.SetBlendMode(BlendMode.Additive);
        foreach (var (_, renderer) in clear)
            Draw(renderer, Blend.Additive);
    }

    private static void DrawOutlines(GameCamera camera, Matrix4x4 view, Vector2 targetSize)
    {
        const float drawnFor = 960;
        outline.Use();
        SetAir(outline, camera);
        outline.Set("viewProjection", view);
        outline.Set("screen", targetSize);
        Rlgl.SetCullFace(1);
        foreach (var renderer in visible)
        {
            int slots = renderer.SlotCount;
            bool isPlaced = false;
            for (int i = 0; i < slots; i++)
            {
                var material = renderer.GetMaterial(i);
                if (material.Outline <= 0 || material.Blend != Blend.Opaque)
                    continue;
                var mesh = renderer is SkinnedRenderer skinned ? skinned.Surfaces[i].Mesh : (renderer as MeshRenderer)?.Mesh;
                if (mesh is null)
                    continue;
                if (!isPlaced)
                {
                    isPlaced = true;
                    if (renderer is SkinnedRenderer { Skeleton: { } skeleton })
                        SetBones(outline, skeleton);
                    else
                        SetBones(outline, renderer.Transform);
                }
                outline.Set("width", material.Outline * targetSize.Y / drawnFor);
                outline.Set("ink", material.OutlineColor);
                Draw(mesh);
            }
        }
        Rlgl.SetCullFace(0);
    }

    private static void DrawSky(GameCamera camera, Vector3 sun)
    {
        var look = SceneLook.Current;
        sky.Use();
        float half = MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        sky.Set("forward", camera.Transform.Forward);
        sky.Set("right", camera.Transform.Right * (half * camera.Aspect));
        sky.Set("up", camera.Transform.Up * half);
        sky.Set("toSun", sun);
        sky.Set("top", look?.SkyTop ?? new(0.36f, 0.56f, 0.80f));
        sky.Set("bottom", look?.SkyBottom ?? new(0.70f, 0.80f, 0.86f));
        Rlgl.DisableDepthTest();
        Rlgl.DisableBackfaceCulling();
        Rlgl.EnableVertexArray(nothing);
        Rlgl.DrawVertexArray(0, 3);
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthTest();
    }

    // Settings of the shaders.

    private static void SetMaterial(Material material, Renderer? renderer)
    {
        lit.Set("baseColor", material.BaseColor * (renderer?.Tint ?? Color.White));
        lit.Set("cover", renderer?.Cover ?? Color.Clear);
        lit.Set("edgeLight", renderer?.EdgeLight ?? Color.Clear);
        lit.Set("emission", material.Emission);
        lit.Set("lit", material.IsUnlit ? 0f : 1f);
    }

    private static void SetAir(ShaderProgram shader, GameCamera camera)
    {
        var haze = SceneLook.Current?.FogColor ?? new(0.62f, 0.74f, 0.84f);
        shader.Set("eye", camera.Transform.Position);
        shader.Set("haze", new Vector4(haze.R * haze.R, haze.G * haze.G, haze.B * haze.B, 1));
        shader.Set("hazeReach", HazeReach);
    }

    private static void SetLight(Vector3 toSun, bool hasShadows, Matrix4x4 sunView, Matrix4x4 view, GameCamera camera)
    {
        var look = SceneLook.Current;
        var sun = Sun.Current;
        var sunColor = (sun?.Color ?? new(1.5f, 1.22f, 0.88f)) * (sun?.Intensity ?? 1.15f);
        lit.Set("viewProjection", view);
        lit.Set("toSun", toSun);
        lit.Set("sunLight", Of(sunColor));
        lit.Set("skyLight", Of(look?.AmbientSky ?? new(0.20f, 0.27f, 0.42f)));
        lit.Set("groundLight", Of(look?.AmbientGround ?? new(0.10f, 0.08f, 0.10f)));
        lit.Set("rim", 0.16f);
        lit.Set("shadows", hasShadows ? 1f : 0f);
        lit.Set("sunView", sunView);
        lit.SetTexture("shadowMap", 1, shadowMap);
        SetLamps(camera.Transform.Position + camera.Transform.Forward * camera.Focus);

        static Vector3 Of(Color color) => new(color.R, color.G, color.B);
    }

    private static void SetLamps(Vector3 focus)
    {
        Array.Clear(lamps);
        Array.Clear(lampLights);
        int count = 0;
        foreach (var lamp in PointLight.Active)
        {
            var at = lamp.Transform.Position;
            float distance = Vector3.DistanceSquared(at, focus);
            // The farthest of the chosen ones makes place for a nearer one.
            int place = count < WorldShaders.MostLamps ? count++ : -1;
            if (place < 0)
            {
                for (int i = 0; i < count; i++)
                    if (Vector3.DistanceSquared(new(lamps[i].X, lamps[i].Y, lamps[i].Z), focus) > distance)
                        place = i;
                if (place < 0)
                    continue;
            }
            lamps[place] = new(at, lamp.Range);
            lampLights[place] = new Vector4(lamp.Color.R, lamp.Color.G, lamp.Color.B, 1) * lamp.Intensity;
        }
        lit.Set("lamps", lamps);
        lit.Set("lampLights", lampLights);
    }

    private static void SetBones(ShaderProgram shader, Transform transform)
    {
        SetBone(0, transform.WorldMatrix);
        shader.Set("bones", bones.AsSpan(0, 3));
    }

    private static void SetBones(ShaderProgram shader, Skeleton skeleton)
    {
        var world = skeleton.Transform.WorldMatrix;
        int count = Math.Min(skeleton.SkinMatrices.Length, WorldShaders.MostBones);
        for (int i = 0; i < count; i++)
            SetBone(i, skeleton.SkinMatrices[i] * world);
        shader.Set("bones", bones.AsSpan(0, count * 3));
    }

    private static void SetBone(int index, in Matrix4x4 m)
    {
        bones[index * 3] = new(m.M11, m.M21, m.M31, m.M41);
        bones[index * 3 + 1] = new(m.M12, m.M22, m.M32, m.M42);
        bones[index * 3 + 2] = new(m.M13, m.M23, m.M33, m.M43);
    }

    // Shadows.

    private static Matrix4x4 SunView(GameCamera camera, Vector3 toSun)
    {
        const float height = 60;
        var focus = camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        var turn = Rotations.Look(-toSun);
        Vector3 right = Vector3.Transform(Vector3.UnitX, turn), up = Vector3.Transform(Vector3.UnitY, turn);
        // Whole steps of the map's pixels, or edges would shimmer while the camera moves.
        const float step = 2 * ShadowReach / ShadowPixels;
        float x = MathF.Round(Vector3.Dot(focus, right) / step) * step, y = MathF.Round(Vector3.Dot(focus, up) / step) * step;
        var eye = right * x + up * y + toSun * (Vector3.Dot(focus, toSun) + height);
        return Views.Look(eye, right, up, -toSun) * Views.Orthographic(ShadowReach, ShadowReach, 1, height * 2);
    }

    private static void DrawShadows(Matrix4x4 sunView, Vector2 targetSize)
    {
        uint target = Rlgl.GetActiveFramebuffer();
        Rlgl.EnableFramebuffer(shadowBuffer);
        Rlgl.Viewport(0, 0, ShadowPixels, ShadowPixels);
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        Rlgl.ClearScreenBuffers();
        Rlgl.DisableBackfaceCulling();
        depth.Use();
        depth.Set("viewProjection", sunView);
        var cone = new ViewCone(sunView);
        DrawScenery(depth, cone, coloured: false);
        foreach (var renderer in Renderer.Active)
        {
            if (!renderer.CastsShadow || renderer is MeshRenderer { IsStatic: true } || !cone.Touches(renderer.Bounds))
                continue;
            if (renderer is SkinnedRenderer { Skeleton: { } skeleton } skinned)
            {
                SetBones(depth, skeleton);
                for (int i = 0; i < skinned.Surfaces.Count; i++)
                    if (skinned.GetMaterial(i).Blend == Blend.Opaque)
                        Draw(skinned.Surfaces[i].Mesh);
            }
            else if (renderer is MeshRenderer { Mesh: { } mesh } && renderer.Material.Blend == Blend.Opaque)
            {
                SetBones(depth, renderer.Transform);
                Draw(mesh);
            }
        }
        if (target == 0)
            Rlgl.DisableFramebuffer();
        else
            Rlgl.EnableFramebuffer(target);
        Rlgl.Viewport(0, 0, (int)targetSize.X, (int)targetSize.Y);
    }

    private static void LoadShaders()
    {
        isLoaded = true;
        lit = new(WorldShaders.LitVertex, WorldShaders.LitFragment);
        depth = new(WorldShaders.DepthVertex, WorldShaders.DepthFragment);
        outline = new(WorldShaders.OutlineVertex, WorldShaders.OutlineFragment);
        sky = new(WorldShaders.SkyVertex, WorldShaders.SkyFragment);
        effects = new(WorldShaders.EffectVertex, WorldShaders.EffectFragment);
        nothing = Rlgl.LoadVertexArray();
        shadowBuffer = Rlgl.LoadFramebuffer();
        shadowMap = Rlgl.LoadTextureDepth(ShadowPixels, ShadowPixels, false);
        Rlgl.EnableFramebuffer(shadowBuffer);
        Rlgl.FramebufferAttach(shadowBuffer, shadowMap, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        if (!Rlgl.FramebufferComplete(shadowBuffer))
            Log.Warning("The graphics driver offers no shadow map; the world is drawn without shadows.");
        Rlgl.DisableFramebuffer();
    }
}
