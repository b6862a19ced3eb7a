using System.Reflection;

namespace Game.Tests;

public class DeathAdviceTests
{
    [Fact]
    public void Each_line_belongs_to_an_operation_that_strikes()
    {
        var operations = typeof(QVActor).Assembly.GetTypes()
            .SelectMany(static type => type.GetMethods(BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
            .Select(static method => method.Name).ToHashSet();
        string[] keys = [.. StringTables.Keys("Generic").Where(static key => key.StartsWith("death_", StringComparison.Ordinal))];
        Assert.NotEmpty(keys);
        Assert.DoesNotContain(keys, key => key.Split('_')[^1] is var blow && blow != "Helpers" && !operations.Contains(blow));
    }

    [Fact]
    public void The_fallen_hear_what_struck_last()
    {
        var hero = Playing.StartFight();
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        var foe = Playing.AddEnemy(new(1, 0, 0));
        hero.TakeDamage(1e6f, foe, ignoreArmor: true, blow: "Leap");
        Assert.Equal(ST.Text("death_Leap"), hero.TakeAdviceAfterDeath());
        Assert.Null(hero.TakeAdviceAfterDeath());
    }
}
