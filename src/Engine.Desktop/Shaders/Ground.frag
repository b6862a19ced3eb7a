#version 330

// Draws the ground. Functions whose names start with "with" each add one thing that the ground can consist of. They return the ground unchanged if
// the land doesn't have it.

in vec3 at;
in vec3 normalThere;
in vec3 inShadow;
in vec3 lampLight;
in float seen;

#include "ToneMapping.glsl"
#include "Haze.glsl"
#include "ShadowFragment.glsl"
#include "Tones.glsl"
#include "Noise.glsl"
#ifdef LAID
#include "Slabs.glsl"
#endif
#ifdef TILES
#include "TileFragment.glsl"
#endif

uniform sampler2D heights;
uniform sampler2D paving;
uniform sampler2D cells;
uniform vec3 toSun;
uniform vec3 sunLight;
uniform vec3 skyLight;
uniform vec3 groundLight;
uniform float time;
uniform float waterline;
uniform vec4 calm;
uniform float landHeight;
out vec4 result;

// Normal of the surface, its height (1 is level ground), and the direction uphill.
vec3 n; float level; vec2 uphill;
// Position on the map and on the brushstrokes, and distance below the edge of a cliff.
vec2 landUv; vec2 q; float overhang;
#ifndef TILES
// Position on the small brushstrokes, and binary logarithm of the size of a pixel in the world.
vec2 face; float pixel;
#endif
// Small and large brushstrokes, the patches they form, and how much the strokes are softened in an arena.
vec4 fine; vec4 broad; float blotch; float quiet = 0.0;
// Distance inside the edges of paths and of the second kind of ground, density of trees, and shade around objects on the ground.
float earth; float sand; float woods; float touch;
// Distance inside the worn edges of paths and of paved squares, share of rock, and light that the ground emits.
float onPath; float paved = -2.0; float steep; vec3 glow = vec3(0.0);
#ifdef TILES
// Whether this is the top of a block, and whether the block is a wall that has been lowered to show the hero. Color of the rim, depth
// below the top of the floor, share of the rim, and share of the rim and paths.
bool isTop; bool isCut; vec3 pale; float deep; float rim; float trail;
#endif

void findSlope()
{
#ifdef TILES
    n = normalize(cross(dFdx(at), dFdy(at)));
    n *= sign(dot(n, vec3(0.55, 0.6, -0.55)) + 0.001);
#else
    n = normalize(normalThere);
#endif
    uphill = -n.xz;
    level = n.y;
#ifndef TILES
    // The faces of the terrain are large, so the slope between their corners is read from the heights. Otherwise rock would have
    // the shape of the faces.
    vec3 facet = normalize(cross(dFdx(at), dFdy(at)));
    if (min(level, abs(facet.y)) < 0.97)
    {
        // Three heights are enough for the slope.
        const float reach = 1.7;
        vec2 here = onLand(at), across = vec2(landX.x, landZ.x) * reach, along = vec2(landX.y, landZ.y) * reach * 0.866;
        float right = textureLod(heights, here + across, 0.0).r, front = textureLod(heights, here - 0.5 * across + along, 0.0).r,
            back = textureLod(heights, here - 0.5 * across - along, 0.0).r;
        uphill = vec2((2.0 * right - front - back) / 3.0, (front - back) / 1.732) / reach;
        level = inversesqrt(1.0 + dot(uphill, uphill));
        // A face can reach from level ground at the foot of a cliff to level ground at its top. In between, it is rock.
        float bridged = abs(textureLod(heights, here, 0.0).r + landHeight - at.y);
        float bare = mix(1.0, abs(facet.y), smoothstep(0.4, 1.0, bridged));
        if (bare < level)
        {
            uphill = facet.y < 0.0 ? facet.xz : -facet.xz;
            level = bare;
        }
    }
#endif
}

