namespace Game;

public enum Hand
{
    Left = 0,
    Right = 1,
}

public enum WeaponBehaviourType
{
    Melee = 0,
    Ranged = 1,
}

/// <summary>Kinds of weapons. Each has its own model.</summary>
public enum QVWeaponType
{
    IronGreatsword = 0,
    Emberforge = 1,
    IronBlades = 3,
    ShadowBlades = 4,
    WoodenStaff = 6,
    Incendius = 8,
    WoodenBow = 9,
    Slithersting = 10,
    BronzeDualPistol = 12,
    DoomTwins = 13,
    BronzeRifle = 15,
    CrimsonHavoc = 16,
    CrudeOrb = 18,
    ObsidianOrb = 19,
    IronSwordShield = 21,
    Oathkeeper = 22,
    IronScythe = 23,
    Soulreaper = 24,
}
