#version 330

// Blurs a picture in one direction.

in vec2 at;
uniform sampler2D picture;
uniform vec2 texel;
out vec4 result;

void main()
{
    vec2 uv = at * 0.5 + 0.5;
    vec3 sum = texture(picture, uv).rgb * 0.204;
    sum += (texture(picture, uv + texel * 1.41).rgb + texture(picture, uv - texel * 1.41).rgb) * 0.304;
    sum += (texture(picture, uv + texel * 3.3).rgb + texture(picture, uv - texel * 3.3).rgb) * 0.094;
    result = vec4(sum, 1.0);
}
