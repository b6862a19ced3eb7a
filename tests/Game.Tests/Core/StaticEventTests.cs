using System.Reflection;

namespace Game.Tests;

public class StaticEventTests
{
    /// <summary>A destroyed component that is still subscribed to a static event keeps its whole scene in memory.</summary>
    [Fact]
    public void Destroyed_components_are_not_subscribed_to_static_events()
    {
        HeroGround.Enter();
        GameLoop.Reset();

        var events = new[] { typeof(Component).Assembly, typeof(UIManager).Assembly }
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => !type.ContainsGenericParameters)
            .SelectMany(type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            .Where(field => typeof(Delegate).IsAssignableFrom(field.FieldType));
        Assert.Empty(
            from field in events
            from listener in ((Delegate?)field.GetValue(null))?.GetInvocationList() ?? []
            where listener.Target is Component component && !component.Alive()
            select $"{field.DeclaringType!.Name}.{field.Name}: {listener.Method.DeclaringType!.Name}.{listener.Method.Name}");
    }
}
