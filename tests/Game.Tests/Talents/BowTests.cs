using System.Numerics;

namespace Game.Tests;

public class BowTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly TalentAbilities abilities;
    private BowTalents talents => abilities.Of<BowTalents>();
    private readonly List<(string Name, float Damage)> hits = [];

    public BowTests()
    {
        abilities = hero.UseMastery(WeaponMasteryType.Bow);
        hero.OnDamageDone += (hitActor, amount, _) => hits.Add((hitActor.Name, amount));
    }

    [Theory]
    [InlineData(3, 1, 3)]
    [InlineData(3.5f, 1, 4)]
    [InlineData(0.3f, -2, 3)]
    public void Rain_of_arrows_hits_once_per_interval(float duration, float interval, int volleys)
    {
        var near = AddEnemy("near", new(3, 0, 0));
        AddEnemy("far", new(0, 0, 8));
        talents.RainOfArrows(new() { power = 20, duration = duration, everyXSeconds = interval });
        TestInput.Wait(duration + 1);
        Assert.Equal(Enumerable.Repeat(("near", 20f), volleys), hits);
        near.Object.DestroyNow();
    }

    /// <summary>At a high attack speed, an extra shot that starts too late would replace the next normal shot instead of adding one.</summary>
    [Fact]
    public void Bow_barrage_adds_shots_even_at_a_high_attack_speed()
    {
        var archer = ArmedHero.Create();
        var bow = archer.UseMastery(WeaponMasteryType.Bow).Of<BowTalents>();
        AddEnemy("target", new(0, 0, 6));
        archer.Give("WoodenBow");
        archer.stats.AddStat(Stat.AttackSpeed, 200);
        TestInput.Wait(20);
        int normalShots = archer.attackCount;
        archer.OnAttackHit += _ => bow.BowBarrage(new() { chance = 100, count = 4, cooldown = 2 });
        TestInput.Wait(20);
        Assert.True(archer.attackCount - normalShots > normalShots + 15, $"{normalShots}, {archer.attackCount - normalShots}");
    }

    [Fact]
    public void Rain_of_chaos_hits_the_area_of_the_last_rain_of_arrows()
    {
        AddEnemy("near", new(3, 0, 0));
        talents.RainOfChaos(new() { power = 50 });
        talents.RainOfArrows(new() { power = 20, duration = 1, everyXSeconds = 1 });
        talents.RainOfChaos(new() { power = 50 });
        hero.Transform.Position = new(50, 0, 0);
        TestInput.Wait(1.7);
        Assert.Equal([("near", 20)], hits);
        TestInput.Wait(0.1);
        Assert.Equal([("near", 20), ("near", 50)], hits);
    }

    [Fact]
    public void Lethal_shot_pierces_enemies_in_its_way_and_poisons_a_single_enemy()
    {
        AddEnemy("first", new(0, 0, 6));
        var second = AddEnemy("second", new(0.5f, 0, 12));
        AddEnemy("aside", new(9, 0, 12));
        talents.LethalShot(new() { power = 80 });
        TestInput.Wait(1.5);
        Assert.Equal([("first", 80), ("second", 80)], hits);

        hits.Clear();
        hero.talents.AddTalent(new() { data = new TalentData { id = 165 }.DeepCopy() }, 1);
        talents.LoneWolf(new() { power = 50, duration = 3, everyXSeconds = 1 });
        ST.EnemyManager.activeEnemies.RemoveAll(enemy => enemy != second);
        float health = second.stats.GetActualStatCapped(Stat.CurrentHp);
        talents.LethalShot(new() { power = 80 });
        TestInput.Wait(4.5);
        Assert.Contains(hits, hit => hit.Name == "second" && MathF.Abs(hit.Damage - 120) < 0.01f);
        Assert.Equal(120 + 2 * 60, health - second.stats.GetActualStatCapped(Stat.CurrentHp), 0.1f);
    }

    [Fact]
    public void Lightning_jumps_between_two_enemies_and_ends_if_one_is_left()
    {
        var one = AddEnemy("one", new(0, 0, 5));
        var other = AddEnemy("other", new(0, 0, 8));
        talents.SpreadingLightning(one, new() { power = 10, chance = 100 }).Forget();
        TestInput.Wait(0.5);
        Assert.Equal(["one", "other", "one"], hits.Select(hit => hit.Name));
        other.Object.DestroyNow();
        ST.EnemyManager.activeEnemies.Remove(other);
        TestInput.Wait(1);
        Assert.Equal(3, hits.Count);
    }

    [Fact]
    public void Templates_of_the_last_two_masteries_stay_loaded()
    {
        var masteries = ST.MasteryManager;
        Assert.NotNull(masteries.GetTalentPrefab("RainOfArrows"));
        masteries.SetActiveMasteryType(WeaponMasteryType.MagicStaff);
        // A change during loading takes effect afterward.
        masteries.SetActiveMasteryType(WeaponMasteryType.TwoHanded);
        Assert.Equal(0, Time.Scale);
        TestInput.Wait(0.3);
        Assert.Equal((1, false), (Time.Scale, masteries.loadingMastery));
        Assert.Equal([WeaponMasteryType.MagicStaff, WeaponMasteryType.TwoHanded], masteries.masteryCacheQueue);
        Assert.NotNull(masteries.GetTalentPrefab("Enrage"));
        // The template is kept for a while, because the last arrows may still be falling.
        Assert.NotNull(masteries.GetTalentPrefab("RainOfArrows"));
        TestInput.Wait(15);
        Assert.Null(masteries.GetTalentPrefab("RainOfArrows"));
        // The magic staff uses this template as well.
        Assert.NotNull(masteries.GetTalentPrefab("FlameArrowEnhance"));
    }

    private static Enemy AddEnemy(string name, Vector3 position)
    {
        var enemy = TestGame.AddEnemy(position, 10000);
        enemy.Name = name;
        return enemy;
    }
}
