namespace Protocol;

/// <summary>Weapon masteries, stored in the save by name.</summary>
public enum WeaponMasteryType
{
    TwoHanded = 0,
    DoubleBlade = 1,
    MagicStaff = 2,
    Bow = 3,
    DualPistol = 4,
    Rifle = 5,
    StoneOrb = 6,
    SwordAndShield = 7,
    Scythe = 8,
}
