namespace Engine.Desktop;

/// <summary>Shaders of the 3D scene. Faces are flat and small, so the light is computed per vertex. Only shadows are looked up per pixel.</summary>
internal static class WorldShaders
{
    public const int MaxLamps = 6;

    /// <summary>Attributes of a vertex, and of the instance that is drawn (see <see cref="Instance"/>).</summary>
    public const string Placing = """
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normal;
        layout(location = 2) in vec3 outline;
        layout(location = 3) in vec4 color;
        // Bone, brightness above white, kind of brushstrokes, strength of the wind.
        layout(location = 4) in vec4 bone;
        layout(location = 5) in vec4 worldX;
        layout(location = 6) in vec4 worldY;
        layout(location = 7) in vec4 worldZ;
        layout(location = 8) in vec4 baseColor;
        layout(location = 9) in vec4 dim;
        layout(location = 10) in vec4 emission;
        layout(location = 11) in vec4 ink;
        layout(location = 12) in vec4 extra;
        layout(location = 13) in vec4 cover;
        layout(location = 14) in vec4 edgeLight;
        uniform mat4 viewProjection; uniform vec3 hero;
        // Draws the hero in front of actors that crowd around him. His feet stay where they are. The distance must grow evenly with the height. Otherwise
        // clothes would show through those above them.
        vec4 onScreen(vec3 at, float ahead)
        {
            vec4 clip = viewProjection * vec4(at, 1.0);
            float nearer = clamp(ahead * (at.y - hero.y), 0.0, 0.6 * max(clip.w, 0.0));
            clip.z += (clip.z - clip.w) * nearer / max(clip.w - nearer, 0.1);
            return clip;
        }
        #ifdef BONES
        uniform sampler2D boneRows;
        vec4 boneX, boneY, boneZ;
        void prepare()
        {
            int b = int(bone.x + extra.x + 0.5);
            ivec2 at = ivec2(b % 512 * 3, b / 512);
            boneX = texelFetch(boneRows, at, 0);
            boneY = texelFetch(boneRows, at + ivec2(1, 0), 0);
            boneZ = texelFetch(boneRows, at + ivec2(2, 0), 0);
        }
        vec3 placed(vec4 p)
        {
            p.xyz = vec3(dot(p, boneX), dot(p, boneY), dot(p, boneZ));
            return vec3(dot(p, worldX), dot(p, worldY), dot(p, worldZ));
        }
        #else
        uniform float time;
        void prepare() { }
        vec3 placed(vec4 p)
        {
            vec3 at = vec3(dot(p, worldX), dot(p, worldY), dot(p, worldZ));
            float wind = p.w * bone.w / 255.0 * 0.07;
            at.xz += wind * vec2(sin(1.7 * time + 0.5 * at.x + 0.3 * at.z), 0.6 * sin(1.3 * time + 0.4 * at.z));
            return at;
        }
        #endif
        """;

    /// <summary>Functions for the haze, which depends on the distance, and for the color into which low objects fade.</summary>
    public const string Haze = """
        uniform vec3 hazeReach; uniform vec3 haze; uniform vec3 below; uniform vec2 belowReach;
        float hazeAt(float ahead)
        {
            if (hazeReach.z > 0.0) return 1.0 - exp(-hazeReach.z * ahead * hazeReach.z * ahead);
            float thick = clamp((ahead - hazeReach.x) / (hazeReach.y - hazeReach.x), 0.0, 1.0);
            return thick * thick * (3.0 - 2.0 * thick);
        }
        vec3 sunken(vec3 light, float height)
        {
            return belowReach.y > 0.0 ? mix(light, below, smoothstep(0.0, 1.0, (belowReach.x - height) / belowReach.y)) : light;
        }
        """;

    /// <summary>Tone mapping: converts light to colors on the screen.</summary>
    public const string Film = """
        vec3 film(vec3 light)
        {
            light = light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14);
            return pow(clamp(light, 0.0, 1.0), vec3(1.0 / 2.2));
        }
        """;

