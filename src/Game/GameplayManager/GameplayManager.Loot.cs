using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const double HealthGlobeSeconds = 20;
    private const float PowerUpHeight = 1.15f;
    private const float ScatterRange = 7;

    private static ItemGradePresentationData Looks => ST.ContentManager.itemPresentationData;

    /// <summary>Whether the loot of the last session is on the ground again. Until then, the save keeps it unchanged.</summary>
    [NotAuthored] public bool isLootRestored;

    private void RestoreLoot()
    {
        player.OnPlayerHeroicLand -= RestoreLoot;
        var here = player.Transform.Position;
        isLootRestored = true;
        var lying = ST.SaveManager.playerWorldData.lyingLoot;
        foreach (var loot in lying)
            PlaceLoot(loot, here, exactPos: true);
        foreach (string why in lying.Select(static loot => loot.why).OfType<string>().Distinct())
            ST.UIManager.AddNotification($"{ST.Text("rewards")}: {ST.Text(why)}", NotificationType.System);
        if (ST.SaveManager.playerProgressData.labyrinthData.boosts.Count > 0)
            ST.UIManager.AddNotification(ST.Text("labyrinth_boosts_back"), NotificationType.System);
    }

    /// <summary>Puts loot on the ground without counting it again.</summary>
    private void PlaceLoot(LyingLoot loot, Vector3 at, bool exactPos)
    {
        var drop = loot.type switch
        {
            ItemDropType.Currency => PlaceCurrency(loot.currency, loot.amount, at, exactPos),
            ItemDropType.Consumable when loot.consumable is { } consumable =>
                SpawnConsumable(consumable.consumableType, consumable.itemId, at, consumable, exactPos),
            ItemDropType.Item when ST.ContentManager.GetItemData(loot.itemId) is not null =>
                SpawnItem(loot.itemId, at, loot.rank, loot.level, loot.refinement, loot.rankRoll, exactPos),
            _ => null,
        };
        drop?.why = loot.why;
    }

    /// <summary>Puts an amount of a currency on the ground.</summary>
    /// <param name="exactPos">Whether the currency stays at this position instead of jumping to a free place nearby.</param>
    public ItemDropController SpawnCurrency(CurrencyType currencyType, int quantity, Vector3 spawnPos, bool exactPos = false) =>
        PlaceCurrency(currencyType, CountDrop(currencyType, quantity), spawnPos, exactPos);

    private ItemDropController PlaceCurrency(CurrencyType currencyType, int quantity, Vector3 at, bool exactPos)
    {
        var (drop, tag) = NewDrop(at);
        tag.SetData(currencyType, quantity, drop);
        var model = ST.CurrencyManager.GetCurrencyData(currencyType).prefab;
        drop.SetData(currencyType, quantity, model.IsValid);
        if (model.IsValid)
            Templates.Get(model.Key)!.Instantiate(drop.Transform);
        if (!exactPos)
            JumpTo(drop, Scatter(at, player.Transform.Position.Y));
        if (currencyType == CurrencyType.Gold && Templates.Get("CoinBurst") is { } coins)
            ShowVfx(coins, at + Vector3.UnitY, Quaternion.Identity, 1);
        OnLootDrop.Raise(tag);
        return drop;
    }

    public ItemDropController SpawnItem(
        int itemId, Vector3 spawnPos, ItemRank rank = ItemRank.Basic, int level = 1, ItemRefinementQuality refinementQuality = ItemRefinementQuality.Normal,
        float? rankRoll = null, bool exactPos = false)
    {
        var (drop, tag) = NewDrop(spawnPos);
        tag.SetData(ContentDatabase.GetItemName(itemId), rank, ST.ContentManager.GetItemData(itemId)!.itemType, level, drop);
        drop.SetData(itemId, rank, level, refinementQuality, rankRoll);
        Throw(drop, spawnPos, exactPos);
        OnItemDrop.Raise(drop);
        OnLootDrop.Raise(tag);
        return drop;
    }

    public ItemDropController SpawnConsumable(
        ConsumableItemType consumableType, int id, Vector3 spawnPos, QVInventory.QVConsumableItemData? consumableData = null, bool exactPos = false)
    {
        var (drop, tag) = NewDrop(spawnPos);
        tag.SetData(consumableType, id, drop, consumableData);
        drop.SetData(consumableType, id, consumableData);
        Throw(drop, spawnPos, exactPos);
        return drop;
    }

    private static (ItemDropController Drop, ItemTagController Tag) NewDrop(Vector3 at) => (
        Templates.Get(Looks.itemDropPrefab.Key)!.Instantiate(at, Quaternion.Identity, ST.WorldManager.world).Get<ItemDropController>()!,
        NewTag(at));

    private static ItemTagController NewTag(Vector3 at) =>
        Templates.Get(Looks.itemTagPrefab.Key)!.Instantiate(at, Quaternion.Identity, ST.WorldManager.world).Get<ItemTagController>()!;

    private void Throw(ItemDropController drop, Vector3 at, bool isExact)
    {
        const float hopRadius = 0.3f;
        if (isExact)
        {
            var offset = Rng.InDisc() * hopRadius;
            at += new Vector3(offset.X, 0, offset.Y);
            drop.Transform.Position = at;
            JumpTo(drop, at);
        }
        else
            JumpTo(drop, Scatter(at, player.isGrounded ? player.Transform.Position.Y : at.Y));
    }

    private static Vector3 Scatter(Vector3 from, float heightOnFail) => ST.GetValidSpawnPositionInCircle(from, heightOnFail, ScatterRange);

    private static void JumpTo(ItemDropController drop, Vector3 position)
    {
        const float height = 3.5f;
        const double seconds = 0.75, growSeconds = 0.13;
        drop.Transform.TweenScale(1, growSeconds).From(new Vector3(0.4f));
        drop.Transform.TweenJump(position, height, seconds).Ease(Ease.OutSine).OnEnd(() => Land(drop.Transform));
    }

    /// <summary>Squashes the drop for a moment and shows some dust.</summary>
    private static void Land(Transform drop)
    {
        drop.TweenPunchScale(new(0.2f, -0.35f, 0.2f), 0.25, vibrato: 5, elasticity: 0.5f);
        if (Templates.Get("LootLanding") is { } dust)
            ST.GameplayManager.ShowVfx(dust, drop.Position, Quaternion.Identity, 1);
    }

    /// <summary>Returns how much of a currency drops after applying the hero's perks, and counts that amount if the currency is tracked.</summary>
    private int CountDrop(CurrencyType type, int quantity)
    {
        const float dustBonusPercent = 15;
        if (type == CurrencyType.ForgingDust && pathOfAscensionController.IsPerkActive(SkillTreeNodeType.Yellow, 5))
            quantity += (int)ST.Percent(quantity, dustBonusPercent);
        if (CurrencyManager.IsCurrencyTracked(type))
        {
            var tracks = ST.SaveManager.playerAccountData.currencyTrack;
            if (!tracks.TryGetValue(type, out var track))
                tracks[type] = track = new();
            track.spawned += quantity;
        }
        return quantity;
    }

    /// <summary>Makes all drops in the surroundings fly to the hero for a number of seconds.</summary>
    public void LootAllItemsOnGround(float duration = 1)
    {
        player.LootDistance = 500;
        this.CallAfter(() => player.LootDistance = 0, duration);
    }

    /// <summary>Creates a globe that heals the hero when he picks it up.</summary>
    public void SpawnHealthGlobe(Vector3 position) =>
        ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe", position + Vector3.UnitY, Quaternion.Identity)?.Destroy(HealthGlobeSeconds);

    public void SpawnPowerUpPickUp(Vector3 position, PowerUpType type, int amount = 1)
    {
        var at = position + new Vector3(0, PowerUpHeight, 0);
        var trigger = ST.ContentManager.InstantiatePrefabNonAsync("OnPickUpTriggerer", at, Quaternion.Identity)!.Get<OnPickUpTrigger>()!;
        var (sprite, looksLikeLoot, use) = PowerUp(type, amount, position, trigger);
        if (looksLikeLoot)
        {
            var drop = trigger.Object.Add<ItemDropController>();
            drop.SetVoid();
            var tag = NewTag(at);
            tag.SetPowerUp(drop);
            OnLootDrop.Raise(tag);
        }
        trigger.OnPickUp += OnPickUp;
        if (trigger.spriteRenderer is { } picture)
            ST.UIManager.SetSpriteAsync(picture, sprite);

        void OnPickUp()
        {
            trigger.OnPickUp -= OnPickUp;
            ST.AudioManager.PlaySound("PowerUpPicked");
            use();
            trigger.Object.Destroy();
        }
    }

    private (string Sprite, bool LooksLikeLoot, Action Use) PowerUp(PowerUpType type, int amount, Vector3 position, OnPickUpTrigger trigger)
    {
        switch (type)
        {
            case PowerUpType.GainGold:
                var (coin, factor) = Rng.Index(100) switch
                {
                    < 50 => ("GoldCoinSmall", 1),
                    < 80 => ("GoldCoinMedium", 2),
                    _ => ("GoldCoinLarge", 3),
                };
                return (coin, true, () => Gain(CurrencyType.Gold, amount * factor));
            case PowerUpType.Bomb:
                return ("Bomb", false, () => Explode(position, trigger.Transform.Position));
            case PowerUpType.Magnet:
                return ("Magnet", true, () => LootAllItemsOnGround(2));
            case PowerUpType.Health:
                bool isHurt = player.stats.GetActualStatCapped(Stat.CurrentHp) < player.stats.GetActualStatCapped(Stat.MaxHp);
                return ("Health", isHurt, () => player.coreAbilities.HealPercentage(25, shouldVfx: true, shouldSfx: true));
            case PowerUpType.Time:
                return ("Timer", false, GainTime);
            case PowerUpType.ForgingDust:
                return ("ForgingDust", true, () => Gain(CurrencyType.ForgingDust, amount));
            default:
                throw new ArgumentOutOfRangeException(nameof(type), type, null);
        }

        void Gain(CurrencyType currency, int gained)
        {
            ST.CurrencyManager.AddAmount(currency, gained);
            collectionRecorder.OnCurrencyLoot(currency, gained);
            var screen = GameCamera.World?.ToScreen(trigger.Transform.Position) ?? default;
            ST.UIManager.CurrencyAnimation(currency, new(screen.X, screen.Y, 0), gained, skipFirstStep: true, 1.5f);
        }
    }

    private void Explode(Vector3 center, Vector3 pickUp)
    {
        const float radius = 12, damageFactor = 25, delay = 0.2f;
        ST.ContentManager.InstantiatePrefabNonAsync("BombPowerupExplosion", pickUp + new Vector3(0, PowerUpHeight, 0), Quaternion.Identity)?.Destroy(3);
        ST.AudioManager.PlaySound("Bomb");
        this.CallAfter(() =>
        {
            foreach (var enemy in GetEnemiesInArea(center, radius))
                player.DealDamage(enemy, player.GetDamage() * damageFactor, damageSource: "CrateBomb");
        }, delay);
    }

    private void GainTime()
    {
        ActiveMode?.GainTime();
        ST.UIManager.AddNotification(ST.Text("extra_seconds_added"), NotificationType.System);
    }

    /// <summary>Makes a treasure chest fall from the sky.</summary>
    /// <param name="content">
    /// Loot that has already been determined, or null to determine it when the chest is opened. The chest doesn't appear if the hero has received this loot in
    /// the meantime.
    /// </param>
    public void SummonTreasureChestOnGround(
        Vector3 position, bool isEpic = false, Quaternion? rotation = null, Action? onOpen = null, float scaleMultiplier = 2.25f, bool lootDropDisabled = false,
        OwedLoot? content = null)
    {
        ST.Puff(position, 2, 2.5);
        this.CallAfter(() =>
        {
            if (content is not null && !IsOpen(content))
                return;
            var chest = ST.ContentManager.InstantiatePrefabNonAsync(
                isEpic ? "TreasureChestGroundPickUpEpic" : "TreasureChestGroundPickUp", position, rotation)!
                .Get<TreasureChestGroundPickUpController>()!;
            chest.content = content;
            chest.onOpenAction = onOpen;
            chest.summonedChest = true;
            chest.cantBePickedUp = true;
            chest.lootDropDisabled = lootDropDisabled;
            chest.coll.Enabled = false;
            LandChest(chest, position, scaleMultiplier);
        }, 1);
    }

    /// <summary>Makes a chest appear, fall and bounce. The player can open it afterwards.</summary>
    private void LandChest(TreasureChestGroundPickUpController chest, Vector3 position, float size)
    {
        var t = chest.Transform;
        t.LocalScale = Vector3.Zero;
        t.TweenScale(size, 0.4).Ease(Ease.OutBack);
        t.Position = position + new Vector3(0, 2.5f, 0);
        t.TweenPosition(position, 0.4).Delay(0.15).Ease(Ease.OutBack).OnStart(() => t.TweenScaleY(5, 0.15));
        this.CallAfter(() =>
        {
            if (!chest.Alive())
                return;
            t.TweenScaleY(size / 2, 0.24).Ease(Ease.OutBounce);
            t.TweenScaleX(size * 1.5f, 0.15).Ease(Ease.OutQuad);
            t.TweenScaleZ(size * 1.5f, 0.25).Ease(Ease.OutSine).OnEnd(() => t.TweenScale(size, 0.5).Ease(Ease.OutBack));
            chest.PlayVfx();
        }, 0.38f);
        this.CallAfter(() =>
        {
            if (chest.Alive())
            {
                chest.cantBePickedUp = false;
                chest.coll.Enabled = true;
            }
        }, 1.5f);
    }
}
