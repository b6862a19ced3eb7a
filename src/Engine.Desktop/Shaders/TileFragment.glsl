// Walls are built of stones. Each floor has one pale row of stones, so that players can count the floors. A pale line marks where the ground ends.

in float belowTop;
flat in vec4 block;
flat in vec4 ends;
flat in vec4 endsAcross;

// 1 near the edge of the ground. Edges that face away from the camera are wider. Otherwise they would hardly be visible.
float rimOf(vec2 from, float away)
{
    vec4 width = vec4(0.27, away, away, 0.27);
    vec4 toEnd = 2.0 - vec4(from.x, -from.x, from.y, -from.y);
    vec4 toCorner = vec4(max(toEnd.x, toEnd.z), max(toEnd.y, toEnd.z), max(toEnd.x, toEnd.w), max(toEnd.y, toEnd.w));
    vec4 near = max(ends * step(toEnd, width), endsAcross * step(toCorner, vec4(0.27)));
    return max(max(near.x, near.y), max(near.z, near.w));
}

float courseAt(float deep) { return step(deep, 0.5); }

// "deep" is the distance below the top of the floor.
vec3 wallOf(vec3 rock, vec3 joint, vec3 pale, vec2 along, float deep, vec4 fine)
{
    vec2 wobble = 0.1 * (fine.ga - 0.5);
    float row = floor((deep + wobble.y - 0.5) / 1.1667), side = along.x / 2.0 + 0.5 * mod(row, 2.0) + wobble.x * 0.5;
    float below = deep + wobble.y - 0.5 - row * 1.1667, beside = abs(fract(side + 0.5) - 0.5) * 2.0;
    vec3 stone = rock * mix(0.86, 1.12, random(vec2(floor(side), row + along.y))) * (1.0 + 0.1667 * step(below, 0.19));
    vec3 laid = mix(joint, stone, smoothstep(0.03, 0.06, min(min(below, 1.1667 - below), beside)));
    return mix(laid, pale * (0.94 + 0.2 * (fine.g - 0.5)), courseAt(deep + wobble.y))
        * mix(0.6, 1.0, smoothstep(0.04, 0.1, abs(deep + wobble.y - 0.54)));
}

// Brightness of the stones inside a wall, which are visible where it has been cut. They lie in rows.
float stonesInside(vec2 from)
{
    float row = floor(from.y), along = from.x / 2.0 + 0.5 * mod(row, 2.0);
    vec2 toJoint = 0.5 - abs(fract(vec2(along, from.y)) - 0.5);
    return mix(0.4, 0.6 + 0.5 * random(vec2(floor(along), row)), smoothstep(0.03, 0.07, min(2.0 * toJoint.x, toJoint.y)));
}
