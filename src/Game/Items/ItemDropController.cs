namespace Game;

/// <summary>Loot that lies on the ground.</summary>
[NotBuilt]
public partial class ItemDropController : Component
{
    /// <summary>Shows the drop's icon.</summary>
    public SpriteRenderer sr = null!;

    [NotAuthored] public ItemDropType dropType;

    // An item, or the id of a consumable.
    [NotAuthored] public SecureInt itemId;
    [NotAuthored] public SecureEnum<ItemRank> itemGrade;
    [NotAuthored] public SecureEnum<ItemRefinementQuality> itemRefinementQuality;
    [NotAuthored] public SecureInt upgradeLevel;
    [NotAuthored] public float? rankRoll;

    [NotAuthored] public SecureEnum<CurrencyType> currencyType;
    [NotAuthored] public SecureInt currencyAmount;

    [NotAuthored] public ConsumableItemType consumableType;

    /// <summary>A consumable that is more than type and id.</summary>
    [NotAuthored] public QVInventory.QVConsumableItemData? consumableDataDefine;

    /// <summary>The rank's light.</summary>
    [NotAuthored] public SceneObject? vfx;

    /// <summary>Stays on the ground for now.</summary>
    [NotAuthored] public bool cantBeLooted;

    /// <summary>A consumable.</summary>
    [NotBuilt]
    public void SetData(ConsumableItemType consumableType, int id, QVInventory.QVConsumableItemData? consumableClassData = null) => NotBuilt.Report();

    /// <summary>An item.</summary>
    [NotBuilt]
    public void SetData(int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, float? rankRoll = null) => NotBuilt.Report();

    /// <summary>An amount of a currency.</summary>
    [NotBuilt]
    public void SetData(CurrencyType currencyType, int amount, bool noSprite = false) => NotBuilt.Report();

    /// <summary>A power-up, which works by itself.</summary>
    public void SetVoid() => dropType = ItemDropType.PowerUp;

    /// <summary>Flies to the hero and is his then.</summary>
    [NotBuilt]
    public void Loot() => NotBuilt.Report();

    [NotBuilt]
    public void OnLooted() => NotBuilt.Report();
}
