namespace Protocol;

/// <summary>Upgrades that the hero can choose during a run of the rift. They last until the run ends.</summary>
public enum EternalRiftTemporaryUpgrade
{
    Doomball = 0,
    Radiaschon = 1,
    Orbitol = 2,
    Flamethrower = 3,
    Crashling = 4,
    Bladesurge = 5,
    Fireball = 12,
    Magicdust = 13,
    AmplifyDamage = 6,
    AmplifySpeed = 7,
    AmplifyHealth = 8,
    AmplifyCrit = 9,
    AmplifyCritDamage = 10,
    AmplifyDefense = 11,
    AmplifyLeech = 14,
    AmplifyMastery = 15,
    Hellfire = 16,
    VampiricBlades = 17,
    Thunderstorm = 18,
    ChaosBalls = 19,
    Inferno = 20,
    VoidOrbs = 21,
    Deathzone = 22,
    ArcaneRift = 23,
}

public enum EternalRiftLevelType
{
    Easy = 0,
    Medium = 1,
    Hard = 2,
}

/// <summary>Environments of rift levels. The last two are vaults.</summary>
public enum EternalRiftLevelEnvironment
{
    Forest = 0,
    Desert = 1,
    Ice = 2,
    Volcano = 3,
    Mystic = 4,
    CrystalCave = 5,
    Dock = 6,
    Void = 7,
    Gold = 99,
    ForgingDust = 100,
}
