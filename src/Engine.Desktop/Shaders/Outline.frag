#version 330

// Draws outlines. See Outline.vert.

flat in vec3 line;
in float dry;
#ifdef HOLE
in vec3 there;
#include "Hole.glsl"
#endif
out vec4 result;

void main()
{
#ifdef HOLE
    // Otherwise the dark outline of an object's back would be visible through the hole in its front.
    vec3 way = there - eye;
    float beyond = length(way) - length(hero + vec3(0.0, 0.9, 0.0) - eye);
    // Holes are wider close to the camera, so test a point closer to the camera, where the front of the object is.
    float away = abs(dot(normalize(cross(dFdx(there), dFdy(there))), normalize(way)));
    if (isOpen(there - normalize(way) * (beyond >= 3.0 ? 0.0 : beyond > -2.4 ? beyond + 2.4 : 5.0 * away))) discard;
#endif
    if (dry < 0.0) discard;
    result = vec4(line, 0.0);
}
