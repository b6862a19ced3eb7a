#version 330

// Draws water, ice floes, lava and mist. The color depends on the depth, and there is foam at the edge.

in vec3 at;
flat in float speed;

#include "ToneMapping.glsl"
#include "Haze.glsl"
#include "Tones.glsl"
#include "Noise.glsl"

uniform sampler2D heights;
uniform sampler2D cells;
uniform vec3 toSun;
uniform vec3 sunLight;
uniform vec3 skyLight;
uniform vec3 eye;
uniform float time;
uniform float landHeight;
out vec4 result;

void main()
{
    vec2 landUv = onLand(at), q = upright(at);
    vec4 deep = tone(Deep, landUv), middle = tone(Middle, landUv), shallow = tone(Shallow, landUv), foam = tone(Foam, landUv), glint = tone(Glint, landUv);
    float drift = time * speed;
    vec4 slow = texture(strokes, q / 23.0 + vec2(0.011, 0.004) * drift), other = texture(strokes, q.yx / 17.0 - vec2(0.016, 0.007) * drift);
    // Outside the map, the water is deep.
    vec2 beyond = max(abs(landUv - 0.5) - 0.5, 0.0);
#ifdef TILES
    // Blocks have no slopes. Those of higher floors don't count, because there is space under them.
    float bed = texelFetch(heights, ivec2(clamp(landUv, 0.0, 0.9999) * vec2(textureSize(heights, 0))), 0).r + landHeight;
    bed -= 100.0 * step(at.y + 4.2, bed);
#else
    float bed = texture(heights, landUv).r + landHeight;
#endif
    float over = at.y - bed + dot(beyond, vec2(400.0)), wobble = (slow.a - 0.5) * 0.32, depth = over + wobble;
    vec3 color = mix(mix(shallow.rgb, middle.rgb, smoothstep(0.0, 0.6, depth)), deep.rgb, smoothstep(0.6, 1.6, depth + 0.9 * (other.a - 0.5)));
    float opacity = mix(shallow.a, 0.96, smoothstep(0.0, 0.7, depth));

    // Light strokes where two moving patterns overlap.
    float strokeA = texture(strokes, vec2(q.x / 13.0, q.y / 4.2) + vec2(0.012, 0.03) * drift).a,
        strokeB = texture(strokes, vec2(q.x / 10.0, q.y / 3.4) + vec2(-0.015, 0.018) * drift).a;
    float light = smoothstep(0.03, 0.075, min(strokeA, strokeB) - 0.485) * smoothstep(0.1, 0.7, depth);
    color = mix(color, glint.rgb, light * glint.a);
#ifdef CRUST
    // Drifting plates: cells of two sizes, separated by rivers where noise removes the plates.
    vec4 crust = tone(Crust, landUv), plate = texture(cells, at.xz / 31.0 + vec2(0.0016, 0.001) * drift + 0.03 * (other.aa - 0.5)),
        small = texture(cells, at.xz / 13.0 + vec2(0.0016, 0.001) * drift * 2.4);
    float rim = min(plate.g, small.g * 0.7 + 0.25 * plate.b) - 0.3 * smoothstep(0.4, 0.62, slow.a),
        floats = smoothstep(0.1, 0.16, rim) * crust.a * smoothstep(0.15, 0.5, depth);
    color = mix(mix(color, foam.rgb, 0.35 * smoothstep(0.0, 0.1, rim) * (1.0 - smoothstep(0.1, 0.16, rim)) * crust.a), crust.rgb
        * (0.8 + 0.5 * plate.r) * (0.85 + 0.3 * slow.g), floats);
    opacity = max(opacity, floats);
#else
    const float floats = 0.0;
#endif

    // The line of foam is equally wide on flat and steep banks. It fades toward the land, because the faces of the terrain cut
    // across the bank.
    float steep = 1.0;
#ifndef TILES
    if (abs(over) < 0.6)
        steep = clamp(2.5 * length(vec2(textureLod(heights, landUv + vec2(landX.x, landZ.x), 0.0).r,
            textureLod(heights, landUv + vec2(landX.y, landZ.y), 0.0).r) + landHeight - bed), 0.05, 1.0);
#endif
    float breath = 0.05 * sin(0.9 * time * min(speed, 1.5) + at.x * 0.35 + at.z * 0.2),
        shore = over / steep + wobble + breath + 0.1 * (texture(strokes, q / 3.0).a - 0.5);
    float first = 1.0 - smoothstep(0.07, 0.11, shore / foam.a),
        second = smoothstep(0.24, 0.27, shore / foam.a) * (1.0 - smoothstep(0.32, 0.36, shore / foam.a))
        * smoothstep(0.5, 0.56, slow.g * 0.4 + other.a * 0.6);
    float white = max(first, 0.55 * second);
    color = mix(color, foam.rgb, white);
    opacity = max(opacity, 0.92 * white);

    vec3 base = pow(color, vec3(2.2));
    float shines = middle.a * (1.0 - floats);
    base *= mix(skyLight + sunLight * max(toSun.y, 0.0) * 0.62 * underClouds(at, time), vec3(1.25), shines);
#ifdef STARS
    vec4 star = tone(Stars, landUv);
    float chance, points = dots(at.xz * 0.7 + drift * 0.01, 0.1, chance);
    base += pow(star.rgb, vec3(2.2)) * star.a * points * step(chance, 0.22) * (0.6 + 0.4 * sin(time * 1.3 + chance * 90.0))
        * smoothstep(0.6, 1.5, depth);
#endif
    // Seen from a low angle, water reflects the sky above the horizon, which has the color of the haze.
    float reflection = 0.3 * pow(1.0 - abs(normalize(eye - at).y), 5.0) * (1.0 - shines);
    result = vec4(toneMapped(mix(base, haze, max(reflection, hazeAt(1.0 / gl_FragCoord.w)))), opacity * smoothstep(-0.08, -0.03, shore / foam.a));
}
