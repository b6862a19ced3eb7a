// Looks up shadows. The position comes from ShadowVertex.glsl.

// 1 if there are shadows, otherwise 0.
uniform float shadows;
uniform sampler2D shadowMap;

// Returns 1 in sunlight and 0 in shadow.
float sunlit(vec3 mapPosition)
{
    vec2 inside = min(mapPosition.xy, 1.0 - mapPosition.xy);
    float edge = min(inside.x, inside.y);
    if (shadows <= 0.0 || mapPosition.z > 1.0 || edge <= 0.0) return 1.0;
    // Average of an area of two by two texels around the pixel. Each texel is weighted by the part of it that is inside the area.
    vec2 size = vec2(textureSize(shadowMap, 0)), at = mapPosition.xy * size, part = fract(at);
    ivec2 texel = ivec2(at);
    vec3 across = vec3(1.0 - part.x, 1.0, part.x), along = vec3(1.0 - part.y, 1.0, part.y);
    float sum = 0.0;
    for (int x = 0; x < 3; x++)
        for (int y = 0; y < 3; y++)
            sum += step(mapPosition.z, texelFetch(shadowMap, texel + ivec2(x - 1, y - 1), 0).r) * across[x] * along[y];
    return mix(1.0, sum / 4.0, shadows * smoothstep(0.0, 0.08, edge));
}
