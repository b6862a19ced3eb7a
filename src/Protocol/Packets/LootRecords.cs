using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>An item or a consumable on its way: linked in chat, worn by somebody else, or given as a reward.</summary>
public sealed class ItemData : PacketRecord
{
    /// <summary>Nobody reads it; the id decides.</summary>
    public string? Name { get; set; }

    /// <summary>For a consumable, the consumable's id.</summary>
    public uint ItemId { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank ItemGrade { get; set; }

    public uint UpgradeLevel { get; set; }

    public uint? ItemXp { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRefinementQuality ItemRefinementQuality { get; set; }

    /// <summary>Null for what lasts.</summary>
    public DateTime? ExpirationDate { get; set; }

    /// <summary>The power within its rank.</summary>
    public float RankRoll { get; set; }

    public bool IsSpecial { get; set; }

    /// <summary>Never shown to others.</summary>
    public bool IsTest { get; set; }

    /// <summary>Set for consumables, null for equipment.</summary>
    public ConsumableItemType? ConsumableType { get; set; }

    public ItemCacheContentData? ItemCacheContent { get; set; }

    public List<JewelData>? Jewels { get; set; }
}

public sealed class JewelData : PacketRecord
{
    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank Rank { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public JewelFamily Family { get; set; }

    public uint Level { get; set; }

    public uint Star { get; set; }
}

/// <summary>What the player may choose from when he opens a cache.</summary>
public sealed class ItemCacheContentData : PacketRecord
{
    public List<uint> ItemIds { get; set; } = [];

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank ItemGrade { get; set; }

    public uint UpgradeLevel { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRefinementQuality ItemRefinementQuality { get; set; }

    /// <summary>Null when the chosen items last.</summary>
    public uint? ItemsExpiresAfterDays { get; set; }

    public float RankRoll { get; set; }

    public uint MaxItemsCanSelect { get; set; }
}

public sealed class CurrencyData : PacketRecord
{
    public string? Name { get; set; }

    /// <summary>The number of a <see cref="Protocol.CurrencyType"/>.</summary>
    public uint CurrencyType { get; set; }

    public uint CurrencyAmount { get; set; }
}

public sealed class LootData : PacketRecord
{
    public List<CurrencyData> Currencies { get; set; } = [];

    public List<ItemData> Items { get; set; } = [];

    public uint? Xp { get; set; }

    public uint? MasteryXp { get; set; }
}

public sealed class InboxMessageData : PacketRecord
{
    /// <summary>"PlainMessage" or "GuildInvite".</summary>
    public string MessageType { get; set; } = "";

    public string SenderName { get; set; } = "";

    public string Id { get; set; } = "";

    public string? SenderId { get; set; }

    public string Title { get; set; } = "";

    public string Content { get; set; } = "";

    public bool IsRead { get; set; }

    /// <summary>Null when there is none, or none any more.</summary>
    public LootData? Loot { get; set; }

    /// <summary>The inviting guild.</summary>
    public string? GuildId { get; set; }

    public DateTime Date { get; set; }

    public List<MailLinkButtonData>? ButtonData { get; set; }
}

public sealed class MailLinkButtonData : PacketRecord
{
    public string Url { get; set; } = "";

    public string Text { get; set; } = "";

    public string ColorHex { get; set; } = "";

    /// <summary>Null for the usual mail icon.</summary>
    public string? SpriteKey { get; set; }
}

public sealed class InboxMenuData : PacketRecord
{
    public List<InboxMessageData> Messages { get; set; } = [];
}

public sealed class ReadInboxMessageData : PacketRecord
{
    public string MessageId { get; set; } = "";
}

public sealed class DeleteInboxMessageData : PacketRecord
{
    public string MessageId { get; set; } = "";
}

public sealed class PickupInboxLootData : PacketRecord
{
    public string MessageId { get; set; } = "";
}

public sealed class PickupInboxLootSuccessData : PacketRecord
{
    public string MessageId { get; set; } = "";

    /// <summary>What the player gets.</summary>
    public LootData Loot { get; set; } = new();
}
