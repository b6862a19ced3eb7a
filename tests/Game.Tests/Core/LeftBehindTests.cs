using System.Reflection;

namespace Game.Tests;

public class LeftBehindTests
{
    /// <summary>Whoever still listens keeps the whole world that he stood in.</summary>
    [Fact]
    public void What_a_scene_leaves_behind_listens_to_nothing()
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
            where listener.Target is Component gone && !gone.Alive()
            select $"{field.DeclaringType!.Name}.{field.Name}: {listener.Method.DeclaringType!.Name}.{listener.Method.Name}");
    }
}
