// Brushstrokes on the surfaces of objects, and the edges of leaves.

flat in float paint;
in vec3 there;
in vec4 settled;
in float facing;
uniform sampler2D paints;
uniform sampler2D strokes;
uniform float time;
uniform vec3 cameraRight;
uniform vec3 cameraUp;
#ifdef HOLE
#include "Hole.glsl"
#endif

vec3 strokesOnIt()
{
#ifdef HOLE
    if (isOpen(there)) discard;
#endif
#ifdef FOLIAGE
    // The leaves are aligned to the screen, not to the surface of the treetop. At the treetop's edges, only single leaves are left.
    float leaf = texture(paints, vec2(dot(there, cameraRight), dot(there, cameraUp)) * 0.383).a;
    if (facing < 0.62 * (1.0 - smoothstep(0.15, 0.6, leaf))) discard;
    return vec3(1.0 + 1.1 * (leaf - 0.5));
#else
    if (paint > 5.5)
    {
        vec4 fine = texture(strokes, there.xz / 8.0), broad = texture(strokes, there.zx / 31.0);
        vec3 worn = vec3(1.0 + 0.5 * (fine.g - 0.5) + 0.9 * (broad.a - 0.5));
        worn = mix(worn, settled.rgb * (1.0 + 0.5 * (fine.b - 0.5)), 0.42 * smoothstep(0.5, 0.64, broad.a + 0.3 * (fine.a - 0.5)));
        // Compute the shadows of clouds per pixel, because the vertices are too far apart for them.
        return worn * mix(0.72, 1.06, smoothstep(0.36, 0.6, textureLod(strokes, there.xz / 120.0 + time * 0.0035, 3.0).a));
    }
    if (paint < 0.5 || paint > 3.5) return vec3(1.0);
    vec3 across = dFdx(there), up = dFdy(there), flatly = abs(cross(across, up));
    vec2 flatPosition = flatly.y > max(flatly.x, flatly.z) ? there.xz : flatly.x > flatly.z ? there.zy : there.xy;
    vec4 stroke = texture(paints, flatPosition / 3.0);
    if (paint > 2.5) return vec3(1.0 + 0.5 * (stroke.b - 0.5));
    if (paint > 1.5) return vec3(1.0 + 0.8 * (stroke.g - 0.5));
    vec3 stone = vec3(1.0 + 1.3 * (stroke.r - 0.5));
    return mix(stone, settled.rgb * (1.0 + 0.9 * (stroke.b - 0.5)), smoothstep(0.3, 0.55, settled.a + 0.9 * (stroke.b - 0.5)));
#endif
}
