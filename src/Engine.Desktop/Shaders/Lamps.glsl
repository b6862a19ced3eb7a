// The light of the lamps closest to the center of the view.

uniform int lampCount;
// Position, and radius of the lit area.
uniform vec4 lamps[MaxLamps];
uniform vec4 lampLights[MaxLamps];

vec3 lampsAt(vec3 at, vec3 n)
{
    vec3 sum = vec3(0.0);
    for (int i = 0; i < lampCount; i++)
    {
        vec3 to = lamps[i].xyz - at;
        float far = length(to), near = max(1.0 - far / lamps[i].w, 0.0);
        sum += lampLights[i].rgb * near * near * (0.35 + 0.65 * max(dot(n, to / max(far, 0.001)), 0.0));
    }
    return sum;
}
