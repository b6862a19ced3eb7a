namespace Game;

/// <summary>Colours, frames and icons of ranks, item types, slots and shop chests, and the shared parts that show items.</summary>
[DataFolder("looks/items")]
public sealed class ItemGradePresentationData : DataAsset
{
    public GradePresentationData[] gradePresentations = [];
    public TypePresentationData[] typePresentations = [];
    public SlotPresentationData[] slotPresentations = [];
    public ShopTreasurePresentationData[] shopTreasurePresentation = [];

    /// <summary>Loot on the ground.</summary>
    public TemplateReference itemDropPrefab;

    /// <summary>The name tag above it.</summary>
    public TemplateReference itemTagPrefab;

    /// <summary>How an empty slot looks.</summary>
    public GradePresentationData emptySlotData = new();

    /// <summary>The one slot widget.</summary>
    public TemplateReference itemContainerPrefab;
}

public sealed class GradePresentationData
{
    public ItemRank rank;
    public Color color = Color.White;

    /// <summary>The rank's symbol inside texts.</summary>
    public int iconIndex;

    /// <summary>The light on loot of the rank.</summary>
    public TemplateReference vfx;

    /// <summary>Stretches: the frame of shop tiles.</summary>
    public Sprite? slotBgSliced;

    public Sprite? slotBg;

    /// <summary>Round: behind the slot's badge.</summary>
    public Sprite? typeBg;
}

public sealed class TypePresentationData
{
    public ItemGreaterType itemType;
    public Sprite? icon;
}

public sealed class SlotPresentationData
{
    public EquipmentSlot itemSlot;
    public Sprite? icon;
}

public sealed class ShopTreasurePresentationData
{
    public ShopTreasureChestType chestType;
    public ItemRank rank;
    public Sprite? icon;
}
