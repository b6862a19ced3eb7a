using System.Globalization;

namespace Engine.Desktop;

/// <summary>
/// Shaders for the ground, and for water, lava and mist. All colors come from the tones of the land. Only features that a land has are
/// compiled.
/// </summary>
internal static class LandShaders
{
    /// <summary>Functions that find a position on the map of the land, and the colors there.</summary>
    public static readonly string Tones = $$"""
        {{string.Concat(Enum.GetValues<Tone>().Where(t => (int)t < ToneMap.Tones).Select(t => $"const int {t} = {(int)t};\n"))}}
        uniform sampler2D strokes; uniform sampler2D marks;
        uniform vec3 landX; uniform vec3 landZ;
        vec2 onLand(vec3 at) { vec3 p = vec3(at.xz, 1.0); return vec2(dot(p, landX), dot(p, landZ)); }
        // Rotates a position so that Y points up on the screen. The camera never turns.
        vec2 upright(vec3 at) { return vec2(at.x + at.z, at.z - at.x) * 0.7071; }
        vec2 crosswise(vec2 upright) { return vec2(upright.y, -upright.x) / 37.0 + 0.3; }
        #ifdef REGIONS
        uniform sampler2D toneMap; uniform vec2 toneTexel;
        vec4 tone(int number, vec2 place)
        {
            vec2 inside = clamp(place, toneTexel * 0.5, 1.0 - toneTexel * 0.5);
            return textureLod(toneMap, vec2(inside.x, (float(number) + inside.y) / {{ToneMap.Tones}}.0), 0.0) * vec4(1.0, 1.0, 1.0, {{ToneMap.MostNumber}}.0);
        }
        #else
        uniform vec4 tones[{{ToneMap.Tones}}];
        vec4 tone(int number, vec2 place) { return tones[number]; }
        #endif
        float blotches(vec4 fine, vec4 broad) { return 0.45 * fine.a + 0.55 * broad.a; }
        vec3 meadow(vec2 place, float blotch, float woods)
        {
            return mix(tone(Cool, place).rgb, tone(Warm, place).rgb, smoothstep(0.2, 0.8, blotch)) * mix(vec3(1.0), tone(Woods, place).rgb, woods);
        }
        // Factor for the light under drifting clouds.
        float underClouds(vec3 at, float time) { return mix(0.66, 1.08, smoothstep(0.36, 0.6, textureLod(strokes, at.xz / 120.0 + time * 0.0035, 3.0).a)); }
        """;

    private const string Noise = """
        float speck(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }
        // 1 in the middle of separate dots, one in each cell. "chance" is a random number for each dot.
        float dots(vec2 p, float size, out float chance)
        {
            vec2 cell = floor(p);
            chance = speck(cell);
            vec2 off = (fract(p) - 0.5 - 0.5 * (vec2(fract(chance * 7.0), fract(chance * 13.0)) - 0.5)) * vec2(1.0, 1.35);
            return 1.0 - smoothstep(size * 0.6, size, length(off));
        }
        """;

