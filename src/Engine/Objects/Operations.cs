using System.Reflection;

namespace Engine;

/// <summary>An argument with several forms: the operation's parameter says which one it takes.</summary>
public interface IOperationArgument
{
    object? As(Type type);
}

/// <summary>
/// Finds operations by the name that content gives them (a button's click, a clip's event): public, with no or one argument,
/// on the object itself or the nearest parent that has one.
/// </summary>
public static class Operations
{
    private static readonly Dictionary<(Type, string), MethodInfo?> found = [];

    /// <summary>The operation, ready to be called; null with a warning when nobody has one of that name.</summary>
    public static Action<object?>? Find(SceneObject start, string name)
    {
        for (var t = start.Transform; t is not null; t = t.Parent)
            foreach (var component in t.Object.ComponentList)
                if (Method(component.GetType(), name) is { } method)
                    return Bind(component, method);
        Log.Warning($"{start.Name}: no operation `{name}` on it or its parents.");
        return null;
    }

    /// <summary>Calls an operation of one object's components; false when none has it.</summary>
    public static bool Call(SceneObject o, string name, object? argument = null)
    {
        foreach (var component in o.ComponentList)
            if (Method(component.GetType(), name) is { } method)
            {
                Bind(component, method)(argument);
                return true;
            }
        return false;
    }

    private static MethodInfo? Method(Type type, string name)
    {
        if (found.TryGetValue((type, name), out var known))
            return known;
        return found[(type, name)] = type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
            .Where(m => m.Name == name && m.GetParameters().Length <= 1)
            .OrderBy(m => m.GetParameters().Length)
            .FirstOrDefault();
    }

    private static Action<object?> Bind(Component component, MethodInfo method)
    {
        if (method.GetParameters() is not [var parameter])
        {
            var plain = method.ReturnType == typeof(void) ? method.CreateDelegate<Action>(component) : () => method.Invoke(component, null);
            return _ => Guard(component, plain);
        }
        var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
        return argument => Guard(component, () => method.Invoke(component, [Fit(argument, type)]));

        static object? Fit(object? argument, Type type) =>
            argument is null || type.IsInstanceOfType(argument) ? argument
            : argument is IOperationArgument several ? several.As(type)
            : argument is string text ? Authoring.Parse(type, text)
            : type.IsEnum ? Enum.ToObject(type, argument)
            : Convert.ChangeType(argument, type, System.Globalization.CultureInfo.InvariantCulture);
    }

    private static void Guard(Component component, Action call)
    {
        if (!component.Alive())
            return;
        try
        {
            call();
        }
        catch (Exception e)
        {
            Log.Exception(e, component);
        }
    }
}
