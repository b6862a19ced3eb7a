// Functions for the haze, which depends on the distance, and for the color into which low objects fade.

// Distances at which the haze starts and at which it hides everything, and its density. If the density is not 0, it replaces the distances.
uniform vec3 hazeReach;
uniform vec3 haze;
// Color into which low objects fade, the height at which this starts, and the depth below it at which they are hidden.
uniform vec3 below;
uniform vec2 belowReach;

float hazeAt(float ahead)
{
    if (hazeReach.z > 0.0) return 1.0 - exp(-hazeReach.z * ahead * hazeReach.z * ahead);
    float thick = clamp((ahead - hazeReach.x) / (hazeReach.y - hazeReach.x), 0.0, 1.0);
    return thick * thick * (3.0 - 2.0 * thick);
}

vec3 sunken(vec3 light, float height)
{
    return belowReach.y > 0.0 ? mix(light, below, smoothstep(0.0, 1.0, (belowReach.x - height) / belowReach.y)) : light;
}
