#version 330

// Draws objects and actors. Lit.vert lists the features.

in vec4 shaded;
in vec3 direct;
in vec3 inShadow;
in float shine;
in float height;

#include "ToneMapping.glsl"
#include "Haze.glsl"
#include "ShadowFragment.glsl"
#ifdef PAINTED
#include "PaintedFragment.glsl"
#elif defined(HOLE)
in vec3 there;
#include "Hole.glsl"
#endif

// 1 for opaque objects, 0 for transparent ones.
uniform float opaque;
// Opacity of objects that fade because they hide the hero.
uniform float fadedShare;
out vec4 result;

void main()
{
#if defined(HOLE) && !defined(PAINTED)
    if (isOpen(there)) discard;
#endif
    vec3 light = shaded.rgb + (direct.r + direct.g > 0.001 ? direct * sunlit(inShadow) : vec3(0.0));
#ifdef PAINTED
    light *= strokesOnIt();
#endif
    float ahead = 1.0 / gl_FragCoord.w, thick = hazeAt(ahead);
    // Right in front of the camera, faded objects disappear completely. Otherwise they would tint most of the screen.
    float opacity = mix((shaded.a - fadedShare) / (1.0 - fadedShare), shaded.a, smoothstep(3.0, 9.0, ahead));
    // Opaque objects store in the opacity how much they glow.
    result = vec4(toneMapped(mix(sunken(light, height), haze, thick)), opaque > 0.5 ? shine * (1.0 - thick) : opacity);
}
