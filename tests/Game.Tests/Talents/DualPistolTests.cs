using System.Numerics;

namespace Game.Tests;

public class DualPistolTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly TalentAbilities abilities;
    private DualPistolTalents talents => abilities.Of<DualPistolTalents>();
    private readonly List<(int Damage, string Source)> hits = [];

    public DualPistolTests()
    {
        Rng.Seed(3);
        hero.Give("BronzeDualPistol");
        TestInput.Wait(0.5);
        abilities = hero.UseMastery(WeaponMasteryType.DualPistol);
        hero.OnDamageDone += (_, amount, source) =>
        {
            // Ignore normal attacks.
            if (source!.StartsWith("Talent_"))
                hits.Add(((int)MathF.Round(amount), source));
        };
    }

    [Fact]
    public void Guided_rockets_divide_their_damage_and_can_explode()
    {
        var burns = new List<int>();
        hero.OnDecayingDamageDone += (_, amount, _, _) => burns.Add((int)MathF.Round(amount));
        for (int i = 0; i < 4; i++)
            AddTarget(new(i * 5 - 7.5f, 0, 6));
        talents.GuidedRockets(new() { power = 200, talentId = 112 });
        TestInput.Wait(5);
        Assert.Equal(Enumerable.Repeat((50, "Talent_112"), 4), hits);

        hits.Clear();
        Learn(206);
        talents.ExplosivePayload(new() { power = 40, count = 30, duration = 3, everyXSeconds = 1 });
        talents.GuidedRockets(new() { power = 200, talentId = 112 });
        TestInput.Wait(8);
        Assert.Equal((4, 4), (hits.Count(hit => hit == (50, "Talent_112")), hits.Count(hit => hit == (40, "Talent_206"))));
        Assert.InRange(burns.Count, 8, 12);
        Assert.All(burns, burn => Assert.Equal(5, burn));
    }

    [Fact]
    public void Bullet_rain_hits_the_targets_and_a_pet_adds_a_cannon()
    {
        AddTarget(new(0, 0, 7));
        TestGame.AddEnemy(new(0, 0, 12), 1e6f);
        TestGame.AddEnemy(new(0, 0, 14), 1e6f);
        abilities.AddTalentModifier("CapnSquawkBulletRainCannon", [75]);
        talents.BulletRain(new() { power = 20, count = 5, duration = 2, everyXSeconds = 0.5f });
        TestInput.Wait(4);
        Assert.Equal(8, hits.Count(hit => hit.Damage == 20));
        // The cannon hits only the enemy in the center. It deals 75% of the damage of all four hits of the rain.
        Assert.Equal(1, hits.Count(hit => hit.Damage == 60));
        Assert.Equal(9, hits.Count);
    }

    [Fact]
    public void Sticky_bombs_explode_and_scatter_projectiles()
    {
        var target = TestGame.AddEnemy(new(0, 0, 8), 1e6f);
        var aside = TestGame.AddEnemy(new(6, 0, 8), 1e6f);
        // Keeps the bombs from choosing this enemy. It releases itself when it starts.
        aside.outOfPlay.Set(aside, true);
        Learn(106);
        talents.BlastingVolleyParamSetter(new() { power = 10, count = 4 });
        talents.StickyBomb(new() { power = 90, count = 2, talentId = 111 });
        TestInput.WaitUntil(() => hits.Count > 0);
        TestInput.Wait(1.5);
        Assert.Equal(2, hits.Count(hit => hit == (90, "Talent_111")));
        Assert.InRange(hits.Count(hit => hit == (10, "Talent_106")), 2, 10);
        Assert.True(target.HealthLost() > 0 && aside.HealthLost() > 0);
        Assert.Empty(abilities.activeSnappers);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Sticky_bomb_explodes_at_its_target_position_if_the_target_is_gone(bool hasLanded)
    {
        var target = TestGame.AddEnemy(new(0, 0, 8), 1e6f);
        talents.StickyBomb(new() { power = 90, count = 1, talentId = 111 });
        TestInput.WaitUntil(() => hasLanded ? abilities.activeSnappers.Count > 0 : ST.ProjectileManager.ActiveProjectiles.Any());
        target.Object.Destroy();
        var beside = TestGame.AddEnemy(new(0, 0, 8), 1e6f);
        TestInput.Wait(4);
        Assert.True(beside.HealthLost() > 0);
    }

    [Fact]
    public void Adrenaline_surge_stacks_at_most_twice()
    {
        talents.AdrenalineSurge(new() { chance = 0, stat = Stat.Luck, power = 5, duration = 2 });
        Assert.Equal(0, hero.stats.GetUnCappedStat(Stat.Luck));
        for (int i = 0; i < 3; i++)
            talents.AdrenalineSurge(new() { chance = 101, stat = Stat.Luck, power = 5, duration = 2 });
        Assert.Equal(10, hero.stats.GetUnCappedStat(Stat.Luck));
        TestInput.Wait(2.1);
        Assert.Equal((0, 0), (hero.stats.GetUnCappedStat(Stat.Luck), talents.adrenalineSurgeCount));
    }

    [Fact]
    public void Second_eye_in_the_sky_has_its_own_damage_source()
    {
        TestGame.AddEnemy(new(0, 0, 6), 1e6f);
        Learn(114);
        for (int i = 0; i < 2; i++)
            talents.EyeInTheSky(new() { power = 10, duration = 2.1f, everyXSeconds = 0.5f, cooldown = 5, talentId = 118 });
        TestInput.Wait(4);
        Assert.InRange(hits.Count(hit => hit == (10, "Talent_118")), 3, 4);
        Assert.InRange(hits.Count(hit => hit == (10, "Talent_114")), 3, 4);
        Assert.Null(abilities.updateTick);
    }

    [Fact]
    public void Dragon_blast_hits_enemies_ahead_and_leaves_burning_ground()
    {
        TestGame.AddEnemy(new(0, 0, 9), 1e6f);
        TestGame.AddEnemy(new(7, 0, 9), 1e6f);
        Learn(113);
        talents.ScorchedEarthSetter(new() { power = 10, duration = 2, everyXSeconds = 0.5f });
        talents.DragonBlast(new() { power = 300, talentId = 119 });
        TestInput.Wait(0.2);
        // The charge effect starts at a hundredth of its size. Flames that don't grow with it would be invisible.
        Assert.True(Scene.Find("Gathering")?.Get<ParticleSystem>()?.IsLocal);
        TestInput.Wait(6);
        Assert.Equal((300, "Talent_119"), hits[0]);
        Assert.InRange(hits.Count(hit => hit == (10, "Talent_113")), 3, 4);
        Assert.InRange(hits.Count, 4, 5);
        Assert.Empty(Scene.FindAll<DragonBlastDragon>());
        Assert.Contains(("roar", AudioManager.EffectVolume, 1f), Audio.Played);
    }

    [Fact]
    public void Pet_replaces_the_dragon_with_a_ship_with_cannons_and_a_kraken()
    {
        AddTarget(new(0, 0, 6));
        abilities.AddTalentModifier("CapnSquawkCrashLanding", [50]);
        abilities.AddTalentModifier("CapnSquawkCrashLandingBombard", [30]);
        abilities.AddTalentModifier("CapnSquawkCrashLandingKraken", [80]);
        talents.DragonBlast(new() { power = 200 });
        TestInput.Wait(6);
        Assert.Equal(1, hits.Count(hit => hit.Damage == 300));
        Assert.InRange(hits.Count(hit => hit.Damage == 90), 1, 3);
        Assert.Equal(1, hits.Count(hit => hit.Damage == 240));
        Assert.Empty(Scene.FindAll<CrashLandingController>());
    }

    [Fact]
    public void Ship_leaves_burning_ground_under_its_targets()
    {
        AddTarget(new(0, 0, 3));
        Learn(113);
        talents.ScorchedEarthSetter(new() { power = 10, duration = 2, everyXSeconds = 0.5f });
        abilities.AddTalentModifier("CapnSquawkCrashLanding", [50]);
        talents.DragonBlast(new() { power = 200 });
        TestInput.Wait(6);
        Assert.InRange(hits.Count(hit => hit == (15, "Talent_113")), 3, 4);
    }

    [Fact]
    public void Attacks_are_also_counted_while_dragon_blast_and_rockets_replace_them()
    {
        AddTarget(new(0, 0, 6));
        talents.DragonBlast(new() { power = 200 });
        TestInput.Wait(1.25);
        Assert.Equal(2, hero.attackCount);
        talents.GuidedRockets(new() { power = 200 });
        TestInput.Wait(1);
        Assert.Equal(3, hero.attackCount);
    }

    private Enemy AddTarget(Vector3 position)
    {
        var enemy = TestGame.AddEnemy(position, 1e6f);
        hero.targeter!.activeTargets.Add(enemy);
        return enemy;
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
}
