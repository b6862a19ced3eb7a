using System.Numerics;

namespace Game.Tests;

public class RelayTests
{
    private readonly List<string> told = [];

    public RelayTests() => Playing.StartFight();

    private static T Area<T>() where T : Component, new()
    {
        var area = SceneObject.Create("Area");
        area.Layer = Layer.PlayerHazard;
        var sphere = area.Add<SphereCollider>();
        (sphere.IsTrigger, sphere.Radius) = (true, 2);
        return area.Add<T>();
    }

    private static SceneObject Thing(string name, Layer layer)
    {
        var thing = SceneObject.Create(name);
        thing.Layer = layer;
        thing.Transform.Position = new(20, 0, 0);
        thing.Add<SphereCollider>();
        return thing;
    }

    private static void Enter(SceneObject thing)
    {
        thing.Transform.Position = new(1, 0, 0);
        Playing.Run(0.1);
        thing.Transform.Position = new(20, 0, 0);
        Playing.Run(0.1);
    }

    private void Listen(TouchTriggerer relay)
    {
        relay.OnTouchTriggered += actor => told.Add(actor.Name);
        relay.OnTouchTriggeredWithSelf += (_, self) => told.Add($"itself {ReferenceEquals(self, relay)}");
        relay.OnTouchTriggeredWithPos += (_, place) => told.Add($"at {place.X}");
    }

    [Fact]
    public void A_touch_is_told_in_order_and_once_if_wanted()
    {
        var relay = Area<TouchTriggerer>();
        Listen(relay);
        relay.OnTouchTriggeredObject += o => told.Add($"object {o.Name}");
        var foe = Playing.AddEnemy(new(20, 0, 0)).Object;
        var crate = Thing("Crate", Layer.Enemy);

        Enter(crate);
        Assert.Empty(told);
        relay.objectTriggerer = true;
        Enter(foe);
        Assert.Equal(["object Enemy", "Enemy", "itself True", "at 0"], told);

        told.Clear();
        relay.disableAfterTrigger = true;
        Enter(crate);
        Enter(foe);
        Assert.Equal(["object Crate"], told);

        told.Clear();
        relay.Reset();
        Enter(foe);
        Enter(foe);
        Assert.Equal(["object Enemy", "object Enemy"], told);
    }

    [Fact]
    public void An_area_tells_in_rounds_who_stands_in_it()
    {
        var area = Area<FlamethrowerController>();
        (area.triggerInterval, area.maxTargets) = (0.25f, 1);
        area.OnTriggersStay += (collider, _) => told.Add(collider.Name);
        area.OnTriggererExit += collider => told.Add($"{collider.Name} left");
        area.OnDestroyed += () => told.Add("over");
        SceneObject first = Thing("First", Layer.Enemy), second = Thing("Second", Layer.Enemy);
        first.Transform.Position = new(1, 0, 0);
        Playing.Run(0.1);
        second.Transform.Position = new(-1, 0, 0);
        Playing.Run(0.1);
        Assert.Empty(told);
        Playing.Run(0.4);
        Assert.Equal(["First", "First"], told);

        told.Clear();
        first.Transform.Position = new(20, 0, 0);
        Playing.Run(0.3);
        area.disabled = true;
        Playing.Run(1);
        area.Object.Destroy();
        Playing.Run(0.1);
        Assert.Equal(["First left", "Second", "over"], told);
    }

    [Fact]
    public void Only_the_hero_picks_up_and_once()
    {
        var thing = Area<OnPickUpTrigger>();
        thing.OnPickUp += () => told.Add("taken");
        Enter(Thing("Wolf", Layer.Enemy));
        var hero = Thing("Hero", Layer.Enemy);
        hero.Tag = "Player";
        Enter(hero);
        Enter(hero);
        Assert.Equal(["taken"], told);
    }
}
