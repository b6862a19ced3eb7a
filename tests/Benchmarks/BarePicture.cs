using System.Numerics;
using Engine;
using Engine.Desktop;
using Raylib_cs;
using static Raylib_cs.Raylib;

namespace Benchmarks;

/// <summary>
/// What the engine's last frame showed, baked into one mesh for each pass and drawn by plain raylib calls:
/// the same triangles, the same light on them, nothing to find out or to send any more.
/// </summary>
internal sealed unsafe class BarePicture
{
    private readonly Raylib_cs.Mesh seen, inSun, outlined;
    private readonly Raylib_cs.Material lit, depth, ink;
    private readonly uint shadowBuffer, shadowMap;
    private readonly Matrix4x4 view, sunView;
    private readonly GameCamera camera;

    public BarePicture(GameCamera camera)
    {
        this.camera = camera;
        (view, sunView) = (camera.View * camera.Projection, WorldRenderer.SunView(camera));
        seen = Bake(new(view), everything: true);
        inSun = Bake(new(sunView), everything: true);
        outlined = Bake(new(view), everything: false);
        lit = Shaded(Plain(WorldShaders.LitVertex(false)), WorldShaders.LitFragment);
        depth = Shaded(Plain(WorldShaders.DepthVertex(false)), WorldShaders.DepthFragment);
        ink = Shaded(Plain(WorldShaders.OutlineVertex(false)), WorldShaders.OutlineFragment);
        shadowBuffer = Rlgl.LoadFramebuffer();
        shadowMap = Rlgl.LoadTextureDepth(WorldRenderer.ShadowPixels, WorldRenderer.ShadowPixels, false);
        Rlgl.EnableFramebuffer(shadowBuffer);
        Rlgl.FramebufferAttach(shadowBuffer, shadowMap, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        Rlgl.DisableFramebuffer();
        SetUp();
    }

    public int Triangles => seen.TriangleCount + inSun.TriangleCount + outlined.TriangleCount;

    public int Calls => 3;

    public void Draw()
    {
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        Rlgl.EnableFramebuffer(shadowBuffer);
        Rlgl.Viewport(0, 0, WorldRenderer.ShadowPixels, WorldRenderer.ShadowPixels);
        Rlgl.ClearScreenBuffers();
        Rlgl.DisableBackfaceCulling();
        DrawMesh(inSun, depth, Matrix4x4.Identity);
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, GetRenderWidth(), GetRenderHeight());
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(0);
        Rlgl.ActiveTextureSlot(10);
        Rlgl.EnableTexture(shadowMap);
        DrawMesh(seen, lit, Matrix4x4.Identity);
        Rlgl.SetCullFace(1);
        DrawMesh(outlined, ink, Matrix4x4.Identity);
        Rlgl.DisableDepthTest();
        Rlgl.EnableColorBlend();
    }

    /// <summary>The engine's shader without instances: raylib has its corners at other places, and everything stands in the world already.</summary>
    private static string Plain(string code) => code
        .Replace("layout(location = 1) in vec3 normal;", "layout(location = 2) in vec3 normal;")
        .Replace("layout(location = 2) in vec3 outline;", "layout(location = 4) in vec4 tangent;\n#define outline tangent.xyz")
        .Replace("layout(location = 4) in vec4 bone;", "const vec4 bone = vec4(0.0);")
        .Replace("layout(location = 5) in vec4 worldX;", "const vec4 worldX = vec4(1, 0, 0, 0);")
        .Replace("layout(location = 6) in vec4 worldY;", "const vec4 worldY = vec4(0, 1, 0, 0);")
        .Replace("layout(location = 7) in vec4 worldZ;", "const vec4 worldZ = vec4(0, 0, 1, 0);")
        .Replace("layout(location = 8) in vec4 baseColor;", "const vec4 baseColor = vec4(1.0);")
        .Replace("layout(location = 9) in vec4 dim;", "const vec4 dim = vec4(1, 1, 1, 0.35);")
        .Replace("layout(location = 10) in vec4 emission;", "const vec4 emission = vec4(0.0);")
        .Replace("layout(location = 11) in vec4 ink;", "const vec4 ink = vec4(0.09, 0.07, 0.12, 1.6);")
        .Replace("layout(location = 12) in vec4 extra;", "const vec4 extra = vec4(0, 1, 1, 0);")
        .Replace("layout(location = 13) in vec4 cover;", "const vec4 cover = vec4(0.0);")
        .Replace("layout(location = 14) in vec4 edgeLight;", "const vec4 edgeLight = vec4(0.0);");

