using System.Numerics;

namespace Game.Tests;

public class WeaponTests
{
    private readonly PlayerController hero = Armed.Hero();

    // Nothing is left to luck.
    public WeaponTests() => hero.stats.AddStat(Stat.CriticalChance, -500);

    [Theory]
    [InlineData(0, 1, 1)]
    [InlineData(50, 0.6667f, 1.5f)]
    [InlineData(-50, 1.5f, 0.6667f)]
    public void Cooldown_and_animation_keep_pace(float attackSpeed, float share, float pace)
    {
        hero.Give("IronGreatsword");
        hero.stats.AddStat(Stat.AttackSpeed, attackSpeed);
        Playing.AddEnemy(new(0, 0, 2));
        Playing.Run(0.2);
        var weapon = hero.activeWeapons[0];
        Assert.Equal(share * weapon.data.baseStats.cooldown, weapon.GetCooldown(), 0.001f);
        Assert.Equal(pace, hero.animator.animatorComponent!.GetFloat("AttackSpeed"), 0.001f);
    }

    /// <summary>A talent, a stew, a shrine: they come while he strikes.</summary>
    [Theory]
    [InlineData("IronBlades")]
    [InlineData("WoodenBow")]
    public void Speed_gained_in_a_fight_means_more_blows_that_land(string key)
    {
        hero.Give(key);
        Playing.AddEnemy(new(0, 0, 2), 1e9f);
        Playing.Run(2);
        int before = BlowsIn(10);
        hero.stats.AddStat(Stat.AttackSpeed, 100);
        Playing.Run(1);
        Assert.InRange(BlowsIn(10), before * 1.7f, before * 2.2f);

        int BlowsIn(float seconds)
        {
            int from = hero.attackCount;
            Playing.Run(seconds);
            return hero.attackCount - from;
        }
    }

    /// <summary>The sword bites when the arm comes down: at the clip's mark, however fast it plays.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(100)]
    public void Damage_comes_with_the_marked_moment_of_the_clip(float attackSpeed)
    {
        hero.Give("IronGreatsword");
        hero.stats.AddStat(Stat.AttackSpeed, attackSpeed);
        Playing.Run(0.2);
        var enemy = Playing.AddEnemy(new(0, 0, 2));
        while (hero.activeWeapons[0].attackRoutine is null)
            GameLoop.Step(0.01);
        var clip = hero.animator.animatorComponent!.FindClip("TwoHanded_Attack")!;
        double hit = clip.Length * clip.Events.First(e => e.Operation == "AttackHit").Part / (1 + attackSpeed / 100);
        for (double t = 0; t < hit - 0.03; t += 0.01)
            GameLoop.Step(0.01);
        Assert.Equal(0, enemy.Lost());
        for (double t = 0; t < 0.06; t += 0.01)
            GameLoop.Step(0.01);
        Assert.Equal(hero.GetDamage(), enemy.Lost(), 0.5f);
        Assert.Equal(1, hero.attackCount);
    }

    [Fact]
    public void A_bow_is_slack_again_when_the_last_enemy_falls_while_he_draws()
    {
        hero.Give("WoodenBow");
        var enemy = Playing.AddEnemy(new(0, 0, 6), 1e6f);
        Playing.Run(0.2);
        var bow = ((QVBow)hero.activeWeapons[0]).bowAnimator;
        Playing.RunUntil(() => bow.CurrentState() is { Name: "bow-draw", NormalizedTime: > 0.5f });
        enemy.Die();
        Playing.Run(1);
        Assert.Equal("bow-empty", bow.CurrentState().Name);
    }

    public static TheoryData<string> Weapons => [.. Data.All<WeaponData>().Where(w => w.masteryType != WeaponMasteryType.DualPistol).Select(w => w.Key)];

    [Theory]
    [MemberData(nameof(Weapons))]
    public void Every_weapon_strikes_what_is_in_its_reach_and_nothing_beyond(string key)
    {
        var data = Data.Get<WeaponData>(key)!;
        float reach = MathF.Sqrt(data.baseStats.range);
        Enemy near = Playing.AddEnemy(new(0, 0, reach - 0.5f), 1e6f), far = Playing.AddEnemy(new(0, 0, -reach - 8), 1e6f);
        hero.stats.AddStat(Stat.Armor, 100);
        hero.Give(key);
        Playing.Run(2.5);
        Assert.True(near.Lost() >= hero.GetDamage() * 0.9f);
        Assert.Equal(0, far.Lost());

        hero.HolsterWeapons(true);
        Playing.Run(2);
        float lost = near.Lost();
        Playing.Run(2);
        Assert.Equal(lost, near.Lost());
        hero.inventory.UnequipItem(EquipmentSlot.Weapon, true);
        Playing.Run(0.1);
    }

    /// <summary>In the water, or with a pick in them.</summary>
    [Fact]
    public void What_is_put_on_while_the_hands_are_full_goes_to_the_back()
    {
        hero.charTypeReferences.backSpot = SceneObject.Create("Back", hero.bodyTransform).Transform;
        hero.Give("WoodenBow");
        Playing.Run(0.5);
        hero.HolsterWeapons(true);
        hero.Give("IronSwordShield");
        Playing.Run(0.5);
        Assert.True(hero.activeWeapons[0].Transform.Parent == hero.weaponBack);
        hero.HolsterWeapons(false);
        Assert.False(hero.activeWeapons[0].Transform.Parent == hero.weaponBack);
    }

