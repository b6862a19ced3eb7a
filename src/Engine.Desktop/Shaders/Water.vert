#version 330

// Moves the vertices of water, ice floes, lava and mist.

#include "Instance.glsl"
#include "Tones.glsl"

out vec3 at;
flat out float speed;

void main()
{
    at = toWorld(vec4(position, 1.0));
    // The whole surface uses the speed at its center. If the speed varied, the pattern would get more and more distorted over time.
    speed = tone(Deep, onLand(vec3(worldX.w, worldY.w, worldZ.w))).a;
    gl_Position = viewProjection * vec4(at, 1.0);
}
