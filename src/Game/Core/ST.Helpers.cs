using System.Globalization;
using System.Numerics;
using Newtonsoft.Json;

namespace Game;

public static partial class ST
{
    public static Color Alpha(this Color color, float magnitude = 1) => color.WithAlpha(magnitude);

    public static Color Brightness(this Color color, float magnitude = 1)
    {
        var (hue, saturation, value) = color.ToHsv();
        return Color.FromHsv(hue, saturation, value * magnitude);
    }

    public static Color LessSaturate(this Color color, float magnitude = 1)
    {
        var (hue, saturation, value) = color.ToHsv();
        return Color.FromHsv(hue, saturation * magnitude, value);
    }

    /// <summary>Not used by the game.</summary>
    public static Color DeSaturate(this Color color, float lightness = 1)
    {
        var (hue, _, value) = color.ToHsv();
        return Color.FromHsv(hue, 0, value * lightness);
    }

    public static string ColorToHex(Color color) =>
        string.Create(CultureInfo.InvariantCulture, $"#{(int)(color.R * 255):X2}{(int)(color.G * 255):X2}{(int)(color.B * 255):X2}");

    /// <summary>Converts six or eight hexadecimal digits, with or without "#", to a color. Returns opaque white for anything else.</summary>
    public static Color ColorFromHex(string? hex)
    {
        string digits = (hex ?? "").Replace("#", "").Trim();
        if (digits.Length is not (6 or 8) || Pair(0) is not { } red || Pair(2) is not { } green || Pair(4) is not { } blue)
            return Color.White;
        return new(red, green, blue, digits.Length == 8 ? Pair(6) ?? 1 : 1);

        float? Pair(int at) =>
            byte.TryParse(digits.AsSpan(at, 2), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out byte value) ? value / 255f : null;
    }

    /// <summary>Returns the color that represents a material in the UI.</summary>
    public static Color GetColorDimFromMaterial(Material material) => material.BaseColor * material.GetColor(Material.ColorDimId);

    public static void Shuffle<T>(this IList<T> list) => Rng.Shuffle(list);

    /// <summary>Not used by the game.</summary>
    public static T GetRandomEnumValue<T>() where T : struct, Enum => Rng.Pick(Enum.GetValues<T>());

    /// <summary>Not used by the game: allows an array to be stored as a JSON object.</summary>
    public sealed class Wrapper<T>
    {
        public T[] Items = [];
    }

    /// <summary>Not used by the game.</summary>
    public static string ToJson<T>(T[] array, bool prettyPrint = false) =>
        JsonConvert.SerializeObject(new Wrapper<T> { Items = array }, prettyPrint ? Formatting.Indented : Formatting.None);

    /// <summary>Not used by the game.</summary>
    public static T[] FromJson<T>(string json) => JsonConvert.DeserializeObject<Wrapper<T>>(json)?.Items ?? [];

    /// <summary>Not used by the game.</summary>
    public static Vector3 ToVector3(float value) => new(value);

    /// <summary>Not used by the game: returns the vector with some of its components replaced.</summary>
    public static Vector3 Change(this Vector3 vector, float newX = float.NaN, float newY = float.NaN, float newZ = float.NaN) => new(
        float.IsNaN(newX) ? vector.X : newX,
        float.IsNaN(newY) ? vector.Y : newY,
        float.IsNaN(newZ) ? vector.Z : newZ);

    public static Vector3 RotateVector(this Vector3 vector, float angleDegrees) =>
        Vector3.Transform(vector, Rotations.FromEuler(0, angleDegrees, 0));

    /// <summary>Not used by the game: returns the compass heading from the transform to the target, in degrees from 0 to 360.</summary>
    public static float GetDirectionTo(this Transform transform, Vector3 target) => (target - transform.Position).Heading();

    /// <summary>Not used by the game.</summary>
    public static float GetDirectionTo(this Transform transform, Transform target) => transform.GetDirectionTo(target.Position);

    /// <summary>Not used by the game.</summary>
    public static float GetDirectionFrom(this Transform transform, Vector3 target) => (transform.Position - target).Heading();

    /// <summary>Not used by the game.</summary>
    public static float GetDirectionFrom(this Transform transform, Transform target) => transform.GetDirectionFrom(target.Position);

    public static void DestroyAllChildren(this Transform transform) => transform.Object.DestroyChildren();

    public static void DestroyAllChildrenImmediate(this Transform transform, int? skipIndex = null) =>
        transform.Object.DestroyChildren(now: true, spare: skipIndex ?? -1);

    /// <summary>Destroys all objects that still exist, and clears the collection.</summary>
    public static void DestroyAll(this ICollection<SceneObject> objects)
    {
        foreach (var item in objects)
            item.OrNull()?.Destroy();
        objects.Clear();
    }

    /// <inheritdoc cref="DestroyAll(ICollection{SceneObject})"/>
    public static void DestroyAll<T>(this ICollection<T> parts) where T : Component
    {
        foreach (var part in parts)
            part.OrNull()?.Object.Destroy();
        parts.Clear();
    }

    public static void SetLayer(this SceneObject parent, Layer layer, bool includeSelf = true) => parent.SetLayerOfTree(layer, includeSelf);

    /// <summary>Not used by the game.</summary>
    public static void ShuffleChildren(this Transform transform)
    {
        var children = transform.Children.ToList();
        children.Shuffle();
        for (int i = 0; i < children.Count; i++)
            children[i].SiblingIndex = i;
    }

    /// <summary>Raised when the density of particles has changed. Argument: the new density.</summary>
    public static Event<int> OnParticleSettingChange = new();

    public static int CurrentParticleDensity { get; private set; } = Preferences.GetInt("CurrentParticleDensity", 4);

    public static void ChangeParticleDensity(int newDensity)
    {
        if (newDensity == CurrentParticleDensity)
            return;
        CurrentParticleDensity = newDensity;
        Preferences.SetInt("CurrentParticleDensity", newDensity);
        Preferences.Flush();
        OnParticleSettingChange.Raise(newDensity);
    }
}
