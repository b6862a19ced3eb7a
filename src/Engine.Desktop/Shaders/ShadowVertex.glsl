// Function that converts a position in the world to one on the shadow map.

uniform mat4 sunView;
uniform vec3 toSun;
// Relative size of the area with shadows.
uniform float shadowRoom;

vec3 shadowPosition(vec3 at, vec3 n)
{
    vec3 mapPosition = (sunView * vec4(at, 1.0)).xyz * 0.5 + 0.5;
    // Faces that the sun hits at a low angle need a larger offset. Otherwise they would cast shadows on themselves.
    mapPosition.z -= max(0.0022 * (1.0 - dot(n, toSun)), 0.0007) * shadowRoom;
    return mapPosition;
}
