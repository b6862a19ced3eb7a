#version 330

// Moves the vertices of visual effects, and fades them in the haze.

#include "Haze.glsl"

layout(location = 0) in vec3 position;
layout(location = 1) in vec2 textureCoordinate;
layout(location = 2) in vec4 color;
uniform mat4 viewProjection;
out vec2 uv;
out vec4 tint;

void main()
{
    gl_Position = viewProjection * vec4(position, 1.0);
    uv = textureCoordinate;
    tint = color * (1.0 - hazeAt(gl_Position.w));
}