    public static readonly string Lamps = $$"""
        uniform int lampCount; uniform vec4 lamps[{{MaxLamps}}]; uniform vec4 lampLights[{{MaxLamps}}];
        vec3 lampsAt(vec3 at, vec3 n)
        {
            vec3 sum = vec3(0.0);
            for (int i = 0; i < lampCount; i++)
            {
                vec3 to = lamps[i].xyz - at;
                float far = length(to), near = max(1.0 - far / lamps[i].w, 0.0);
                sum += lampLights[i].rgb * near * near * (0.35 + 0.65 * max(dot(n, to / max(far, 0.001)), 0.0));
            }
            return sum;
        }
        """;

    /// <summary>Function that converts a position in the world to one on the shadow map.</summary>
    public const string InShadow = """
        uniform mat4 sunView; uniform vec3 toSun; uniform float shadowRoom;
        vec3 shadowPlace(vec3 at, vec3 n)
        {
            vec3 place = (sunView * vec4(at, 1.0)).xyz * 0.5 + 0.5;
            // Faces that the sun hits at a low angle need a larger offset. Otherwise they would cast shadows on themselves.
            place.z -= max(0.0022 * (1.0 - dot(n, toSun)), 0.0007) * shadowRoom;
            return place;
        }
        """;

    public const string Sunlit = """
        uniform float shadows; uniform sampler2D shadowMap;
        float sunlit(vec3 place)
        {
            vec2 inside = min(place.xy, 1.0 - place.xy);
            float edge = min(inside.x, inside.y);
            if (shadows <= 0.0 || place.z > 1.0 || edge <= 0.0) return 1.0;
            // Average of an area of two by two texels around the pixel. Each texel is weighted by the part of it that is inside the area.
            vec2 size = vec2(textureSize(shadowMap, 0)), at = place.xy * size, part = fract(at);
            ivec2 texel = ivec2(at);
            vec3 across = vec3(1.0 - part.x, 1.0, part.x), along = vec3(1.0 - part.y, 1.0, part.y);
            float sum = 0.0;
            for (int x = 0; x < 3; x++)
                for (int y = 0; y < 3; y++)
                    sum += step(place.z, texelFetch(shadowMap, texel + ivec2(x - 1, y - 1), 0).r) * across[x] * along[y];
            return mix(1.0, sum / 4.0, shadows * smoothstep(0.0, 0.08, edge));
        }
        """;

    /// <summary>Shader option for objects with brushstrokes on their surfaces, which also take on colors of the land.</summary>
    public const string Painted = "#define PAINTED\n#define REGIONS\n";

    /// <summary>Additional shader option for foliage: the edge of a treetop is cut into individual leaves.</summary>
    public const string Foliage = "#define LEAVES\n";

    /// <summary>Shader option for objects that can hide the hero, and get a hole in front of him.</summary>
    public const string Window = "#define WINDOW\n";

    public const string Skinned = "#define BONES\n";

