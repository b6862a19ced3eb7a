using System.Numerics;

namespace Engine.Tests.Objects;

public interface IProbe;

/// <summary>Writes down its hooks with its object's name.</summary>
public sealed class Probe : Component, IProbe
{
    public static readonly List<string> Heard = [];

    public string Word = "";
    public Probe? Partner;

    /// <summary>What it switches off in its first hook: "object", "component" or nothing.</summary>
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

    protected override void Started() => Say($"start{Word}");

    protected override void Frame() => Say("frame");

    protected override void Deactivated() => Say("inactive");

    /// <summary>What it leaves where it stood.</summary>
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
    public void Fields_set_after_creation_are_seen_by_the_start_hook()
    {
        var made = template.Get<Probe>()!.Instantiate();
        Assert.Equal(["A created", "B created", "A active", "B active"], Take());
        made.Word = " with word";
        GameLoop.Step(0.02);
        Assert.Equal(["A start with word", "B start", "A frame", "B frame"], Take());
        Assert.Same(made, made.Partner);
        Assert.Equal("", template.Get<Probe>()!.Word);
    }

    [Fact]
    public void Below_an_inactive_parent_nothing_runs_until_it_is_shown()
    {
        var parent = SceneObject.Create("Parent");
        parent.Active = false;
        var made = template.Get<Probe>()!.Instantiate(parent.Transform);
        made.Word = " later";
        GameLoop.Step(0.02);
        Assert.Empty(Take());
        parent.Active = true;
        Assert.Equal(["A created", "B created", "A active", "B active"], Take());
        GameLoop.Step(0.02);
        Assert.Equal(["A start later", "B start", "A frame", "B frame"], Take());
    }

    [Fact]
    public void Who_hides_itself_when_created_goes_on_when_it_is_shown()
    {
        template.Get<Probe>()!.SwitchesOff = "object";
        var made = template.Instantiate();
        GameLoop.Step(0.02);
        Assert.Equal(["A created"], Take());
        made.Active = true;
        Assert.Equal(["B created", "A active", "B active"], Take());
    }

    [Fact]
    public void Who_switches_itself_off_when_created_hears_only_that()
    {
        template.Get<Probe>()!.SwitchesOff = "component";
        template.Instantiate();
        GameLoop.Step(0.02);
        Assert.Equal(["A created", "A inactive", "B created", "B active", "B start", "B frame"], Take());
    }

    [Fact]
    public void Marked_objects_live_until_the_end_of_the_frame_but_are_not_started()
    {
        var made = template.Instantiate();
        made.Add<SphereCollider>();
        var inner = made.GetAllInChildren<Probe>()[1];
        var list = new List<Probe> { inner };
        var map = new Dictionary<string, SceneObject> { ["a"] = made };
        IProbe byInterface = inner;
        Take();
        made.Destroy();
        Assert.True(made.Alive() && inner != null);
        Assert.True(Physics.RayCast(new(0, 5, 0), -Vector3.UnitY));
        GameLoop.Step(0.02);
        Assert.Equal(["A inactive", "B inactive", "A destroyed", "B destroyed"], Take());
        Assert.True(list[0] == null && map["a"] == null);
        Assert.False(byInterface.Alive());
        Assert.Null(inner.OrNull());
        Assert.False(Physics.RayCast(new(0, 5, 0), -Vector3.UnitY));
    }

    [Fact]
    public void Immediate_destruction_is_over_before_the_next_line()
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
    public void What_is_left_behind_in_a_tree_that_goes_goes_along()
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
    public void Delayed_destruction_counts_game_time_unless_told_otherwise()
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
