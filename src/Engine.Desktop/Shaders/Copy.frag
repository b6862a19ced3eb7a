#version 330

// Stretches a picture.

in vec2 at;
uniform sampler2D picture;
out vec4 result;

void main()
{
    result = vec4(texture(picture, at * 0.5 + 0.5).rgb, 1.0);
}
