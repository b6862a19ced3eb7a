// Functions that find a position on the map of the land, and the colors there. The names of colors, such as Rock, are those of the C# type Tone.
//
// REGIONS: the colors depend on the position. Otherwise the whole ground has the colors of one land.

uniform sampler2D strokes;
// Distances from the edges of the earth and of the sand, density of the woods, and shade around objects.
uniform sampler2D marks;
uniform vec3 landX;
uniform vec3 landZ;

// Returns the position on the map, from 0 to 1.
vec2 onLand(vec3 at) { vec3 p = vec3(at.xz, 1.0); return vec2(dot(p, landX), dot(p, landZ)); }

// Rotates a position so that Y points up on the screen. The camera never turns.
vec2 upright(vec3 at) { return vec2(at.x + at.z, at.z - at.x) * 0.7071; }

vec2 crosswise(vec2 upright) { return vec2(upright.y, -upright.x) / 37.0 + 0.3; }

#ifdef REGIONS
uniform sampler2D toneMap;
uniform vec2 toneTexel;

vec4 tone(int number, vec2 landUv)
{
    vec2 inside = clamp(landUv, toneTexel * 0.5, 1.0 - toneTexel * 0.5);
    return textureLod(toneMap, vec2(inside.x, (float(number) + inside.y) / float(Tones)), 0.0) * vec4(1.0, 1.0, 1.0, float(MaxNumber));
}
#else
uniform vec4 tones[Tones];

vec4 tone(int number, vec2 landUv) { return tones[number]; }
#endif

float blotches(vec4 fine, vec4 broad) { return 0.45 * fine.a + 0.55 * broad.a; }

vec3 meadow(vec2 landUv, float blotch, float woods)
{
    return mix(tone(Cool, landUv).rgb, tone(Warm, landUv).rgb, smoothstep(0.2, 0.8, blotch)) * mix(vec3(1.0), tone(Woods, landUv).rgb, woods);
}

// Factor for the light under drifting clouds.
float underClouds(vec3 at, float time) { return mix(0.66, 1.08, smoothstep(0.36, 0.6, textureLod(strokes, at.xz / 120.0 + time * 0.0035, 3.0).a)); }
