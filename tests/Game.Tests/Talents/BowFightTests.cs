namespace Game.Tests;

/// <summary>Tests bow talents in complete fights.</summary>
public class BowFightTests
{
    [Fact]
    public void Flame_arrows_hit_after_every_fifth_shot()
    {
        var sources = Fight((28, 5));
        int shots = sources["Item_6"];
        Assert.InRange(shots, 10, 30);
        Assert.Equal(shots / 5, sources["Talent_28"]);
    }

    [Fact]
    public void Bow_barrage_adds_shots()
    {
        int normalShots = Fight()["Item_6"], barrageShots = Fight((36, 5))["Item_6"];
        Assert.InRange(barrageShots, normalShots + 4, normalShots * 2);
    }

    /// <summary>Shoots at an enemy for 15 seconds. Returns the number of hits of each damage source.</summary>
    private static Dictionary<string, int> Fight(params (int Talent, int Points)[] learned)
    {
        var hero = ArmedHero.Create();
        Rng.Seed(2);
        hero.Give("WoodenBow");
        foreach (var (talent, points) in learned)
            ST.MasteryManager.GetMastery(WeaponMasteryType.Bow).points[talent] = points;
        TestInput.Wait(0.5);
        TestGame.AddEnemy(new(0, 0, 5), 1e9f);
        var sources = new Dictionary<string, int>();
        hero.OnDamageDone += (_, _, source) => sources[source!] = sources.GetValueOrDefault(source!) + 1;
        TestInput.Wait(15);
        return sources;
    }
}