void findPlace()
{
    q = upright(at);
#ifdef HANGING
    // The ground hangs over the edge, so a cliff has the colors of the ground behind the edge.
    vec2 inward = level < 0.75 ? normalize(uphill) : vec2(0.0);
    landUv = onLand(at + vec3(inward.x, 0.0, inward.y) * 0.35);
#ifdef TILES
    overhang = belowTop;
#else
    overhang = level < 0.75 ? abs(texture(heights, onLand(at + vec3(inward.x, 0.0, inward.y) * 0.8)).r + landHeight - at.y) : 0.0;
#endif
#else
    landUv = onLand(at);
#endif
}

void readMap()
{
    vec4 mark = texture(marks, landUv);
    earth = (mark.r - 0.5) * 4.0;
    sand = (mark.g - 0.5) * 8.0;
    woods = mark.b;
    touch = mark.a;
    broad = texture(strokes, crosswise(q));
#ifdef TILES
    fine = texture(strokes, q / 8.0);
#else
    // Projected from above, the strokes on steep slopes would be stretched into streaks. They are projected from the camera, which never turns, from the
    // opposite direction if the slope faces away from it, or from the side if the slope faces left or right.
    pixel = 0.5 * log2(max(dot(dFdx(at), dFdx(at)), dot(dFdy(at), dFdy(at))));
    if (level < 0.75)
        face = abs(n.x + n.z) <= 1.2 * length(n.xz) ? vec2(q.x, 0.6 * q.y + (n.x > n.z ? 0.8 : -0.8) * at.y) : vec2(q.y, at.y);
    else
        face = q;
    fine = textureLod(strokes, face / 8.0, pixel + 7.0);
#endif
#ifdef CALM
    quiet = calm.w * (1.0 - smoothstep(calm.z * 0.8, calm.z, length(at.xz - calm.xy)));
    fine = mix(fine, vec4(0.5), 0.6 * quiet);
    broad = mix(broad, vec4(0.5), 0.4 * quiet);
#endif
    blotch = blotches(fine, broad);
}

// Grass in tufts or bare ground, litter under trees, and petals.
vec3 grass()
{
    vec4 petal = tone(Speck, landUv), litter = tone(Litter, landUv);
    vec3 ground = meadow(landUv, blotch, woods);
    ground *= 1.0 + tone(Cool, landUv).a * (fine.r - 0.5) * (0.4 + 0.6 * smoothstep(0.38, 0.6, broad.a)) + tone(Warm, landUv).a * (fine.g - 0.5);
    ground = mix(ground, litter.rgb * (0.7 + 0.6 * fine.g), litter.a * woods * smoothstep(0.46, 0.62, broad.a + 0.25 * (fine.g - 0.5)));
#ifndef PLAIN
    float chance, petals = dots(q * 1.9, 0.08, chance);
    ground = mix(ground, petal.rgb, petals * step(chance, 0.16 * petal.a * smoothstep(0.5, 0.62, broad.a)) * (1.0 - woods));
#endif
    return ground;
}

// The second kind of ground: sand, snow or ash with ripples, which is wet near the water, or moss and turf, which have a softer edge. The number of the tone
// is the strength of the ripples, or 1 more than that of the turf.
vec3 withDrift(vec3 ground)
{
    float edge = sand + 2.6 * (blotch - 0.5) + 1.1 * (0.5 - fine.r);
    vec4 drift = tone(Drift, landUv);
    float turf = max(drift.a - 1.0, 0.0), ripples = drift.a * step(drift.a, 1.0), soft = min(2.0 * turf, 1.0);
    vec3 lying = drift.rgb * (0.92 + 0.16 * smoothstep(0.3, 0.7, broad.a) + ripples * (fine.b - 0.5) + turf * (fine.r - 0.5))
        * mix(1.0, 0.93 + 0.14 * smoothstep(0.25, 0.75, blotch), soft);
    lying *= 1.0 - mix(0.26, 0.1, soft) * (1.0 - smoothstep(0.0, 0.45, edge));
    float dry = at.y - waterline + 0.12 * (blotch - 0.5);
    // Near the water, snow turns to ice and sand gets darker.
    vec3 soaked = drift.b > drift.r ? vec3(0.76, 0.84, 0.92) : vec3(0.62, 0.58, 0.56);
    lying *= mix(vec3(1.0), soaked, (1.0 - smoothstep(0.05, 0.45, dry)) * smoothstep(-2.2, -1.4, dry));
    return mix(ground, lying, smoothstep(-0.06, 0.06, edge));
}

