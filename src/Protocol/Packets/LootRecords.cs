using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>An item or consumable in a packet: linked in chat, equipped by another player, or given as a reward.</summary>
public sealed class ItemData : PacketRecord
{
    /// <summary>Ignored by the game, which identifies the item by its id.</summary>
    public string? Name { get; set; }

    /// <summary>Id of the item, or of the consumable if <see cref="ConsumableType"/> is set.</summary>
    public uint ItemId { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank ItemGrade { get; set; }

    public uint UpgradeLevel { get; set; }

    public uint? ItemXp { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRefinementQuality ItemRefinementQuality { get; set; }

    /// <summary>Date on which the item expires, or null if it never does.</summary>
    public DateTime? ExpirationDate { get; set; }

    /// <summary>Random factor for the item's power within its rank, from 0.5 to 2.</summary>
    public float RankRoll { get; set; }

    public bool IsSpecial { get; set; }

    /// <summary>Whether this is a test item. Other players never see test items.</summary>
    public bool IsTest { get; set; }

    /// <summary>Kind of consumable, or null for equipment.</summary>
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

/// <summary>Items that the player can choose from when opening an item cache.</summary>
public sealed class ItemCacheContentData : PacketRecord
{
    public List<uint> ItemIds { get; set; } = [];

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRank ItemGrade { get; set; }

    public uint UpgradeLevel { get; set; }

    [JsonConverter(typeof(StringEnumConverter))]
    public ItemRefinementQuality ItemRefinementQuality { get; set; }

    /// <summary>Days until the chosen items expire, or null if they never do.</summary>
    public uint? ItemsExpiresAfterDays { get; set; }

    public float RankRoll { get; set; }

    public uint MaxItemsCanSelect { get; set; }
}

public sealed class CurrencyData : PacketRecord
{
    public string? Name { get; set; }

    /// <summary>Numeric value of a <see cref="Protocol.CurrencyType"/>.</summary>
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
    /// <summary>Either "PlainMessage" or "GuildInvite".</summary>
    public string MessageType { get; set; } = "";

    public string SenderName { get; set; } = "";

    public string Id { get; set; } = "";

    public string? SenderId { get; set; }

    public string Title { get; set; } = "";

    public string Content { get; set; } = "";

    public bool IsRead { get; set; }

    /// <summary>Attached loot, or null if there is none or it has been taken.</summary>
    public LootData? Loot { get; set; }

    /// <summary>Guild that sent the invitation, or null for other messages.</summary>
    public string? GuildId { get; set; }

    public DateTime Date { get; set; }

    public List<MailLinkButtonData>? ButtonData { get; set; }
}

public sealed class MailLinkButtonData : PacketRecord
{
    public string Url { get; set; } = "";

    public string Text { get; set; } = "";

    public string ColorHex { get; set; } = "";

    /// <summary>Key of the button's icon, or null for the usual mail icon.</summary>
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

    public LootData Loot { get; set; } = new();
}
