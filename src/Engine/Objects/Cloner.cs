using System.Collections;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine;

/// <summary>
/// Marks what a template carries: a private field that is saved and copied, or a plain class whose objects are copied with their owner.
/// Public fields and public auto-properties are authored without it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>Marks a public field or property that is run-time state: neither authored nor copied.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotAuthoredAttribute : Attribute;

/// <summary>Copies object trees with their authored values and inner references.</summary>
internal static class Cloner
{
    private static readonly Dictionary<Type, FieldInfo[]> fieldsOfType = [];
    private static readonly Dictionary<Type, Action<object, object, Dictionary<object, object>>> copiers = [];

    /// <summary>More would take longer to empty than to make anew.</summary>
    private const int MostKept = 500;

    // Of the last copy, for the next: fights copy something in many frames.
    private static Dictionary<object, object>? sparePairs;
    private static List<(Component From, Component To)>? spareParts;

    public static SceneObject Copy(SceneObject source)
    {
        var (twins, parts) = (sparePairs ?? new(ReferenceEqualityComparer.Instance), spareParts ?? []);
        (sparePairs, spareParts) = (null, null);
        var copy = CopyShape(source, twins);
        // Copying fields adds the plain objects that they own.
        foreach (var (from, to) in twins)
            if (from is Component part)
                parts.Add((part, (Component)to));
        foreach (var (from, to) in parts)
            CopyFields(from, to, twins);
        if (twins.Count > MostKept)
            return copy;
        twins.Clear();
        parts.Clear();
        (sparePairs, spareParts) = (twins, parts);
        return copy;
    }

    /// <summary>The fields that a template sets and a copy takes over.</summary>
    public static FieldInfo[] FieldsOf(Type type)
    {
        if (fieldsOfType.TryGetValue(type, out var known))
            return known;
        var found = new List<FieldInfo>();
        for (var t = type; t is not null && t != typeof(Component) && t != typeof(object); t = t.BaseType)
            foreach (var field in t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (IsAuthored(field))
                    found.Add(field);
        return fieldsOfType[type] = [.. found];
    }

    private static bool IsAuthored(FieldInfo field)
    {
        if (field.IsInitOnly || typeof(Delegate).IsAssignableFrom(field.FieldType) || field.IsDefined(typeof(NotAuthoredAttribute)))
            return false;
        if (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute)))
            return true;
        // The hidden field behind a public auto-property.
        if (!field.Name.StartsWith('<'))
            return false;
        var property = field.DeclaringType!.GetProperty(field.Name[1..field.Name.IndexOf('>')], BindingFlags.Instance | BindingFlags.Public);
        return property?.SetMethod is { IsPublic: true } && !property.IsDefined(typeof(NotAuthoredAttribute));
    }

    private static SceneObject CopyShape(SceneObject source, Dictionary<object, object> twins)
    {
        var copy = new SceneObject(source.Name, source.Transform.GetType())
        {
            Tag = source.Tag,
            Layer = source.Layer,
            Active = source.Active,
        };
        twins[source] = copy;
        twins[source.Transform] = copy.Transform;
        foreach (var component in source.ComponentList)
        {
            if (component is Transform)
                continue;
            var twin = (Component)Activator.CreateInstance(component.GetType())!;
            twin.Object = copy;
            twin.Enabled = component.Enabled;
            copy.ComponentList.Add(twin);
            twins[component] = twin;
        }
        foreach (var child in source.Transform.ChildList)
            if (!child.Object.IsMarked)
                CopyShape(child.Object, twins).Transform.SetParent(copy.Transform, keepWorldPose: false);
        return copy;
    }

    private static void CopyFields(object from, object to, Dictionary<object, object> twins)
    {
        if (!copiers.TryGetValue(from.GetType(), out var copier))
            copiers[from.GetType()] = copier = MakeCopier(from.GetType());
        copier(from, to, twins);
    }

    /// <summary>One compiled operation a class: screens copy thousands of parts in a frame.</summary>
    private static Action<object, object, Dictionary<object, object>> MakeCopier(Type type)
    {
        ParameterExpression from = Expression.Parameter(typeof(object)), to = Expression.Parameter(typeof(object)),
            twins = Expression.Parameter(typeof(Dictionary<object, object>));
        ParameterExpression source = Expression.Variable(type), target = Expression.Variable(type);
        var steps = new List<Expression>
        {
            Expression.Assign(source, Expression.Convert(from, type)),
            Expression.Assign(target, Expression.Convert(to, type)),
        };
        var copyValue = typeof(Cloner).GetMethod(nameof(CopyValue), BindingFlags.Static | BindingFlags.NonPublic)!;
        foreach (var field in FieldsOf(type))
        {
            Expression value = Expression.Field(source, field);
            if (!field.FieldType.IsValueType && field.FieldType != typeof(string))
                value = Expression.Convert(Expression.Call(copyValue, value, twins), field.FieldType);
            steps.Add(Expression.Assign(Expression.Field(target, field), value));
        }
        return Expression.Lambda<Action<object, object, Dictionary<object, object>>>(Expression.Block([source, target], steps), from, to, twins).Compile();
    }

    private static object? CopyValue(object? value, Dictionary<object, object> twins)
    {
        if (value is null || value is string || value.GetType().IsValueType)
            return value;
        if (twins.TryGetValue(value, out var twin))
            return twin;
        switch (value)
        {
            case EngineObject:
                return value;
            case Array array:
                var arrayCopy = (Array)array.Clone();
                if (!array.GetType().GetElementType()!.IsValueType)
                    for (int i = 0; i < arrayCopy.Length; i++)
                        arrayCopy.SetValue(CopyValue(array.GetValue(i), twins), i);
                return arrayCopy;
            case IDictionary map:
                var mapCopy = (IDictionary)Activator.CreateInstance(map.GetType())!;
                foreach (DictionaryEntry entry in map)
                    mapCopy.Add(entry.Key, CopyValue(entry.Value, twins));
                return mapCopy;
            case IList list:
                var listCopy = (IList)Activator.CreateInstance(list.GetType())!;
                foreach (var item in list)
                    listCopy.Add(CopyValue(item, twins));
                return listCopy;
        }
        if (!value.GetType().IsDefined(typeof(AuthoredAttribute), inherit: true))
            return value;
        var copy = Activator.CreateInstance(value.GetType())!;
        twins[value] = copy;
        CopyFields(value, copy, twins);
        return copy;
    }
}
