#version 330

// Draws the sky wherever no opaque object has been drawn. Clouds are flat, drifting layers.

#include "ToneMapping.glsl"

in vec2 at;
// Direction of the view, and the ways from its center to the right and the upper edge of the screen.
uniform vec3 forward;
uniform vec3 right;
uniform vec3 up;
uniform vec3 toSun;
uniform vec4 top;
uniform vec4 bottom;
uniform vec3 haze;
uniform vec3 sunLight;
uniform float clouds;
uniform float stars;
uniform float time;
out vec4 result;

float random(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }

float soft(vec2 p)
{
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    return mix(mix(random(cell), random(cell + vec2(1, 0)), part.x), mix(random(cell + vec2(0, 1)), random(cell + vec2(1, 1)), part.x), part.y);
}

// Separate round stars that have the same size everywhere on the screen.
float starsIn(vec2 p, float radius, float share)
{
    float chance = random(floor(p));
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
    color = mix(color, toneMapped(haze), 1.0 - smoothstep(-0.02, 0.1, way.y));
    result = vec4(color, pow(glow, 900.0));
}
