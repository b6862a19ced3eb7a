#version 330

// Moves the vertices of objects and actors, and computes their light. Faces are flat and small, so light per vertex is enough. Only shadows are looked
// up per pixel.
//
// PAINTED: objects with brushstrokes on their surfaces, which also take on colors of the land.
// FOLIAGE: painted objects whose edge is cut into individual leaves.
// SKINNED: actors.
// HOLE: objects that can hide the hero, and get a hole in front of him.

#include "Instance.glsl"
#include "Lamps.glsl"
#include "ShadowVertex.glsl"

uniform vec3 eye;
uniform vec3 sunLight;
uniform vec3 skyLight;
uniform vec3 groundLight;
uniform vec3 rimLight;
#ifdef SKINNED
uniform float time;
#endif

// Color without sunlight, with its opacity.
out vec4 shaded;
// Color that the sunlight adds where there is no shadow.
out vec3 direct;
out vec3 inShadow;
// How much the surface glows.
out float shine;
out float height;

#ifdef PAINTED
#define REGIONS
#include "Tones.glsl"
#include "PaintedVertex.glsl"
#elif defined(HOLE)
out vec3 there;
#endif

void main()
{
    prepare();
    vec3 at = toWorld(vec4(position, 1.0));
    vec3 n = normalize(toWorld(vec4(normal, 0.0)));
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
    inShadow = shadowPosition(at, n);
    height = at.y;
#if defined(HOLE) && !defined(PAINTED)
    there = at;
#endif
    gl_Position = onScreen(at, edgeLight.w);
}
