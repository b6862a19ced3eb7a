using System.Numerics;

namespace Game;

/// <summary>Loot on the ground. Its <see cref="ItemTagController"/> decides when the hero picks it up.</summary>
public class ItemDropController : Component
{
    /// <summary>Seconds until the drop lands. The light that shows its rank appears at that moment.</summary>
    private const float LandingSeconds = 0.65f;

    private const double LightGrowth = 0.5;
    private const float FlightSeconds = 0.65f;
    private const float FlightOvershoot = 3;
    private const float CurrencyIconSize = 0.25f;

    /// <summary>Shows the drop's icon. Null for power-ups, which have their own image.</summary>
    public SpriteRenderer? sr;

    /// <summary>Parent of the item's model. Weapons and resources are shown as models instead of icons.</summary>
    public Transform? weaponSpot;

    [NotAuthored] public ItemDropType dropType;

    // Data of an item. Consumables only use the id.
    [NotAuthored] public SecureInt itemId;
    [NotAuthored] public SecureEnum<ItemRank> itemGrade;
    [NotAuthored] public SecureEnum<ItemRefinementQuality> itemRefinementQuality;
    [NotAuthored] public SecureInt upgradeLevel;
    [NotAuthored] public float? rankRoll;

    [NotAuthored] public SecureEnum<CurrencyType> currencyType;
    [NotAuthored] public SecureInt currencyAmount;

    [NotAuthored] public ConsumableItemType consumableType;

    /// <summary>The complete data of a consumable, or null if its type and id are enough.</summary>
    [NotAuthored] public QVInventory.QVConsumableItemData? consumableDataDefine;

    /// <summary>The light that shows the drop's rank, or null if there is none.</summary>
    [NotAuthored] public SceneObject? vfx;

    /// <summary>Whether the hero can't pick up the drop at the moment.</summary>
    [NotAuthored] public bool cantBeLooted;

    /// <summary>Whether the hero has to pick up the drop himself. If the run ends before he does, he doesn't get it.</summary>
    [NotAuthored] public bool mustBeReached;

    /// <summary>Key of the text that names what this loot is a reward for, or null if it isn't a reward.</summary>
    [NotAuthored] public string? why;

    private static readonly List<ItemDropController> all = [];
    private bool isFlyingToHero, isTaken;

    /// <summary>Whether the hero gets the drop without picking it up, even if his bag is full.</summary>
    private bool isSentToHero;

    /// <summary>The hero's loot on the ground, converted for the save, so that he doesn't lose it when the game closes.</summary>
    internal static IEnumerable<LyingLoot> UncollectedLoot => all.Where(static drop => drop.BelongsToHero).Select(static drop => drop.ToSaveData());

    private bool BelongsToHero =>
        !isTaken && !mustBeReached && dropType != ItemDropType.PowerUp && (dropType != ItemDropType.Currency || !CurrencyManager.IsRiftGem(currencyType));

    protected override void Created() => all.Add(this);

    /// <summary>Gives the loot to the hero if it was flying to him, or if the drop belongs to him and is destroyed by a scene change.</summary>
    protected override void Destroyed()
    {
        all.Remove(this);
        if (GameLoop.IsEnding || ST.Hero is null || !isFlyingToHero && !(BelongsToHero && ST.IsSceneTransitioning))
            return;
        isSentToHero |= !isFlyingToHero;
        Take();
    }

    private LyingLoot ToSaveData() => dropType switch
    {
        ItemDropType.Currency => new() { type = dropType, currency = currencyType, amount = currencyAmount, why = why },
        ItemDropType.Consumable => new() { type = dropType, consumable = consumableDataDefine ?? new(consumableType, itemId), why = why },
        _ => new()
        {
            type = dropType,
            itemId = itemId,
            rank = itemGrade,
            level = upgradeLevel,
            refinement = itemRefinementQuality,
            rankRoll = rankRoll,
            why = why,
        },
    };

    /// <summary>Gives the hero all drops that belong to him, regardless of the distance.</summary>
    internal static void TakeAll()
    {
        foreach (var drop in all.Where(static drop => drop.BelongsToHero).ToArray())
        {
            drop.isSentToHero |= !drop.isFlyingToHero;
            drop.OnLooted();
        }
    }

