namespace Engine.Tests;

public class EventTests
{
    private Event<int> changed = new();
    private readonly List<string> heard = [];

    public EventTests() => GameLoop.Reset();

    [Fact]
    public void Handlers_end_with_their_component()
    {
        var always = SceneObject.Create("Always").Add<Listener>();
        var whileActive = SceneObject.Create("While active").Add<Listener>();
        always.Heard = whileActive.Heard = heard;
        changed += always.Hear;
        changed.While(whileActive, whileActive.Hear);
        changed.Raise(1);
        always.Object.Active = whileActive.Object.Active = false;
        changed.Raise(2);
        always.Object.Active = whileActive.Object.Active = true;
        changed.Raise(3);
        always.Object.DestroyNow();
        whileActive.Object.DestroyNow();
        changed.Raise(4);
        Assert.Equal(["Always 1", "While active 1", "Always 2", "Always 3", "While active 3"], heard);
    }

    [Fact]
    public void Handlers_are_called_once_and_in_order()
    {
        changed += First;
        changed += Second;
        changed += First;
        changed.Raise(1);
        changed -= First;
        changed.Raise(2);
        Assert.Equal(["First 1", "Second 1", "Second 2"], heard);

        void First(int value) => heard.Add($"First {value}");

        void Second(int value) => heard.Add($"Second {value}");
    }

    [Fact]
    public void Changes_by_a_handler_take_effect_the_next_time()
    {
        changed += Replace;
        changed += Last;
        changed.Raise(1);
        changed.Raise(2);
        Assert.Equal(["Replace 1", "Last 1", "New 2"], heard);

        void Replace(int value)
        {
            heard.Add($"Replace {value}");
            changed -= Replace;
            changed -= Last;
            changed += New;
        }

        void Last(int value) => heard.Add($"Last {value}");

        void New(int value) => heard.Add($"New {value}");
    }

    [Fact]
    public void Failing_handler_does_not_stop_the_others()
    {
        changed += static _ => throw new InvalidOperationException("Broken");
        changed += value => heard.Add($"Next {value}");
        changed.Raise(1);
        Assert.Equal(["Next 1"], heard);
        Assert.Contains(Log.Entries, static entry => entry.Text.Contains("Broken"));
    }

    [Fact]
    public void Components_can_share_a_handler()
    {
        Action<int> shared = value => heard.Add($"Shared {value}");
        var first = SceneObject.Create("First").Add<Listener>();
        changed.While(first, shared);
        changed.While(SceneObject.Create("Second").Add<Listener>(), shared);
        first.Object.DestroyNow();
        changed.Raise(1);
        Assert.Equal(["Shared 1"], heard);
    }

    [Fact]
    public void While_refuses_handlers_that_would_be_added_twice()
    {
        var owner = SceneObject.Create("Owner").Add<Listener>();
        string tone = "Ding";
        Assert.Throws<ArgumentException>(() => changed.While(owner, _ => heard.Add(tone)));
    }

    private sealed class Listener : Component
    {
        public List<string> Heard = [];

        public void Hear(int value) => Heard.Add($"{Name} {value}");
    }
}
