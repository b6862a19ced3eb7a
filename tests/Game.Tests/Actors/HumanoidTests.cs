using System.Numerics;

namespace Game.Tests;

public class HumanoidTests
{
    private readonly PlayerController hero;

    public HumanoidTests()
    {
        hero = TestGame.StartWithHero();
        hero.targeter = hero.Object.Add<Targeter>();
    }

    private QVWeapon EquipWeapon(WeaponMasteryType mastery, QVWeaponStats stats, int parts = 1)
    {
        var data = new WeaponData
        {
            masteryType = mastery,
            baseStats = stats,
            holdingHands = [Hand.Right, Hand.Left],
            localPosition = new(0.1f, 0.2f, 0.3f),
            rotation = new(10, 20, 30),
        };
        var weapons = new List<QVItem>();
        for (int i = 0; i < parts; i++)
        {
            var weapon = SceneObject.Create("Weapon", hero.Transform).Add<QVWeapon>();
            weapon.data = data;
            weapon.isDualPart = i > 0;
            weapons.Add(weapon);
        }
        hero.inventory.activeEquipment[EquipmentSlot.Weapon] = new() { itemInstance = weapons };
        ST.MasteryManager.activeMasteryCache = mastery;
        hero.ItemRelatedUpdates(ItemGreaterType.Weapon);
        return (QVWeapon)weapons[0];
    }

    [Fact]
    public void Target_range_and_count_depend_on_weapon_and_stats()
    {
        EquipWeapon(WeaponMasteryType.Bow, new() { range = 150, targets = 1 });
        Assert.Equal((150, 1), (hero.targeter.targetDistance, hero.targeter.maxTargetCount));
        hero.stats.SetStat(Stat.AttackRange, 30);
        // Halves are rounded to the even number: 1.5 and 2.5 both become 2.
        foreach (float extra in (float[])[1.5f, 2.5f])
        {
            hero.stats.SetStat(Stat.ExtraAttackTargets, extra);
            hero.UpdateTargeterSpecs();
            Assert.Equal((180, 3), (hero.targeter.targetDistance, hero.targeter.maxTargetCount));
        }
        hero.inventory.activeEquipment[EquipmentSlot.Weapon] = null;
        hero.ItemRelatedUpdates(ItemGreaterType.Weapon);
        Assert.Equal((10, 1), (hero.targeter.targetDistance, hero.targeter.maxTargetCount));
    }

    [Theory]
    [InlineData(WeaponMasteryType.Bow, 100, 0, 2)]
    [InlineData(WeaponMasteryType.TwoHanded, 100, 0, 1)]
    [InlineData(WeaponMasteryType.SwordAndShield, 0, 100, 0.775f)]
    [InlineData(WeaponMasteryType.SwordAndShield, 0, 200, 1.55f)]
    [InlineData(WeaponMasteryType.SwordAndShield, 0, 0, 1)]
    public void Damage_depends_on_the_weapon(WeaponMasteryType mastery, float ranged, float armor, float factor)
    {
        hero.stats.SetStat(Stat.RangedDamage, ranged);
        hero.stats.SetStat(Stat.Armor, armor);
        EquipWeapon(mastery, new() { damage = 40, power = 1 });
        TestInput.Wait(0.1);
        float weapon = GameProgressConfig.CalculateUpgradeFactors(40, 0, 0, 0, ItemGreaterType.Weapon, weaponPower: 1);
        Assert.Equal(weapon * factor, hero.GetDamage(), 0.01f);
        hero.stats.SetStat(Stat.AllDamage, 50);
        hero.stats.SetStat(Stat.Overkill, 10);
        Assert.Equal(weapon * factor, hero.GetDamage(), 0.01f);
        TestInput.Wait(0.1);
        Assert.Equal(weapon * factor * 1.5f * 1.1f, hero.GetDamage(), 0.01f);
    }

