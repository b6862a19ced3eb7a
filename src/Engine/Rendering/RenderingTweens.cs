using System.Numerics;

namespace Engine;

/// <summary>Tweens of materials (or of what one renderer has differently, <see cref="Renderer.Overrides"/>), lights, effects and the air.</summary>
public static class RenderingTweens
{
    /// <summary>The tint of a material.</summary>
    public static Tween TweenColor(this Material material, Color to, double seconds) => material.TweenColor(Material.BaseColorId, to, seconds);

    public static Tween TweenColor(this PropertySet set, string property, Color to, double seconds) => set.TweenColor(PropertySet.IdOf(property), to, seconds);

    public static Tween TweenColor(this PropertySet set, int property, Color to, double seconds) =>
        Tweens.To(set, () => set.GetColor(property), value => set.SetColor(property, value), to, seconds);

    public static Tween TweenAlpha(this Material material, float to, double seconds) =>
        Tweens.To(material, () => material.BaseColor.A, value => material.BaseColor = material.BaseColor.WithAlpha(value), to, seconds);

    public static Tween TweenFloat(this PropertySet set, string property, float to, double seconds) => set.TweenFloat(PropertySet.IdOf(property), to, seconds);

    public static Tween TweenFloat(this PropertySet set, int property, float to, double seconds) =>
        Tweens.To(set, () => set.GetFloat(property), value => set.SetFloat(property, value), to, seconds);

    public static Tween TweenTiling(this PropertySet set, string property, Vector2 to, double seconds) =>
        Tweens.To(set, () => set.GetTiling(property).Tiling, value => set.SetTiling(property, value, set.GetTiling(property).Offset), to, seconds);

    public static Tween TweenOffset(this PropertySet set, string property, Vector2 to, double seconds) =>
        Tweens.To(set, () => set.GetTiling(property).Offset, value => set.SetTiling(property, set.GetTiling(property).Tiling, value), to, seconds);

    public static Tween TweenAlpha(this SpriteRenderer sprite, float to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Alpha, static (o, v) => ((SpriteRenderer)o).Alpha = v.Float, to, seconds);

    public static Tween TweenColor(this SpriteRenderer sprite, Color to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Color, static (o, v) => ((SpriteRenderer)o).Color = v.Color, to, seconds);

    public static Tween TweenAlpha(this WorldLabel label, float to, double seconds) =>
        Tweens.Make(label, label, static o => ((WorldLabel)o).Alpha, static (o, v) => ((WorldLabel)o).Alpha = v.Float, to, seconds);

    public static Tween TweenColor(this WorldLabel label, Color to, double seconds) =>
        Tweens.Make(label, label, static o => ((WorldLabel)o).Color, static (o, v) => ((WorldLabel)o).Color = v.Color, to, seconds);

    public static Tween TweenShape(this SkinnedRenderer renderer, string shape, float to, double seconds) =>
        Tweens.To(renderer, () => renderer.GetShape(shape), value => renderer.SetShape(shape, value), to, seconds);

    /// <inheritdoc cref="TweenShape(SkinnedRenderer, string, float, double)"/>
    public static Tween TweenShape(this SkinnedRenderer renderer, int shape, float to, double seconds) =>
        Tweens.To(renderer, () => renderer.GetShape(shape), value => renderer.SetShape(shape, value), to, seconds);

    public static Tween TweenTint(this Renderer renderer, Color to, double seconds) =>
        Tweens.Make(renderer, renderer, static o => ((Renderer)o).Tint, static (o, v) => ((Renderer)o).Tint = v.Color, to, seconds);

    public static Tween TweenIntensity(this Sun sun, float to, double seconds) =>
        Tweens.Make(sun, sun, static o => ((Sun)o).Intensity, static (o, v) => ((Sun)o).Intensity = v.Float, to, seconds);