    public static string LitVertex(string features) => $$"""
        #version 330
        {{features}}
        {{Placing}}
        {{Lamps}}
        {{InShadow}}
        uniform vec3 eye;
        uniform vec3 sunLight; uniform vec3 skyLight; uniform vec3 groundLight; uniform vec3 rimLight;
        #ifdef BONES
        uniform float time;
        #endif
        out vec4 shaded; out vec3 direct; out vec3 inShadow; out float shine; out float height;
        #ifdef PAINTED
        {{LandShaders.Tones}}
        {{ThingShaders.Vertex}}
        #elif defined(WINDOW)
        out vec3 there;
        #endif
        void main()
        {
            prepare();
            vec3 at = placed(vec4(position, 1.0));
            vec3 n = normalize(placed(vec4(normal, 0.0)));
            vec3 away = normalize(eye - at);
            vec3 own = mix(vec3(1.0), color.rgb, extra.z) * baseColor.rgb, sun = sunLight;
        #ifdef PAINTED
            own = onTheLand(own, at, n, away);
            if (paint < 5.5) sun *= underClouds(at, time);
        #endif
            vec3 base = pow(max(own, 0.0), vec3(2.2));
            base = mix(base, cover.rgb, cover.a);
            float edge = 1.0 - max(dot(n, away), 0.0);
            vec3 light = base * (bone.y / 64.0 + cover.a) + emission.rgb + edgeLight.rgb * edge * edge;
            direct = vec3(0.0);
            if (extra.y > 0.5)
            {
                light += base * (dim.rgb * mix(groundLight, skyLight, n.y * 0.5 + 0.5) + lampsAt(at, n));
                direct = base * sun * max(dot(n, toSun), 0.0);
                if (extra.w > 0.0)
                    direct += sun * extra.w * pow(max(dot(n, normalize(away + toSun)), 0.0), 40.0);
                light += rimLight * (dim.a * 0.45 * edge * edge * edge * (1.0 - 0.6 * max(n.y, 0.0)) * smoothstep(-0.45, 0.25, n.y));
            }
            else
                light += base;
            if (emission.a > 0.0)
            {
                float flicker = fract(sin(dot(floor(normal * 7.0 + position * 3.0), vec3(12.9, 78.2, 37.7))) * 43758.5453);
                light += vec3(1.3, 0.34, 0.05) * emission.a * (0.25 + 0.75 * pow(0.5 + 0.5 * sin(time * (2.0 + 3.0 * flicker) + flicker * 40.0), 3.0));
            }
            shaded = vec4(light, color.a * baseColor.a);
            shine = clamp(bone.y / 64.0 + cover.a * 0.5 + emission.a * 0.6 + dot(emission.rgb + edgeLight.rgb * edge, vec3(0.3)), 0.0, 1.0);
            inShadow = shadowPlace(at, n);
            height = at.y;
        #if defined(WINDOW) && !defined(PAINTED)
            there = at;
        #endif
            gl_Position = onScreen(at, edgeLight.w);
        }
        """;

    public static string LitFragment(string features) => $$"""
        #version 330
        {{features}}
        in vec4 shaded; in vec3 direct; in vec3 inShadow; in float shine; in float height;
        {{Film}}
        {{Haze}}
        {{Sunlit}}
        #ifdef PAINTED
        {{ThingShaders.Fragment}}
        #elif defined(WINDOW)
        in vec3 there;
        {{ThingShaders.Opening}}
        #endif
        uniform float opaque; uniform float fadedShare;
        out vec4 result;
        void main()
        {
        #if defined(WINDOW) && !defined(PAINTED)
            if (isOpen(there)) discard;
        #endif
            vec3 light = shaded.rgb + (direct.r + direct.g > 0.001 ? direct * sunlit(inShadow) : vec3(0.0));
        #ifdef PAINTED
            light *= strokesOnIt();
        #endif
            float ahead = 1.0 / gl_FragCoord.w, thick = hazeAt(ahead);
            // Right in front of the camera, faded objects disappear completely. Otherwise they would tint most of the screen.
            float opacity = mix((shaded.a - fadedShare) / (1.0 - fadedShare), shaded.a, smoothstep(3.0, 9.0, ahead));
            // Opaque objects store in the opacity how much they glow.
            result = vec4(film(mix(sunken(light, height), haze, thick)), opaque > 0.5 ? shine * (1.0 - thick) : opacity);
        }
        """;

    public static string DepthVertex(string features) => $$"""
        #version 330
        {{features}}
        {{Placing}}
        void main() { prepare(); gl_Position = viewProjection * vec4(placed(vec4(position, 1.0)), 1.0); }
        """;

    public const string DepthFragment = """
        #version 330
        void main() { }
        """;

