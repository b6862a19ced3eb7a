using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;

namespace Protocol;

public sealed class LoginData : PacketRecord
{
    public string? Username { get; set; }

    public string? Environment { get; set; }

    /// <summary>The access token of the player-account service.</summary>
    public string Token { get; set; } = "";

    public GamePlatform Platform { get; set; }

    public string GameVersion { get; set; } = "";

    /// <summary>The combined save at the first login of a run of the program, null when the game logs in again.</summary>
    public object? SaveData { get; set; }

    /// <summary>From the last answer; null at the first login of a run.</summary>
    public string? ReconnectToken { get; set; }
}

/// <summary>From here on both sides use the keys that this brings.</summary>
public sealed class LoginSuccessData : PacketRecord
{
    public string EncryptionKey { get; set; } = "";

    public string EncryptionIv { get; set; } = "";

    public PlayerStatusData PlayerStatus { get; set; } = new();

    /// <summary>The server's copy of the combined save, when it is the newer one: it replaces the game's.</summary>
    public JToken? SaveData { get; set; }

    /// <summary>Null or empty leaves the known one in force.</summary>
    public string? ReconnectToken { get; set; }
}

public sealed class PlayerStatusData : PacketRecord
{
    /// <summary>Null when the player is in none.</summary>
    public GuildData? Guild { get; set; }

    public uint UnreadInboxMessageCount { get; set; }

    public DateTime ServerTime { get; set; }

    public string? DiscordId { get; set; }

    /// <summary>The game shows this player its connection notes.</summary>
    public bool ServerTester { get; set; }
}

public sealed class GetServerTimeData : PacketRecord
{
    /// <summary>True in the game's regular ping.</summary>
    public bool Auto { get; set; }
}

public sealed class ServerTimeData : PacketRecord
{
    /// <summary>The number of the server's day.</summary>
    public uint DailyPeriod { get; set; }

    public DateTime ServerTime { get; set; }
}

public sealed class SaveGameData : PacketRecord
{
    /// <summary>The combined save as an object, not as a quoted text.</summary>
    public JToken? SaveData { get; set; }
}

public sealed class PurchaseData : PacketRecord
{
    /// <summary>The store's receipt of the purchase.</summary>
    public JToken? receipt { get; set; }
}

public sealed class KickData : PacketRecord
{
    public string Reason { get; set; } = "";
}

public sealed class IngameMessageData : PacketRecord
{
    /// <summary>Null for a notice without a sender.</summary>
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
    /// <summary>A feature counts as on or off only when its value is a boolean.</summary>
    public Dictionary<string, object?> Features { get; set; } = [];
}

public sealed class UpdateRegionData : PacketRecord
{
    public string RegionName { get; set; } = "";
}

/// <summary>Kills since the last report, by the region where they happened.</summary>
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