    /// <summary>
    /// A round floor of stone slabs. A small one has a glowing star and two glowing rings. A large one has rings that show the distance from
    /// its center.
    /// </summary>
    private const string Slabs = """
        uniform vec4 laid;
        float distanceTo(vec2 p, vec2 a, vec2 b)
        {
            vec2 way = b - a;
            return distance(p, a + way * clamp(dot(p - a, way) / dot(way, way), 0.0, 1.0));
        }
        float inlay(float far, float angle)
        {
            if (laid.z > 12.0)
                return max(1.0 - smoothstep(0.2, 0.26, abs(far - 12.0)), 1.0 - smoothstep(0.2, 0.26, abs(far - 31.0)));
            float phi = abs(mod(angle + 0.3927, 0.7854) - 0.3927);
            float star = distanceTo(far * vec2(cos(phi), sin(phi)), vec2(laid.z * 0.8, 0.0), laid.z * 0.54 * vec2(0.9239, 0.3827));
            return 1.0 - smoothstep(0.075, 0.125, min(star, min(abs(far - laid.z * 0.94), abs(far - laid.z * 0.4))));
        }
        vec3 slabs(vec3 ground, vec3 at, vec2 place, vec4 fine, vec4 broad, inout vec3 glow)
        {
            vec2 from = at.xz - laid.xy, acrossX = dFdx(from), acrossY = dFdy(from);
            float far = length(from), row = floor(far / laid.w), count = max(5.0, floor(3.7 * (row + 0.5))), angle = atan(from.y, from.x);
            if (far > laid.z + laid.w) return ground;
            float around = (angle / 6.2832 + 0.5) * count + row * 0.37, number = speck(vec2(row, mod(floor(around), count)));
            vec2 gaps = vec2((0.5 - abs(fract(far / laid.w) - 0.5)) * laid.w, (0.5 - abs(fract(around) - 0.5)) * 6.2832 * far / count) + 0.03 * (fine.a - 0.5);
            float gap = min(gaps.x, gaps.y);
            // Outside the floor, only single slabs are left.
            float lies = far < laid.z ? 1.0 : step(0.62, number);
            vec4 vein = tone(Vein, place);
            vec3 slab = mix(tone(Stone, place).rgb, tone(StoneLight, place).rgb, 0.5 * number + 0.5 * (broad.a - 0.35))
                * (0.95 + 0.3 * (fine.g - 0.5) + 0.12 * (1.0 - smoothstep(0.06, 0.22, gap))) * (0.88 + 0.24 * fract(number * 17.0));
            if (laid.z > 12.0)
            {
                float teeth = step(22.0 + 2.0 * abs(fract(angle * 7.639) * 2.0 - 1.0), far) * step(far, 24.0);
                slab *= mix(1.0, 0.72, max(teeth, 1.0 - smoothstep(11.8, 12.0, far)));
            }
            float shine = inlay(far, angle) * step(far, laid.z);
            slab = mix(slab, vein.rgb, 0.62 * shine);
            glow = glow * (1.0 - lies) + pow(vein.rgb, vec3(2.2)) * min(vein.a, 2.0) * 0.22 * shine * lies;
            // In the distance, a joint is thinner than a pixel. It gets wider and paler instead of breaking into dashes.
            vec2 outward = from / max(far, 0.01), aside = vec2(-outward.y, outward.x);
            vec2 pointSize = vec2(length(vec2(dot(acrossX, outward), dot(acrossY, outward))), length(vec2(dot(acrossX, aside), dot(acrossY, aside))));
            vec2 wide = max(0.75 * pointSize, vec2(0.045));
            vec2 joints = (1.0 - smoothstep(wide * 0.45, wide * 1.55, gaps)) * 0.045 / wide;
            float solid = 1.0 - max(joints.x, joints.y);
            // The floor casts a shadow around itself.
            ground *= 1.0 - 0.5 * (1.0 - smoothstep(laid.z, laid.z + 0.7, far));
            return mix(ground, mix(tone(Gap, place).rgb * 0.8, slab, solid), lies);
        }
        """;

    /// <summary>Finds the center of a block, how far its column extends above it, and on which sides the ground ends.</summary>
    private const string TileVertex = """
        out float belowTop; flat out vec4 block; flat out vec4 ends; flat out vec4 endsAcross;
        uniform sampler2D heights; uniform vec3 landX; uniform vec3 landZ; uniform float landHeight;
        // Heights are read at the centers of blocks, because they are blended at the edges.
        float topAt(vec2 at) { vec3 p = vec3(at, 1.0); return textureLod(heights, vec2(dot(p, landX), dot(p, landZ)), 0.0).r + landHeight; }
        float endsAt(float x, float z) { return step(topAt(block.xz + vec2(x, z)), block.y - 0.2); }
        void findBlock()
        {
            block = vec4(worldX.w, worldY.w, worldZ.w, 0.0);
            float top = topAt(block.xz);
            // A black base color marks a wall that has been lowered to show the hero.
            block.w = baseColor.r > 0.0 ? 0.0 : max(top - block.y, 0.1);
            ends = vec4(endsAt(4.0, 0.0), endsAt(-4.0, 0.0), endsAt(0.0, 4.0), endsAt(0.0, -4.0));
            endsAcross = vec4(endsAt(4.0, 4.0), endsAt(-4.0, 4.0), endsAt(4.0, -4.0), endsAt(-4.0, -4.0));
            // The edge of a column is worn where a neighboring column is lower.
            vec2 from = at.xz - block.xz;
            if (position.y > -0.3 && block.w == 0.0 && block.y > top - 0.2 && max(abs(from.x), abs(from.y)) > 1.9)
            {
                float x = from.x > 1.9 ? ends.x : from.x < -1.9 ? ends.y : 0.0, z = from.y > 1.9 ? ends.z : from.y < -1.9 ? ends.w : 0.0;
                float across = min(abs(from.x), abs(from.y)) < 1.9 ? 0.0 : from.y > 0.0 ? (from.x > 0.0 ? endsAcross.x : endsAcross.y)
                    : (from.x > 0.0 ? endsAcross.z : endsAcross.w);
                at.y -= 0.22 * max(max(x, z), across);
            }
            belowTop = top - at.y;
        }
        """;