    /// <summary>
    /// Draws outlines: the same mesh inside out, enlarged by a few pixels along its smoothed normals. A negative color stands for a darker
    /// shade of the surface.
    /// </summary>
    public static string OutlineVertex(string features) => $$"""
        #version 330
        {{features}}
        {{Placing}}
        {{Haze}}
        {{Film}}
        uniform vec2 screen; uniform float waterline;
        flat out vec3 line; out float dry;
        #ifdef WINDOW
        out vec3 there;
        #endif
        void main()
        {
            prepare();
            vec3 at = placed(vec4(position, 1.0));
            // The hero's bright outline in a crowd is drawn slightly behind his body. Otherwise it would cover him.
            vec4 clip = onScreen(at, edgeLight.w - (edgeLight.w > 0.0 ? 3.0 * max(ink.r, 0.0) : 0.0));
            vec4 way = viewProjection * vec4(placed(vec4(outline, 0.0)), 0.0);
            vec2 push = way.xy * screen;
            float size = length(push);
            // Outlines get thinner in the distance, so that objects keep their shape.
            float width = ink.w * clamp(14.0 / max(clip.w, 0.1), 0.25, 1.3);
            // A thinner outline would break into dashes. It fades to the color of the surface instead.
            float shown = max(width, 1.6);
            if (size > 0.0001) clip.xy += push / size * shown * 2.0 / screen * clip.w;
            // Draw the outline slightly behind the surface. Otherwise dots of it would be visible in shallow joints, such as those of a roof.
            // Models in windows (w is 1) are large, so a smaller distance is enough, and ornaments on armor keep their outlines.
            clip.z = mix(clip.z, clip.w, 0.001 * min(clip.w, 4.0));
            vec3 own = mix(vec3(1.0), color.rgb, extra.z) * baseColor.rgb;
            vec3 drawn = mix(own, ink.r < 0.0 ? own * own * 0.5 + vec3(0.03, 0.02, 0.06) : ink.rgb, width / shown);
            line = film(mix(sunken(pow(drawn, vec3(2.2)), at.y), haze, hazeAt(clip.w)));
            dry = at.y - waterline;
        #ifdef WINDOW
            there = at;
        #endif
            // Objects and vertices without an outline are moved off the screen. These vertices have a direction of 0, which some drivers
            // convert to a small number.
            gl_Position = ink.w > 0.0 && size > 0.0001 && dot(outline, outline) > 0.5 ? clip : vec4(2.0, 2.0, 2.0, 1.0);
        }
        """;

    public static string OutlineFragment(string features) => $$"""
        #version 330
        {{features}}
        flat in vec3 line; in float dry;
        #ifdef WINDOW
        in vec3 there;
        {{ThingShaders.Opening}}
        #endif
        out vec4 result;
        void main()
        {
        #ifdef WINDOW
            // Otherwise the dark outline of an object's back would be visible through the hole in its front.
            vec3 way = there - eye;
            float beyond = length(way) - length(hero + vec3(0.0, 0.9, 0.0) - eye);
            // Holes are wider close to the camera, so test a point closer to the camera, where the front of the object is.
            float away = abs(dot(normalize(cross(dFdx(there), dFdy(there))), normalize(way)));
            if (isOpen(there - normalize(way) * (beyond >= 3.0 ? 0.0 : beyond > -2.4 ? beyond + 2.4 : 5.0 * away))) discard;
        #endif
            if (dry < 0.0) discard;
            result = vec4(line, 0.0);
        }
        """;

    public const string SkyVertex = """
        #version 330
        const vec2 corners[3] = vec2[](vec2(-1.0, -1.0), vec2(3.0, -1.0), vec2(-1.0, 3.0));
        out vec2 at;
        void main() { at = corners[gl_VertexID]; gl_Position = vec4(at, 0.99999, 1.0); }
        """;

