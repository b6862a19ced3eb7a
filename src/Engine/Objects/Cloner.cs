using System.Collections;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine;

/// <summary>
/// On a private field: templates can set the field, and copies of the component keep its value. Public fields and auto-properties don't need this.
/// On a class that isn't a component: its objects are copied together with the component that refers to them, instead of being shared.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>
/// Marks a public field or property as runtime state. Templates can't set it, and copies don't keep its value.
/// On a class: the same for all fields of this type.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class)]
public sealed class NotAuthoredAttribute : Attribute;

/// <summary>Copies object trees with their authored values. References within the tree then point to the copied objects.</summary>
internal static class Cloner
{
    private static readonly Dictionary<Type, FieldInfo[]> fieldsOfType = [];
    private static readonly Dictionary<Type, Action<object, object, Dictionary<object, object>>> copiers = [];

    /// <summary>Maximum number of entries in a dictionary that is kept for reuse. Clearing a larger one takes longer than creating a new one.</summary>
    private const int MaxReusedCount = 500;

    // Collections from the last copy. They are reused because fights copy objects in many frames.
    private static Dictionary<object, object>? sparePairs;
    private static List<(Component From, Component To)>? spareParts;

    public static SceneObject Copy(SceneObject source)
    {
        var (copies, parts) = (sparePairs ?? new(ReferenceEqualityComparer.Instance), spareParts ?? []);
        sparePairs = null;
        spareParts = null;
        var copy = CopyShape(source, copies);
        // Collect the components first, because copying their fields adds more objects to the dictionary.
        foreach (var (from, to) in copies)
            if (from is Component part)
                parts.Add((part, (Component)to));
        foreach (var (from, to) in parts)
            CopyFields(from, to, copies);
        if (copies.Count > MaxReusedCount)
            return copy;
        copies.Clear();
        parts.Clear();
        sparePairs = copies;
        spareParts = parts;
        return copy;
    }

    /// <summary>Returns the fields that templates can set. Copies keep their values.</summary>
    public static FieldInfo[] FieldsOf(Type type)
    {
        if (fieldsOfType.TryGetValue(type, out var fields))
            return fields;
        var found = new List<FieldInfo>();
        for (var t = type; t is not null && t != typeof(Component) && t != typeof(object); t = t.BaseType)
            foreach (var field in t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (IsAuthored(field))
                    found.Add(field);
        return fieldsOfType[type] = [.. found];
    }

    private static bool IsAuthored(FieldInfo field)
    {
        if (field.IsInitOnly || typeof(Delegate).IsAssignableFrom(field.FieldType) ||
            field.IsDefined(typeof(NotAuthoredAttribute)) || field.FieldType.IsDefined(typeof(NotAuthoredAttribute)))
            return false;
        if (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute)))
            return true;
        // Of the remaining fields, only the backing fields of public auto-properties count. Their names start with '<'.
        if (!field.Name.StartsWith('<'))
            return false;
        var property = field.DeclaringType!.GetProperty(field.Name[1..field.Name.IndexOf('>')], BindingFlags.Instance | BindingFlags.Public);
        return property?.SetMethod is { IsPublic: true } && !property.IsDefined(typeof(NotAuthoredAttribute));
    }

    private static SceneObject CopyShape(SceneObject source, Dictionary<object, object> copies)
    {
        var copy = new SceneObject(source.Name, source.Transform.GetType())
        {
            Tag = source.Tag,
            Layer = source.Layer,
            Active = source.Active,
        };
        copies[source] = copy;
        copies[source.Transform] = copy.Transform;
        foreach (var component in source.ComponentList)
        {
            if (component is Transform)
                continue;
            var copiedComponent = (Component)Activator.CreateInstance(component.GetType())!;
            copiedComponent.Object = copy;
            copiedComponent.Enabled = component.Enabled;
            copy.ComponentList.Add(copiedComponent);
            copies[component] = copiedComponent;
        }
        foreach (var child in source.Transform.ChildList)
            if (!child.Object.IsMarked)
                CopyShape(child.Object, copies).Transform.SetParent(copy.Transform, keepWorldPose: false);
        return copy;
    }

    private static void CopyFields(object from, object to, Dictionary<object, object> copies)
    {
        if (!copiers.TryGetValue(from.GetType(), out var copier))
            copiers[from.GetType()] = copier = MakeCopier(from.GetType());
        copier(from, to, copies);
    }

    /// <summary>
    /// Compiles a method that copies all authored fields of a class. Plain reflection would be too slow, because a window can contain thousands of components.
    /// </summary>
    private static Action<object, object, Dictionary<object, object>> MakeCopier(Type type)
    {
        ParameterExpression from = Expression.Parameter(typeof(object)), to = Expression.Parameter(typeof(object)),
            copies = Expression.Parameter(typeof(Dictionary<object, object>));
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
                value = Expression.Convert(Expression.Call(copyValue, value, copies), field.FieldType);
            steps.Add(Expression.Assign(Expression.Field(target, field), value));
        }
        return Expression.Lambda<Action<object, object, Dictionary<object, object>>>(Expression.Block([source, target], steps), from, to, copies).Compile();
    }

    private static object? CopyValue(object? value, Dictionary<object, object> copies)
    {
        if (value is null || value is string || value.GetType().IsValueType)
            return value;
        if (copies.TryGetValue(value, out var existingCopy))
            return existingCopy;
        switch (value)
        {
            case EngineObject:
                return value;
            case Array array:
                var arrayCopy = (Array)array.Clone();
                if (!array.GetType().GetElementType()!.IsValueType)
                    for (int i = 0; i < arrayCopy.Length; i++)
                        arrayCopy.SetValue(CopyValue(array.GetValue(i), copies), i);
                return arrayCopy;
            case IDictionary map:
                var mapCopy = (IDictionary)Activator.CreateInstance(map.GetType())!;
                foreach (DictionaryEntry entry in map)
                    mapCopy.Add(entry.Key, CopyValue(entry.Value, copies));
                return mapCopy;
            case IList list:
                var listCopy = (IList)Activator.CreateInstance(list.GetType())!;
                foreach (var item in list)
                    listCopy.Add(CopyValue(item, copies));
                return listCopy;
        }
        if (!value.GetType().IsDefined(typeof(AuthoredAttribute), inherit: true))
            return value;
        var copy = Activator.CreateInstance(value.GetType())!;
        copies[value] = copy;
        CopyFields(value, copy, copies);
        return copy;
    }
}