    private static Raylib_cs.Material Shaded(string vertex, string fragment)
    {
        var material = LoadMaterialDefault();
        material.Shader = LoadShaderFromMemory(vertex, fragment);
        return material;
    }

    private void SetUp()
    {
        foreach (var material in new[] { lit, depth, ink })
            SetShaderValueMatrix(material.Shader, GetShaderLocation(material.Shader, "viewProjection"), Matrix4x4.Transpose(material.Shader.Id == depth.Shader.Id ? sunView : view));
        SetShaderValueMatrix(lit.Shader, GetShaderLocation(lit.Shader, "sunView"), Matrix4x4.Transpose(sunView));
        Set(lit, "eye", camera.Transform.Position);
        Set(lit, "toSun", Sun.DirectionToSun);
        Set(lit, "sunLight", WorldRenderer.SunLight);
        Set(lit, "skyLight", new(0.20f, 0.27f, 0.42f));
        Set(lit, "groundLight", new(0.10f, 0.08f, 0.10f));
        Set(lit, "rimLight", new(0.5f, 0.7f, 1));
        foreach (var material in new[] { lit, ink })
        {
            Set(material, "hazeReach", new(28, 95, 0));
            Set(material, "haze", new(0.38f, 0.55f, 0.7f));
        }
        SetShaderValue(lit.Shader, GetShaderLocation(lit.Shader, "shadows"), 1f, ShaderUniformDataType.Float);
        SetShaderValue(lit.Shader, GetShaderLocation(lit.Shader, "shadowRoom"), 1f, ShaderUniformDataType.Float);
        SetShaderValue(lit.Shader, GetShaderLocation(lit.Shader, "shadowMap"), 10, ShaderUniformDataType.Int);
        SetShaderValue(ink.Shader, GetShaderLocation(ink.Shader, "screen"), Engine.Screen.Size, ShaderUniformDataType.Vec2);

        static void Set(Raylib_cs.Material material, string name, Vector3 value) =>
            SetShaderValue(material.Shader, GetShaderLocation(material.Shader, name), value, ShaderUniformDataType.Vec3);
    }

    /// <summary>All that lies in a view, as the engine finds it: land by squares, the rest by itself.</summary>
    private static Raylib_cs.Mesh Bake(ViewCone cone, bool everything)
    {
        var corners = new List<(Vector3 Position, Vector3 Normal, Vector3 Outline, Engine.Color Color)>();
        if (everything)
            foreach (var cell in WorldRenderer.Scenery.Cells)
                if (cell.Mesh is not null && cone.Touches(cell.Bounds))
                    foreach (var member in cell.Members)
                        Add(member.Mesh!, member.Transform.WorldMatrix, null, Engine.Color.White);
        foreach (var renderer in Renderer.Active)
            if (renderer is SkinnedRenderer { Skeleton: { } skeleton } skinned && cone.Touches(renderer.Bounds))
                foreach (var surface in skinned.Surfaces)
                    if (everything || skinned.GetMaterial(surface.Slot).Outline > 0)
                        Add(surface.Mesh, skeleton.Transform.WorldMatrix, skeleton.SkinMatrices, surface.Color);
        var mesh = new Raylib_cs.Mesh(corners.Count, corners.Count / 3);
        mesh.AllocVertices();
        mesh.AllocNormals();
        mesh.AllocColors();
        mesh.AllocTangents();
        Span<Vector3> positions = mesh.VerticesAs<Vector3>(), normals = mesh.NormalsAs<Vector3>();
        var colors = mesh.ColorsAs<Raylib_cs.Color>();
        var tangents = mesh.TangentsAs<Vector4>();
        for (int i = 0; i < corners.Count; i++)
        {
            var (position, normal, outline, color) = corners[i];
            (positions[i], normals[i], tangents[i]) = (position, normal, new(outline, 0));
            colors[i] = new((byte)Math.Clamp(color.R * 255, 0, 255), (byte)Math.Clamp(color.G * 255, 0, 255), (byte)Math.Clamp(color.B * 255, 0, 255), (byte)255);
        }
        UploadMesh(ref mesh, false);
        return mesh;

        void Add(Engine.Mesh source, Matrix4x4 world, Matrix4x4[]? bones, Engine.Color tint)
        {
            for (int i = 0; i < source.Positions.Length; i++)
            {
                var place = bones is null ? world : bones[source.Bones![i]] * world;
                corners.Add((Vector3.Transform(source.Positions[i], place), Vector3.TransformNormal(source.Normals[i], place).Unit(),
                    Vector3.TransformNormal(source.SmoothNormals[i], place), source.Colors[i] * tint));
            }
        }
    }
}
