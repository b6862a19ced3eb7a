using System.Numerics;

namespace Game;

/// <summary>
/// The name tag above a drop. It grows when the hero comes near, picks the drop up when he is nearer still, and sends it after him when he never came.
/// </summary>
public partial class ItemTagController : Component
{
    // Squared.
    private const float viewDistance = 55;
    private const float defaultLootDistance = 25;

    /// <summary>The drop has landed and its light is there.</summary>
    private const float AppearsAfter = 0.65f;

    private const float Height = 3;
    private const float UsualScale = 0.325f;
    private const float SmallScale = 0.275f;
    private const float FarAlpha = 0.5f;
    private const float FarSize = 0.5f;
    private const double SizeTime = 0.25;
    private const double SquashTime = 0.15;
    private const float LeavesAfter = 0.25f;

    // Seconds until a drop comes by itself.
    private const float UsualLife = 60;
    private const float RareLife = 999;
    private const float BeginnersLife = 99999;
    private const int BeginnersLevel = 6;

    /// <summary>Names a thing of the world instead of a drop.</summary>
    public bool IsSpecialWorldPickUpTag;

    public RectTransform canvasRect = null!;

    /// <summary>Hidden for gold and scrolls.</summary>
    public List<SceneObject> groupOverride = [];

    /// <summary>Fades the tag with the distance.</summary>
    public CanvasGroup canvasGroup = null!;

    /// <summary>Hides what needs no name.</summary>
    public CanvasGroup hidingGroup = null!;

    public Image bg = null!;

    /// <summary>In the rank's colour.</summary>
    public Image bgGrade = null!;

    public Image typeIcon = null!;

    /// <summary>The name.</summary>
    public Label? item;

    public Label grade = null!;
    public Label level = null!;

    [NotAuthored] public ItemDropController? droppedItem;
    public float baseScale = UsualScale;

    /// <summary>The hero is near.</summary>
    [NotAuthored] public bool promiximity;

    [NotAuthored] public bool readyToPickUp;
    [NotAuthored] public bool looted;
    [NotAuthored] public bool isPowerUp;
    [NotAuthored] public bool ready;

    /// <summary>Squared.</summary>
    public float lootDistance => defaultLootDistance + ST.Percent(defaultLootDistance, Hero.stats.GetActualStatCapped(Stat.PickUpRange)) + Hero.LootDistance;

    private static PlayerController Hero => ST.GameplayManager.player;

    /// <summary>Of its texts, as the template has it.</summary>
    private float sheetScale;

    private bool IsHeroNear => DistanceToHero < viewDistance;

    private float DistanceToHero => Vector3.DistanceSquared(Hero.Transform.Position, Transform.Position);

    /// <summary>Experience gems of a run have no texts at all; names of resources can be switched off.</summary>
    private bool IsNameless => droppedItem is { dropType: ItemDropType.Currency } drop
        && (CurrencyManager.IsRiftGem(drop.currencyType) || drop.currencyType != CurrencyType.BeastSoul && !SaveManager.options.resourceNamesOn);

    /// <summary>It grows out of nothing: at its template's size it would cover the fight for a moment.</summary>
    protected override void Created()
    {
        Transform.LocalScale = new(0.02f);
        sheetScale = hidingGroup.Transform.LocalScale.X;
    }

    protected override void Started()
    {
        if (isPowerUp)
            return;
        hidingGroup.Alpha = IsNameless ? 0 : 1;
        if (IsSpecialWorldPickUpTag)
        {
            this.WhenHeroIsHere(HeroStep.World, JoinHero);
            return;
        }
        Object.Active = false;
        float life = ST.GameplayManager.playerLevelController.playerLevel < BeginnersLevel ? BeginnersLife
            : droppedItem is { dropType: ItemDropType.Item } drop && drop.itemGrade >= ItemRank.Rare ? RareLife
            : UsualLife;
        this.CallAfter(SendAfterHero, life);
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
        var look = ST.ContentManager.GetConsumableItemPresentation(setConsumableData ?? new(consumableType, id));
        Show(look.name, look.itemRank, ItemGreaterType.Resource, null, itemDrop, UsualScale);
    }

