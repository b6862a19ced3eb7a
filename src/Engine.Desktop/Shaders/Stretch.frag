#version 330

// Stretches a picture, and blends along edges where the brightness jumps.

in vec2 at;
uniform sampler2D picture;
uniform vec2 texel;
out vec4 result;

float bright(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }

void main()
{
    vec2 uv = at * 0.5 + 0.5;
    vec3 middle = texture(picture, uv).rgb;
    float a = bright(texture(picture, uv + vec2(-1, 1) * texel).rgb), b = bright(texture(picture, uv + vec2(1, 1) * texel).rgb);
    float c = bright(texture(picture, uv + vec2(-1, -1) * texel).rgb), d = bright(texture(picture, uv + vec2(1, -1) * texel).rgb);
    float m = bright(middle), low = min(m, min(min(a, b), min(c, d))), high = max(m, max(max(a, b), max(c, d)));
    result = vec4(middle, 1.0);
    if (high - low < 0.06) return;
    // Direction of the edge, at right angles to the change in brightness.
    vec2 way = vec2(c + d - a - b, a + c - b - d);
    way = clamp(way / (min(abs(way.x), abs(way.y)) + 0.03), -6.0, 6.0) * texel;
    vec3 near = 0.5 * (texture(picture, uv - way / 6.0).rgb + texture(picture, uv + way / 6.0).rgb);
    vec3 far = 0.5 * near + 0.25 * (texture(picture, uv - way / 2.0).rgb + texture(picture, uv + way / 2.0).rgb);
    float found = bright(far);
    result.rgb = found < low || found > high ? near : far;
}
