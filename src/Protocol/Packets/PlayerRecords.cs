using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;

namespace Protocol;

public sealed class LoginData : PacketRecord
{
    public string? Username { get; set; }

    public string? Environment { get; set; }

    /// <summary>Access token from the player-account service.</summary>
    public string Token { get; set; } = "";

    public GamePlatform Platform { get; set; }

    public string GameVersion { get; set; } = "";

    /// <summary>The combined save on the first login after the game has started, otherwise null.</summary>
    public object? SaveData { get; set; }

    /// <summary>Reconnect token from an earlier login. Null on the first login after the game has started.</summary>
    public string? ReconnectToken { get; set; }
}

/// <summary>Answer to a login. From the next packet on, both sides use the keys in it.</summary>
public sealed class LoginSuccessData : PacketRecord
{
    public string EncryptionKey { get; set; } = "";

    public string EncryptionIv { get; set; } = "";

    public PlayerStatusData PlayerStatus { get; set; } = new();

    /// <summary>Save that replaces the game's own because the server has a more recent or imported one, otherwise null.</summary>
    public JToken? SaveData { get; set; }

    /// <summary>New reconnect token. If null or empty, the previous one stays valid.</summary>
    public string? ReconnectToken { get; set; }
}

public sealed class PlayerStatusData : PacketRecord
{
    /// <summary>The player's guild, or null if there is none.</summary>
    public GuildData? Guild { get; set; }

    public uint UnreadInboxMessageCount { get; set; }

    public DateTime ServerTime { get; set; }

    public string? DiscordId { get; set; }

    /// <summary>Whether the player is a tester, who sees messages about the connection.</summary>
    public bool ServerTester { get; set; }
}

public sealed class GetServerTimeData : PacketRecord
{
    /// <summary>Whether this is the game's regular ping.</summary>
    public bool Auto { get; set; }
}

public sealed class ServerTimeData : PacketRecord
{
    /// <summary>Current server day, in days since 1970.</summary>
    public uint DailyPeriod { get; set; }

    public DateTime ServerTime { get; set; }
}

public sealed class SaveGameData : PacketRecord
{
    /// <summary>The combined save as a JSON object, not as a string.</summary>
    public JToken? SaveData { get; set; }
}

public sealed class PurchaseData : PacketRecord
{
    public JToken? receipt { get; set; }
}

public sealed class KickData : PacketRecord
{
    public string Reason { get; set; } = "";
}

public sealed class IngameMessageData : PacketRecord
{
    /// <summary>Null for a message without a sender.</summary>
    public string? SenderName { get; set; }

    public string Message { get; set; } = "";
}

public sealed class DiscordTokenData : PacketRecord
{
    public string DiscordToken { get; set; } = "";
}

public sealed class UpdateDiscordIdData : PacketRecord
{
    public string? DiscordId { get; set; }
}

public sealed class GameFeaturesData : PacketRecord
{
    /// <summary>Features by name. Only true and false count; other values are ignored.</summary>
    public Dictionary<string, object?> Features { get; set; } = [];
}

/// <summary>Not used by the game.</summary>
public sealed class UpdateRegionData : PacketRecord
{
    public string RegionName { get; set; } = "";
}

/// <summary>Enemies killed since the last report, by region.</summary>
public sealed class EnemiesKilledData : PacketRecord
{
    public Dictionary<RegionId, EnemyKilledData> Regions { get; set; } = [];
}

public sealed class EnemyKilledData : PacketRecord
{
    public Dictionary<EnemyType, uint> EnemyKillCount { get; set; } = [];
}

public sealed class ProfessionsPerformedData : PacketRecord
{
    public Dictionary<ProfessionType, uint> Professions { get; set; } = [];
}

public sealed class OpenWorldTreasureChestData : PacketRecord
{
    [JsonConverter(typeof(StringEnumConverter))]
    public RegionId RegionId { get; set; }
}

public sealed class SpendGemsData : PacketRecord
{
    public uint Amount { get; set; }
}

public sealed class ItemsUpgradedData : PacketRecord
{
    public uint Amount { get; set; }
}

public sealed class ItemsSalvagedData : PacketRecord
{
    public uint Amount { get; set; }
}

public sealed class EternalRiftsCompletedData : PacketRecord
{
    public uint Amount { get; set; }
}

public sealed class HeroicRiftsCompletedData : PacketRecord
{
    public uint Amount { get; set; }
}
