namespace Game;

public partial class QVHumanoidActor
{
    // With sword and shield, the melee damage bonus is divided by `ShieldedBonusDivisor`, and armor multiplies the damage.
    private const float ShieldedBonusDivisor = 75;
    private const float ShieldedArmorShare = 0.775f;

    /// <summary>Base damage of a hit. Updated shortly after stats or equipment have changed.</summary>
    [NotAuthored] public float cachedDamage;

    private Action? updateDamage;

    public override float OnGetDamage() => cachedDamage;

    /// <summary>Recalculates the base damage. Calls within the same frame are combined.</summary>
    public void CalculateDamage() => this.OnceSoon(updateDamage ??= () => cachedDamage = BaseDamage());

    public void ShouldUpdateDamageCache(Stat stat, float oldValue, float newValue)
    {
        if (stat is not (Stat.CurrentHp or Stat.MaxHp or Stat.AttackRange or Stat.MovementSpeed or Stat.LifeSteal or Stat.Dodge or Stat.Armor
            or Stat.Luck or Stat.XPBuff or Stat.HpRegen or Stat.IncreasedDamageTaken or Stat.GoldDropBoost or Stat.AllyDamage))
            CalculateDamage();
    }

    private float BaseDamage()
    {
        float damage = 1, armorFactor = 0;
        if (MainWeapon is { } main)
        {
            var weapon = main.data.baseStats;
            damage = GameProgressConfig.CalculateUpgradeFactors(
                weapon.damage, (int)main.itemRank, (int)main.refinementRank, main.upgradeLevel,
                ItemGreaterType.Weapon, weaponPower: weapon.PowerAt(main.itemRank));
            bool isRanged = main.GetBehaviourType() == WeaponBehaviourType.Ranged;
            float bonus = ST.Percent(damage, stats.GetActualStatCapped(isRanged ? Stat.RangedDamage : Stat.MeleeDamage));
            if (!isRanged && ST.MasteryManager.activeMasteryCache == WeaponMasteryType.SwordAndShield)
            {
                bonus /= ShieldedBonusDivisor;
                armorFactor = stats.GetActualStatCapped(Stat.Armor) / 100 * ShieldedArmorShare;
            }
            damage += bonus;
        }
        damage += ST.Percent(damage, stats.GetActualStatCapped(Stat.AllDamage));
        if (armorFactor > 0)
            damage *= armorFactor;
        return damage + ST.Percent(damage, stats.GetActualStatCapped(Stat.Overkill));
    }
}
