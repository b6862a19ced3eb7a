namespace Engine.Desktop;

/// <summary>
/// Additional shader code for objects on the terrain: brushstrokes on their surfaces, colors of the ground around them, and a hole that
/// shows the hero behind them.
/// </summary>
internal static class ThingShaders
{
    /// <summary>
    /// Grass is gray in its model and gets the color of the meadow. Stone gets some color from the rock of the land, and its top is covered
    /// like the ground around it, for example with sand or snow.
    /// </summary>
    public const string Vertex = """
        flat out float paint; out vec3 there; out vec4 settled; out float facing;
        vec3 onTheLand(vec3 own, vec3 at, vec3 n, vec3 away)
        {
            paint = bone.z;
            there = at;
            facing = dot(n, away);
            settled = vec4(0.0);
            if (bone.z < 0.5) return own;
            vec2 place = onLand(at);
            if (bone.z > 5.5)
            {
                settled = vec4(pow(mix(tone(Warm, place).rgb, tone(Drift, place).rgb, 0.4) / max(own, 0.05), vec3(2.2)), 1.0);
                return own;
            }
            if (bone.z > 4.5)
            {
                vec2 q = upright(at);
                float blotch = blotches(textureLod(strokes, q / 8.0, 3.0), textureLod(strokes, crosswise(q), 1.0));
                vec4 mark = textureLod(marks, place, 0.0);
                return own * 2.0 * mix(meadow(place, blotch, mark.b), tone(Drift, place).rgb, 0.8 * smoothstep(0.48, 0.53, mark.g));
            }
            if (bone.z < 1.5)
            {
                float bright = dot(own, vec3(0.3, 0.55, 0.15));
                vec4 woods = tone(Woods, place);
                own = mix(own, tone(RockLight, place).rgb * bright / 0.62, 0.55);
                vec3 lying = mix(tone(Warm, place).rgb, tone(Drift, place).rgb, step(0.46, textureLod(marks, place, 0.0).g));
                settled = vec4(pow(lying / max(own, 0.05), vec3(2.2)), woods.a * smoothstep(0.45, 0.9, n.y));
            }
            return own;
        }
        """;

    public const string Opening = """
        uniform vec3 eye; uniform vec3 hero; uniform float openWidth; uniform float heroLift;
        // "hero" is the position of his feet. It is far below the world if there is no hero.
        bool isOpen(vec3 at)
        {
            vec3 way = hero + vec3(0.0, 0.9, 0.0) - eye;
            float far = length(way), ahead = dot(at - eye, way) / far;
            // A tall object right in front of the camera would fill the screen, so it gets a wider hole.
            float wide = openWidth + 3.5 * (1.0 - smoothstep(8.0, 10.5, ahead));
            vec3 aside = at - eye - way * (ahead / far);
            float beside = length(aside),
                opening = (1.0 - smoothstep(1.15, 1.6, beside / wide)) * smoothstep(0.7, 1.1, at.y - hero.y) * smoothstep(0.6, 1.2, far - ahead);
            if (opening <= 0.0) return false;
        #ifdef BONES
            // Actors must stay visible, too. They get a hole only right in front of the hero, up to his saddle, and are partly transparent
            // around it.
            vec3 above = vec3(0.0, 1.0, 0.0) - way * (way.y / (far * far));
            aside -= above * clamp(dot(aside, above) / dot(above, above), 0.0, heroLift);
            opening = min(opening, 0.5 + 0.5 * (1.0 - smoothstep(0.7, 1.0, length(aside))));
        #endif
            const float dots[16] = float[](0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);
            ivec2 pixel = ivec2(gl_FragCoord.xy) & 3;
            return opening * 17.0 > dots[pixel.y * 4 + pixel.x] + 1.0;
        }
        """;

    public const string Fragment = $$"""
        flat in float paint; in vec3 there; in vec4 settled; in float facing;
        uniform sampler2D paints; uniform sampler2D strokes; uniform float time; uniform vec3 cameraRight; uniform vec3 cameraUp;
        #ifdef WINDOW
        {{Opening}}
        #endif
        vec3 strokesOnIt()
        {
        #ifdef WINDOW
            if (isOpen(there)) discard;
        #endif
        #ifdef LEAVES
            // The leaves are aligned to the screen, not to the surface of the treetop. At the treetop's edges, only single leaves are left.
            float leaf = texture(paints, vec2(dot(there, cameraRight), dot(there, cameraUp)) * 0.383).a;
            if (facing < 0.62 * (1.0 - smoothstep(0.15, 0.6, leaf))) discard;
            return vec3(1.0 + 1.1 * (leaf - 0.5));
        #else
            if (paint > 5.5)
            {
                vec4 fine = texture(strokes, there.xz / 8.0), broad = texture(strokes, there.zx / 31.0);
                vec3 floor = vec3(1.0 + 0.5 * (fine.g - 0.5) + 0.9 * (broad.a - 0.5));
                floor = mix(floor, settled.rgb * (1.0 + 0.5 * (fine.b - 0.5)), 0.42 * smoothstep(0.5, 0.64, broad.a + 0.3 * (fine.a - 0.5)));
                // Compute the shadows of clouds per pixel, because the vertices are too far apart for them.
                return floor * mix(0.72, 1.06, smoothstep(0.36, 0.6, textureLod(strokes, there.xz / 120.0 + time * 0.0035, 3.0).a));
            }
            if (paint < 0.5 || paint > 3.5) return vec3(1.0);
            vec3 across = dFdx(there), up = dFdy(there), flatly = abs(cross(across, up));
            vec2 place = flatly.y > max(flatly.x, flatly.z) ? there.xz : flatly.x > flatly.z ? there.zy : there.xy;
            vec4 stroke = texture(paints, place / 3.0);
            if (paint > 2.5) return vec3(1.0 + 0.5 * (stroke.b - 0.5));
            if (paint > 1.5) return vec3(1.0 + 0.8 * (stroke.g - 0.5));
            vec3 stone = vec3(1.0 + 1.3 * (stroke.r - 0.5));
            return mix(stone, settled.rgb * (1.0 + 0.9 * (stroke.b - 0.5)), smoothstep(0.3, 0.55, settled.a + 0.9 * (stroke.b - 0.5)));
        #endif
        }
        """;
}
