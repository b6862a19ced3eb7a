namespace Game.Tests;

public class HeroArrivalTests
{
    private readonly List<string> log = [];

    [Fact]
    public void All_who_wait_join_the_hero_once_in_their_order()
    {
        var hub = Playing.Start();
        Ask("screen", HeroStep.Screens);
        Ask("asleep", HeroStep.World).Object.Active = false;
        Ask("broken", HeroStep.Strength, () => throw new InvalidOperationException());
        var eager = Ask("strong", HeroStep.Strength);
        GameLoop.Step(0.02);
        Assert.Empty(log);

        Playing.AddHero(hub);
        GameLoop.Step(0.02);
        Assert.Equal(["broken", "strong", "screen"], log);

        eager.WhenHeroIsHere(HeroStep.World, () => log.Add("late"));
        GameLoop.Step(0.02);
        Assert.Equal("late", log[3..].Single());
    }

    private Transform Ask(string name, HeroStep step, Action? then = null)
    {
        var owner = SceneObject.Create(name).Transform;
        owner.WhenHeroIsHere(step, Join);
        owner.WhenHeroIsHere(step, Join);
        return owner;

        void Join()
        {
            log.Add(name);
            then?.Invoke();
        }
    }
}
