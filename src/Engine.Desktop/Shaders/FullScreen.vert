#version 330

// Covers the whole screen with one triangle. Draw three vertices without any attributes.

const vec2 corners[3] = vec2[](vec2(-1.0, -1.0), vec2(3.0, -1.0), vec2(-1.0, 3.0));
// Position on the screen, from -1 to 1.
out vec2 at;

void main()
{
    at = corners[gl_VertexID];
    gl_Position = vec4(at, 0.99999, 1.0);
}
