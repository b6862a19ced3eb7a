#version 330

// Copies only the glowing pixels, to a smaller picture.

in vec2 at;
uniform sampler2D picture;
uniform vec2 texel;
out vec4 result;

void main()
{
    vec2 uv = at * 0.5 + 0.5;
    vec3 sum = vec3(0.0);
    for (int x = -1; x <= 1; x += 2)
        for (int y = -1; y <= 1; y += 2)
        {
            vec4 c = texture(picture, uv + vec2(x, y) * texel);
            sum += c.rgb * c.a * smoothstep(0.25, 0.9, max(c.r, max(c.g, c.b)));
        }
    result = vec4(sum / 4.0, 1.0);
}
