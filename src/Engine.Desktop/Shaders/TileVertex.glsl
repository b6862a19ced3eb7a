// Finds the center of a block, how far its column extends above it, and on which sides the ground ends.

out float belowTop;
flat out vec4 block;
flat out vec4 ends;
flat out vec4 endsAcross;
uniform sampler2D heights;
uniform vec3 landX;
uniform vec3 landZ;
uniform float landHeight;

// Heights are read at the centers of blocks, because they are blended at the edges.
float topAt(vec2 at) { vec3 p = vec3(at, 1.0); return textureLod(heights, vec2(dot(p, landX), dot(p, landZ)), 0.0).r + landHeight; }

float endsAt(float x, float z) { return step(topAt(block.xz + vec2(x, z)), block.y - 0.2); }

void findBlock()
{
    block = vec4(worldX.w, worldY.w, worldZ.w, 0.0);
    float top = topAt(block.xz);
    // A black base color marks a wall that has been lowered to show the hero.
    block.w = baseColor.r > 0.0 ? 0.0 : max(top - block.y, 0.1);
    ends = vec4(endsAt(4.0, 0.0), endsAt(-4.0, 0.0), endsAt(0.0, 4.0), endsAt(0.0, -4.0));
    endsAcross = vec4(endsAt(4.0, 4.0), endsAt(-4.0, 4.0), endsAt(4.0, -4.0), endsAt(-4.0, -4.0));
    // The edge of a column is worn where a neighboring column is lower.
    vec2 from = at.xz - block.xz;
    if (position.y > -0.3 && block.w == 0.0 && block.y > top - 0.2 && max(abs(from.x), abs(from.y)) > 1.9)
    {
        float x = from.x > 1.9 ? ends.x : from.x < -1.9 ? ends.y : 0.0, z = from.y > 1.9 ? ends.z : from.y < -1.9 ? ends.w : 0.0;
        float across = min(abs(from.x), abs(from.y)) < 1.9 ? 0.0 : from.y > 0.0 ? (from.x > 0.0 ? endsAcross.x : endsAcross.y)
            : (from.x > 0.0 ? endsAcross.z : endsAcross.w);
        at.y -= 0.22 * max(max(x, z), across);
    }
    belowTop = top - at.y;
}
