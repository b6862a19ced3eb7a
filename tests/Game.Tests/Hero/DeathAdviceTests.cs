using System.Reflection;

namespace Game.Tests;

public class DeathAdviceTests
{
    private const BindingFlags AllMethods = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    [Fact]
    public void Every_death_tip_belongs_to_an_existing_attack()
    {
        string[] keys = [.. StringTables.Keys("Generic").Where(static key =>
            key.StartsWith("death_", StringComparison.Ordinal) && !key.EndsWith("_Helpers", StringComparison.Ordinal))];
        Assert.NotEmpty(keys);
        Assert.DoesNotContain(keys, static key => !AttackersOf(key).Any(type => HasMethod(type, key.Split('_')[^1])));
    }

    /// <summary>Returns the classes that may contain the attack: the boss's own class if the key names a boss, otherwise all.</summary>
    private static IEnumerable<Type> AttackersOf(string key) =>
        key.Split('_') is [_, var boss, _] ? [Templates.Get(boss)!.Get<EnemyBoss>()!.GetType()] : typeof(QVActor).Assembly.GetTypes();

    private static bool HasMethod(Type? type, string name) =>
        type is not null && (type.GetMethods(AllMethods).Any(method => method.Name == name) || HasMethod(type.BaseType, name));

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