    [Theory]
    [InlineData(0.6f)]
    [InlineData(8)]
    public void The_crimson_beam_burns_whoever_is_in_its_way_from_the_hero_on(float away)
    {
        hero.Give("CrimsonHavoc");
        var enemy = Playing.AddEnemy(new(0, 0, away), 1e6f);
        Playing.Run(5);
        Assert.True(enemy.Lost() > 0);
    }

    [Fact]
    public void A_pair_has_a_part_in_each_hand_and_each_pistol_shoots_at_its_own_enemy()
    {
        hero.Give("BronzeDualPistol");
        Playing.Run(0.1);
        Enemy left = Playing.AddEnemy(new(-2, 0, 4)), right = Playing.AddEnemy(new(2, 0, 4));
        Playing.Run(0.1);
        Assert.Equal([false, true], hero.activeWeapons.Select(part => part.isDualPart));
        Assert.Equal(2, hero.targeter.activeTargets.Count);
        hero.activeWeapons[0].specificTarget = left;
        hero.activeWeapons[1].specificTarget = right;
        hero.OnAttackHit += _ => hero.activeWeapons[0].specificTarget = null;
        var struck = new List<QVActor>();
        hero.OnDamageDone += (target, _, _) =>
        {
            struck.Add(target);
            hero.activeWeapons[1].specificTarget = null;
        };
        Playing.Run(1.5);
        // One shot of each hand, with a bullet for both enemies.
        Assert.Equal((2, 2), (struck.Count(e => e == left), struck.Count(e => e == right)));
        Assert.Equal(1, hero.attackCount);
    }

    [Fact]
    public void Forced_attacks_keep_their_own_speed_until_so_many_have_hit()
    {
        hero.Give("WoodenBow");
        Playing.AddEnemy(new(0, 0, 4), 1e6f);
        Playing.Run(0.2);
        var bow = hero.activeWeapons[0];
        bow.ForcedAttack(true, 2, 3);
        bow.ForcedAttack(true, 9, 5);
        Assert.Equal(3, Pace());
        bow.OnHit(null);
        Assert.Equal(3, Pace());
        bow.OnHit(null);
        Assert.Equal(1, Pace());

        float Pace() => hero.animator.animatorComponent!.GetFloat("AttackSpeed");
    }

    [Fact]
    public void What_is_forged_in_the_hand_shines_at_once()
    {
        var blades = hero.Give("IronBlades", ItemRank.Rare);
        Playing.Run(0.1);
        foreach (var (rank, lights) in new[] { (ItemRank.Rare, 0), (ItemRank.Epic, 1), (ItemRank.Divine, 1) })
        {
            blades.itemGrade = rank;
            blades.ItemDataUpdated();
            Assert.All(hero.activeWeapons, part => Assert.Equal(lights, part.Object.GetAllInChildren<WeaponGlow>().Count));
        }
    }

    [Fact]
    public void Every_fourth_blow_of_the_ember_sword_sends_a_wave_that_strikes_twice()
    {
        hero.Give("Emberforge");
        Playing.Run(0.1);
        var enemy = Playing.AddEnemy(new(0, 0, 6), 1e6f);
        var waves = new List<string?>();
        hero.OnDamageDone += (_, amount, source) => waves.Add($"{source} {amount / hero.GetDamage():0.#}");
        for (int blow = 1; blow <= 4; blow++)
        {
            Assert.Empty(waves);
            hero.activeWeapons[0].OnHit(null);
            Playing.Run(blow == 4 ? 1.6 : 0.2);
        }
        Assert.Equal(["Item_75 8", "Emberforge Wave$$IconFrom++Item_75 8"], waves);
        Assert.Equal(16 * hero.GetDamage(), enemy.Lost(), 1f);
    }

    [Theory]
    [InlineData(ItemRank.Divine, EnemyGenericType.NormalMob, 250, 0)]
    [InlineData(ItemRank.Divine, EnemyGenericType.NormalMob, 200, 30)]
    [InlineData(ItemRank.Divine1, EnemyGenericType.NormalMob, 200, 200)]
    [InlineData(ItemRank.Divine1, EnemyGenericType.BossMob, 200, 30)]
    [InlineData(ItemRank.Divine1, EnemyGenericType.Crate, 200, 0)]
    public void The_unworthy_bonus_ends_or_hurts_those_who_are_nearly_dead(ItemRank rank, EnemyGenericType kind, float health, float more)
    {
        hero.Give("Oathkeeper", rank);
        Playing.Run(0.1);
        var enemy = Playing.AddEnemy(new(0, 0, 50), kind: kind);
        Playing.Run(0.1);
        enemy.stats.SetStat(Stat.CurrentHp, health + 100);
        hero.DealDamage(enemy, 100, damageSource: "Test", ignoreDamageAmplifications: true);
        Assert.Equal(health - more, enemy.stats.GetActualStatCapped(Stat.CurrentHp), 0.01f);
    }
}
