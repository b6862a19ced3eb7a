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

    /// <summary>Mounts, trades and buildings arm him after the weapon is in his hand, and with sword and shield armour strikes, too.</summary>
    [Fact]
    public void The_first_blow_counts_the_armour_that_came_last()
    {
        var hero = HeroGround.Enter();
        hero.Give("IronSwordShield");
        hero.stats.SetStat(Stat.Armor, 100);
        hero.CalculateDamage();
        TestInput.Wait(0.5);
        float before = hero.cachedDamage;

        hero.stats.SetStat(Stat.Armor, 200);
        (ST.GameplayManager.gameState, ST.GameplayManager.LoadedStartMenuKey) = (GameState.ReadyToStart, "StartMenu");
        ST.GameplayManager.StartGame();
        TestInput.Wait(5);
        Assert.Equal(2, hero.cachedDamage / before, 0.01f);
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
