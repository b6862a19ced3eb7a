#version 330

// Draws visual effects. Their colors are already multiplied by their opacity. Colors with an opacity of 0 add light.

in vec2 uv;
in vec4 tint;
uniform sampler2D picture;
uniform vec2 screen;
// The hero's position on the screen, half his height there, and his distance. Effects in front of him become transparent, unless the distance is 0.
uniform vec4 heroPlace;
out vec4 result;

void main()
{
    result = texture(picture, uv) * tint;
    if (1.0 / gl_FragCoord.w >= heroPlace.w) return;
    vec2 beside = (gl_FragCoord.xy / screen * 2.0 - 1.0 - heroPlace.xy) * vec2(screen.x / screen.y / 0.72, 1.0) / heroPlace.z;
    result *= mix(0.28, 1.0, smoothstep(0.55, 1.0, length(beside)));
}
