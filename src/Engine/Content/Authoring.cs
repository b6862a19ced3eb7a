using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Engine;

/// <summary>A field or property that content can set.</summary>
internal sealed class Member(string name, Type type, bool required, Func<object, object?> get, Action<object, object?> set)
{
    public string Name => name;

    public Type Type => type;

    /// <summary>Whether the member can't be null. If it refers to an object or component, content must provide one.</summary>
    public bool Required => required;

    public object? Get(object owner) => get(owner);

    public void Set(object owner, object? value) => set(owner, value);
}

/// <summary>Everything that content can refer to by name or write as text: component classes, their members, and values.</summary>
public static class Authoring
{
    private static readonly Dictionary<Type, Dictionary<string, Member>> membersOfType = [];
    private static readonly Dictionary<Type, Func<string, object?>> parsers = new() { [typeof(Color)] = text => Theme.Current.FindColor(text) };
    private static readonly HashSet<Assembly> scanned = [];
    private static readonly Dictionary<string, Type> components = [];

    /// <summary>Component classes of all registered assemblies, by name.</summary>
    public static IReadOnlyDictionary<string, Type> Components
    {
        get
        {
            Register(typeof(Authoring).Assembly);
            return components;
        }
    }

    /// <summary>Makes the component classes of an assembly available to templates.</summary>
    public static void Register(Assembly assembly)
    {
        if (!scanned.Add(assembly))
            return;
        foreach (var type in assembly.GetTypes())
            if (type.IsSubclassOf(typeof(Component)) && !type.IsAbstract && !type.IsGenericTypeDefinition)
                components[type == typeof(RectTransform) ? "Rect" : type.Name] = type;
    }

    /// <summary>
    /// Returns whether a type has its own text format: an entry in the parsers above or, for types of the engine and the game, a <c>Parse</c> method.
    /// </summary>
    internal static bool IsWrittenAsText(Type type) =>
        parsers.ContainsKey(type) || type.Assembly != typeof(string).Assembly && !type.IsEnum
            && type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string)]) is not null;

    internal static Dictionary<string, Member> MembersOf(Type type)
    {
        if (membersOfType.TryGetValue(type, out var cachedMembers))
            return cachedMembers;
        var members = new Dictionary<string, Member>(StringComparer.OrdinalIgnoreCase);
        var nullability = new NullabilityInfoContext();
        foreach (var property in type.GetProperties(BindingFlags.Instance | BindingFlags.Public))
            if (property is { CanWrite: true, SetMethod.IsPublic: true, GetMethod: not null } && property.GetIndexParameters().Length == 0
                && property.DeclaringType != typeof(EngineObject) && !property.IsDefined(typeof(NotAuthoredAttribute)))
                members.TryAdd(property.Name, new(property.Name, property.PropertyType,
                    nullability.Create(property).WriteState == NullabilityState.NotNull, property.GetValue, property.SetValue));
        foreach (var field in Cloner.FieldsOf(type))
            if (!field.Name.StartsWith('<'))
                members.TryAdd(field.Name, new(field.Name, field.FieldType,
                    nullability.Create(field).WriteState == NullabilityState.NotNull, field.GetValue, field.SetValue));
        return membersOfType[type] = members;
    }

    /// <summary>Converts text to a value. If that isn't possible, throws a <see cref="FormatException"/> that says what was expected.</summary>
    internal static object? Parse(Type type, string text)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (parsers.TryGetValue(type, out var parser))
            return parser(text) ?? throw new FormatException($"There is no {type.Name} \"{text}\".");
        if (type == typeof(string))
            return text;
        if (type == typeof(bool))
            return text switch { "true" or "yes" => true, "false" or "no" => false, _ => throw new FormatException("Expected true or false.") };
        if (type.IsEnum)
            return Enum.TryParse(type, text.Replace('|', ','), out object? value)
                ? value
                : throw new FormatException($"There is no {type.Name} \"{text}\".{Nearest.Hint(text, Enum.GetNames(type))}");
        if (type == typeof(Vector2))
            return Numbers(text, 2) is var v ? new Vector2(v[0], v[1]) : default;
        if (type == typeof(Vector3))
            return Numbers(text, 3) is var v ? new Vector3(v[0], v[1], v[2]) : default;
        if (type == typeof(Vector4))
            return Numbers(text, 4) is var v ? new Vector4(v[0], v[1], v[2], v[3]) : default;
        if (type == typeof(Quaternion))
            return Numbers(text, 3) is var v ? Rotations.FromEuler(v[0], v[1], v[2]) : default;
        if (type == typeof(LayerMask))
            return LayerMask.Named(text.Split('|', StringSplitOptions.TrimEntries));
        if (type.IsSubclassOf(typeof(DataAsset)))
            return Data.Find(type, text);
        if (ListItemType(type) is { } itemType)
            return ToList(
                type, itemType, text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).Select(part => Parse(itemType, part)));
        if (type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string), typeof(IFormatProvider)]) is { } parse)
            return Invoke(parse, text, CultureInfo.InvariantCulture);
        if (type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string)]) is { } ownParse)
            return Invoke(ownParse, text);
        throw new FormatException($"A value of type {type.Name} can't be written as text.");
    }

    internal static Type? ListItemType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    internal static object ToList(Type type, Type itemType, IEnumerable<object?> items)
    {
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType))!;
        foreach (object? item in items)
            list.Add(item);
        if (!type.IsArray)
            return list;
        var array = Array.CreateInstance(itemType, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    private static object? Invoke(MethodInfo parse, params object[] arguments)
    {
        try
        {
            return parse.Invoke(null, arguments);
        }
        catch (TargetInvocationException e) when (e.InnerException is FormatException or OverflowException)
        {
            throw new FormatException(e.InnerException.Message);
        }
    }

    private static float[] Numbers(string text, int count)
    {
        var parts = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length == 1 && count < 4)
            parts = [.. Enumerable.Repeat(parts[0], count)];
        if (parts.Length != count)
            throw new FormatException($"Expected {count} numbers.");
        var numbers = new float[count];
        for (int i = 0; i < count; i++)
            numbers[i] = float.Parse(parts[i], CultureInfo.InvariantCulture);
        return numbers;
    }
}
