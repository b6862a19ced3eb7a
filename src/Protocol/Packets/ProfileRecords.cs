namespace Protocol;

public sealed class GuildProgressData : PacketRecord
{
    public const int MaxLevel = 50;

    public uint Level { get; set; }

    public uint Xp { get; set; }

    public uint XpLimit { get; set; }
}

public sealed class PlayerGuildData : PacketRecord
{
    public string GuildId { get; set; } = "";

    public string GuildName { get; set; } = "";

    public DateTime GuildJoinDate { get; set; }

    public uint GuildContributedXp { get; set; }

    public PlayerGuildRank GuildRank { get; set; }
}

public sealed class PublicPlayerDataSmall : PacketRecord
{
    public string PlayerId { get; set; } = "";

    public string PlayerName { get; set; } = "";

    public uint PlayerLevel { get; set; }

    public uint PlayerAvatarIndex { get; set; }

    public bool IsOnline { get; set; }

    public DateTime LastLoginDate { get; set; }

    public PlayerGuildData? Guild { get; set; }

    public uint AttackPower { get; set; }

    public uint MaxAttackPower { get; set; }

    /// <summary>Not used by the game.</summary>
    public string? RegionName { get; set; }

    /// <summary>Whether the player is banned.</summary>
    public bool AccountDisabled { get; set; }

    /// <summary>Prestige tier, starting at 0. Null or negative if the player has none.</summary>
    public int? PrestigeLevel { get; set; }
}

/// <summary>Data about a guild that both members and other players can see.</summary>
public abstract class GuildFace : PacketRecord
{
    public string GuildName { get; set; } = "";

    public string GuildAbbreviation { get; set; } = "";

    public uint GuildIconIndex { get; set; }

    public uint GuildEmblemIndex { get; set; }

    public long GuildTotalAttackPower { get; set; }

    public IngameLanguage GuildLanguage { get; set; }

    public uint GuildMaxMemberCount { get; set; }

    public DateTime? GuildBoostEndDate { get; set; }

    public uint GuildHighestCompletedRaidLevel { get; set; }

    public uint GuildMinimumAttackPowerToApply { get; set; }
}

public sealed class PublicGuildDataSmall : GuildFace
{
    public string GuildId { get; set; } = "";

    public PublicPlayerDataSmall GuildMaster { get; set; } = new();

    public uint GuildLevel { get; set; }

    public uint GuildMemberCount { get; set; }
}

/// <summary>Public data about a guild, with all members.</summary>
public sealed class PublicGuildData : GuildFace
{
    public List<PublicPlayerDataSmall> GuildMembers { get; set; } = [];

    public string? GuildDescription { get; set; }

    public GuildProgressData GuildProgress { get; set; } = new();
}

public sealed class SearchGuildData : PacketRecord
{
    /// <summary>Text that the name must contain, or null for any name.</summary>
    public string? GuildName { get; set; }

    /// <summary>Language of the guild, or null for any.</summary>
    public IngameLanguage? GuildLanguage { get; set; }

    public bool OnlyGuildsWithEmptySlots { get; set; }

    public bool OnlyGuildsWithCloseAttackPower { get; set; }
}

public sealed class SearchGuildResultsData : PacketRecord
{
    public List<PublicGuildDataSmall> Guilds { get; set; } = [];
}

public sealed class SearchPlayerData : PacketRecord
{
    public string PlayerName { get; set; } = "";

    public bool WithoutGuild { get; set; }
}

public sealed class SearchPlayerResultsData : PacketRecord
{
    public List<PublicPlayerDataSmall> Players { get; set; } = [];
}

public sealed class GetGuildInspectData : PacketRecord
{
    public string GuildId { get; set; } = "";
}

public sealed class GuildInspectData : PacketRecord
{
    public PublicGuildData Guild { get; set; } = new();
}

public sealed class GetPlayerInspectData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

/// <summary>Public profile of a player.</summary>
public sealed class PlayerInspectData : PacketRecord
{
    public string Name { get; set; } = "";

    public uint AvatarIndex { get; set; }

    public Costumes Costume { get; set; }

    public uint AttackPower { get; set; }

    public uint HealthPoint { get; set; }

    /// <summary>Highest attack power so far. If it is 0, the game hides all power values.</summary>
    public uint MaxAttackPower { get; set; }

    public uint MaxHealthPoint { get; set; }

    public uint BuildingPower { get; set; }

    public uint MountPower { get; set; }

    public uint ProfessionPower { get; set; }

    public uint MasteryPower { get; set; }

    public uint GuildPower { get; set; }

    public uint ItemPower { get; set; }

    public uint PathOfAscensionPower { get; set; }

    public uint JewelGlobalsPower { get; set; }

    public List<ItemData> EquippedItems { get; set; } = [];

    public DateTime AccountCreationDate { get; set; }

    public DateTime LastLoginDate { get; set; }

    public long TotalTimeSpentPlayingAsSeconds { get; set; }

    public uint WorldTreasureChestsOpenCount { get; set; }

    public uint EnemiesKilledCount { get; set; }

    public uint BossesDefeatedCount { get; set; }

    public uint HighestEternalRiftLevel { get; set; }

    public uint LabyrinthsCompleted { get; set; }

    /// <summary>Prestige tier, starting at 0. Null or negative if the player has none.</summary>
    public int? PrestigeLevel { get; set; }

    public bool IsOnline { get; set; }

    public PublicGuildDataSmall? Guild { get; set; }

    public Outfit Outfit { get; set; } = new();

    /// <summary>Whether the player is banned. The game then shows only name and avatar.</summary>
    public bool AccountDisabled { get; set; }

    public uint HighestHeroicRiftLevel { get; set; }

    public uint HighestProvingGroundsWave { get; set; }

    public uint HighestProvingGroundsWaveHeroic { get; set; }

    public int HighestTowerLevel { get; set; }

    public uint CharLevel { get; set; }

    public uint AltarsActivated { get; set; }

    public uint JewelsCarved { get; set; }
}
