// The hole in tall objects through which the hero is seen.

uniform vec3 eye;
// Position of the hero's feet. It is far below the world if there is no hero.
uniform vec3 hero;
uniform float openWidth;
// How many units the hero's body is raised, for example while he is riding.
uniform float heroLift;

bool isOpen(vec3 at)
{
    vec3 way = hero + vec3(0.0, 0.9, 0.0) - eye;
    float far = length(way), ahead = dot(at - eye, way) / far;
    // A tall object right in front of the camera would fill the screen, so it gets a wider hole.
    float wide = openWidth + 3.5 * (1.0 - smoothstep(8.0, 10.5, ahead));
    vec3 aside = at - eye - way * (ahead / far);
    float beside = length(aside),
        opening = (1.0 - smoothstep(1.15, 1.6, beside / wide)) * smoothstep(0.7, 1.1, at.y - hero.y) * smoothstep(0.6, 1.2, far - ahead);
    if (opening <= 0.0) return false;
#ifdef SKINNED
    // Actors must stay visible, too. They get a hole only right in front of the hero, up to his saddle, and are partly transparent
    // around it.
    vec3 above = vec3(0.0, 1.0, 0.0) - way * (way.y / (far * far));
    aside -= above * clamp(dot(aside, above) / dot(above, above), 0.0, heroLift);
    opening = min(opening, 0.5 + 0.5 * (1.0 - smoothstep(0.7, 1.0, length(aside))));
#endif
    const float dots[16] = float[](0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);
    ivec2 pixel = ivec2(gl_FragCoord.xy) & 3;
    return opening * 17.0 > dots[pixel.y * 4 + pixel.x] + 1.0;
}
