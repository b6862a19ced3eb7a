using System.Numerics;

namespace Game;

/// <summary>Loot that lies on the ground. Its tag decides when it is picked up.</summary>
public partial class ItemDropController : Component
{
    /// <summary>The rank's light appears when the drop has landed.</summary>
    private const float LandingTime = 0.65f;

    private const double LightGrowth = 0.5;
    private const float FlightTime = 0.65f;
    private const float FlightOvershoot = 3;
    private const float CurrencyIconSize = 0.25f;

    /// <summary>Shows the drop's icon. None on power-ups, which bring their own picture.</summary>
    public SpriteRenderer? sr;

    /// <summary>Weapons lie there as themselves.</summary>
    public Transform? weaponSpot;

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

    /// <summary>It is only the hero's when he has got there: a run that is cut off leaves it behind.</summary>
    [NotAuthored] public bool mustBeReached;

    /// <summary>The deed that it rewards: a text's key. None for what simply fell.</summary>
    [NotAuthored] public string? why;

    private static readonly List<ItemDropController> all = [];
    private bool isOnItsWay, isTaken;

    /// <summary>Nobody has picked it up: it comes though the bag is full.</summary>
    private bool comesByItself;

    /// <summary>What the save keeps of the loot on the ground, so that the end of the game takes nothing from the hero.</summary>
    internal static IEnumerable<LyingLoot> Lying => all.Where(static drop => drop.IsHis).Select(static drop => drop.Note());

    private bool IsHis =>
        !isTaken && !mustBeReached && dropType != ItemDropType.PowerUp && (dropType != ItemDropType.Currency || !CurrencyManager.IsRiftGem(currencyType));

    protected override void Created() => all.Add(this);

    /// <summary>What already flies to the hero is his, though the world may go before it arrives; so is what has fallen while he was leaving.</summary>
    protected override void Destroyed()
    {
        all.Remove(this);
        if (GameLoop.IsEnding || ST.Hero is null || !isOnItsWay && !(IsHis && ST.IsSceneTransitioning))
            return;
        comesByItself |= !isOnItsWay;
        Take();
    }

    private LyingLoot Note() => dropType switch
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

    /// <summary>All that is the hero's comes to him, wherever it lies.</summary>
    internal static void TakeAll()
    {
        foreach (var drop in all.Where(static drop => drop.IsHis).ToArray())
        {
            drop.comesByItself |= !drop.isOnItsWay;
            drop.OnLooted();
        }
    }

    /// <summary>Nobody came for it: it comes after the hero. False for what is not his.</summary>
    internal bool ComeByItself()
    {
        if (!IsHis)
            return false;
        comesByItself = true;
        Loot();
        return true;
    }

    /// <summary>A consumable.</summary>
    public void SetData(ConsumableItemType consumableType, int id, QVInventory.QVConsumableItemData? consumableClassData = null)
    {
        var look = ST.ContentManager.GetConsumableItemPresentation(consumableClassData ?? new(consumableType, id));
        if (look.iconSprite is { } icon)
            sr?.Sprite = icon;
        else
            ST.UIManager.SetSpriteAsync(sr, look.iconKey);
        (dropType, this.consumableType, itemId, consumableDataDefine) = (ItemDropType.Consumable, consumableType, id, consumableClassData);
        Announce(look.itemRank, "ItemDropped");
    }

    /// <summary>An item.</summary>
    public void SetData(int itemId, ItemRank itemGrade, int upgradeLevel, ItemRefinementQuality itemRefinementQuality, float? rankRoll = null)
    {
        var entry = ST.ContentManager.GetItemData(itemId);
        if (entry?.itemType is ItemGreaterType.Weapon or ItemGreaterType.Resource)
        {
            sr?.Remove();
            var copy = entry.prefab?.Instantiate(weaponSpot.OrNull() ?? Transform);
            copy?.Get<QVItem>()?.dummyItem = true;
            if (copy?.Get<QVWeapon>()?.rendererComponent is { } model)
                WeaponGlow.PutOn(model, itemGrade);
        }
        else
            sr?.Sprite = entry?.presentationData.icon;
        (this.itemId, this.itemGrade, this.upgradeLevel, this.itemRefinementQuality) = (itemId, itemGrade, upgradeLevel, itemRefinementQuality);
        (dropType, this.rankRoll) = (ItemDropType.Item, rankRoll);
        Announce(itemGrade, "ItemDropped");
    }

