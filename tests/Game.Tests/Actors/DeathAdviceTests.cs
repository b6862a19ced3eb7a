using System.Reflection;

namespace Game.Tests;

public class DeathAdviceTests
{
    [Fact]
    public void Every_death_tip_belongs_to_an_existing_attack()
    {
        var methods = typeof(QVActor).Assembly.GetTypes()
            .SelectMany(static type => type.GetMethods(BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
            .Select(static method => method.Name).ToHashSet();
        string[] keys = [.. StringTables.Keys("Generic").Where(static key => key.StartsWith("death_", StringComparison.Ordinal))];
        Assert.NotEmpty(keys);
        Assert.DoesNotContain(keys, key => key.Split('_')[^1] is var attack && attack != "Helpers" && !methods.Contains(attack));
    }

    [Fact]
    public void Player_gets_a_tip_about_the_attack_that_killed_the_hero()
    {
        var hero = TestGame.StartWithHero();
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        var enemy = TestGame.AddEnemy(new(1, 0, 0));
        hero.TakeDamage(1e6f, enemy, ignoreArmor: true, attackName: "Leap");
        Assert.Equal(ST.Text("death_Leap"), hero.TakeAdviceAfterDeath());
        Assert.Null(hero.TakeAdviceAfterDeath());
    }
}