    /// <summary>Draws the sky wherever no opaque object has been drawn. Clouds are flat, drifting layers.</summary>
    public static readonly string SkyFragment = $$"""
        #version 330
        in vec2 at;
        {{Film}}
        uniform vec3 forward; uniform vec3 right; uniform vec3 up; uniform vec3 toSun;
        uniform vec4 top; uniform vec4 bottom; uniform vec3 haze; uniform vec3 sunLight;
        uniform float clouds; uniform float stars; uniform float time;
        out vec4 result;
        float speck(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }
        float soft(vec2 p)
        {
            vec2 cell = floor(p), part = fract(p);
            part = part * part * (3.0 - 2.0 * part);
            return mix(mix(speck(cell), speck(cell + vec2(1, 0)), part.x), mix(speck(cell + vec2(0, 1)), speck(cell + vec2(1, 1)), part.x), part.y);
        }
        // Separate round stars that have the same size everywhere on the screen.
        float starsIn(vec2 p, float radius, float share)
        {
            float chance = speck(floor(p));
            vec2 off = fract(p) - 0.5 - 0.4 * (vec2(fract(chance * 57.0), fract(chance * 131.0)) - 0.5);
            float far = length(inverse(mat2(dFdx(p), dFdy(p))) * off) * 480.0 * abs(dFdy(at.y));
            return step(1.0 - share, chance) * (1.0 - smoothstep(radius * 0.35, radius, far));
        }
        void main()
        {
            vec3 way = normalize(forward + right * at.x + up * at.y);
            float height = max(way.y, 0.0);
            vec2 dome = way.xz / (height + 0.4);
            vec3 color = mix(bottom.rgb, top.rgb, smoothstep(0.0, 0.6, height));
            float glow = max(dot(way, toSun), 0.0);
            color += sunLight * (pow(glow, 900.0) * 0.9 + pow(glow, 12.0) * 0.08);
            if (stars > 0.0)
                color += stars * smoothstep(0.0, 0.4, way.y) * (0.7 * starsIn(dome * 31.0, 1.5, 0.14) + starsIn(dome * 13.0 + 5.0, 2.6, 0.12));
            if (clouds > 0.0 && way.y > 0.02)
            {
                vec2 p = way.xz / (way.y + 0.12) * 1.6 + vec2(time * 0.008, 0.0);
                float thick = soft(p) * 0.6 + soft(p * 2.3 + 7.0) * 0.3 + soft(p * 5.1) * 0.1;
                float cover = smoothstep(1.0 - clouds, 1.0 - clouds + 0.08, thick) * smoothstep(0.02, 0.2, way.y);
                color = mix(color, mix(bottom.rgb, vec3(1.0), 0.65) + 0.1 * smoothstep(0.0, 0.3, thick - 1.0 + clouds), cover * 0.75);
            }
            // Near the horizon, the sky has the same haze as the distant land.
            color = mix(color, film(haze), 1.0 - smoothstep(-0.02, 0.1, way.y));
            result = vec4(color, pow(glow, 900.0));
        }
        """;

    public static readonly string EffectVertex = $$"""
        #version 330
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 texturePlace;
        layout(location = 2) in vec4 color;
        uniform mat4 viewProjection;
        {{Haze}}
        out vec2 uv; out vec4 tint;
        void main()
        {
            gl_Position = viewProjection * vec4(position, 1.0);
            uv = texturePlace;
            tint = color * (1.0 - hazeAt(gl_Position.w));
        }
        """;

    /// <summary>Draws visual effects. Their colors are already multiplied by their opacity. Colors with an opacity of 0 add light.</summary>
    public const string EffectFragment = """
        #version 330
        in vec2 uv; in vec4 tint;
        uniform sampler2D picture; uniform vec2 screen;
        // The hero's position on the screen, half his height there, and his distance. Effects in front of him become transparent, unless the distance is 0.
        uniform vec4 heroPlace;
        out vec4 result;
        void main()
        {
            result = texture(picture, uv) * tint;
            if (1.0 / gl_FragCoord.w >= heroPlace.w) return;
            vec2 beside = (gl_FragCoord.xy / screen * 2.0 - 1.0 - heroPlace.xy) * vec2(screen.x / screen.y / 0.72, 1.0) / heroPlace.z;
            result *= mix(0.28, 1.0, smoothstep(0.55, 1.0, length(beside)));
        }
        """;

