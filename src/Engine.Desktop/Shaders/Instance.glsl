// Attributes of a vertex and of the instance that is drawn, and functions that move the vertex.

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec3 outline;
layout(location = 3) in vec4 color;
// Bone, brightness above white, kind of brushstrokes, strength of the wind.
layout(location = 4) in vec4 bone;

// The other attributes are the fields of the C# type Instance, in the same order.
layout(location = 5) in vec4 worldX;
layout(location = 6) in vec4 worldY;
layout(location = 7) in vec4 worldZ;
layout(location = 8) in vec4 baseColor;
layout(location = 9) in vec4 dim;
layout(location = 10) in vec4 emission;
layout(location = 11) in vec4 ink;
layout(location = 12) in vec4 extra;
layout(location = 13) in vec4 cover;
layout(location = 14) in vec4 edgeLight;

uniform mat4 viewProjection;
// Height of the hero's feet, and that of the water he stands in. Both are the same on land.
uniform vec2 heroHeights;

// Draws the hero in front of actors that crowd around him. His feet stay where they are. In water, everything below the surface moves back, so that the
// water covers it. The distance must grow evenly with the height. Otherwise clothes would show through those above them.
vec4 onScreen(vec3 at, float ahead)
{
    vec4 clip = viewProjection * vec4(at, 1.0);
    float nearer = min(ahead * (max(at.y, heroHeights.x) - heroHeights.y), 0.6 * max(clip.w, 0.0));
    clip.z += (clip.z - clip.w) * nearer / max(clip.w - nearer, 0.1);
    return clip;
}

#ifdef SKINNED
uniform sampler2D boneRows;
vec4 boneX, boneY, boneZ;

// Call this before toWorld().
void prepare()
{
    int b = int(bone.x + extra.x + 0.5);
    ivec2 at = ivec2(b % 512 * 3, b / 512);
    boneX = texelFetch(boneRows, at, 0);
    boneY = texelFetch(boneRows, at + ivec2(1, 0), 0);
    boneZ = texelFetch(boneRows, at + ivec2(2, 0), 0);
}

// Converts a position (w is 1) or a direction (w is 0) from the model to the world.
vec3 toWorld(vec4 p)
{
    p.xyz = vec3(dot(p, boneX), dot(p, boneY), dot(p, boneZ));
    return vec3(dot(p, worldX), dot(p, worldY), dot(p, worldZ));
}
#else
uniform float time;

void prepare() { }

vec3 toWorld(vec4 p)
{
    vec3 at = vec3(dot(p, worldX), dot(p, worldY), dot(p, worldZ));
    float wind = p.w * bone.w / 255.0 * 0.07;
    at.xz += wind * vec2(sin(1.7 * time + 0.5 * at.x + 0.3 * at.z), 0.6 * sin(1.3 * time + 0.4 * at.z));
    return at;
}
#endif