    /// <summary>
    /// Walls are built of stones. Each floor has one pale row of stones, so that players can count the floors. A pale line marks where the
    /// ground ends.
    /// </summary>
    private const string TileFragment = """
        in float belowTop; flat in vec4 block; flat in vec4 ends; flat in vec4 endsAcross;
        // 1 near the edge of the ground. Edges that face away from the camera are wider. Otherwise they would hardly be visible.
        float rimOf(vec2 from, float away)
        {
            vec4 width = vec4(0.27, away, away, 0.27);
            vec4 toEnd = 2.0 - vec4(from.x, -from.x, from.y, -from.y);
            vec4 toCorner = vec4(max(toEnd.x, toEnd.z), max(toEnd.y, toEnd.z), max(toEnd.x, toEnd.w), max(toEnd.y, toEnd.w));
            vec4 near = max(ends * step(toEnd, width), endsAcross * step(toCorner, vec4(0.27)));
            return max(max(near.x, near.y), max(near.z, near.w));
        }
        float courseAt(float deep) { return step(deep, 0.5); }
        // "deep" is the distance below the top of the floor.
        vec3 wallOf(vec3 rock, vec3 joint, vec3 pale, vec2 along, float deep, vec4 fine)
        {
            vec2 wobble = 0.1 * (fine.ga - 0.5);
            float row = floor((deep + wobble.y - 0.5) / 1.1667), side = along.x / 2.0 + 0.5 * mod(row, 2.0) + wobble.x * 0.5;
            float below = deep + wobble.y - 0.5 - row * 1.1667, beside = abs(fract(side + 0.5) - 0.5) * 2.0;
            vec3 stone = rock * mix(0.86, 1.12, speck(vec2(floor(side), row + along.y))) * (1.0 + 0.1667 * step(below, 0.19));
            vec3 laid = mix(joint, stone, smoothstep(0.03, 0.06, min(min(below, 1.1667 - below), beside)));
            return mix(laid, pale * (0.94 + 0.2 * (fine.g - 0.5)), courseAt(deep + wobble.y))
                * mix(0.6, 1.0, smoothstep(0.04, 0.1, abs(deep + wobble.y - 0.54)));
        }
        """;

    private static readonly string Middles = string.Join(", ", BrushTextures.Stones.Select(static at => at / BrushTextures.StonesAcross)
        .Select(static at => string.Create(CultureInfo.InvariantCulture, $"vec2({at.X:F4}, {at.Y:F4})")));

    public static string GroundVertex(string features) => $$"""
        #version 330
        {{features}}
        {{WorldShaders.Placing}}
        {{WorldShaders.Lamps}}
        {{WorldShaders.InShadow}}
        out vec3 at; out vec3 normalThere; out vec3 inShadow; out vec3 lampLight; out float seen;
        #ifdef TILES
        {{TileVertex}}
        #endif
        void main()
        {
            at = placed(vec4(position, 1.0));
            seen = baseColor.a;
        #ifdef TILES
            findBlock();
        #endif
            normalThere = normalize(placed(vec4(normal, 0.0)));
            lampLight = lampsAt(at, normalThere);
            inShadow = shadowPlace(at, normalThere);
            gl_Position = viewProjection * vec4(at, 1.0);
        }
        """;

