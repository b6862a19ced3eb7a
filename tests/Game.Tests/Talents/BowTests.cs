using System.Numerics;

namespace Game.Tests;

public class BowTests
{
    private readonly PlayerController hero = Playing.StartFight();
    private readonly TalentAbilities abilities;
    private BowTalents talents => abilities.Of<BowTalents>();
    private readonly List<(string Who, float Damage)> hits = [];

    public BowTests()
    {
        abilities = hero.Try(WeaponMasteryType.Bow);
        hero.OnDamageDone += (struck, amount, _) => hits.Add((struck.Name, amount));
    }

    [Theory]
    [InlineData(3, 1, 3)]
    [InlineData(3.5f, 1, 4)]
    [InlineData(0.3f, -2, 3)]
    public void Arrows_rain_in_volleys(float duration, float interval, int volleys)
    {
        var near = AddEnemy("near", new(3, 0, 0));
        AddEnemy("far", new(0, 0, 8));
        talents.RainOfArrows(new() { power = 20, duration = duration, everyXSeconds = interval });
        Playing.Run(duration + 1);
        Assert.Equal(Enumerable.Repeat(("near", 20f), volleys), hits);
        near.Object.DestroyNow();
    }

    /// <summary>Extra shots that begin too late are swallowed by the next usual ones.</summary>
    [Fact]
    public void A_barrage_adds_shots_however_fast_the_others_come()
    {
        var archer = Armed.Hero();
        var bow = archer.Try(WeaponMasteryType.Bow).Of<BowTalents>();
        AddEnemy("target", new(0, 0, 6));
        archer.Give("WoodenBow");
        archer.stats.AddStat(Stat.AttackSpeed, 200);
        Playing.Run(20);
        int usual = archer.attackCount;
        archer.OnAttackHit += _ => bow.BowBarrage(new() { chance = 100, count = 4, cooldown = 2 });
        Playing.Run(20);
        Assert.True(archer.attackCount - usual > usual + 15, $"{usual}, {archer.attackCount - usual}");
    }

    [Fact]
    public void Chaos_follows_where_the_rain_came_down()
    {
        AddEnemy("near", new(3, 0, 0));
        talents.RainOfChaos(new() { power = 50 });
        talents.RainOfArrows(new() { power = 20, duration = 1, everyXSeconds = 1 });
        talents.RainOfChaos(new() { power = 50 });
        hero.Transform.Position = new(50, 0, 0);
        Playing.Run(1.7);
        Assert.Equal([("near", 20)], hits);
        Playing.Run(0.1);
        Assert.Equal([("near", 20), ("near", 50)], hits);
    }

    [Fact]
    public void The_lethal_shot_pierces_all_ahead_and_poisons_a_lone_enemy()
    {
        AddEnemy("first", new(0, 0, 6));
        var second = AddEnemy("second", new(0.5f, 0, 12));
        AddEnemy("aside", new(9, 0, 12));
        talents.LethalShot(new() { power = 80 });
        Playing.Run(1.5);
        Assert.Equal([("first", 80), ("second", 80)], hits);

        hits.Clear();
        hero.talents.AddTalent(new() { data = new TalentData { id = 165 }.DeepCopy() }, 1);
        talents.LoneWolf(new() { power = 50, duration = 3, everyXSeconds = 1 });
        ST.EnemyManager.activeEnemies.RemoveAll(enemy => enemy != second);
        float health = second.stats.GetActualStatCapped(Stat.CurrentHp);
        talents.LethalShot(new() { power = 80 });
        Playing.Run(4.5);
        Assert.Contains(hits, hit => hit.Who == "second" && MathF.Abs(hit.Damage - 120) < 0.01f);
        Assert.Equal(120 + 2 * 60, health - second.stats.GetActualStatCapped(Stat.CurrentHp), 0.1f);
    }

    [Fact]
    public void Lightning_leaps_between_two_and_ends_with_a_single_one()
    {
        var one = AddEnemy("one", new(0, 0, 5));
        var other = AddEnemy("other", new(0, 0, 8));
        talents.SpreadingLightning(one, new() { power = 10, chance = 100 }).Forget();
        Playing.Run(0.5);
        Assert.Equal(["one", "other", "one"], hits.Select(hit => hit.Who));
        other.Object.DestroyNow();
        ST.EnemyManager.activeEnemies.Remove(other);
        Playing.Run(1);
        Assert.Equal(3, hits.Count);
    }

    [Fact]
    public void The_templates_of_the_last_two_masteries_are_held()
    {
        var masteries = ST.MasteryManager;
        Assert.NotNull(masteries.GetTalentPrefab("RainOfArrows"));
        masteries.SetActiveMasteryType(WeaponMasteryType.MagicStaff);
        // A change during the load is made up for.
        masteries.SetActiveMasteryType(WeaponMasteryType.TwoHanded);
        Assert.Equal(0, Time.Scale);
        Playing.Run(0.3);
        Assert.Equal((1, false), (Time.Scale, masteries.loadingMastery));
        Assert.Equal([WeaponMasteryType.MagicStaff, WeaponMasteryType.TwoHanded], masteries.masteryCacheQueue);
        Assert.NotNull(masteries.GetTalentPrefab("Enrage"));
        // The last arrows may still fall.
        Assert.NotNull(masteries.GetTalentPrefab("RainOfArrows"));
        Playing.Run(15);
        Assert.Null(masteries.GetTalentPrefab("RainOfArrows"));
        // The staff shoots flaming arrows, too.
        Assert.NotNull(masteries.GetTalentPrefab("FlameArrowEnhance"));
    }

    private static Enemy AddEnemy(string name, Vector3 place)
    {
        var enemy = Playing.AddEnemy(place, 10000);
        enemy.Name = name;
        return enemy;
    }
}
