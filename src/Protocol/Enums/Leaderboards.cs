using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

[JsonConverter(typeof(StringEnumConverter))]
public enum LeaderboardPeriod
{
    Daily = 0,
    Weekly = 1,

    /// <summary>Not used by the game.</summary>
    Monthly = 2,
    AllTime = 3,
}

[JsonConverter(typeof(StringEnumConverter))]
public enum LeaderboardEntityType
{
    Player = 0,
    Guild = 1,
}

/// <summary>Weapon specialization a score was reached with.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum LeaderboardSpec
{
    MagicStaff = 0,
    DualPistols = 1,
    TwoHanded = 2,
    DoubleBlade = 3,
    Bow = 4,
    Rifle = 5,
    StoneOrb = 6,
    SwordAndShield = 7,
    Scythe = 8,
}

/// <summary>Leaderboards. Those for a weapon specialization start with the name of their main leaderboard.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum LeaderboardId
{
    PlayerEternalRiftLevel = 0,
    PlayerEternalRiftLevelMagicStaff = 1,
    PlayerEternalRiftLevelDualPistols = 2,
    PlayerEternalRiftLevelTwoHanded = 3,
    PlayerEternalRiftLevelDoubleBlade = 4,
    PlayerEternalRiftLevelBow = 5,
    PlayerEternalRiftLevelRifle = 6,
    PlayerEternalRiftLevelStoneOrb = 7,
    PlayerEternalRiftLevelSwordAndShield = 8,
    PlayerEternalRiftLevelScythe = 9,
    PlayerHeroicEternalRiftLevel = 10,
    PlayerHeroicEternalRiftLevelMagicStaff = 11,
    PlayerHeroicEternalRiftLevelDualPistols = 12,
    PlayerHeroicEternalRiftLevelTwoHanded = 13,
    PlayerHeroicEternalRiftLevelDoubleBlade = 14,
    PlayerHeroicEternalRiftLevelBow = 15,
    PlayerHeroicEternalRiftLevelRifle = 16,
    PlayerHeroicEternalRiftLevelStoneOrb = 17,
    PlayerHeroicEternalRiftLevelSwordAndShield = 18,
    PlayerHeroicEternalRiftLevelScythe = 19,
    PlayerHeroPower = 20,
    GuildRaidLevel = 21,
    GuildAttackPower = 22,
    PlayerBossTowerScore = 23,
    PlayerBossTowerScoreMagicStaff = 24,
    PlayerBossTowerScoreDualPistols = 25,
    PlayerBossTowerScoreTwoHanded = 26,
    PlayerBossTowerScoreDoubleBlade = 27,
    PlayerBossTowerScoreBow = 28,
    PlayerBossTowerScoreRifle = 29,
    PlayerBossTowerScoreStoneOrb = 30,
    PlayerBossTowerScoreSwordAndShield = 31,
    PlayerBossTowerScoreScythe = 32,
    PlayerHeroicProvingGroundsScore = 33,
    PlayerHeroicProvingGroundsScoreMagicStaff = 34,
    PlayerHeroicProvingGroundsScoreDualPistols = 35,
    PlayerHeroicProvingGroundsScoreTwoHanded = 36,
    PlayerHeroicProvingGroundsScoreDoubleBlade = 37,
    PlayerHeroicProvingGroundsScoreBow = 38,
    PlayerHeroicProvingGroundsScoreRifle = 39,
    PlayerHeroicProvingGroundsScoreStoneOrb = 40,
    PlayerHeroicProvingGroundsScoreSwordAndShield = 41,
    PlayerHeroicProvingGroundsScoreScythe = 42,
}