    /// <summary>Copies only the glowing pixels, to a smaller picture.</summary>
    public const string ShineFragment = """
        #version 330
        in vec2 at;
        uniform sampler2D picture; uniform vec2 texel;
        out vec4 result;
        void main()
        {
            vec2 uv = at * 0.5 + 0.5;
            vec3 sum = vec3(0.0);
            for (int x = -1; x <= 1; x += 2)
                for (int y = -1; y <= 1; y += 2)
                {
                    vec4 c = texture(picture, uv + vec2(x, y) * texel);
                    sum += c.rgb * c.a * smoothstep(0.25, 0.9, max(c.r, max(c.g, c.b)));
                }
            result = vec4(sum / 4.0, 1.0);
        }
        """;

    public const string BlurFragment = """
        #version 330
        in vec2 at;
        uniform sampler2D picture; uniform vec2 texel;
        out vec4 result;
        void main()
        {
            vec2 uv = at * 0.5 + 0.5;
            vec3 sum = texture(picture, uv).rgb * 0.204;
            sum += (texture(picture, uv + texel * 1.41).rgb + texture(picture, uv - texel * 1.41).rgb) * 0.304;
            sum += (texture(picture, uv + texel * 3.3).rgb + texture(picture, uv - texel * 3.3).rgb) * 0.094;
            result = vec4(sum, 1.0);
        }
        """;

    /// <summary>Adds the glow and darkens the edges of the screen.</summary>
    public const string FinishFragment = """
        #version 330
        in vec2 at;
        uniform sampler2D picture;
        out vec4 result;
        void main()
        {
            float rim = smoothstep(0.75, 1.75, dot(at, at)) * 0.09;
            result = vec4(texture(picture, at * 0.5 + 0.5).rgb * 0.9, rim);
        }
        """;

    public const string CopyFragment = """
        #version 330
        in vec2 at;
        uniform sampler2D picture;
        out vec4 result;
        void main() { result = vec4(texture(picture, at * 0.5 + 0.5).rgb, 1.0); }
        """;

    /// <summary>Stretches a picture, and blends along edges where the brightness jumps.</summary>
    public const string StretchFragment = """
        #version 330
        in vec2 at;
        uniform sampler2D picture; uniform vec2 texel;
        out vec4 result;
        float bright(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }
        void main()
        {
            vec2 uv = at * 0.5 + 0.5;
            vec3 middle = texture(picture, uv).rgb;
            float a = bright(texture(picture, uv + vec2(-1, 1) * texel).rgb), b = bright(texture(picture, uv + vec2(1, 1) * texel).rgb);
            float c = bright(texture(picture, uv + vec2(-1, -1) * texel).rgb), d = bright(texture(picture, uv + vec2(1, -1) * texel).rgb);
            float m = bright(middle), low = min(m, min(min(a, b), min(c, d))), high = max(m, max(max(a, b), max(c, d)));
            result = vec4(middle, 1.0);
            if (high - low < 0.06) return;
            // Direction of the edge, at right angles to the change in brightness.
            vec2 way = vec2(c + d - a - b, a + c - b - d);
            way = clamp(way / (min(abs(way.x), abs(way.y)) + 0.03), -6.0, 6.0) * texel;
            vec3 near = 0.5 * (texture(picture, uv - way / 6.0).rgb + texture(picture, uv + way / 6.0).rgb);
            vec3 far = 0.5 * near + 0.25 * (texture(picture, uv - way / 2.0).rgb + texture(picture, uv + way / 2.0).rgb);
            float found = bright(far);
            result.rgb = found < low || found > high ? near : far;
        }
        """;
}
