using System.Numerics;

namespace Game;

/// <summary>
/// Helpers for colors and materials. The game only uses <see cref="Saturation"/>. Methods that also exist in <see cref="ST"/> return the same results.
/// </summary>
public static class Helpers
{
    public sealed class Wrapper<T>
    {
        public T[] Items = [];
    }

    /// <summary>Multiplies the saturation of a color. Factors below 1 make it grayer.</summary>
    public static Color Saturation(this Color color, float magnitude)
    {
        var (hue, saturation, value) = color.ToHsv();
        return Color.FromHsv(hue, saturation * magnitude, value);
    }

    public static Color Brightness(Color color, float magnitude = 1) => ST.Brightness(color, magnitude);

    public static Color Alpha(Color color, float magnitude = 1) => ST.Alpha(color, magnitude);

    public static Vector3 ToVector3(float value) => ST.ToVector3(value);

    public static Vector3 RotateVector(Vector3 vector, float angleDegrees) => ST.RotateVector(vector, angleDegrees);

    public static float GetDirectionTo(Transform transform, Vector3 target) => ST.GetDirectionTo(transform, target);

    public static float GetDirectionTo(Transform transform, Transform target) => ST.GetDirectionTo(transform, target);

    public static float GetDirectionFrom(Transform transform, Vector3 target) => ST.GetDirectionFrom(transform, target);

    public static float GetDirectionFrom(Transform transform, Transform target) => ST.GetDirectionFrom(transform, target.Position);

    public static float Percent(float number, float percentage) => ST.Percent(number, percentage);

    public static float Percent(int number, float percentage) => ST.Percent(number, percentage);

    public static void ShuffleChildren(Transform transform) => ST.ShuffleChildren(transform);

    public static T[] FromJson<T>(string json) => ST.FromJson<T>(json);

    public static string ToJson<T>(T[] array, bool prettyPrint = false) => ST.ToJson(array, prettyPrint);

    public static T GetRandomEnumValue<T>() where T : struct, Enum => ST.GetRandomEnumValue<T>();

    /// <summary>An easing curve that is very fast at first and then becomes slower and slower.</summary>
    public static float EaseOut(this object? owner, float t) => 1 - MathF.Pow(1 - t, 20);

    public static float LinearLerp(this object? owner, float startValue, float endValue, float t) => endValue * t + (1 - t) * startValue;

    /// <summary>Fades the base color of a renderer from one color to another. The shade and the outline fade to darker versions of the new color.</summary>
    public static void AnimateColorFrom(this Renderer renderer, Color desiredColor, Color colorFrom, float duration)
    {
        var material = renderer.OwnMaterial();
        Start("_BaseColor", desiredColor);
        Start("_ColorDimCurve", Color.Lerp(desiredColor, Color.Black, 0.25f));
        Start("_OutlineColor", Color.Lerp(desiredColor, Color.Black, 0.5f));

        void Start(string property, Color to) => material.TweenColor(property, to, duration).From(colorFrom);
    }
}
