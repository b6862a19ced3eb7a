#version 330

// Draws outlines: the same mesh inside out, enlarged by a few pixels along its smoothed normals. A negative color stands for a darker shade of the
// surface.

#include "Instance.glsl"
#include "Haze.glsl"
#include "ToneMapping.glsl"

uniform vec2 screen;
// Outlines below this height are hidden.
uniform float waterline;
flat out vec3 line;
out float dry;
#ifdef HOLE
out vec3 there;
#endif

void main()
{
    prepare();
    vec3 at = toWorld(vec4(position, 1.0));
    vec4 clip = onScreen(at, max(edgeLight.w, 0.0));
    vec4 way = viewProjection * vec4(toWorld(vec4(outline, 0.0)), 0.0);
    vec2 push = way.xy * screen;
    float size = length(push);
    // Outlines get thinner in the distance, so that objects keep their shape.
    float width = ink.w * clamp(14.0 / max(clip.w, 0.1), 0.25, 1.3);
    // A thinner outline would break into dashes. It fades to the color of the surface instead.
    float shown = max(width, 1.6);
    if (size > 0.0001) clip.xy += push / size * shown * 2.0 / screen * clip.w;
    // Draw the outline slightly behind the surface. Otherwise dots of it would be visible in shallow joints, such as those of a roof.
    // Models in windows (w is 1) are large, so a smaller distance is enough, and ornaments on armor keep their outlines.
    clip.z = mix(clip.z, clip.w, 0.001 * min(clip.w, 4.0));
    if (edgeLight.w < 0.0)
    {
        // The line around a marked actor is drawn behind it. Otherwise the line would cross its limbs and other actors close to it. The distance grows with the
        // height, so that the ground doesn't hide the line.
        float behind = clamp(0.5 * (at.y - worldY.w), 0.0, 0.6);
        clip.z += (clip.w - clip.z) * behind / (clip.w + behind);
    }
    vec3 own = mix(vec3(1.0), color.rgb, extra.z) * baseColor.rgb;
    vec3 drawn = mix(own, ink.r < 0.0 ? own * own * 0.5 + vec3(0.03, 0.02, 0.06) : ink.rgb, width / shown);
    line = toneMapped(mix(sunken(pow(drawn, vec3(2.2)), at.y), haze, hazeAt(clip.w)));
    dry = at.y - waterline;
#ifdef HOLE
    there = at;
#endif
    // Objects and vertices without an outline are moved off the screen. These vertices have a direction of 0, which some drivers
    // convert to a small number.
    gl_Position = ink.w > 0.0 && size > 0.0001 && dot(outline, outline) > 0.5 ? clip : vec4(2.0, 2.0, 2.0, 1.0);
}