// Paths of varying width, with a dark edge inside, a light one outside, and grass that hangs over it.
vec3 withPath(vec3 ground)
{
    float worn = textureLod(strokes, at.xz / 31.0, 2.0).a - 0.5;
    onPath = earth + 1.5 * worn + 0.7 * (blotch - 0.5) + 0.55 * (0.5 - fine.r);
    vec3 trodden = mix(tone(Path, landUv).rgb, tone(PathLight, landUv).rgb, smoothstep(0.05, 1.3, onPath + 0.8 * (broad.a - 0.5)))
        * (1.0 + 0.5 * (fine.g - 0.5));
    // Two wheel tracks, with some grass between them.
    float rut = (1.0 - smoothstep(0.1, 0.3, abs(earth - 0.72 + 0.5 * worn + 0.12 * (fine.a - 0.5))))
        * smoothstep(0.32, 0.6, broad.a + 0.3 * (fine.g - 0.5));
    trodden *= 1.0 - 0.2 * rut;
    trodden = mix(trodden, ground, 0.55 * smoothstep(1.15, 1.4, earth + 0.5 * (fine.r - 0.5))
        * smoothstep(0.46, 0.56, broad.a + 0.25 * (fine.a - 0.5)));
    trodden *= 1.0 - 0.3 * (1.0 - smoothstep(0.0, 0.22, onPath));
    // Bare spots next to the path, where people step aside.
    ground = mix(ground, tone(PathLight, landUv).rgb * (0.92 + 0.3 * (fine.g - 0.5)), 0.5 * smoothstep(-1.5, -0.2, onPath)
        * smoothstep(0.5, 0.56, fine.a + 0.35 * (broad.a - 0.5)));
    ground *= 1.0 + 0.14 * smoothstep(-0.4, -0.06, onPath);
    return mix(ground, trodden, smoothstep(-0.035, 0.035, onPath));
}

// Squares of cobblestones. At the edge, some of them are missing.
vec3 withCobbles(vec3 ground)
{
#ifdef PAVED
    vec4 stone = texture(cells, at.xz / 4.4);
    paved = texture(paving, landUv).r + 0.25 * (blotch - 0.5);
    if (paved > 0.0)
    {
        vec3 cobble = mix(tone(Stone, landUv).rgb, tone(StoneLight, landUv).rgb, 0.75 * stone.r + 0.5 * (broad.a - 0.3))
            * (0.94 + 0.12 * smoothstep(0.1, 0.6, stone.g) + 0.22 * (fine.g - 0.5));
        cobble = mix(mix(tone(Gap, landUv).rgb, ground, 0.35), cobble, smoothstep(0.05, 0.17, stone.g));
        ground = mix(ground, cobble, smoothstep(0.0, 0.08, paved - 0.55 * stone.b));
    }
#endif
    return ground;
}

// A pale line where the ground of a labyrinth ends.
vec3 withRim(vec3 ground)
{
#ifdef TILES
    isTop = n.y > 0.6;
    isCut = block.w > 0.0;
    pale = mix(tone(RockLight, landUv).rgb, vec3(1.0), 0.12);
    deep = mod(landHeight - at.y, 4.0);
    rim = isTop ? rimOf(at.xz - block.xz, isCut ? 0.27 : 0.5) : isCut ? step(block.y - at.y, 0.45) : courseAt(deep);
    trail = isTop ? max(rim, smoothstep(-0.035, 0.035, onPath)) : rim;
    if (isTop)
        ground = mix(ground, pale, isCut ? rim : 0.6 * rim);
#endif
    return ground;
}

