using System.Numerics;

namespace Game;

// Received rewards: the window that lists them, and icons that fly to their destination.
public partial class UIManager
{
    private const int MaxFlyingIcons = 25;

    /// <summary>Shows rewards that the player has already received.</summary>
    /// <param name="justCurrencyAnimation">Whether to show only flying currency icons and no window. The result is null in this case.</param>
    public GainedRewardsDisplayer? RewardsClaimed(RewardCollection rewardCollection, bool justCurrencyAnimation = false)
    {
        if (justCurrencyAnimation)
        {
            ST.AudioManager.PlaySound("GenericClaimSuccess", isForced: true);
            foreach (var reward in rewardCollection.currencyRewards ?? [])
                CurrencyAnimation(reward.currencyType, new(Screen.Size / 2, 0), reward.currencyAmount);
            return null;
        }
        var window = gainedRewardsDisplayerPrefab.Instantiate(OverlayCanvasRect);
        List<(ItemContainer Slot, CurrencyReward Reward)> currencies = [];
        List<ItemContainer> items = [];
        Fill(window, rewardCollection, currencies, items);
        window.onLeave = FlyAway;
        return window;

        void FlyAway()
        {
            foreach (var slot in items)
                FlyToHeroTab(slot);
            foreach (var (slot, reward) in currencies)
                CurrencyAnimation(reward.currencyType, CenterOf((RectTransform)slot.Transform), reward.currencyAmount);
        }
    }

    private static void Fill(
        GainedRewardsDisplayer window, RewardCollection rewards, List<(ItemContainer, CurrencyReward)> currencies, List<ItemContainer> items)
    {
        if (rewards.xpReward > 0)
            Add(s => s.SetData((int)ST.GameplayManager.playerLevelController.Multiplied(rewards.xpReward), masteryXp: false));
        foreach (var reward in rewards.currencyRewards ?? [])
            currencies.Add((Add(s => s.SetData(reward.currencyType, reward.currencyAmount)), reward));
        foreach (var consumable in rewards.consumableItems ?? [])
            AddItem(s => s.SetData(
                new QVInventory.QVConsumableItemData(consumable.consumableType, consumable.itemId) { itemCacheContent = consumable.itemCacheContent }));
        foreach (var reward in rewards.itemRewards ?? [])
            if (reward.consumableItemType is { } type)
                AddItem(s => s.SetData(new QVInventory.QVConsumableItemData(type, reward.itemId)));
            else
                AddItem(s => s.SetData(new QVInventory.QVItemData
                {
                    itemId = reward.itemId,
                    itemGrade = reward.itemGrade,
                    upgradeLevel = reward.upgradeLevel,
                    itemRefinementQuality = reward.itemRefinementQuality,
                    itemType = ST.ContentManager.GetItemData(reward.itemId)?.itemType ?? default,
                    rankRoll = reward.rankRoll,
                }));
        // Make space for the names of the jewels, which are below their slots.
        if (rewards.jewelIdentifications is { Count: > 0 })
            window.grid.Spacing += new Vector2(0, 72);
        foreach (var jewel in rewards.jewelIdentifications ?? [])
            AddItem(s =>
            {
                s.SetData(jewel.rank, jewel.family);
                s.AddBottomText(JewelFeatureSettings.GetJewelFullName(jewel.rank, jewel.family), Color.White);
            });

        void AddItem(Action<ItemContainer> show) => items.Add(Add(show));

        // The slots are inactive until the window shows them.
        ItemContainer Add(Action<ItemContainer> show)
        {
            var slot = ItemContainer.AddTo(window.grid.Transform);
            show(slot);
            slot.RemoveOnClick();
            slot.Object.Active = false;
            return slot;
        }
    }

    private void FlyToHeroTab(ItemContainer slot)
    {
        slot.Transform.SetParent(OverlayCanvasRect);
        // The icon must not block clicks, because the player can already continue.
        slot.Object.GetOrAdd<CanvasGroup>().BlocksTouches = false;
        slot.Transform.TweenPosition(HeroTabIcon, 1).Delay(Rng.Between(0, 0.25f)).Ease(Ease.InBack, 1.25f).RealTime().OnEnd(() =>
        {
            ST.AudioManager.PlaySound("ItemLooted");
            slot.Object.Destroy();
        });
    }

