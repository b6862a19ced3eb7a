#version 330

// Moves the vertices of the ground, and computes the light of lamps.

#include "Instance.glsl"
#include "Lamps.glsl"
#include "ShadowVertex.glsl"

out vec3 at;
out vec3 normalThere;
out vec3 inShadow;
out vec3 lampLight;
// 0 where the hero has not discovered the ground yet, otherwise 1.
out float seen;
#ifdef TILES
#include "TileVertex.glsl"
#endif

void main()
{
    at = toWorld(vec4(position, 1.0));
    seen = baseColor.a;
#ifdef TILES
    findBlock();
#endif
    normalThere = normalize(toWorld(vec4(normal, 0.0)));
    lampLight = lampsAt(at, normalThere);
    inShadow = shadowPosition(at, normalThere);
    gl_Position = viewProjection * vec4(at, 1.0);
}
