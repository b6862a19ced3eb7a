namespace Game;

/// <summary>Colors, frames and icons for ranks, item types, equipment slots and shop chests, and templates for showing items.</summary>
[DataFolder("looks/items")]
public sealed class ItemGradePresentationData : DataAsset
{
    public GradePresentationData[] gradePresentations = [];
    public TypePresentationData[] typePresentations = [];
    public SlotPresentationData[] slotPresentations = [];
    public ShopTreasurePresentationData[] shopTreasurePresentation = [];

    /// <summary>Template for loot on the ground.</summary>
    public TemplateReference itemDropPrefab;

    /// <summary>Template for the name tag above loot on the ground.</summary>
    public TemplateReference itemTagPrefab;

    /// <summary>Look of an empty slot.</summary>
    public GradePresentationData emptySlotData = new();

    /// <summary>Template for showing an item in the UI.</summary>
    public TemplateReference itemContainerPrefab;
}

public sealed class GradePresentationData
{
    public ItemRank rank;
    public Color color = Color.White;

    /// <summary>Index of the inline symbol that texts use for the rank.</summary>
    public int iconIndex;

    /// <summary>Light on loot of this rank.</summary>
    public TemplateReference vfx;

    /// <summary>Stretchable frame for offers in the shop.</summary>
    public Sprite? slotBgSliced;

    public Sprite? slotBg;

    /// <summary>Background of the round badge on an item's slot.</summary>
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