// Steep ground is bare rock, and the level ground hangs over it. The sides of blocks are walls.
vec3 withRock(vec3 ground)
{
#ifdef TILES
    vec4 face = texture(strokes, vec2(q.x / 9.0, at.y / 3.5));
    vec3 rock = mix(tone(Rock, landUv).rgb, tone(RockLight, landUv).rgb, smoothstep(0.25, 0.75, 0.6 * face.a + 0.4 * face.b)) * (0.8 + 0.5 * face.g);
    steep = isTop ? 0.0 : 1.0;
    rock = isCut && rim > 0.0 ? pale : wallOf(rock, tone(Rock, landUv).rgb
        * 0.95, pale, vec2(abs(n.x) > 0.5 ? at.z : at.x, floor((landHeight - at.y) / 4.0)), deep, fine);
#else
    steep = 1.0 - smoothstep(0.73, 0.77, level + 0.1 * (blotch - 0.5) + 0.06 * (fine.r - 0.5));
    // Large and small facets, like those of the boulders.
    vec4 large = textureLod(cells, face / 21.0, max(pixel + 4.6, 1.0)), small = large;
#ifndef PLAIN
    small = textureLod(cells, face / 11.0, pixel + 5.5);
#endif
    n = normalize(n + steep * (vec3(0.3, 0.42, 0.3) * (large.rbr - 0.5) + vec3(0.16, 0.22, 0.16) * (small.rbr - 0.5)));
    vec3 rock = mix(tone(Rock, landUv).rgb, tone(RockLight, landUv).rgb, smoothstep(0.05, 0.95, 0.4 * large.r + 0.2 * small.b + 0.25 * fine.a + 0.15 * fine.b))
        * (0.85 + 0.34 * fine.g);
#endif
#ifdef HANGING
    float hang = 0.16 + 0.9 * (fine.r - 0.35) + 0.5 * (broad.a - 0.5);
    float hangs = min(tone(Rock, landUv).a, 1.0);
    steep *= mix(1.0, smoothstep(hang - 0.05, hang + 0.05, overhang), hangs);
    rock *= 1.0 - 0.42 * hangs * (1.0 - smoothstep(hang, hang + 0.5, overhang));
#endif
    return mix(ground, rock, steep);
}

// In some areas the ground is cracked, and the cracks can glow. Dried mud has small plates, ice and basalt have large ones. A plate is
// cracked all around or not at all, so that no crack ends in the open. Only paths and plates of another size interrupt a crack.
#ifdef CRACKS
vec2 wayToMiddle(vec2 onPlates)
{
    int plate = int(texelFetch(cells, ivec2(fract(onPlates) * vec2(textureSize(cells, 0))), 0).a * 255.0 + 0.5);
    vec2 way = Stones[plate] - fract(onPlates);
    return way - floor(way + 0.5);
}

float burstAt(vec2 at) { return textureLod(strokes, at / 96.0 + 0.37, 4.0).a; }
#endif

vec3 withCracks(vec3 ground)
{
#ifdef CRACKS
    vec4 gap = tone(Gap, landUv), vein = tone(Vein, landUv);
    float plates = tone(StoneLight, landUv).a, wide = plates < 0.5 ? 21.0 : plates < 1.5 ? 11.0 : 38.0, fit = 24.0 / wide;
    vec2 onPlates = at.xz / wide + 0.012 * (fine.ga - 0.5);
    vec4 crack = texture(cells, onPlates);
    vec2 middle = onPlates + wayToMiddle(onPlates);
    float burst = burstAt(middle * wide);
    // If only the neighboring plate is cracked, the crack is equally wide on this side.
    if (crack.g < 0.07 * fit)
    {
        vec2 beyond = onPlates + normalize(onPlates - middle) * (crack.g + 0.12) / 8.0;
        burst = max(burst, burstAt((beyond + wayToMiddle(beyond)) * wide));
    }
    float open = smoothstep(0.0, 0.14, burst - 0.68 + 0.42 * gap.a * (1.0 - 1.25 * quiet)) * (1.0 - steep)
        * (1.0 - smoothstep(-1.1, -0.3, max(max(onPath, earth), paved))) * smoothstep(0.06, 0.2, abs(fract(plates) - 0.5)) * smoothstep(0.0, 0.08, gap.a);
    float line = (1.0 - smoothstep((0.045 * open - 0.02) * fit, 0.07 * open * fit, crack.g)) * step(0.2, open);
    float lip = (1.0 - smoothstep(0.05 * fit, 0.16 * fit, crack.g)) * open;
    ground = mix(ground * (1.0 - 0.35 * lip), gap.rgb, line);
    glow += pow(vein.rgb, vec3(2.2)) * vein.a * (line + 0.06 * lip) * mix(0.45, 1.3, texture(strokes, at.xz / 23.0 + time * 0.011).a) * 0.5;
#endif
    return ground;
}