    public void SetData(string itemName, ItemRank itemGrade, ItemGreaterType itemType, int upgradeLevel, ItemDropController droppedItem) =>
        Show(itemName, itemGrade, itemType, upgradeLevel, droppedItem, UsualScale);

    public void SetData(CurrencyType type, int quantity, ItemDropController droppedItem)
    {
        if (CurrencyManager.IsRiftGem(type))
        {
            this.droppedItem = droppedItem;
            this.CallAfter(() => SetActive(true), AppearsAfter);
            return;
        }
        Show(
            $"{quantity} x {ST.CurrencyManager.GetCurrencyName(type, quantity)}",
            ST.CurrencyManager.GetCurrencyData(type).grade, ItemGreaterType.Resource, null,
            droppedItem, SmallScale);
        if (type != CurrencyType.Gold && !CurrencyManager.IsUpgradeScroll(type))
            return;
        // So common that a line is enough.
        foreach (var part in groupOverride)
            part.Active = false;
        bg.Color = bg.Color.WithAlpha(0.5f);
        canvasRect.Size = canvasRect.Size with { Y = 2.9f };
    }

    /// <summary>Unseen, and picked up at once.</summary>
    public void SetPowerUp(ItemDropController droppedPowerUp)
    {
        (isPowerUp, readyToPickUp, droppedItem) = (true, true, droppedPowerUp);
        hidingGroup.Alpha = 0;
    }

    /// <summary>Picks the drop up when that is allowed.</summary>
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
        Leave();
    }

    public void SetActive(bool active)
    {
        if (isPowerUp)
            return;
        if (active)
            Appear();
        else
            Vanish();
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
        (droppedItem, baseScale) = (drop, scale);
        this.CallAfter(() => SetActive(true), AppearsAfter);
    }

    private void StayReadable()
    {
        const float tolerance = 0.01f;
        if (!item.Alive() || GameCamera.World.OrNull() is not { } camera)
            return;
        float growth = WorldLabel.GrowthToRead(camera, Transform.Position, item.FontSize * sheetScale * baseScale);
        if (MathF.Abs(hidingGroup.Transform.LocalScale.X / sheetScale - growth) > tolerance)
            hidingGroup.Transform.LocalScale = new(sheetScale * growth);
    }

    private void JoinHero()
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

    private void Vanish()
    {
        Tweens.Stop(Transform);
        Tweens.Sequence(Transform)
            .Append(Transform.TweenScale(new Vector3(1.1f, 0.9f, 1) * baseScale, SquashTime).Ease(Ease.InQuad))
            .Append(Transform.TweenScale(new Vector3(0.9f, 1.25f, 1) * baseScale, SquashTime).Ease(Ease.InQuad))
            .Append(Transform.TweenScale(0.05f, SquashTime).Ease(Ease.InQuad))
            .Call(() =>
            {
                Object.Active = false;
                // Nothing would look for its drop any more.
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
            (canvasGroup.Alpha, Transform.LocalScale) = (alpha, new(scale));
            return;
        }
        canvasGroup.TweenAlpha(alpha, SizeTime);
        Transform.TweenScale(scale, SizeTime).Ease(active ? Ease.InSine : Ease.OutSine);
    }

    /// <summary>Outside the open world everything stays until the level ends.</summary>
    private void SendAfterHero()
    {
        if (!looted && ST.GameplayManager.gameMode == GameMode.OpenWorld && droppedItem.OrNull()?.ComeByItself() == true)
            Leave();
    }

    /// <summary>Its drop is on its way.</summary>
    private void Leave()
    {
        looted = true;
        this.CallAfter(() => SetActive(false), LeavesAfter);
    }
}
