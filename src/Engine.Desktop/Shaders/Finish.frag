#version 330

// Adds the glow and darkens the edges of the screen.

in vec2 at;
uniform sampler2D picture;
out vec4 result;

void main()
{
    float rim = smoothstep(0.75, 1.75, dot(at, at)) * 0.09;
    result = vec4(texture(picture, at * 0.5 + 0.5).rgb * 0.9, rim);
}