    /// <summary>
    /// Draws the ground. Functions whose names start with "with" each add one thing that the ground can consist of. They return the ground
    /// unchanged if the land doesn't have it.
    /// </summary>
    public static string GroundFragment(string features) => $$"""
        #version 330
        {{features}}
        in vec3 at; in vec3 normalThere; in vec3 inShadow; in vec3 lampLight; in float seen;
        {{WorldShaders.Film}}
        {{WorldShaders.Haze}}
        {{WorldShaders.Sunlit}}
        {{Tones}}
        {{Noise}}
        #ifdef LAID
        {{Slabs}}
        #endif
        #ifdef TILES
        {{TileFragment}}
        #endif
        uniform sampler2D heights; uniform sampler2D paving; uniform sampler2D cells;
        uniform vec3 toSun; uniform vec3 sunLight; uniform vec3 skyLight; uniform vec3 groundLight;
        uniform float time; uniform float waterline; uniform vec4 calm; uniform float landHeight;
        out vec4 result;

        // Normal of the surface, its height (1 is level ground), and the direction uphill.
        vec3 n; float level; vec2 uphill;
        // Position on the map and on the brushstrokes, and distance below the edge of a cliff.
        vec2 place; vec2 q; float overhang;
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
                const float reach = 1.5;
                vec2 here = onLand(at), across = vec2(landX.x, landZ.x) * reach, along = vec2(landX.y, landZ.y) * reach;
                uphill = vec2(textureLod(heights, here + across, 0.0).r - textureLod(heights, here - across, 0.0).r,
                    textureLod(heights, here + along, 0.0).r - textureLod(heights, here - along, 0.0).r) / (2.0 * reach);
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
            place = onLand(at + vec3(inward.x, 0.0, inward.y) * 0.35);
        #ifdef TILES
            overhang = belowTop;
        #else
            overhang = level < 0.75 ? abs(texture(heights, onLand(at + vec3(inward.x, 0.0, inward.y) * 0.8)).r + landHeight - at.y) : 0.0;
        #endif
        #else
            place = onLand(at);
        #endif
        }

        void readMap()
        {
            vec4 mark = texture(marks, place);
            earth = (mark.r - 0.5) * 4.0;
            sand = (mark.g - 0.5) * 8.0;
            woods = mark.b;
            touch = mark.a;
            fine = texture(strokes, q / 8.0);
            broad = texture(strokes, crosswise(q));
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
            vec4 petal = tone(Speck, place), litter = tone(Litter, place);
            vec3 ground = meadow(place, blotch, woods);
            ground *= 1.0 + tone(Cool, place).a * (fine.r - 0.5) * (0.4 + 0.6 * smoothstep(0.38, 0.6, broad.a)) + tone(Warm, place).a * (fine.g - 0.5);
            ground = mix(ground, litter.rgb * (0.7 + 0.6 * fine.g), litter.a * woods * smoothstep(0.46, 0.62, broad.a + 0.25 * (fine.g - 0.5)));
        #ifndef PLAIN
            float chance, petals = dots(q * 1.9, 0.08, chance);
            ground = mix(ground, petal.rgb, petals * step(chance, 0.16 * petal.a * smoothstep(0.5, 0.62, broad.a)) * (1.0 - woods));
        #endif
            return ground;
        }

        // The second kind of ground: sand, snow or ash with ripples, which is wet near the water, or moss and turf, which have a softer edge.
        vec3 withDrift(vec3 ground)
        {
            float edge = sand + 2.6 * (blotch - 0.5) + 1.1 * (0.5 - fine.r);
            vec4 drift = tone(Drift, place);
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
            vec3 trodden = mix(tone(Path, place).rgb, tone(PathLight, place).rgb, smoothstep(0.05, 1.3, onPath + 0.8 * (broad.a - 0.5)))
                * (1.0 + 0.5 * (fine.g - 0.5));
            // Two wheel tracks, with some grass between them.
            float rut = (1.0 - smoothstep(0.1, 0.3, abs(earth - 0.72 + 0.5 * worn + 0.12 * (fine.a - 0.5))))
                * smoothstep(0.32, 0.6, broad.a + 0.3 * (fine.g - 0.5));
            trodden *= 1.0 - 0.2 * rut;
            trodden = mix(trodden, ground, 0.55 * smoothstep(1.15, 1.4, earth + 0.5 * (fine.r - 0.5))
                * smoothstep(0.46, 0.56, broad.a + 0.25 * (fine.a - 0.5)));
            trodden *= 1.0 - 0.3 * (1.0 - smoothstep(0.0, 0.22, onPath));
            // Bare spots next to the path, where people step aside.
            ground = mix(ground, tone(PathLight, place).rgb * (0.92 + 0.3 * (fine.g - 0.5)), 0.5 * smoothstep(-1.5, -0.2, onPath)
                * smoothstep(0.5, 0.56, fine.a + 0.35 * (broad.a - 0.5)));
            ground *= 1.0 + 0.14 * smoothstep(-0.4, -0.06, onPath);
            return mix(ground, trodden, smoothstep(-0.035, 0.035, onPath));
        }

        // Squares of cobblestones. At the edge, some of them are missing.
        vec3 withCobbles(vec3 ground)
        {
        #ifdef PAVED
            vec4 stone = texture(cells, at.xz / 4.4);
            paved = texture(paving, place).r + 0.25 * (blotch - 0.5);
            if (paved > 0.0)
            {
                vec3 cobble = mix(tone(Stone, place).rgb, tone(StoneLight, place).rgb, 0.75 * stone.r + 0.5 * (broad.a - 0.3))
                    * (0.94 + 0.12 * smoothstep(0.1, 0.6, stone.g) + 0.22 * (fine.g - 0.5));
                cobble = mix(mix(tone(Gap, place).rgb, ground, 0.35), cobble, smoothstep(0.05, 0.17, stone.g));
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
            pale = mix(tone(RockLight, place).rgb, vec3(1.0), 0.12);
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
            steep = 1.0 - smoothstep(0.7, 0.8, level + 0.1 * (blotch - 0.5));
        #if defined(PLAIN) && !defined(TILES)
            vec4 face = fine;
        #else
            vec4 face = texture(strokes, vec2(q.x / 9.0, at.y / 3.5));
        #endif
            vec3 rock = mix(tone(Rock, place).rgb, tone(RockLight, place).rgb, smoothstep(0.25, 0.75, 0.6 * face.a + 0.4 * face.b)) * (0.8 + 0.5 * face.g);
        #ifdef TILES
            steep = isTop ? 0.0 : 1.0;
            rock = isCut && rim > 0.0 ? pale : wallOf(rock, tone(Rock, place).rgb
                * 0.95, pale, vec2(abs(n.x) > 0.5 ? at.z : at.x, floor((landHeight - at.y) / 4.0)), deep, fine);
        #endif
        #ifdef HANGING
            float hang = 0.16 + 0.9 * (fine.r - 0.35) + 0.5 * (broad.a - 0.5);
            float hangs = min(tone(Rock, place).a, 1.0);
            steep *= mix(1.0, smoothstep(hang - 0.05, hang + 0.05, overhang), hangs);
            rock *= 1.0 - 0.42 * hangs * (1.0 - smoothstep(hang, hang + 0.5, overhang));
        #endif
            return mix(ground, rock, steep);
        }

        // In some areas the ground is cracked, and the cracks can glow. Dried mud has small plates, ice and basalt have large ones. A plate is
        // cracked all around or not at all, so that no crack ends in the open. Only paths and plates of another size interrupt a crack.
        #ifdef CRACKS
        const vec2 middles[{{BrushTextures.Stones.Length}}] = vec2[]({{Middles}});
        vec2 wayToMiddle(vec2 onPlates)
        {
            int plate = int(texelFetch(cells, ivec2(fract(onPlates) * vec2(textureSize(cells, 0))), 0).a * 255.0 + 0.5);
            vec2 way = middles[plate] - fract(onPlates);
            return way - floor(way + 0.5);
        }
        float burstAt(vec2 at) { return textureLod(strokes, at / 96.0 + 0.37, 4.0).a; }
        #endif
        vec3 withCracks(vec3 ground)
        {
        #ifdef CRACKS
            vec4 gap = tone(Gap, place), vein = tone(Vein, place);
            float plates = tone(StoneLight, place).a, wide = plates < 0.5 ? 21.0 : plates < 1.5 ? 11.0 : 38.0, fit = 24.0 / wide;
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
            ground = slabs(ground, at, place, fine, broad, glow);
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
            open *= 1.0 - tone(Ribs, place).a * (1.0 - smoothstep(0.1, 0.2, min(rib.x, rib.y)));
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
            // The inside of a cut wall is dark and the same in all lands. In the colors of the ground it would look like a path, and in
            // black like a hole.
            if (isCut && isTop && rim == 0.0)
            {
                vec3 inside = pow(tone(RockLight, place).rgb, vec3(2.2));
                light = inside / dot(inside, vec3(0.33)) * (0.025 + 0.038 * (fine.g + broad.a));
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
            result = vec4(film(mix(light, haze, thick)), clamp(seen * dot(glow, vec3(0.3)), 0.0, 1.0) * (1.0 - thick));
        }
        """;

