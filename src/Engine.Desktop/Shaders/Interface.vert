#version 330

// Draws the user interface. Positions are in pixels.

layout(location = 0) in vec2 position;
layout(location = 1) in vec2 textureCoordinate;
layout(location = 2) in vec4 color;
// The visible area: its lower left and upper right corner.
layout(location = 3) in vec4 mask;
// Radius of the corners of the visible area, and how far the colors change to gray and to white.
layout(location = 4) in vec3 extra;
uniform vec2 screen;
out vec2 at;
out vec2 uv;
out vec4 tint;
out vec4 clip;
out vec3 more;

void main()
{
    at = position;
    uv = textureCoordinate;
    tint = color;
    clip = mask;
    more = extra;
    gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
}
