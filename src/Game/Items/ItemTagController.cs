using System.Numerics;

namespace Game;

/// <summary>
/// The name tag above a drop. The tag grows when the hero comes near, and picks up the drop for him when he is even closer. In the open world, a drop that he
/// hasn't picked up is sent to him after a while.
/// </summary>
public class ItemTagController : Component
{
    // Squared distances within which the tag grows and the drop is picked up.
    private const float viewDistance = 55;
    private const float defaultLootDistance = 25;

    /// <summary>Seconds until the tag appears, which is when the drop lands.</summary>
    private const float AppearDelay = 0.65f;

    private const float Height = 3;
    private const float DefaultScale = 0.325f;
    private const float SmallScale = 0.275f;
    private const float FarAlpha = 0.5f;
    private const float FarSize = 0.5f;
    private const double ResizeSeconds = 0.25;
    private const double SquashSeconds = 0.15;
    private const float HideDelay = 0.25f;

    // Seconds until a drop that the hero hasn't picked up is sent to him.
    private const float DefaultWaitSeconds = 60;
    private const float RareItemWaitSeconds = 999;
    private const float BeginnerWaitSeconds = 99999;
    private const int BeginnerLevelLimit = 6;

    /// <summary>Whether the tag belongs to an object in the world instead of a drop.</summary>
    public bool IsSpecialWorldPickUpTag;

    public RectTransform canvasRect = null!;

    /// <summary>Parts that are hidden for gold and upgrade scrolls.</summary>
    public List<SceneObject> groupOverride = [];

    /// <summary>Makes the tag more transparent while the hero is far away.</summary>
    public CanvasGroup canvasGroup = null!;

    /// <summary>Hides the tag if its drop doesn't need a name.</summary>
    public CanvasGroup hidingGroup = null!;

    public Image bg = null!;

    /// <summary>Background in the color of the drop's rank.</summary>
    public Image bgGrade = null!;

    public Image typeIcon = null!;

    /// <summary>Shows the name of the drop.</summary>
    public Label? item;

    public Label grade = null!;
    public Label level = null!;

    [NotAuthored] public ItemDropController? droppedItem;
    public float baseScale = DefaultScale;

    /// <summary>Whether the hero is near.</summary>
    [NotAuthored] public bool promiximity;

    [NotAuthored] public bool readyToPickUp;
    [NotAuthored] public bool looted;
    [NotAuthored] public bool isPowerUp;
    [NotAuthored] public bool ready;

    /// <summary>Squared distance within which the hero picks up the drop.</summary>
    public float lootDistance => defaultLootDistance + ST.Percent(defaultLootDistance, Hero.stats.GetActualStatCapped(Stat.PickUpRange)) + Hero.LootDistance;

    private static PlayerController Hero => ST.GameplayManager.player;

    /// <summary>Scale that <see cref="hidingGroup"/> has in the template.</summary>
    private float templateScale;

    private bool IsHeroNear => DistanceToHero < viewDistance;

    private float DistanceToHero => Vector3.DistanceSquared(Hero.Transform.Position, Transform.Position);

    /// <summary>Whether the drop has no visible name. Rift gems never have one, and players can hide the names of most other currencies.</summary>
    private bool IsNameless => droppedItem is { dropType: ItemDropType.Currency } drop
        && (CurrencyManager.IsRiftGem(drop.currencyType) || drop.currencyType != CurrencyType.BeastSoul && !SaveManager.options.resourceNamesOn);

    protected override void Created()
    {
        // Start tiny. At the template's size, the tag would briefly cover the fight.
        Transform.LocalScale = new(0.02f);
        templateScale = hidingGroup.Transform.LocalScale.X;
    }

    protected override void FirstFrame()
    {
        if (isPowerUp)
            return;
        hidingGroup.Alpha = IsNameless ? 0 : 1;
        if (IsSpecialWorldPickUpTag)
        {
            this.WhenHeroIsHere(HeroSpawnOrder.World, OnHeroSpawned);
            return;
        }
        Object.Active = false;
        float waitSeconds = ST.GameplayManager.playerLevelController.playerLevel < BeginnerLevelLimit ? BeginnerWaitSeconds
            : droppedItem is { dropType: ItemDropType.Item } drop && drop.itemGrade >= ItemRank.Rare ? RareItemWaitSeconds
            : DefaultWaitSeconds;
        this.CallAfter(SendDropToHero, waitSeconds);
    }

    protected override void Frame()
    {
        if (promiximity)
            StayReadable();
        if (IsSpecialWorldPickUpTag)
        {
            if (ready)
                Size(IsHeroNear);
            return;
        }
        if (!droppedItem.Alive())
        {
            Object.Destroy();
            return;
        }
        if (readyToPickUp && !looted && Hero.Alive())
        {
            Size(IsHeroNear);
            if (Hero.CanOperate && !droppedItem.cantBeLooted && DistanceToHero < lootDistance)
                Looted();
        }
        Transform.Position = droppedItem.Transform.Position + Vector3.UnitY * Height;
    }

    public void SetData(ConsumableItemType consumableType, int id, ItemDropController itemDrop, QVInventory.QVConsumableItemData? setConsumableData = null)
    {
        var presentation = ST.ContentManager.GetConsumableItemPresentation(setConsumableData ?? new(consumableType, id));
        Show(presentation.name, presentation.itemRank, ItemGreaterType.Resource, upgradeLevel: null, itemDrop, DefaultScale);
    }