    /// <summary>Sends the drop to the hero without waiting for him to pick it up. Returns false if it doesn't belong to him.</summary>
    internal bool SendToHero()
    {
        if (!BelongsToHero)
            return false;
        isSentToHero = true;
        Loot();
        return true;
    }

    /// <summary>Turns the drop into a consumable.</summary>
    public void SetData(ConsumableItemType consumableType, int id, QVInventory.QVConsumableItemData? consumableClassData = null)
    {
        var presentation = ST.ContentManager.GetConsumableItemPresentation(consumableClassData ?? new(consumableType, id));
        if (presentation.iconSprite is { } icon)
            sr?.Sprite = icon;
        else
            ST.UIManager.SetSpriteAsync(sr, presentation.iconKey);
        dropType = ItemDropType.Consumable;
        this.consumableType = consumableType;
        itemId = id;
        consumableDataDefine = consumableClassData;
        ShowRankLight(presentation.itemRank, "ItemDropped");
    }

    /// <summary>Turns the drop into an item.</summary>
    public void SetData(int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, float? rankRoll = null)
    {
        var entry = ST.ContentManager.GetItemData(itemId);
        if (entry?.itemType is ItemGreaterType.Weapon or ItemGreaterType.Resource)
        {
            sr?.Remove();
            var copy = entry.prefab?.Instantiate(weaponSpot.OrNull() ?? Transform);
            copy?.Get<QVItem>()?.dummyItem = true;
            if (copy?.Get<QVWeapon>()?.rendererComponent is { } model)
                WeaponGlow.Apply(model, itemGrade);
        }
        else
            sr?.Sprite = entry?.presentationData.icon;
        this.itemId = itemId;
        this.itemGrade = itemGrade;
        this.upgradeLevel = upgradeLevel;
        this.itemRefinementQuality = itemRefinementQuality;
        dropType = ItemDropType.Item;
        this.rankRoll = rankRoll;
        ShowRankLight(itemGrade, "ItemDropped");
    }

    /// <summary>Turns the drop into an amount of a currency.</summary>
    /// <param name="noSprite">Whether the currency has a model, which replaces the icon.</param>
    public void SetData(CurrencyType currencyType, int amount, bool noSprite = false)
    {
        var data = ST.CurrencyManager.GetCurrencyData(currencyType);
        if (noSprite)
            sr?.Remove();
        else if (sr is { } picture)
        {
            picture.Sprite = data.icon;
            picture.Transform.LocalScale = new(CurrencyIconSize);
        }
        dropType = ItemDropType.Currency;
        this.currencyType = currencyType;
        currencyAmount = amount;
        if (currencyType != CurrencyType.Gold && !CurrencyManager.IsRiftGem(currencyType))
            ShowRankLight(currencyType == CurrencyType.Gem ? ItemRank.Common : data.grade, sound: null);
    }

    /// <summary>Turns the drop into a power-up, whose effect is triggered by another component.</summary>
    public void SetVoid() => dropType = ItemDropType.PowerUp;

    /// <summary>Makes the drop fly to the hero, who gets it on arrival.</summary>
    public void Loot()
    {
        if (cantBeLooted)
            return;
        isFlyingToHero = true;
        if (dropType != ItemDropType.Currency)
            ST.AudioManager.PlaySound("ItemLootStarted");
        if (vfx is { } light && light.Alive())
            light.Transform.TweenScale(0, FlightSeconds);
        Tweens.Stop(Transform);
        Transform.DOMoveInTargetLocalSpace(ST.GameplayManager.player.centerTransform, Vector3.Zero, FlightSeconds).Ease(Ease.InBack, FlightOvershoot)
            .OnEnd(OnLooted);
    }

    public void OnLooted()
    {
        Take();
        Tweens.Stop(Transform);
        Object.Destroy();
    }

    private void Take()
    {
        isFlyingToHero = false;
        isTaken = true;
        switch (dropType)
        {
            case ItemDropType.Item:
                TakeItem();
                break;
            case ItemDropType.Consumable:
                TakeConsumable();
                break;
            case ItemDropType.Currency:
                TakeCurrency();
                break;
        }
    }

    private void ShowRankLight(ItemRank rank, string? sound) => this.CallAfter(
        () =>
        {
            if (ST.ContentManager.GetItemGradePresentationData(rank).vfx is { IsValid: true } presentation)
            {
                vfx = Templates.Get(presentation.Key)!.Instantiate(Transform);
                vfx.Transform.TweenScale(vfx.Transform.LocalScale, LightGrowth).From(Vector3.Zero);
            }
            if (sound is not null)
                ST.AudioManager.PlaySound(sound);
        },
        LandingSeconds);

