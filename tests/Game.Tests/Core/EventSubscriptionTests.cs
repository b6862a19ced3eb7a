using System.Collections;
using System.Reflection;

namespace Game.Tests;

/// <summary>
/// Checks that components add and remove their event handlers in matching hooks: either in <c>Activated</c> and <c>Deactivated</c>, or once, and then in
/// <c>Destroyed</c>. Otherwise a component that is hidden and shown again misses events, or handles them twice.
/// </summary>
public class EventSubscriptionTests
{
    private const BindingFlags Declared =
        BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly Assembly[] assemblies = [typeof(Component).Assembly, typeof(UIManager).Assembly];
    private static readonly Dictionary<Type, FieldInfo[]> fieldsOfType = [];

    private static readonly FieldInfo[] staticFields =
        [.. assemblies.SelectMany(static a => a.GetTypes()).Where(static t => !t.ContainsGenericParameters).SelectMany(FieldsOf).Where(static f => f.IsStatic)];

    [Fact]
    public void Components_keep_their_event_handlers_when_they_are_hidden_and_shown_again()
    {
        HashSet<Type> tested = [];
        List<string> problems = [];
        foreach (string file in ContentFiles.List("templates", ".xml"))
        {
            string[] keys = [.. Templates.KeysOf(file).Where(key => Templates.Get(key) is { } template && FindUntested(template, tested).Count > 0)];
            if (keys.Length == 0)
                continue;
            using var online = new OnlineGame();
            online.SignIn();
            ArmedHero.Create();
            SceneObject.Create("World").Add<WorldManager>();
            foreach (string key in keys)
            {
                var template = Templates.Get(key)!;
                if (FindUntested(template, tested) is not { Count: > 0 } types)
                    continue;
                tested.UnionWith(types);
                var copy = template.Instantiate(template.Transform is RectTransform ? ST.UIManager.OverlayCanvasRect : null);
                TestInput.Wait(0.75);
                if (!copy.Alive())
                    continue;
                var before = FindHandlers(types);
                copy.Active = false;
                TestInput.Wait(0.1);
                copy.Active = true;
                TestInput.Wait(0.75);
                var after = FindHandlers(types);
                problems.AddRange(
                    from handler in before
                    where handler.Key.Owner.IsActiveAndEnabled && after.GetValueOrDefault(handler.Key) != handler.Value
                    select $"{key}: {handler.Key.Owner.GetType().Name}.{handler.Key.Method} handles {handler.Key.Event} {after.GetValueOrDefault(handler.Key)} times");
                copy.DestroyNow();
            }
        }
        Check.None(problems);
    }

    /// <summary>Returns the classes of a template that do something when they are activated or deactivated, and haven't been tested yet.</summary>
    private static HashSet<Type> FindUntested(SceneObject template, HashSet<Type> tested) =>
    [
        .. template.GetAllInChildren<Component>().Select(static component => component.GetType())
            .Where(type => !tested.Contains(type) && (Overrides(type, "Activated") || Overrides(type, "Deactivated"))),
    ];

    private static bool Overrides(Type type, string hook) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(Component);

    /// <summary>Searches everything that the game refers to for events, and counts the handlers that are methods of the given classes.</summary>
    private static Dictionary<(Component Owner, string Method, string Event), int> FindHandlers(HashSet<Type> types)
    {
        Dictionary<(Component, string, string), int> found = [];
        HashSet<object> seen = new(ReferenceEqualityComparer.Instance);
        Stack<object> open = [];
        foreach (var field in staticFields)
            Visit(field, owner: null);
        while (open.TryPop(out object? next))
            if (next is IEnumerable list && !assemblies.Contains(next.GetType().Assembly))
                foreach (object? item in next is IDictionary dictionary ? dictionary.Values : list)
                    Add(item);
            else
                foreach (var field in FieldsOf(next.GetType()))
                    if (!field.IsStatic)
                        Visit(field, next);
        return found;

        void Visit(FieldInfo field, object? owner)
        {
            object? value = field.GetValue(owner);
            if (value is not Delegate handlers)
            {
                Add(value);
                return;
            }
            if (field.DeclaringType!.GetEvent(field.Name, Declared) is null)
                return;
            foreach (var handler in handlers.GetInvocationList())
                if (handler.Target is Component component && component != owner && types.Contains(component.GetType()))
                {
                    var key = (component, handler.Method.Name, $"{field.DeclaringType.Name}.{field.Name}");
                    found[key] = found.GetValueOrDefault(key) + 1;
                }
        }

        void Add(object? value)
        {
            if (value is not (null or string or ValueType or Type or Mesh) && value.GetType().GetElementType()?.IsValueType != true && seen.Add(value))
                open.Push(value);
        }
    }

    /// <summary>Returns all fields of a class and its base classes that can lead to an event.</summary>
    private static FieldInfo[] FieldsOf(Type type)
    {
        if (fieldsOfType.TryGetValue(type, out var cachedFields))
            return cachedFields;
        List<FieldInfo> fields = [];
        for (var current = type; current is not null && assemblies.Contains(current.Assembly); current = current.BaseType)
            fields.AddRange(current.GetFields(Declared).Where(static f => !f.IsLiteral && !f.FieldType.IsValueType && !f.FieldType.IsPointer && f.FieldType != typeof(string)));
        return fieldsOfType[type] = [.. fields];
    }
}
