namespace Game.Tests;

/// <summary>A mastery's whole tree in a fight, and forgotten again.</summary>
public class TalentTreeTests
{
    [Theory]
    [InlineData(WeaponMasteryType.Rifle, "BronzeRifle")]
    [InlineData(WeaponMasteryType.Scythe, "IronScythe")]
    [InlineData(WeaponMasteryType.Bow, "WoodenBow")]
    public void Every_talent_works_and_leaves_nothing_behind(WeaponMasteryType mastery, string weapon)
    {
        var hero = Armed.Hero();
        Rng.Seed(4);
        hero.Object.Add<QVFollowerController>();
        hero.Give(weapon);
        Playing.Run(1);
        var masteries = RootManager.masteryManager;
        string before = State();
        var foes = new[] { Playing.AddEnemy(new(0, 0, 4), 1e12f), Playing.AddEnemy(new(2, 0, 4), 1e12f), Playing.AddEnemy(new(-2, 0, 4), 1e12f) };
        Log.Clear();

        var points = masteries.GetTalentPoints();
        foreach (var talent in masteries.talentDatabase.Talents.Where(talent => talent.masteryType == mastery))
            points[talent.id] = masteries.GetMaxLevelOfTalent(talent.id);
        masteries.ApplyPlayerTalents(false);
        Playing.Run(0.1);
        var silent = new HashSet<string>();
        foreach (var effect in hero.talents.activeTalents.SelectMany(talent => talent.GetEffects()).OfType<HandlerEffect>())
            if (effect.cachedMethod is { } ability && effect is not ConditionalEffect { isTriggered: true })
            {
                silent.Add(effect.methodName);
                effect.cachedMethod = (abilities, parameters) =>
                {
                    silent.Remove(effect.methodName);
                    ability(abilities, parameters);
                };
            }
        for (int second = 0; second < 40; second++)
        {
            foes[0].DealDamage(hero, 1);
            hero.stats.SetStat(Stat.CurrentHp, second % 10 < 5 ? 300 : 900);
            Playing.Run(1);
        }
        Assert.Empty(silent);

        points.Clear();
        masteries.ApplyPlayerTalents(false);
        masteries.ForceRebuildTalents();
        foreach (var foe in foes)
        {
            ST.EnemyManager.activeEnemies.Remove(foe);
            foe.Object.Destroy();
        }
        Playing.Run(15);
        Assert.Equal(before, State());
        Assert.Empty(Log.Entries.Where(entry => entry.Level >= LogLevel.Warning).Select(entry => entry.Text).Distinct());

        string State()
        {
            hero.stats.SetStat(Stat.CurrentHp, 100);
            var stats = Enum.GetValues<Stat>().Select(stat => $"{stat} {hero.stats.GetUnCappedStat(stat):0.##}");
            // Pools keep their sparks and trails.
            var things = Scene.Roots.Where(root => root.Active && !root.GetAllInChildren<Component>().TrueForAll(IsPooled)).Select(root => root.Name).Order();
            return string.Join('\n', [.. stats, .. things]);
        }

        static bool IsPooled(Component part) => part is Transform or ParticleSystem or ParticleSystemSettingApplier or TrailRenderer { Emits: false };
    }
}