    /// <summary>An amount of a currency.</summary>
    /// <param name="noSprite">It has a model instead.</param>
    public void SetData(CurrencyType currencyType, int amount, bool noSprite = false)
    {
        var data = ST.CurrencyManager.GetCurrencyData(currencyType);
        if (noSprite)
            sr?.Remove();
        else if (sr is { } picture)
            (picture.Sprite, picture.Transform.LocalScale) = (data.icon, new(CurrencyIconSize));
        (dropType, this.currencyType, currencyAmount) = (ItemDropType.Currency, currencyType, amount);
        if (currencyType != CurrencyType.Gold && !CurrencyManager.IsRiftGem(currencyType))
            Announce(currencyType == CurrencyType.Gem ? ItemRank.Common : data.grade, null);
    }

    /// <summary>A power-up, which works by itself.</summary>
    public void SetVoid() => dropType = ItemDropType.PowerUp;

    /// <summary>Flies to the hero and is his then.</summary>
    public void Loot()
    {
        if (cantBeLooted)
            return;
        isOnItsWay = true;
        if (dropType != ItemDropType.Currency)
            ST.AudioManager.PlaySound("ItemLootStarted");
        if (vfx is { } light && light.Alive())
            light.Transform.TweenScale(0, FlightTime);
        Tweens.Stop(Transform);
        Transform.DOMoveInTargetLocalSpace(ST.GameplayManager.player.centerTransform, Vector3.Zero, FlightTime).Ease(Ease.InBack, FlightOvershoot)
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
        isOnItsWay = false;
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

    private void Announce(ItemRank rank, string? sound) => this.CallAfter(
        () =>
        {
            if (ST.ContentManager.GetItemGradePresentationData(rank).vfx is { IsValid: true } look)
            {
                vfx = Templates.Get(look.Key)!.Instantiate(Transform);
                vfx.Transform.TweenScale(vfx.Transform.LocalScale, LightGrowth).From(Vector3.Zero);
            }
            if (sound is not null)
                ST.AudioManager.PlaySound(sound);
        },
        LandingTime);

    /// <summary>The bag is not full, or it needs no room there: the player's rules make material of it at once.</summary>
    internal bool HasRoom =>
        dropType != ItemDropType.Item || !ST.GameplayManager.player.inventory.IsInventoryFull()
            || SaveManager.options is { autoSalvage: true } rules && MakeItem() is { } item && !Salvage.MustStay(item) && Salvage.IsChosen(item, rules);

    /// <summary>Its power is drawn once, with the hero's luck.</summary>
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
        // The bag never grows without end: what is neither a reward nor a find becomes material.
        bool isTooMuch = comesByItself && why is null && itemGrade < ItemRank.Rare && player.inventory.IsInventoryFull();
        if ((isTooMuch || rules.autoSalvage && Salvage.IsChosen(item, rules)) && Salvage.Take(item, keepsLastWeapon: false))
            Tell("auto_salvage", name, NotificationType.AutoSalvage);
        else
        {
            // One that he has as good already may go with the rest, or the bag fills with what salvage leaves alone.
            if (player.inventory.GetInventory().Any(owned =>
                    owned.itemId.Value == item.itemId && owned.itemGrade.Value >= item.itemGrade && owned.rankRoll >= item.rankRoll
                    && owned.itemRefinementQuality.Value >= item.itemRefinementQuality && owned.upgradeLevel.Value >= item.upgradeLevel))
                item.isSecured = false;
            player.inventory.AddItemToInventory(item, false);
            Tell("looted", name, NotificationType.ItemLoot);
        }
        ST.GameplayManager.OnItemLoot?.Invoke(this);
    }

    private void TakeConsumable()
    {
        ST.AudioManager.PlaySound("ItemLooted");
        var consumable = consumableDataDefine ?? new(consumableType, itemId);
        ST.GameplayManager.player.inventory.AddConsumableItemToInventory(consumable);
        var look = ST.ContentManager.GetConsumableItemPresentation(consumable);
        Tell("looted", Colored(look.itemRank, look.name), NotificationType.ItemLoot);
    }

    private void TakeCurrency()
    {
        var hub = ST.GameplayManager;
        if (currencyType == CurrencyType.Gold)
            ST.AudioManager.PlaySound("ResourceLooted");
        ST.CurrencyManager.AddAmount(currencyType, currencyAmount);
        hub.ActiveMode?.Took(this);
        if (!CurrencyManager.IsRiftGem(currencyType))
            hub.OnCurrencyLoot?.Invoke(this);
    }

    private static string Colored(ItemRank rank, string text) =>
        $"<color={ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(rank).color)}>{text}</color>";

    private static void Tell(string key, string what, NotificationType kind) =>
        ST.UIManager.AddNotification($"{ST.Text(key)}: {what}", kind);
}

/// <summary>Loot that lay on the ground when the game was saved.</summary>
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

    /// <summary>The deed that it rewards: a text's key. None for what simply fell.</summary>
    public string? why;
}
