using System.Reflection;

namespace Engine;

/// <summary>An argument that can be converted to several types. The type of the operation's parameter determines which one is used.</summary>
public interface IOperationArgument
{
    object? As(Type type);
}

/// <summary>
/// Finds operations by name. Content uses these names, for example for the click of a button or the event of an animation clip.
/// An operation is a public method with at most one parameter. It can belong to any component of the object or its parents; the nearest one is used.
/// </summary>
public static class Operations
{
    private static readonly Dictionary<(Type, string), MethodInfo?> methodsByName = [];

    /// <summary>Returns a delegate that calls the operation. If there is none with that name, logs a warning and returns null.</summary>
    public static Action<object?>? Find(SceneObject start, string name)
    {
        for (var t = start.Transform; t is not null; t = t.Parent)
            foreach (var component in t.Object.ComponentList)
                if (Method(component.GetType(), name) is { } method)
                    return Bind(component, method);
        Log.Warning($"{start.Name}: Neither this object nor its parents have a public method `{name}` with at most one parameter.");
        return null;
    }

    /// <summary>Calls an operation on the object's own components. Returns whether one of them has it.</summary>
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
        if (methodsByName.TryGetValue((type, name), out var method))
            return method;
        return methodsByName[(type, name)] = type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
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
