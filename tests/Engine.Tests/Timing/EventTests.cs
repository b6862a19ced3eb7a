namespace Engine.Tests;

public class EventTests
{
    private readonly Event<int> changed = new();
    private readonly List<string> heard = [];

    public EventTests() => GameLoop.Reset();

    [Fact]
    public void Handlers_end_with_their_component()
    {
        var always = SceneObject.Create("Always").Add<Listener>();
        var whileActive = SceneObject.Create("While active").Add<Listener>();
        always.Heard = whileActive.Heard = heard;
        var changed = this.changed;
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
        var changed = this.changed;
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
        var changed = this.changed;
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

    private sealed class Listener : Component
    {
        public List<string> Heard = [];

        public void Hear(int value) => Heard.Add($"{Name} {value}");
    }
}
