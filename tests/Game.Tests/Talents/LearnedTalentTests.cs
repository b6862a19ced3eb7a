using System.Numerics;

namespace Game.Tests;

/// <summary>Fights with all talents of a mastery at once. Each of them must have an effect, and no effect may remain after they have been reset.</summary>
public class LearnedTalentTests
{
    private const string TalentKey = "Talent_";

    /// <summary>
    /// Talents without an effect that this test can see, covered by other tests. They change other talents, freeze enemies, or are replaced by a better one.
    /// </summary>
    private static readonly HashSet<int> withoutVisibleEffect = [23, 42, 92, 136, 137, 142, 154, 159, 165, 192, 193, 194, 221];

    private readonly PlayerController hero = ArmedHero.Create();
    private readonly MasteryManager masteries = ST.MasteryManager;

    /// <summary>Ids of the talents that have had an effect so far.</summary>
    private readonly HashSet<int> seen = [];

    [Theory]
    [InlineData(WeaponMasteryType.TwoHanded, "IronGreatsword")]
    [InlineData(WeaponMasteryType.SwordAndShield, "IronSwordShield")]
    [InlineData(WeaponMasteryType.DoubleBlade, "IronBlades")]
    [InlineData(WeaponMasteryType.Bow, "WoodenBow")]
    [InlineData(WeaponMasteryType.Rifle, "BronzeRifle")]
    [InlineData(WeaponMasteryType.Scythe, "IronScythe")]
    [InlineData(WeaponMasteryType.MagicStaff, "WoodenStaff")]
    [InlineData(WeaponMasteryType.StoneOrb, "CrudeOrb")]
    [InlineData(WeaponMasteryType.DualPistol, "BronzeDualPistol")]
    public void Every_talent_works_and_leaves_nothing_behind(WeaponMasteryType mastery, string weapon)
    {
        Rng.Seed(4);
        Log.Clear();
        SaveManager.options = new() { auraTrackersOn = true };
        masteries.masteryCacheQueue.Clear();
        hero.Object.Add<QVFollowerController>();
        hero.stats.AddStat(Stat.ExtraAttackTargets, 2);
        hero.Give(weapon);
        hero.OnDamageDone += (_, _, source) => Record(source);
        hero.OnDecayingDamageDone += (_, _, source, _) => Record(source);
        TestInput.Wait(1);
        TestGame.SetHealth(hero, 1000);
        string before = Describe();

        var learned = masteries.talentDatabase.Talents.Where(talent => talent.masteryType == mastery).Select(talent => talent.id).ToList();
        foreach (int id in learned)
            masteries.GetTalentPoints()[id] = masteries.GetMaxLevelOfTalent(id);
        masteries.ApplyPlayerTalents(validateFirst: false);
        var target = TestGame.AddEnemy(new(0, 0, 2.5f), 1e12f);
        Enemy[] others = [TestGame.AddEnemy(new(0, 0, 14), 1e12f), TestGame.AddEnemy(new(2, 0, 14), 1e12f)];
        for (int second = 0; second < 150 && learned.Except(seen).Except(withoutVisibleEffect).Any(); second++)
        {
            // Some talents need a single enemy, and others need several.
            foreach (var other in others)
                other.Transform.Position = other.Transform.Position with { Z = second % 40 < 20 ? 14 : 3 };
            FightForASecond(target, second);
        }
        Assert.Equal("", string.Join(" ", learned.Except(seen).Except(withoutVisibleEffect)));

        masteries.ResetActiveMasteryPoints();
        target.Object.DestroyNow();
        foreach (var other in others)
            other.Object.DestroyNow();
        ST.EnemyManager.activeEnemies.Clear();
        // Wait until running effects have ended.
        TestInput.Wait(20);
        TestGame.SetHealth(hero, 1000);
        Assert.Equal(before, Describe());

        seen.Clear();
        var another = TestGame.AddEnemy(new(0, 0, 2.5f), 1e6f);
        for (int second = 0; second < 10; second++)
            FightForASecond(another, second);
        Assert.True(another.HealthLost() > 0);
        Assert.Empty(seen);
        Check.NoErrors();
    }

    /// <summary>Fights for one second. The hero's health alternates between low and full, and a weak enemy that he can kill appears regularly.</summary>
    private void FightForASecond(Enemy target, int second)
    {
        hero.stats.SetStat(Stat.CurrentHp, second % 8 < 3 ? 250 : 1000);
        if (second % 5 == 4)
            TestGame.AddEnemy(new(1, 0, 2), 1);
        target.DealDamage(hero, 80);
        // Pistols only fire after the hero has aimed, which this test's simplified hero can't do.
        foreach (var weapon in hero.activeWeapons)
        {
            weapon.specificTarget = target;
            weapon.active = true;
        }
        for (int step = 0; step < 10; step++)
        {
            TestInput.Wait(0.1);
            foreach (string key in ST.GameplayManager.auraTrackerController.activeAuras.Keys)
                Record(key);
            foreach (var talent in hero.talents.activeTalents)
                if (talent.GetEffects().Any(effect => effect is StatBoostEffect or ConditionalEffect { methodName: "", isTriggered: true }))
                    seen.Add(talent.data.id);
        }
        ST.EnemyManager.activeEnemies.RemoveAll(enemy => enemy.IsDead);
    }

    private void Record(string? source)
    {
        if (source is not null && source.LastIndexOf(TalentKey) is >= 0 and var at)
            seen.Add(int.Parse(source[(at + TalentKey.Length)..]));
    }

    /// <summary>Returns a description of everything that talents may have changed.</summary>
    private string Describe()
    {
        var abilities = hero.talentAbilities;
        var effects = masteries.loadedMasteryPrefabs.Keys.ToHashSet();
        var lines = Enum.GetValues<Stat>().Select(stat => $"{stat} {hero.stats.GetUnCappedStat(stat)}").ToList();
        lines.Add($"auras {string.Join(' ', hero.auras)}");
        lines.Add($"buffs {string.Join(' ', ST.GameplayManager.auraTrackerController.activeAuras.Keys)}");
        lines.Add($"effects {string.Join(' ', Scene.FindAll<Transform>().Select(thing => thing.Object.Name).Where(effects.Contains))}");
        lines.Add($"running {abilities.activeSnappers.Count} {abilities.attackDisablingRoutines.Count} {abilities.pistolAbilityQueue.Count} "
            + $"{abilities.updateTick is null}");
        lines.Add($"followers {hero.Get<QVFollowerController>()?.followers.Count ?? 0}");
        lines.Add($"body {hero.bodyTransform.LocalPosition} {hero.bodyTransform.LocalRotation} {hero.rotationBeingChangedExternally} "
            + $"{hero.coreAbilities.guaranteedDodge}");
        if (hero.activeWeapons[0].secondaryPart?.gameObject.Transform is { } shield)
            lines.Add($"shield {shield.Parent?.Object.Name} {shield.LocalPosition} {shield.LocalScale}");
        return string.Join('\n', lines);
    }
}
