// A round floor of stone slabs. A small one has a glowing star and two glowing rings. A large one has rings that show the distance from its center.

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

vec3 slabs(vec3 ground, vec3 at, vec2 landUv, vec4 fine, vec4 broad, inout vec3 glow)
{
    vec2 from = at.xz - laid.xy, acrossX = dFdx(from), acrossY = dFdy(from);
    float far = length(from), row = floor(far / laid.w), count = max(5.0, floor(3.7 * (row + 0.5))), angle = atan(from.y, from.x);
    if (far > laid.z + laid.w) return ground;
    float around = (angle / 6.2832 + 0.5) * count + row * 0.37, number = random(vec2(row, mod(floor(around), count)));
    vec2 gaps = vec2((0.5 - abs(fract(far / laid.w) - 0.5)) * laid.w, (0.5 - abs(fract(around) - 0.5)) * 6.2832 * far / count) + 0.03 * (fine.a - 0.5);
    float gap = min(gaps.x, gaps.y);
    // Outside the floor, only single slabs are left.
    float lies = far < laid.z ? 1.0 : step(0.62, number);
    vec4 vein = tone(Vein, landUv);
    vec3 slab = mix(tone(Stone, landUv).rgb, tone(StoneLight, landUv).rgb, 0.5 * number + 0.5 * (broad.a - 0.35))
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
    return mix(ground, mix(tone(Gap, landUv).rgb * 0.8, slab, solid), lies);
}
