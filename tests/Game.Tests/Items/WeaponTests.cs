using System.Numerics;

namespace Game.Tests;

public class WeaponTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    // Prevents critical hits, which would change the damage.
    public WeaponTests() => hero.stats.AddStat(Stat.CriticalChance, -500);

    [Theory]
    [InlineData(0, 1, 1)]
    [InlineData(50, 0.6667f, 1.5f)]
    [InlineData(-50, 1.5f, 0.6667f)]
    public void Attack_speed_changes_cooldown_and_animation_alike(float attackSpeed, float cooldownFactor, float animationSpeed)
    {
        hero.Give("IronGreatsword");
        hero.stats.AddStat(Stat.AttackSpeed, attackSpeed);
        TestGame.AddEnemy(new(0, 0, 2));
        TestInput.Wait(0.2);
        var weapon = hero.activeWeapons[0];
        Assert.Equal(cooldownFactor * weapon.data.baseStats.cooldown, weapon.GetCooldown(), 0.001f);
        Assert.Equal(animationSpeed, hero.animator.animatorComponent!.GetFloat("AttackSpeed"), 0.001f);
    }

    /// <summary>Talents and rift upgrades can change the attack speed between two attacks.</summary>
    [Theory]
    [InlineData("IronBlades")]
    [InlineData("WoodenBow")]
    public void Attack_speed_gained_during_a_fight_increases_hits(string key)
    {
        hero.Give(key);
        TestGame.AddEnemy(new(0, 0, 2), 1e9f);
        TestInput.Wait(2);
        int before = HitsIn(10);
        hero.stats.AddStat(Stat.AttackSpeed, 100);
        TestInput.Wait(1);
        Assert.InRange(HitsIn(10), before * 1.7f, before * 2.2f);

        int HitsIn(float seconds)
        {
            int from = hero.attackCount;
            TestInput.Wait(seconds);
            return hero.attackCount - from;
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(100)]
    public void Damage_is_dealt_at_the_hit_event_of_the_animation(float attackSpeed)
    {
        hero.Give("IronGreatsword");
        hero.stats.AddStat(Stat.AttackSpeed, attackSpeed);
        TestInput.Wait(0.2);
        var enemy = TestGame.AddEnemy(new(0, 0, 2));
        while (hero.activeWeapons[0].attackRoutine is null)
            GameLoop.Step(0.01);
        var clip = hero.animator.animatorComponent!.FindClip("TwoHanded_Attack")!;
        double hit = clip.Length * clip.Events.First(e => e.Operation == "AttackHit").Progress / (1 + attackSpeed / 100);
        for (double t = 0; t < hit - 0.03; t += 0.01)
            GameLoop.Step(0.01);
        Assert.Equal(0, enemy.HealthLost());
        for (double t = 0; t < 0.06; t += 0.01)
            GameLoop.Step(0.01);
        Assert.Equal(hero.GetDamage(), enemy.HealthLost(), 0.5f);
        Assert.Equal(1, hero.attackCount);
    }

    [Fact]
    public void Drawn_bow_relaxes_when_the_last_enemy_dies()
    {
        hero.Give("WoodenBow");
        var enemy = TestGame.AddEnemy(new(0, 0, 6), 1e6f);
        TestInput.Wait(0.2);
        var bow = ((QVBow)hero.activeWeapons[0]).bowAnimator;
        TestInput.WaitUntil(() => bow.CurrentState() is { Name: "bow-draw", NormalizedTime: > 0.5f });
        enemy.Die();
        TestInput.Wait(1);
        Assert.Equal("bow-empty", bow.CurrentState().Name);
    }

    public static TheoryData<string> Weapons => [.. Data.All<WeaponData>().Where(w => w.masteryType != WeaponMasteryType.DualPistol).Select(w => w.Key)];

    [Theory]
    [MemberData(nameof(Weapons))]
    public void Weapon_hits_only_enemies_within_its_range(string key)
    {
        var data = Data.Get<WeaponData>(key)!;
        float range = MathF.Sqrt(data.baseStats.range);
        Enemy near = TestGame.AddEnemy(new(0, 0, range - 0.5f), 1e6f), far = TestGame.AddEnemy(new(0, 0, -range - 8), 1e6f);
        hero.stats.AddStat(Stat.Armor, 100);
        hero.Give(key);
        TestInput.Wait(2.5);
        Assert.True(near.HealthLost() >= hero.GetDamage() * 0.9f);
        Assert.Equal(0, far.HealthLost());

        hero.HolsterWeapons(true);
        TestInput.Wait(2);
        float lost = near.HealthLost();
        TestInput.Wait(2);
        Assert.Equal(lost, near.HealthLost());
        hero.inventory.UnequipItem(EquipmentSlot.Weapon, doUpdates: true);
        TestInput.Wait(0.1);
    }

    /// <summary>Weapons are holstered while the hero climbs or mines, for example.</summary>
    [Fact]
    public void Weapon_equipped_while_holstered_appears_on_the_back()
    {
        hero.charTypeReferences.backSpot = SceneObject.Create("Back", hero.bodyTransform).Transform;
        hero.Give("WoodenBow");
        TestInput.Wait(0.5);
        hero.HolsterWeapons(true);
        hero.Give("IronSwordShield");
        TestInput.Wait(0.5);
        Assert.True(hero.activeWeapons[0].Transform.Parent == hero.weaponBack);
        hero.HolsterWeapons(false);
        Assert.False(hero.activeWeapons[0].Transform.Parent == hero.weaponBack);
    }

    [Theory]
    [InlineData(0.6f)]
    [InlineData(8)]
    public void Crimson_Havoc_beam_hits_near_and_distant_enemies(float distance)
    {
        hero.Give("CrimsonHavoc");
        var enemy = TestGame.AddEnemy(new(0, 0, distance), 1e6f);
        TestInput.Wait(5);
        Assert.True(enemy.HealthLost() > 0);
    }

    [Fact]
    public void Each_pistol_of_a_pair_shoots_at_both_targets()
    {
        hero.Give("BronzeDualPistol");
        TestInput.Wait(0.1);
        Enemy left = TestGame.AddEnemy(new(-2, 0, 4)), right = TestGame.AddEnemy(new(2, 0, 4));
        TestInput.Wait(0.1);
        Assert.Equal([false, true], hero.activeWeapons.Select(part => part.isDualPart));
        Assert.Equal(2, hero.targeter.activeTargets.Count);
        hero.activeWeapons[0].specificTarget = left;
        hero.activeWeapons[1].specificTarget = right;
        hero.OnAttackHit += _ => hero.activeWeapons[0].specificTarget = null;
        var hitActors = new List<QVActor>();
        hero.OnDamageDone += (target, _, _) =>
        {
            hitActors.Add(target);
            hero.activeWeapons[1].specificTarget = null;
        };
        TestInput.Wait(1.5);
        // Each hand fires once, and each shot sends a bullet to both enemies.
        Assert.Equal((2, 2), (hitActors.Count(e => e == left), hitActors.Count(e => e == right)));
        Assert.Equal(1, hero.attackCount);
    }

    [Fact]
    public void Forced_attacks_keep_their_speed_for_a_number_of_hits()
    {
        hero.Give("WoodenBow");
        TestGame.AddEnemy(new(0, 0, 4), 1e6f);
        TestInput.Wait(0.2);
        var bow = hero.activeWeapons[0];
        bow.ForcedAttack(listenForAttackCount: true, 2, 3);
        bow.ForcedAttack(listenForAttackCount: true, 9, 5);
        Assert.Equal(3, AnimationSpeed());
        bow.OnHit(null);
        Assert.Equal(3, AnimationSpeed());
        bow.OnHit(null);
        Assert.Equal(1, AnimationSpeed());

        float AnimationSpeed() => hero.animator.animatorComponent!.GetFloat("AttackSpeed");
    }

    [Fact]
    public void Forging_an_equipped_weapon_updates_its_glow_immediately()
    {
        var blades = hero.Give("IronBlades", ItemRank.Rare);
        TestInput.Wait(0.1);
        foreach (var (rank, lights) in new[] { (ItemRank.Rare, 0), (ItemRank.Epic, 1), (ItemRank.Divine, 1) })
        {
            blades.itemGrade = rank;
            blades.ItemDataUpdated();
            Assert.All(hero.activeWeapons, part => Assert.Equal(lights, part.Object.GetAllInChildren<WeaponGlow>().Count));
        }
    }

    [Fact]
    public void Every_fourth_hit_of_Emberforge_sends_a_wave()
    {
        hero.Give("Emberforge");
        TestInput.Wait(0.1);
        var enemy = TestGame.AddEnemy(new(0, 0, 6), 1e6f);
        var waves = new List<string?>();
        hero.OnDamageDone += (_, amount, source) => waves.Add($"{source} {amount / hero.GetDamage():0.#}");
        for (int hit = 1; hit <= 4; hit++)
        {
            Assert.Empty(waves);
            hero.activeWeapons[0].OnHit(null);
            TestInput.Wait(hit == 4 ? 1.6 : 0.2);
        }
        Assert.Equal(["Item_75 8", "Emberforge Wave$$IconFrom++Item_75 8"], waves);
        Assert.Equal(16 * hero.GetDamage(), enemy.HealthLost(), 1f);
    }

    [Theory]
    [InlineData(ItemRank.Divine, EnemyGenericType.NormalMob, 250, 0)]
    [InlineData(ItemRank.Divine, EnemyGenericType.NormalMob, 200, 30)]
    [InlineData(ItemRank.Divine1, EnemyGenericType.NormalMob, 200, 200)]
    [InlineData(ItemRank.Divine1, EnemyGenericType.BossMob, 200, 30)]
    [InlineData(ItemRank.Divine1, EnemyGenericType.Crate, 200, 0)]
    public void Oathkeeper_damages_or_kills_enemies_at_low_health(ItemRank rank, EnemyGenericType kind, float health, float bonusDamage)
    {
        hero.Give("Oathkeeper", rank);
        TestInput.Wait(0.1);
        var enemy = TestGame.AddEnemy(new(0, 0, 50), kind: kind);
        TestInput.Wait(0.1);
        enemy.stats.SetStat(Stat.CurrentHp, health + 100);
        hero.DealDamage(enemy, 100, damageSource: "Test", ignoreDamageAmplifications: true);
        Assert.Equal(health - bonusDamage, enemy.stats.GetActualStatCapped(Stat.CurrentHp), 0.01f);
    }
}
