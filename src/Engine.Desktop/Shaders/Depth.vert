#version 330

// Draws the shadow map, which only contains depths.

#include "Instance.glsl"

void main()
{
    prepare();
    gl_Position = viewProjection * vec4(toWorld(vec4(position, 1.0)), 1.0);
}
