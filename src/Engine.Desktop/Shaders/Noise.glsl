// Random patterns.

// Returns a random number from 0 to 1 that is always the same for a position.
float random(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }

// 1 in the middle of separate dots, one in each cell. "chance" is a random number for each dot.
float dots(vec2 p, float size, out float chance)
{
    vec2 cell = floor(p);
    chance = random(cell);
    vec2 off = (fract(p) - 0.5 - 0.5 * (vec2(fract(chance * 7.0), fract(chance * 13.0)) - 0.5)) * vec2(1.0, 1.35);
    return 1.0 - smoothstep(size * 0.6, size, length(off));
}
