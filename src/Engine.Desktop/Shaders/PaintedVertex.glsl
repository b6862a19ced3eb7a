// Grass is gray in its model and gets the color of the meadow. Stone gets some color from the rock of the land, and its top is covered like the
// ground around it, for example with sand or snow.

// Kind of brushstrokes, a value of the C# type Paint.
flat out float paint;
out vec3 there;
// Color of the grass, sand or snow on top of the object, and how much of it there is.
out vec4 settled;
// 1 if the surface faces the camera, 0 at the edge of the object.
out float facing;

vec3 onTheLand(vec3 own, vec3 at, vec3 n, vec3 away)
{
    paint = bone.z;
    there = at;
    facing = dot(n, away);
    settled = vec4(0.0);
    if (bone.z < 0.5) return own;
    vec2 landUv = onLand(at);
    if (bone.z > 5.5)
    {
        settled = vec4(pow(mix(tone(Warm, landUv).rgb, tone(Drift, landUv).rgb, 0.4) / max(own, 0.05), vec3(2.2)), 1.0);
        return own;
    }
    if (bone.z > 4.5)
    {
        vec2 q = upright(at);
        float blotch = blotches(textureLod(strokes, q / 8.0, 3.0), textureLod(strokes, crosswise(q), 1.0));
        vec4 mark = textureLod(marks, landUv, 0.0);
        return own * 2.0 * mix(meadow(landUv, blotch, mark.b), tone(Drift, landUv).rgb, 0.8 * smoothstep(0.48, 0.53, mark.g));
    }
    if (bone.z < 1.5)
    {
        float bright = dot(own, vec3(0.3, 0.55, 0.15));
        vec4 woods = tone(Woods, landUv);
        own = mix(own, tone(RockLight, landUv).rgb * bright / 0.62, 0.55);
        vec3 lying = mix(tone(Warm, landUv).rgb, tone(Drift, landUv).rgb, step(0.46, textureLod(marks, landUv, 0.0).g));
        settled = vec4(pow(lying / max(own, 0.05), vec3(2.2)), woods.a * smoothstep(0.45, 0.9, n.y));
    }
    return own;
}