vec3 withSlabs(vec3 ground)
{
#ifdef LAID
    ground = slabs(ground, at, landUv, fine, broad, glow);
#endif
    return ground;
}

// Share of the sunlight that neither trees, clouds nor the ribs of a glass roof keep off.
float openSky()
{
#ifdef PLAIN
    float open = 1.0 - 0.35 * woods;
#else
    // Under trees, sunlight falls in patches.
    float open = mix(1.0, 0.42 + 1.05 * smoothstep(0.44, 0.6, texture(strokes, at.xz / 9.0).a), 0.85 * woods) * underClouds(at, time);
#endif
#ifdef RIBS
    vec2 rib = abs(fract(vec2(at.x / 5.2, at.z / 8.4)) - 0.5) * vec2(5.2, 8.4);
    open *= 1.0 - tone(Ribs, landUv).a * (1.0 - smoothstep(0.1, 0.2, min(rib.x, rib.y)));
#endif
    return open;
}

vec3 lit(vec3 ground)
{
#ifdef TILES
    if (isCut)
        glow = vec3(0.0);
#endif
    vec3 base = pow(max(ground, 0.0), vec3(2.2));
    vec3 sun = sunLight * (max(dot(n, toSun), 0.0) * (1.0 - 0.55 * touch) * openSky());
    return base * (mix(groundLight, skyLight, n.y * 0.5 + 0.5) * mix(vec3(1.0), vec3(0.35, 0.40, 0.60), touch) + lampLight
        + sun * sunlit(inShadow)) + glow;
}

// Hides what the hero hasn't discovered yet.
vec3 inMist(vec3 light, vec3 ground)
{
    vec3 mist = below;
#ifdef TILES
    // In the mist, only shapes, paths and the brightness of the ground are visible.
    mist *= isCut ? 0.5 : isTop ? 1.22 + 0.5 * trail + 1.1 * (dot(ground, vec3(0.33)) - 0.4) : (abs(n.x) > 0.5 ? 0.55 : 0.75) + 0.35 * trail;
    // The inside of a cut wall is dark and the same in all lands. In the colors of the ground it would look like a path, and
    // without its stones like a hole.
    if (isCut && isTop && rim == 0.0)
    {
        vec3 inside = pow(tone(RockLight, landUv).rgb, vec3(2.2));
        light = inside / dot(inside, vec3(0.33)) * (0.025 + 0.038 * (fine.g + broad.a)) * stonesInside(at.xz + 0.1 * (fine.ga - 0.5));
    }
    else if (isCut && rim == 0.0)
        light = mix(light * mix(0.7, 0.46, clamp(block.w / 16.0 - 0.25, 0.0, 1.0)), below, 0.3);
#endif
    return mix(mist, sunken(light, at.y), seen);
}

void main()
{
    findSlope();
    findPlace();
    readMap();
    vec3 ground = grass();
    ground = withDrift(ground);
    ground = withPath(ground);
    ground = withCobbles(ground);
    ground = withRim(ground);
    ground = withRock(ground);
    ground = withCracks(ground);
    ground = withSlabs(ground);
    vec3 light = inMist(lit(ground), ground);
    float thick = hazeAt(1.0 / gl_FragCoord.w);
    result = vec4(toneMapped(mix(light, haze, thick)), clamp(seen * dot(glow, vec3(0.3)), 0.0, 1.0) * (1.0 - thick));
}