    /// <summary>
    /// Makes icons of a currency fly from a point on the screen to the currency's counter, or to the hero tab for currencies without a counter.
    /// Larger amounts have more icons.
    /// </summary>
    /// <param name="skipFirstStep">Whether the icons fly directly to their target, without spreading out first.</param>
    /// <param name="overrideTargetPos">Target on the screen. Ignored for gold and gems, which have their own counters.</param>
    public void CurrencyAnimation(
        CurrencyType type, Vector3 fromPos, long amount, bool skipFirstStep = false, float speedUp = 1.75f, Vector3? overrideTargetPos = null,
        Sprite? overrideSprite = null, string? iconFallbackString = null)
    {
        if (amount < 1)
            return;
        var header = headerController.OrNull();
        var (target, budget) = type switch
        {
            CurrencyType.Gem => (CenterOf((uiHidden ? header?.gemContainerGame : header?.gemContainerMenu)?.iconRect), amount / 20),
            CurrencyType.Gold => (CenterOf((uiHidden ? header?.goldContainerGame : header?.goldContainerMenu)?.iconRect), amount / 200),
            _ when overrideTargetPos is { } point => (point, amount),
            _ => (HeroTabIcon, amount / 5),
        };
        int count = budget > 0 ? (int)Math.Min(budget, MaxFlyingIcons) : 1;
        count = ST.GameplayManager.OrNull()?.ActiveMode?.FlyingIcons(count) ?? count;
        if (!skipFirstStep && count > 0)
            ST.AudioManager.PlaySound("CurrencyAnimSpawn");
        for (int i = 0; i < count; i++)
        {
            var icon = uiCurrencyIconPrefab.Instantiate(fromPos, Quaternion.Identity, OverlayCanvasRect);
            icon.Rect.LocalScale = Vector3.One;
            icon.Sprite = overrideSprite ?? ST.CurrencyManager.GetCurrencyIcon(type);
            if (overrideSprite is null && !string.IsNullOrEmpty(iconFallbackString))
                SetSpriteAsync(icon, iconFallbackString);
            Fly(icon, fromPos, target, i * 0.025, skipFirstStep, speedUp);
        }
    }

    private static void Fly(Image icon, Vector3 from, Vector3 target, double delay, bool skipFirstStep, float speed)
    {
        icon.Object.Active = false;
        var spread = from + new Vector3(Rng.InDisc() * 100, 0);
        var flight = Tweens.Sequence(icon).Append(icon.TweenAlpha(1, 0.25 / speed).From(0).Delay(delay).OnStart(() => icon.Object.Active = true));
        if (skipFirstStep)
            icon.Transform.Position = spread;
        else
            flight.Join(icon.Transform.TweenPosition(spread, 0.5 / speed)).Wait(Rng.Between(0.025f, 0.1f) / speed);
        flight.Append(icon.Transform.TweenPosition(target, 1 / speed).Ease(Ease.InBack, 1.5f).Delay(Rng.Between(0, 0.1f))).OnEnd(() =>
        {
            if (ST.GameplayManager.OrNull() is { } game && (game.gameMode == GameMode.OpenWorld || game.player.OrNull()?.disabledByUi == true))
            {
                game.hapticController.OrNull()?.Haptic();
                ST.AudioManager.PlaySound("CurrencyAnimReach", doPitch: 0.5f);
            }
            icon.Object.Destroy();
        });
    }

    /// <summary>Position of the avatar on the screen. Target of rewards that go to the hero himself.</summary>
    internal Vector3 AvatarPosition => CenterOf(headerController.OrNull()?.GetAvatarTransform() as RectTransform);

    private Vector3 HeroTabIcon => CenterOf(footer.OrNull()?.navigationTabs.ElementAtOrDefault(FooterController.Hero)?.tab?.icon.Rect);

    /// <summary>Returns the center of a rectangle on the screen. If the rectangle is missing, returns the center of the screen's lower edge.</summary>
    internal static Vector3 CenterOf(RectTransform? rect) => rect.Alive() ? new(rect.ScreenArea.Center, 0) : new(Screen.Width / 2, 0, 0);
}