    /// <summary>Whether the hero has space for the drop. Only items need space in the bag, unless they are salvaged automatically.</summary>
    internal bool HasRoom =>
        dropType != ItemDropType.Item || !ST.GameplayManager.player.inventory.IsInventoryFull()
            || SaveManager.options is { autoSalvage: true } rules && MakeItem() is { } item && !Salvage.MustStay(item) && Salvage.IsChosen(item, rules);

    /// <summary>Creates the item. Its rank power is rolled with the hero's luck the first time, and stays the same from then on.</summary>
    private QVInventory.QVItemData? MakeItem()
    {
        var item = ContentDatabase.CreateItemData(
            itemId, itemGrade, upgradeLevel, itemRefinementQuality, ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck));
        if (rankRoll is > 0 and var roll)
            item?.rankRoll = roll;
        else
            rankRoll = item?.rankRoll;
        return item;
    }

    private void TakeItem()
    {
        var player = ST.GameplayManager.player;
        ST.AudioManager.PlaySound("ItemLooted");
        if (MakeItem() is not { } item)
            return;
        string name = $"{Colored(itemGrade, ContentDatabase.GetItemName(itemId))} ({ContentDatabase.GetRankRollText(item.rankRoll)})";
        var rules = SaveManager.options;
        // If the bag is full, salvage items that the hero hasn't picked up himself. Rewards and items of rank Rare or higher are kept anyway.
        bool isExcess = isSentToHero && why is null && itemGrade < ItemRank.Rare && player.inventory.IsInventoryFull();
        if ((isExcess || rules.autoSalvage && Salvage.IsChosen(item, rules)) && Salvage.Take(item, keepsLastWeapon: false))
            ShowNotification("auto_salvage", name, NotificationType.AutoSalvage);
        else
        {
            // If the hero already has an equal or better copy, don't lock this one. Locked duplicates would fill the bag, as they can't be salvaged.
            if (player.inventory.GetInventory().Any(owned =>
                    owned.itemId.Value == item.itemId && owned.itemGrade.Value >= item.itemGrade && owned.rankRoll >= item.rankRoll
                    && owned.itemRefinementQuality.Value >= item.itemRefinementQuality && owned.upgradeLevel.Value >= item.upgradeLevel))
                item.isSecured = false;
            player.inventory.AddItemToInventory(item, alsoEquip: false);
            ShowNotification("looted", name, NotificationType.ItemLoot);
        }
        ST.GameplayManager.OnItemLoot.Raise(this);
    }

    private void TakeConsumable()
    {
        ST.AudioManager.PlaySound("ItemLooted");
        var consumable = consumableDataDefine ?? new(consumableType, itemId);
        ST.GameplayManager.player.inventory.AddConsumableItemToInventory(consumable);
        var presentation = ST.ContentManager.GetConsumableItemPresentation(consumable);
        ShowNotification("looted", Colored(presentation.itemRank, presentation.name), NotificationType.ItemLoot);
    }

    private void TakeCurrency()
    {
        var hub = ST.GameplayManager;
        if (currencyType == CurrencyType.Gold)
            ST.AudioManager.PlaySound("ResourceLooted");
        ST.CurrencyManager.AddAmount(currencyType, currencyAmount);
        hub.ActiveMode?.OnPickedUp(this);
        if (!CurrencyManager.IsRiftGem(currencyType))
            hub.OnCurrencyLoot.Raise(this);
    }

    private static string Colored(ItemRank rank, string text) =>
        $"<color={ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(rank).color)}>{text}</color>";

    private static void ShowNotification(string key, string what, NotificationType kind) =>
        ST.UIManager.AddNotification($"{ST.Text(key)}: {what}", kind);
}

/// <summary>Loot that was on the ground, or had yet to drop, when the game was saved.</summary>
public sealed class LyingLoot
{
    public ItemDropType type;
    public int itemId;
    public ItemRank rank;
    public int level;
    public ItemRefinementQuality refinement;
    public float? rankRoll;
    public CurrencyType currency;
    public int amount;
    public QVInventory.QVConsumableItemData? consumable;

    /// <inheritdoc cref="ItemDropController.why"/>
    public string? why;
}
