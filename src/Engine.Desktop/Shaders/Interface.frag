#version 330

// Draws the user interface. The colors of pictures are already multiplied by their opacity.

in vec2 at;
in vec2 uv;
in vec4 tint;
in vec4 clip;
in vec3 more;
uniform sampler2D picture;
out vec4 result;

void main()
{
    vec4 texel = texture(picture, uv);
    texel.rgb = mix(texel.rgb, vec3(texel.a), more.z);
    // At the edge of a triangle, the color may be calculated for a point slightly outside of it.
    vec4 color = texel * clamp(tint, 0.0, 1.0);
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), more.y);
    vec2 halfSize = (clip.zw - clip.xy) * 0.5;
    vec2 corner = abs(at - (clip.xy + clip.zw) * 0.5) - halfSize + more.x;
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - more.x;
    result = color * clamp(0.5 - outside, 0.0, 1.0);
}