    [Fact]
    public void Unarmed_hero_hits_all_nearby_enemies_and_leaves_combat_with_a_delay()
    {
        var events = new List<string>();
        hero.OnCombatStart += () => events.Add("start");
        hero.OnCombatEnd += events.Clear;
        TestInput.Wait(3);
        Enemy near = TestGame.AddEnemy(new(0, 0, 2.5f)), nextToIt = TestGame.AddEnemy(new(1.5f, 0, 2)), far = TestGame.AddEnemy(new(0, 0, 9));
        near.hitboxRadius = 0.5f;
        hero.OnDamageDone += (target, amount, source) => events.Add($"{source} {amount}");
        TestInput.Wait(0.5);
        Assert.Equal(["start", "Punch 1", "Punch 1"], events);
        TestInput.Wait(0.75);
        Assert.Equal(998, near.stats.GetActualStatCapped(Stat.CurrentHp));
        Assert.Equal(1000, far.stats.GetActualStatCapped(Stat.CurrentHp));
        near.isDead = nextToIt.isDead = true;
        TestInput.Wait(2.3);
        Assert.True(hero.InCombat());
        TestInput.Wait(0.4);
        Assert.False(hero.InCombat());
    }

    [Fact]
    public void Weapons_can_be_holstered_and_drawn_again()
    {
        var body = SceneObject.Create("Body", hero.Transform);
        hero.charTypeReferences = body.Add<CharTypeReferences>();
        hero.charTypeReferences.backSpot = SceneObject.Create("Back", body.Transform).Transform;
        hero.charTypeReferences.charDresser = body.Add<CharDresser>();
        var first = EquipWeapon(WeaponMasteryType.DualPistol, new() { range = 100, targets = 1 }, parts: 2);
        var second = hero.activeWeapons[1];

        hero.HolsterWeapons(true);
        Assert.False(hero.CanDealDamage);
        Assert.Equal((hero.weaponBack, Vector3.Zero), (first.Transform.Parent, first.Transform.LocalPosition));
        Assert.Equal(0.25f, Vector3.Dot(second.Transform.Position - first.Transform.Position, second.Transform.Up), 0.001f);

        hero.HolsterWeapons(false);
        Assert.True(hero.CanDealDamage);
        Assert.Equal(new Vector3(0.1f, 0.2f, 0.3f), first.Transform.LocalPosition);
        Assert.Equal(new Vector3(-0.1f, 0.2f, 0.3f), second.Transform.LocalPosition);
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(Rotations.FromEuler(10, -20, -30) * Rotations.FromEuler(0, 180, 0), second.Transform.LocalRotation)), 0.001f);
    }

    [Fact]
    public void Each_arm_aims_at_its_own_enemy_and_fires_when_it_is_raised()
    {
        var main = EquipWeapon(WeaponMasteryType.DualPistol, new() { range = 100, targets = 1 }, parts: 2);
        var second = hero.activeWeapons[1];
        var aim = hero.Object.Add<AimController>();
        aim.owner = hero;
        hero.aimController = aim;
        aim.leftTargeter = CreateTargeter();
        aim.rightTargeter = CreateTargeter();
        aim.centerTargeter = CreateTargeter();
        (aim.leftHandIKs, aim.rightHandIKs) = ([CreateConstraint()], [CreateConstraint()]);
        aim.SetUp();
        aim.Enable();

        var behind = TestGame.AddEnemy(new(0, 0, -5));
        TestInput.Wait(0.1);
        Assert.Equal((null, behind), (aim.GetTargetFor(Hand.Left), aim.GetTargetFor(Hand.Right)));
        behind.isDead = true;
        Enemy left = TestGame.AddEnemy(new(-4, 0, 4)), right = TestGame.AddEnemy(new(4, 0, 4));
        TestInput.Wait(0.1);
        Assert.False(main.active);
        TestInput.Wait(1.5);
        Assert.Equal((left, right), (aim.GetTargetFor(Hand.Left), aim.GetTargetFor(Hand.Right)));
        Assert.Equal((true, left, true, right), (main.active, main.specificTarget, second.active, second.specificTarget));
        right.isDead = true;
        TestInput.Wait(0.1);
        Assert.Equal((left, left), (aim.GetTargetFor(Hand.Left), aim.GetTargetFor(Hand.Right)));

        // The recoil lifts the arm, whatever direction the hero faces.
        hero.Transform.Rotation = Rotations.FromEuler(0, 90, 0);
        aim.ShootHandKnockBack(Hand.Left, 0.4f);
        TestInput.Wait(0.1);
        Assert.Equal(-25, aim.leftHandIKs[0].Offset.X, 5f);

        Transform CreateTargeter() => SceneObject.Create("Point", hero.Transform).Transform;

        AimConstraint CreateConstraint() => SceneObject.Create("Arm", hero.Transform).Add<AimConstraint>();
    }
}
