namespace Protocol;

/// <summary>The player's own guild.</summary>
public sealed class GuildData : GuildFace
{
    public string GuildId { get; set; } = "";

    public string GuildMasterId { get; set; } = "";

    /// <summary>Not used by the game: message of the day, or null if there is none.</summary>
    public string? GuildMessage { get; set; }

    public GuildProgressData GuildProgress { get; set; } = new();

    public string? GuildDescription { get; set; }

    public DateTime GuildCreatedAt { get; set; }

    public List<PublicPlayerDataSmall> GuildMembers { get; set; } = [];

    public List<GuildChatMessageRelayData> GuildLastChatMessages { get; set; } = [];

    public uint GuildPendingJoinRequestCount { get; set; }
}

public sealed class CreateGuildData : PacketRecord
{
    public const int MinNameLength = 5, MaxNameLength = 20;
    public const int MinTagLength = 2, MaxTagLength = 4;
    public const int MaxDescriptionLength = 255;

    public string GuildName { get; set; } = "";

    public string GuildAbbreviation { get; set; } = "";

    public string GuildDescription { get; set; } = "";

    public uint GuildIconIndex { get; set; }

    public uint GuildEmblemIndex { get; set; }

    public IngameLanguage GuildLanguage { get; set; }
}

public sealed class GuildCreateSuccessData : PacketRecord
{
    public GuildData Guild { get; set; } = new();
}

public sealed class GuildProgressUpdateData : PacketRecord
{
    public GuildProgressData Progress { get; set; } = new();

    public bool LevelUp { get; set; }
}

/// <summary>Contains either a text or linked items. The other property is null.</summary>
public sealed class GuildChatMessageData : PacketRecord
{
    public string? Message { get; set; }

    public List<ItemData>? Items { get; set; }
}

/// <summary>A chat message as sent to all members, including its sender.</summary>
public sealed class GuildChatMessageRelayData : PacketRecord
{
    public string id { get; set; } = "";

    /// <summary>Not used by the game.</summary>
    public string? MessageType { get; set; }

    public string? Message { get; set; }

    public string SenderId { get; set; } = "";

    public List<ItemData>? Items { get; set; }

    public DateTime Date { get; set; }
}

public sealed class SendGuildInviteData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class CancelGuildInviteData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class AcceptGuildInviteData : PacketRecord
{
    public string GuildId { get; set; } = "";
}

public sealed class GuildJoinRequestData : PacketRecord
{
    public string GuildId { get; set; } = "";
}

public sealed class RejectGuildJoinRequestData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class KickGuildMemberData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class UpdateGuildMemberRankData : PacketRecord
{
    public string PlayerId { get; set; } = "";

    public PlayerGuildRank NewRank { get; set; }
}

/// <summary>Not used by the game.</summary>
public sealed class RenameGuildData : PacketRecord
{
    public string NewName { get; set; } = "";
}

public sealed class RenameGuildAbbreviationData : PacketRecord
{
    public string NewAbbreviation { get; set; } = "";
}

public sealed class EditGuildDescriptionData : PacketRecord
{
    public string NewDescription { get; set; } = "";
}

/// <summary>Not used by the game.</summary>
public sealed class EditGuildMessageData : PacketRecord
{
    public string NewMessage { get; set; } = "";
}

public sealed class EditGuildEmblemData : PacketRecord
{
    public uint NewEmblemIndex { get; set; }
}

public sealed class EditGuildIconData : PacketRecord
{
    public uint NewIconIndex { get; set; }
}

public sealed class EditGuildLanguageData : PacketRecord
{
    public IngameLanguage NewLanguage { get; set; }
}

public sealed class UpdateGuildMinimumAttackPowerData : PacketRecord
{
    public uint MinimumAttackPower { get; set; }
}

public sealed class GuildPlayerJoinData : PacketRecord
{
    public PublicPlayerDataSmall Player { get; set; } = new();
}

public sealed class GuildPlayerLeaveData : PacketRecord
{
    public string PlayerId { get; set; } = "";

    public GuildLeaveReason Reason { get; set; }
}

public sealed class GuildPlayerOnlineData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class GuildPlayerOfflineData : PacketRecord
{
    public string PlayerId { get; set; } = "";
}

public sealed class GuildInvitesData : PacketRecord
{
    public List<GuildInviteData> Invites { get; set; } = [];
}

public sealed class GuildInviteData : PacketRecord
{
    public PublicPlayerDataSmall Player { get; set; } = new();

    /// <summary>Whether the invited player has read or deleted the invitation.</summary>
    public bool IsRead { get; set; }
}

public sealed class GuildJoinRequestsData : PacketRecord
{
    public List<PublicPlayerDataSmall> Requests { get; set; } = [];
}
