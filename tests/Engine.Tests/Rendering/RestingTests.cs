using System.Numerics;

namespace Engine.Tests.Rendering;

public class RestingTests
{
    public static TheoryData<string, Action<MeshRenderer>> Changes => new()
    {
        { "position", static thing => thing.Transform.Position = Vector3.One },
        { "position of the parent", static thing => thing.Transform.Parent!.Position = Vector3.One },
        { "tint", static thing => thing.Tint = Color.Black },
        { "cover", static thing => thing.Cover = Color.White },
        { "edge light", static thing => thing.EdgeLight = Color.White },
        { "material", static thing => thing.Material = new() },
        { "mesh", static thing => thing.Mesh = new("other") },
    };

    [Theory]
    [MemberData(nameof(Changes))]
    public void Resting_renderer_wakes_when_its_position_or_look_changes(string changed, Action<MeshRenderer> change)
    {
        GameLoop.Reset();
        var things = Enumerable.Range(0, 4).Select(_ => SceneObject.Create("Thing", SceneObject.Create("Cart").Transform).Add<MeshRenderer>()).ToList();
        foreach (var thing in things[..3])
        {
            _ = thing.Bounds;
            thing.Rest();
        }
        Assert.Equal([things[3]], Awake());
        change(things[1]);
        Assert.True(Awake().SetEquals([things[1], things[3]]), changed);

        // Deactivated renderers leave neither gaps nor duplicates in the list.
        things[0].Object.Active = false;
        things[1].Object.Active = false;
        Assert.True(Awake().SetEquals([things[3]]));
        things[0].Object.Active = true;
        Assert.True(Awake().SetEquals([things[0], things[3]]));
        Assert.True(Renderer.Active.ToHashSet().SetEquals([things[0], things[2], things[3]]));

        static HashSet<Renderer> Awake() => [.. Renderer.Active.Take(Renderer.Awake)];
    }
}