    public void SetData(string itemName, ItemRank itemGrade, ItemGreaterType itemType, int upgradeLevel, ItemDropController droppedItem) =>
        Show(itemName, itemGrade, itemType, upgradeLevel, droppedItem, DefaultScale);

    public void SetData(CurrencyType type, int quantity, ItemDropController droppedItem)
    {
        if (CurrencyManager.IsRiftGem(type))
        {
            this.droppedItem = droppedItem;
            this.CallAfter(() => SetActive(true), AppearDelay);
            return;
        }
        Show(
            $"{quantity} x {ST.CurrencyManager.GetCurrencyName(type, quantity)}",
            ST.CurrencyManager.GetCurrencyData(type).grade, ItemGreaterType.Resource, upgradeLevel: null,
            droppedItem, SmallScale);
        if (type != CurrencyType.Gold && !CurrencyManager.IsUpgradeScroll(type))
            return;
        // Gold and upgrade scrolls are so common that a tag with a single line is enough.
        foreach (var part in groupOverride)
            part.Active = false;
        bg.Color = bg.Color.WithAlpha(0.5f);
        canvasRect.Size = canvasRect.Size with { Y = 2.9f };
    }

    /// <summary>Sets up the tag for a power-up. It is invisible, and the power-up can be picked up immediately.</summary>
    public void SetPowerUp(ItemDropController droppedPowerUp)
    {
        isPowerUp = true;
        readyToPickUp = true;
        droppedItem = droppedPowerUp;
        hidingGroup.Alpha = 0;
    }

    /// <summary>Picks up the drop, or shows an error if the bag is full.</summary>
    public void Looted()
    {
        if (!readyToPickUp || looted || !droppedItem.Alive())
            return;
        if (!droppedItem.HasRoom)
        {
            Hero.InventoryFullError();
            return;
        }
        droppedItem.Loot();
        OnDropSent();
    }

    public void SetActive(bool active)
    {
        if (isPowerUp)
            return;
        if (active)
            Appear();
        else
            Disappear();
    }

    public string GetTitle() => item.OrNull()?.Text ?? "";

    private void Show(string name, ItemRank rank, ItemGreaterType type, int? upgradeLevel, ItemDropController drop, float scale)
    {
        item?.Text = name;
        grade.Text = ST.ContentManager.GetItemRankName(rank);
        bgGrade.Color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        typeIcon.Sprite = ST.ContentManager.GetItemTypePresentationData(type).icon;
        level.Object.Active = upgradeLevel is not null;
        level.Text = upgradeLevel?.ToString() ?? "";
        droppedItem = drop;
        baseScale = scale;
        this.CallAfter(() => SetActive(true), AppearDelay);
    }

    private void StayReadable()
    {
        const float tolerance = 0.01f;
        if (!item.Alive() || GameCamera.World.OrNull() is not { } camera)
            return;
        float factor = WorldLabel.GrowthToRead(camera, Transform.Position, item.FontSize * templateScale * baseScale);
        if (MathF.Abs(hidingGroup.Transform.LocalScale.X / templateScale - factor) > tolerance)
            hidingGroup.Transform.LocalScale = new(templateScale * factor);
    }

    private void OnHeroSpawned()
    {
        baseScale = SmallScale;
        SetActive(true);
        ready = true;
    }

    private void Appear()
    {
        if (looted)
            return;
        Object.Active = true;
        if (droppedItem.Alive())
            Transform.Position = droppedItem.Transform.Position + Vector3.UnitY * Height;
        readyToPickUp = true;
        bool isNear = Hero.Alive() && IsHeroNear;
        Size(isNear, overrideActive: true, skipAnimation: !isNear);
    }

    private void Disappear()
    {
        Tweens.Stop(Transform);
        Tweens.Sequence(Transform)
            .Append(Transform.TweenScale(new Vector3(1.1f, 0.9f, 1) * baseScale, SquashSeconds).Ease(Ease.InQuad))
            .Append(Transform.TweenScale(new Vector3(0.9f, 1.25f, 1) * baseScale, SquashSeconds).Ease(Ease.InQuad))
            .Append(Transform.TweenScale(0.05f, SquashSeconds).Ease(Ease.InQuad))
            .Call(() =>
            {
                Object.Active = false;
                // Destroy the tag now. While it is inactive, it doesn't notice when its drop is gone.
                if (looted)
                    Object.Destroy();
            });
    }

    private void Size(bool active, bool overrideActive = false, bool skipAnimation = false)
    {
        if (isPowerUp || active == promiximity && !overrideActive)
            return;
        promiximity = active;
        float alpha = active ? 1 : FarAlpha, scale = baseScale * (active ? 1 : FarSize);
        Tweens.Stop(Transform);
        Tweens.Stop(canvasGroup);
        if (skipAnimation)
        {
            canvasGroup.Alpha = alpha;
            Transform.LocalScale = new(scale);
            return;
        }
        canvasGroup.TweenAlpha(alpha, ResizeSeconds);
        Transform.TweenScale(scale, ResizeSeconds).Ease(active ? Ease.InSine : Ease.OutSine);
    }

    /// <summary>Sends the drop to the hero. Does nothing in game modes, because their drops stay on the ground until the run ends.</summary>
    private void SendDropToHero()
    {
        if (!looted && ST.GameplayManager.gameMode == GameMode.OpenWorld && droppedItem.OrNull()?.SendToHero() == true)
            OnDropSent();
    }

    /// <summary>Hides the tag a moment after its drop has started to fly to the hero.</summary>
    private void OnDropSent()
    {
        looted = true;
        this.CallAfter(() => SetActive(false), HideDelay);
    }
}
