namespace Engine.Desktop;

/// <summary>The shaders of the 3D scene.</summary>
internal static class WorldShaders
{
    /// <summary>Bones a model can have.</summary>
    public const int MostBones = 80;

    public const int MostLamps = 4;

    /// <summary>Turns a vertex of the mesh into a place of the world; rigid things have one bone, their own matrix.</summary>
    private const string Placing = """
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normal;
        layout(location = 2) in vec3 outline;
        layout(location = 3) in vec4 color;
        layout(location = 4) in vec4 bone;
        uniform vec4 bones[240];
        uniform mat4 viewProjection;
        vec3 placed(vec4 p) { int b = int(bone.x + 0.5) * 3; return vec3(dot(p, bones[b]), dot(p, bones[b + 1]), dot(p, bones[b + 2])); }
        """;

    public static readonly string LitVertex = $$"""
        #version 330
        {{Placing}}
        uniform mat4 sunView;
        out vec3 at; out vec3 facing; out vec4 tint; out vec3 inShadow; out float glow;
        void main()
        {
            at = placed(vec4(position, 1.0));
            facing = placed(vec4(normal, 0.0));
            tint = color;
            glow = bone.y / 64.0;
            inShadow = (sunView * vec4(at, 1.0)).xyz * 0.5 + 0.5;
            gl_Position = viewProjection * vec4(at, 1.0);
        }
        """;

    /// <summary>Haze and film curve, shared with effects so that everything stands in the same air.</summary>
    private const string Air = """
        uniform vec3 eye;
        uniform vec4 haze;
        uniform vec2 hazeReach;
        vec3 shown(vec3 light, float distance)
        {
            float thick = clamp((distance - hazeReach.x) / (hazeReach.y - hazeReach.x), 0.0, 1.0);
            light = mix(light, haze.rgb, thick * thick * (3.0 - 2.0 * thick) * haze.a);
            light = light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14);
            return pow(max(light, 0.0), vec3(1.0 / 2.2));
        }
        """;

    public static readonly string LitFragment = $$"""
        #version 330
        in vec3 at; in vec3 facing; in vec4 tint; in vec3 inShadow; in float glow;
        {{Air}}
        uniform vec3 toSun; uniform vec3 sunLight; uniform vec3 skyLight; uniform vec3 groundLight;
        uniform vec4 baseColor; uniform vec4 cover; uniform vec4 edgeLight; uniform vec4 emission; uniform float lit; uniform float shadows; uniform float rim;
        uniform sampler2D shadowMap;
        uniform vec4 lamps[{{MostLamps}}]; uniform vec4 lampLights[{{MostLamps}}];
        out vec4 result;
        float sunlit(vec3 n)
        {
            if (shadows < 0.5 || inShadow.z > 1.0 || any(lessThan(inShadow.xy, vec2(0.0))) || any(greaterThan(inShadow.xy, vec2(1.0)))) return 1.0;
            float bias = max(0.0022 * (1.0 - dot(n, toSun)), 0.0007);
            vec2 texel = 1.0 / vec2(textureSize(shadowMap, 0));
            float sum = 0.0;
            for (int x = -1; x <= 1; x++)
                for (int y = -1; y <= 1; y++)
                    sum += inShadow.z - bias > texture(shadowMap, inShadow.xy + vec2(x, y) * texel).r ? 0.0 : 1.0;
            vec2 edge = smoothstep(0.0, 0.08, inShadow.xy) * smoothstep(0.0, 0.08, 1.0 - inShadow.xy);
            return mix(1.0, sum / 9.0, edge.x * edge.y);
        }
        void main()
        {
            vec3 n = normalize(facing);
            vec3 base = mix(pow(max(tint.rgb * baseColor.rgb, 0.0), vec3(2.2)), cover.rgb * cover.rgb, cover.a);
            vec3 away = eye - at;
            float distance = length(away);
            vec3 light = base;
            if (lit > 0.5)
            {
                vec3 around = mix(groundLight, skyLight, n.y * 0.5 + 0.5);
                light = base * (around + sunLight * max(dot(n, toSun), 0.0) * sunlit(n));
                for (int i = 0; i < {{MostLamps}}; i++)
                {
                    vec3 to = lamps[i].xyz - at;
                    float near = max(1.0 - length(to) / max(lamps[i].w, 0.001), 0.0);
                    light += base * lampLights[i].rgb * near * near * (0.35 + 0.65 * max(dot(n, normalize(to)), 0.0));
                }
                light += rim * pow(1.0 - max(dot(n, away / distance), 0.0), 3.0) * vec3(0.5, 0.7, 1.0);
            }
            float edge = 1.0 - max(dot(n, away / distance), 0.0);
            light += emission.rgb * emission.a + base * (glow + cover.a) + edgeLight.rgb * edgeLight.a * edge * edge;
            result = vec4(shown(light, distance), tint.a * baseColor.a);
        }
        """;