    public static string FlowVertex(string features) => $$"""
        #version 330
        {{features}}
        {{WorldShaders.Placing}}
        {{Tones}}
        out vec3 at; flat out float speed;
        void main()
        {
            at = placed(vec4(position, 1.0));
            // The whole surface uses the speed at its center. If the speed varied, the pattern would get more and more distorted over time.
            speed = tone(Deep, onLand(vec3(worldX.w, worldY.w, worldZ.w))).a;
            gl_Position = viewProjection * vec4(at, 1.0);
        }
        """;

    /// <summary>Draws water, ice floes, lava and mist. The color depends on the depth, and there is foam at the edge.</summary>
    public static string FlowFragment(string features) => $$"""
        #version 330
        {{features}}
        in vec3 at; flat in float speed;
        {{WorldShaders.Film}}
        {{WorldShaders.Haze}}
        {{Tones}}
        {{Noise}}
        uniform sampler2D heights; uniform sampler2D cells;
        uniform vec3 toSun; uniform vec3 sunLight; uniform vec3 skyLight;
        uniform float time; uniform float landHeight;
        out vec4 result;
        void main()
        {
            vec2 place = onLand(at), q = upright(at);
            vec4 deep = tone(Deep, place), middle = tone(Middle, place), shallow = tone(Shallow, place), foam = tone(Foam, place), glint = tone(Glint, place);
            float drift = time * speed;
            vec4 slow = texture(strokes, q / 23.0 + vec2(0.011, 0.004) * drift), other = texture(strokes, q.yx / 17.0 - vec2(0.016, 0.007) * drift);
            // Outside the map, the water is deep.
            vec2 beyond = max(abs(place - 0.5) - 0.5, 0.0);
        #ifdef TILES
            // Blocks have no slopes. Those of higher floors don't count, because there is space under them.
            float bed = texelFetch(heights, ivec2(clamp(place, 0.0, 0.9999) * vec2(textureSize(heights, 0))), 0).r + landHeight;
            bed -= 100.0 * step(at.y + 4.2, bed);
        #else
            float bed = texture(heights, place).r + landHeight;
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
            vec4 crust = tone(Crust, place), plate = texture(cells, at.xz / 31.0 + vec2(0.0016, 0.001) * drift + 0.03 * (other.aa - 0.5)),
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
                steep = clamp(2.5 * length(vec2(textureLod(heights, place + vec2(landX.x, landZ.x), 0.0).r,
                    textureLod(heights, place + vec2(landX.y, landZ.y), 0.0).r) + landHeight - bed), 0.05, 1.0);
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
            vec4 star = tone(Stars, place);
            float chance, points = dots(at.xz * 0.7 + drift * 0.01, 0.1, chance);
            base += pow(star.rgb, vec3(2.2)) * star.a * points * step(chance, 0.22) * (0.6 + 0.4 * sin(time * 1.3 + chance * 90.0))
                * smoothstep(0.6, 1.5, depth);
        #endif
            float thick = hazeAt(1.0 / gl_FragCoord.w);
            result = vec4(film(mix(base, haze, thick)), opacity * smoothstep(-0.08, -0.03, shore / foam.a));
        }
        """;
}
