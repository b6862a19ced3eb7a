using System.Numerics;

namespace Game.Tests;

public class TriggerTests
{
    private readonly List<string> events = [];

    public TriggerTests() => TestGame.StartWithHero();

    private static T CreateTrigger<T>() where T : Component, new()
    {
        var area = SceneObject.Create("Area");
        area.Layer = Layer.PlayerHazard;
        var sphere = area.Add<SphereCollider>();
        sphere.IsTrigger = true;
        sphere.Radius = 2;
        return area.Add<T>();
    }

    private static SceneObject CreateObject(string name, Layer layer)
    {
        var other = SceneObject.Create(name);
        other.Layer = layer;
        other.Transform.Position = new(20, 0, 0);
        other.Add<SphereCollider>();
        return other;
    }

    private static void MoveThrough(SceneObject other)
    {
        other.Transform.Position = new(1, 0, 0);
        TestInput.Wait(0.1);
        other.Transform.Position = new(20, 0, 0);
        TestInput.Wait(0.1);
    }

    private void Subscribe(TouchTriggerer trigger)
    {
        trigger.OnTouchTriggered += actor => events.Add(actor.Name);
        trigger.OnTouchTriggeredWithSelf += (_, self) => events.Add($"itself {ReferenceEquals(self, trigger)}");
        trigger.OnTouchTriggeredWithPos += (_, position) => events.Add($"at {position.X}");
    }

    [Fact]
    public void Touch_events_are_raised_in_order_and_optionally_once()
    {
        var trigger = CreateTrigger<TouchTriggerer>();
        Subscribe(trigger);
        trigger.OnTouchTriggeredObject += o => events.Add($"object {o.Name}");
        var enemy = TestGame.AddEnemy(new(20, 0, 0)).Object;
        var crate = CreateObject("Crate", Layer.Enemy);

        MoveThrough(crate);
        Assert.Empty(events);
        trigger.objectTriggerer = true;
        MoveThrough(enemy);
        Assert.Equal(["object Enemy", "Enemy", "itself True", "at 0"], events);

        events.Clear();
        trigger.disableAfterTrigger = true;
        MoveThrough(crate);
        MoveThrough(enemy);
        Assert.Equal(["object Crate"], events);

        events.Clear();
        trigger.Reset();
        MoveThrough(enemy);
        MoveThrough(enemy);
        Assert.Equal(["object Enemy", "object Enemy"], events);
    }

    [Fact]
    public void Area_reports_the_objects_inside_it_at_intervals()
    {
        var area = CreateTrigger<FlamethrowerController>();
        area.triggerInterval = 0.25f;
        area.maxTargets = 1;
        area.OnTriggersStay += (collider, _) => events.Add(collider.Name);
        area.OnTriggererExit += collider => events.Add($"{collider.Name} left");
        area.OnDestroyed += () => events.Add("over");
        SceneObject first = CreateObject("First", Layer.Enemy), second = CreateObject("Second", Layer.Enemy);
        first.Transform.Position = new(1, 0, 0);
        TestInput.Wait(0.1);
        second.Transform.Position = new(-1, 0, 0);
        TestInput.Wait(0.1);
        Assert.Empty(events);
        TestInput.Wait(0.4);
        Assert.Equal(["First", "First"], events);

        events.Clear();
        first.Transform.Position = new(20, 0, 0);
        TestInput.Wait(0.3);
        area.disabled = true;
        TestInput.Wait(1);
        area.Object.Destroy();
        TestInput.Wait(0.1);
        Assert.Equal(["First left", "Second", "over"], events);
    }

    [Fact]
    public void Only_the_hero_can_pick_up_an_item_and_only_once()
    {
        var item = CreateTrigger<OnPickUpTrigger>();
        item.OnPickUp += () => events.Add("taken");
        MoveThrough(CreateObject("Wolf", Layer.Enemy));
        var hero = CreateObject("Hero", Layer.Enemy);
        hero.Tag = "Player";
        MoveThrough(hero);
        MoveThrough(hero);
        Assert.Equal(["taken"], events);
    }
}
