using System.Numerics;

namespace Engine;

public static class RenderingTweens
{
    /// <summary>Changes the <see cref="Material.BaseColor"/> over time.</summary>
    public static Tween TweenColor(this Material material, Color to, double seconds) => material.TweenColor(Material.BaseColorId, to, seconds);

    public static Tween TweenColor(this PropertySet set, string property, Color to, double seconds) => set.TweenColor(PropertySet.IdOf(property), to, seconds);

    public static Tween TweenColor(this PropertySet set, int property, Color to, double seconds) =>
        Tweens.To(set, () => set.GetColor(property), value => set.SetColor(property, value), to, seconds);

    public static Tween TweenAlpha(this Material material, float to, double seconds) =>
        Tweens.To(material, () => material.BaseColor.A, value => material.BaseColor = material.BaseColor.WithAlpha(value), to, seconds);

    public static Tween TweenFloat(this PropertySet set, string property, float to, double seconds) => set.TweenFloat(PropertySet.IdOf(property), to, seconds);

    public static Tween TweenFloat(this PropertySet set, int property, float to, double seconds) =>
        Tweens.To(set, () => set.GetFloat(property), value => set.SetFloat(property, value), to, seconds);

    public static Tween TweenAlpha(this SpriteRenderer sprite, float to, double seconds) =>
        Tweens.Make(sprite, sprite, static o => ((SpriteRenderer)o).Alpha, static (o, v) => ((SpriteRenderer)o).Alpha = v.Float, to, seconds);

    public static Tween TweenAlpha(this WorldLabel label, float to, double seconds) =>
        Tweens.Make(label, label, static o => ((WorldLabel)o).Alpha, static (o, v) => ((WorldLabel)o).Alpha = v.Float, to, seconds);

    public static Tween TweenAlpha(this GroundShape shape, float to, double seconds) =>
        Tweens.Make(shape, shape, static o => ((GroundShape)o).Alpha, static (o, v) => ((GroundShape)o).Alpha = v.Float, to, seconds);

    /// <summary>Changes the start and end distance of the fog over time.</summary>
    public static Tween TweenFog(this SceneLook look, Vector2 to, double seconds) =>
        Tweens.Make(look, look, static o => new Vector2(((SceneLook)o).FogStart, ((SceneLook)o).FogEnd),
            static (o, v) => (((SceneLook)o).FogStart, ((SceneLook)o).FogEnd) = (v.Vector2.X, v.Vector2.Y), to, seconds);
}
