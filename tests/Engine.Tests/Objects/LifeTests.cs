using System.Numerics;

namespace Engine.Tests.Objects;

public interface IProbe;

/// <summary>Records the calls of its lifecycle methods, each with the name of its object.</summary>
public sealed class Probe : Component, IProbe
{
    public static readonly List<string> Heard = [];

    public string Word = "";
    public Probe? Partner;

    /// <summary>What to disable in <see cref="Created"/>: "object", "component", or "" for nothing.</summary>
    public string SwitchesOff = "";

    protected override void Created()
    {
        Say("created");
        if (SwitchesOff == "object")
            Object.Active = false;
        if (SwitchesOff == "component")
            Enabled = false;
    }

    protected override void Activated() => Say("active");

    protected override void FirstFrame() => Say($"start{Word}");

    protected override void Frame() => Say("frame");

    protected override void Deactivated() => Say("inactive");

    /// <summary>Template to instantiate in the same parent when this component is destroyed, or null.</summary>
    public Probe? Remains;

    protected override void Destroyed()
    {
        Say("destroyed");
        Remains?.Instantiate(Transform.Parent);
    }

    private void Say(string hook) => Heard.Add($"{Name} {hook}");
}

public class LifeTests
{
    private readonly SceneObject template;

    public LifeTests()
    {
        GameLoop.Reset();
        Log.Clear();
        Templates.Reload();
        Authoring.Register(typeof(Probe).Assembly);
        Templates.Add("pair.xml", """<Object name="A"><Probe/><Object name="B"><Probe/></Object></Object>""");
        template = Templates.Get("pair")!;
        template.Get<Probe>()!.Partner = template.GetInChildren<Probe>();
        Probe.Heard.Clear();
    }

    private static string[] Take()
    {
        string[] heard = [.. Probe.Heard];
        Probe.Heard.Clear();
        return heard;
    }

    [Fact]
    public void First_frame_sees_fields_that_were_set_after_instantiation()
    {
        var instance = template.Get<Probe>()!.Instantiate();
        Assert.Equal(["A created", "B created", "A active", "B active"], Take());
        instance.Word = " with word";
        GameLoop.Step(0.02);
        Assert.Equal(["A start with word", "B start", "A frame", "B frame"], Take());
        Assert.Same(instance, instance.Partner);
        Assert.Equal("", template.Get<Probe>()!.Word);
    }

    [Fact]
    public void Children_of_an_inactive_parent_are_created_when_it_is_activated()
    {
        var parent = SceneObject.Create("Parent");
        parent.Active = false;
        var instance = template.Get<Probe>()!.Instantiate(parent.Transform);
        instance.Word = " later";
        GameLoop.Step(0.02);
        Assert.Empty(Take());
        parent.Active = true;
        Assert.Equal(["A created", "B created", "A active", "B active"], Take());
        GameLoop.Step(0.02);
        Assert.Equal(["A start later", "B start", "A frame", "B frame"], Take());
    }

    [Fact]
    public void Object_that_deactivates_itself_in_Created_continues_when_activated()
    {
        template.Get<Probe>()!.SwitchesOff = "object";
        var instance = template.Instantiate();
        GameLoop.Step(0.02);
        Assert.Equal(["A created"], Take());
        instance.Active = true;
        Assert.Equal(["B created", "A active", "B active"], Take());
    }

    [Fact]
    public void Component_that_disables_itself_in_Created_is_never_started()
    {
        template.Get<Probe>()!.SwitchesOff = "component";
        template.Instantiate();
        GameLoop.Step(0.02);
        Assert.Equal(["A created", "A inactive", "B created", "B active", "B start", "B frame"], Take());
    }

    [Fact]
    public void Objects_marked_for_destruction_live_until_the_end_of_the_frame()
    {
        var instance = template.Instantiate();
        instance.Add<SphereCollider>();
        var inner = instance.GetAllInChildren<Probe>()[1];
        var list = new List<Probe> { inner };
        var map = new Dictionary<string, SceneObject> { ["a"] = instance };
        IProbe byInterface = inner;
        Take();
        instance.Destroy();
        Assert.True(instance.Alive() && inner.Alive());
        Assert.True(Physics.RayCast(new(0, 5, 0), -Vector3.UnitY));
        GameLoop.Step(0.02);
        Assert.Equal(["A inactive", "B inactive", "A destroyed", "B destroyed"], Take());
        Assert.False(list[0].Alive() || map["a"].Alive());
        Assert.False(byInterface.Alive());
        Assert.Null(inner.OrNull());
        Assert.False(Physics.RayCast(new(0, 5, 0), -Vector3.UnitY));
    }

    [Fact]
    public void Immediate_destruction_is_complete_when_the_call_returns()
    {
        var parent = SceneObject.Create("Parent");
        template.Instantiate(parent.Transform);
        var hidden = template.Instantiate(parent.Transform);
        hidden.Active = false;
        Take();
        parent.DestroyChildren(now: true, spare: 1);
        Assert.Equal(["A inactive", "B inactive", "A destroyed", "B destroyed"], Take());
        Assert.Same(hidden.Transform, Assert.Single(parent.Transform.Children));
        parent.DestroyNow();
        Assert.Equal(["A destroyed", "B destroyed"], Take());
    }

    [Fact]
    public void Objects_added_to_a_parent_during_its_destruction_are_destroyed_too()
    {
        Templates.Add("rest.xml", """<Object name="C"><Probe/></Object>""");
        var parent = SceneObject.Create("Parent");
        template.Get<Probe>()!.Instantiate(parent.Transform).Remains = Templates.Get("rest")!.Get<Probe>();
        Take();
        parent.DestroyNow();
        Assert.Equal(
            ["A inactive", "B inactive", "A destroyed", "C created", "C active", "B destroyed", "C inactive", "C destroyed"], Take());
    }

    [Fact]
    public void Delayed_destruction_uses_game_time_unless_real_time_is_requested()
    {
        var (game, real) = (SceneObject.Create("Game"), SceneObject.Create("Real"));
        game.Destroy(0.1);
        real.Destroy(0.1, realTime: true);
        Time.Scale = 0;
        GameLoop.Step(0.2);
        Assert.Equal((true, false), (game.Alive(), real.Alive()));
        Time.Scale = 1;
        GameLoop.Step(0.05);
        GameLoop.Step(0.05);
        Assert.False(game.Alive());
    }
}