    public static Tween TweenColor(this Sun sun, Color to, double seconds) =>
        Tweens.Make(sun, sun, static o => ((Sun)o).Color, static (o, v) => ((Sun)o).Color = v.Color, to, seconds);

    public static Tween TweenIntensity(this PointLight light, float to, double seconds) =>
        Tweens.Make(light, light, static o => ((PointLight)o).Intensity, static (o, v) => ((PointLight)o).Intensity = v.Float, to, seconds);

    public static Tween TweenColor(this PointLight light, Color to, double seconds) =>
        Tweens.Make(light, light, static o => ((PointLight)o).Color, static (o, v) => ((PointLight)o).Color = v.Color, to, seconds);

    public static Tween TweenAlpha(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Alpha, static (o, v) => ((GroundShape)o).Alpha = v.Float, to, seconds);

    public static Tween TweenColor(this GroundShape shape, Color to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Color, static (o, v) => ((GroundShape)o).Color = v.Color, to, seconds);

    public static Tween TweenRadius(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Radius, static (o, v) => ((GroundShape)o).Radius = v.Float, to, seconds);

    public static Tween TweenThickness(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Thickness, static (o, v) => ((GroundShape)o).Thickness = v.Float, to, seconds);

    public static Tween TweenDashOffset(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).DashOffset, static (o, v) => ((GroundShape)o).DashOffset = v.Float, to, seconds);

    public static Tween TweenWidth(this LineRenderer line, float to, double seconds) =>
        Tweens.Make(line, line, static o => ((LineRenderer)o).Width, static (o, v) => ((LineRenderer)o).Width = v.Float, to, seconds);

    /// <summary>Width and length: a rectangle grows from its near edge.</summary>
    public static Tween TweenSize(this GroundShape shape, Vector2 to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Size, static (o, v) => ((GroundShape)o).Size = v.Vector2, to, seconds);

    public static Tween TweenFilled(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Filled, static (o, v) => ((GroundShape)o).Filled = v.Float, to, seconds);

    public static Tween TweenSize(this SpriteRenderer sprite, float to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Size, static (o, v) => ((SpriteRenderer)o).Size = v.Float, to, seconds);

    /// <summary>Both ends of a line.</summary>
    public static Tween TweenColor(this LineRenderer line, Color to, Color toEnd, double seconds)
    {
        (Color Begin, Color End)? start = null;
        return Tweens.Share(line, seconds, share =>
        {
            start ??= (line.Color, line.EndColor);
            line.Color = start.Value.Begin * (1 - share) + to * share;
            line.EndColor = start.Value.End * (1 - share) + toEnd * share;
        });
    }

    /// <summary>One point of a line.</summary>
    public static Tween TweenPoint(this LineRenderer line, int index, Vector3 to, double seconds) =>
        Tweens.To(line, () => line.Points[index], value => line.Points[index] = value, to, seconds);

    public static Tween TweenSpeed(this ParticleSystem particles, float to, double seconds) =>
        Tweens.To(particles, () => particles.Speed.Max, value => particles.Speed = value, to, seconds);

    /// <summary>Start and end of the haze.</summary>
    public static Tween TweenFog(this SceneLook look, Vector2 to, double seconds) =>
        Tweens.Make(look, look, static o => new Vector2(((SceneLook)o).FogStart, ((SceneLook)o).FogEnd),
            static (o, v) => (((SceneLook)o).FogStart, ((SceneLook)o).FogEnd) = (v.Vector2.X, v.Vector2.Y), to, seconds);

    public static Tween TweenFogDensity(this SceneLook look, float to, double seconds) =>
        Tweens.Make(look, look, static o => ((SceneLook)o).FogDensity, static (o, v) => ((SceneLook)o).FogDensity = v.Float, to, seconds);

    public static Tween TweenFogColor(this SceneLook look, Color to, double seconds) =>
        Tweens.Make(look, look, static o => ((SceneLook)o).FogColor, static (o, v) => ((SceneLook)o).FogColor = v.Color, to, seconds);
}
