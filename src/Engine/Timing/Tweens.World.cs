using System.Numerics;

namespace Engine;

/// <summary>Tweens of materials, lights, fog, effects and shapes on the ground.</summary>
public static class WorldTweens
{
    // Materials, and the properties that one renderer has for itself (Renderer.Overrides).

    public static Tween TweenFloat(this PropertySet set, int property, float to, double seconds) =>
        Tweens.To(set, () => set.GetFloat(property), v => set.SetFloat(property, v), to, seconds);

    public static Tween TweenFloat(this PropertySet set, string property, float to, double seconds) => set.TweenFloat(PropertySet.IdOf(property), to, seconds);

    public static Tween TweenColor(this PropertySet set, int property, Color to, double seconds) =>
        Tweens.To(set, () => set.GetColor(property), v => set.SetColor(property, v), to, seconds);

    public static Tween TweenColor(this PropertySet set, string property, Color to, double seconds) => set.TweenColor(PropertySet.IdOf(property), to, seconds);

    public static Tween TweenTiling(this PropertySet set, string texture, Vector2 to, double seconds) =>
        Tweens.To(set, () => set.GetTiling(texture).Tiling, v => set.SetTiling(texture, v, set.GetTiling(texture).Offset), to, seconds);

    public static Tween TweenOffset(this PropertySet set, string texture, Vector2 to, double seconds) =>
        Tweens.To(set, () => set.GetTiling(texture).Offset, v => set.SetTiling(texture, set.GetTiling(texture).Tiling, v), to, seconds);

    public static Tween TweenColor(this Material material, Color to, double seconds) =>
        Tweens.Make(material, material, static o => ((Material)o).BaseColor, static (o, v) => ((Material)o).BaseColor = v.Color, to, seconds);

    public static Tween TweenAlpha(this Material material, float to, double seconds) =>
        Tweens.Make(material, material, static o => ((Material)o).BaseColor.A,
            static (o, v) => ((Material)o).BaseColor = ((Material)o).BaseColor.WithAlpha(v.Float), to, seconds);

    // Renderers.

    public static Tween TweenTint(this Renderer renderer, Color to, double seconds) =>
        Tweens.Make(renderer, renderer, static o => ((Renderer)o).Tint, static (o, v) => ((Renderer)o).Tint = v.Color, to, seconds);

    /// <param name="to">0..100</param>
    public static Tween TweenShape(this SkinnedRenderer renderer, string shape, float to, double seconds) =>
        Tweens.To(renderer, () => renderer.GetShape(shape), v => renderer.SetShape(shape, v), to, seconds);

    /// <inheritdoc cref="TweenShape(SkinnedRenderer, string, float, double)"/>
    public static Tween TweenShape(this SkinnedRenderer renderer, int shape, float to, double seconds) =>
        Tweens.To(renderer, () => renderer.GetShape(shape), v => renderer.SetShape(shape, v), to, seconds);

    public static Tween TweenColor(this SpriteRenderer sprite, Color to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Color, static (o, v) => ((SpriteRenderer)o).Color = v.Color, to, seconds);

    public static Tween TweenAlpha(this SpriteRenderer sprite, float to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Color.A,
            static (o, v) => ((SpriteRenderer)o).Color = ((SpriteRenderer)o).Color.WithAlpha(v.Float), to, seconds);

    public static Tween TweenSize(this SpriteRenderer sprite, float to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Size, static (o, v) => ((SpriteRenderer)o).Size = v.Float, to, seconds);

    // Light and air.

    public static Tween TweenIntensity(this PointLight light, float to, double seconds) =>
        Tweens.Make(light, light, static o => ((PointLight)o).Intensity, static (o, v) => ((PointLight)o).Intensity = v.Float, to, seconds);

    public static Tween TweenColor(this PointLight light, Color to, double seconds) =>
        Tweens.Make(light, light, static o => ((PointLight)o).Color, static (o, v) => ((PointLight)o).Color = v.Color, to, seconds);

    public static Tween TweenIntensity(this Sun sun, float to, double seconds) =>
        Tweens.Make(sun, sun, static o => ((Sun)o).Intensity, static (o, v) => ((Sun)o).Intensity = v.Float, to, seconds);

    public static Tween TweenColor(this Sun sun, Color to, double seconds) =>
        Tweens.Make(sun, sun, static o => ((Sun)o).Color, static (o, v) => ((Sun)o).Color = v.Color, to, seconds);

    public static Tween TweenFogStart(this SceneLook look, float to, double seconds) =>
        Tweens.Make(look, look, static o => ((SceneLook)o).FogStart, static (o, v) => ((SceneLook)o).FogStart = v.Float, to, seconds);

    public static Tween TweenFogEnd(this SceneLook look, float to, double seconds) =>
        Tweens.Make(look, look, static o => ((SceneLook)o).FogEnd, static (o, v) => ((SceneLook)o).FogEnd = v.Float, to, seconds);

    public static Tween TweenFogDensity(this SceneLook look, float to, double seconds) =>
        Tweens.Make(look, look, static o => ((SceneLook)o).FogDensity, static (o, v) => ((SceneLook)o).FogDensity = v.Float, to, seconds);

    public static Tween TweenFogColor(this SceneLook look, Color to, double seconds) =>
        Tweens.Make(look, look, static o => ((SceneLook)o).FogColor, static (o, v) => ((SceneLook)o).FogColor = v.Color, to, seconds);

    // Effects.

    public static Tween TweenSpeed(this ParticleSystem particles, float to, double seconds) =>
        Tweens.Make(particles, particles, static o => ((ParticleSystem)o).Speed.Max, static (o, v) => ((ParticleSystem)o).Speed = v.Float, to, seconds);

    /// <summary>Moves one point of a line.</summary>
    public static Tween TweenPoint(this LineRenderer line, int point, Vector3 to, double seconds) =>
        Tweens.To(line, () => line.Points[point], v => line.Points[point] = v, to, seconds);

    public static Tween TweenWidth(this LineRenderer line, float to, double seconds) =>
        Tweens.Make(line, line, static o => ((LineRenderer)o).Width, static (o, v) => ((LineRenderer)o).Width = v.Float, to, seconds);

    /// <summary>Both ends.</summary>
    public static Tween TweenColor(this LineRenderer line, Color to, Color toEnd, double seconds)
    {
        (Color Begin, Color End)? start = null;
        return Tweens.Share(line, seconds, share =>
        {
            start ??= (line.Color, line.EndColor);
            line.Color = start.Value.Begin + (to + start.Value.Begin * -1) * share;
            line.EndColor = start.Value.End + (toEnd + start.Value.End * -1) * share;
        });
    }

    // Shapes on the ground.

    public static Tween TweenRadius(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Radius, static (o, v) => ((GroundShape)o).Radius = v.Float, to, seconds);

    public static Tween TweenThickness(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Thickness, static (o, v) => ((GroundShape)o).Thickness = v.Float, to, seconds);

    public static Tween TweenDashOffset(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).DashOffset, static (o, v) => ((GroundShape)o).DashOffset = v.Float, to, seconds);

    public static Tween TweenFilled(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Filled, static (o, v) => ((GroundShape)o).Filled = v.Float, to, seconds);

    public static Tween TweenColor(this GroundShape shape, Color to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Color, static (o, v) => ((GroundShape)o).Color = v.Color, to, seconds);

    public static Tween TweenAlpha(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Color.A,
            static (o, v) => ((GroundShape)o).Color = ((GroundShape)o).Color.WithAlpha(v.Float), to, seconds);
}