    public static readonly string DepthVertex = $$"""
        #version 330
        {{Placing}}
        void main() { gl_Position = viewProjection * vec4(placed(vec4(position, 1.0)), 1.0); }
        """;

    public const string DepthFragment = """
        #version 330
        void main() { }
        """;

    /// <summary>The same mesh inside out, pushed along its smoothed normals by some pixels.</summary>
    public static readonly string OutlineVertex = $$"""
        #version 330
        {{Placing}}
        uniform vec3 eye; uniform float width; uniform vec2 screen;
        out float distance;
        void main()
        {
            vec3 at = placed(vec4(position, 1.0));
            vec4 clip = viewProjection * vec4(at, 1.0);
            vec4 way = viewProjection * vec4(placed(vec4(outline, 0.0)), 0.0);
            vec2 push = way.xy * screen;
            float size = length(push);
            if (size > 0.0001) clip.xy += push / size * width * 2.0 / screen * clip.w;
            distance = length(eye - at);
            gl_Position = clip;
        }
        """;

    public static readonly string OutlineFragment = $$"""
        #version 330
        in float distance;
        {{Air}}
        uniform vec4 ink;
        out vec4 result;
        void main() { result = vec4(shown(pow(ink.rgb, vec3(2.2)), distance), ink.a); }
        """;

    public const string SkyVertex = """
        #version 330
        const vec2 corners[3] = vec2[](vec2(-1.0, -1.0), vec2(3.0, -1.0), vec2(-1.0, 3.0));
        out vec2 at;
        void main() { at = corners[gl_VertexID]; gl_Position = vec4(at, 0.99999, 1.0); }
        """;

    public const string SkyFragment = """
        #version 330
        in vec2 at;
        uniform vec3 forward; uniform vec3 right; uniform vec3 up; uniform vec3 toSun;
        uniform vec4 top; uniform vec4 bottom;
        out vec4 result;
        void main()
        {
            vec3 way = normalize(forward + right * at.x + up * at.y);
            vec3 color = mix(bottom.rgb, top.rgb, smoothstep(0.0, 0.55, way.y));
            float glow = max(dot(way, toSun), 0.0);
            color += vec3(1.0, 0.85, 0.6) * (pow(glow, 600.0) * 0.8 + pow(glow, 10.0) * 0.12);
            result = vec4(color, 1.0);
        }
        """;

    public const string EffectVertex = """
        #version 330
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 texturePlace;
        layout(location = 2) in vec4 color;
        uniform mat4 viewProjection;
        out vec3 at; out vec2 uv; out vec4 tint;
        void main() { at = position; uv = texturePlace; tint = color; gl_Position = viewProjection * vec4(position, 1.0); }
        """;

    /// <summary>Colours are multiplied with their opacity already; one without opacity adds light.</summary>
    public const string EffectFragment = """
        #version 330
        in vec3 at; in vec2 uv; in vec4 tint;
        uniform sampler2D picture;
        uniform vec3 eye; uniform vec2 hazeReach;
        out vec4 result;
        void main()
        {
            float seen = 1.0 - clamp((length(eye - at) - hazeReach.x) / (hazeReach.y - hazeReach.x), 0.0, 1.0);
            result = texture(picture, uv) * tint * seen;
        }
        """;
}
