using System.Numerics;

namespace Game;

// Changes to the appearance of a filled slot, and animations.
public partial class ItemContainer
{
    private const float SweepTime = 0.6f;

    /// <summary>Size of a relic's icon, which must fit into its frame.</summary>
    private const float RelicIconSize = 128;

    public void RemoveOnClick() => button.Click.Clear();

    private void OnClick(Action action)
    {
        RemoveOnClick();
        button.Click.Add(action);
    }

    /// <summary>Shrinks the slot for a moment, like a pressed button.</summary>
    public void ClickEffect()
    {
        Tweens.Stop(Transform);
        motion = Tweens.Sequence(this)
            .Append(Transform.TweenScale(_initialScale * 0.9f, 0.075).From(_initialScale))
            .Append(Transform.TweenScale(_initialScale, 0.15))
            .Target(Transform)
            .RealTime();
    }

    /// <summary>Removes the click handler and hides the badges.</summary>
    public void ReadOnly()
    {
        HideBadges();
        RemoveOnClick();
    }

    /// <summary>Shows a separate button that opens the item's details.</summary>
    public void EnableInspectButton()
    {
        if (itemData is not { } item || inspectButton is null)
            return;
        Show(inspectButton, true);
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() =>
        {
            ClickEffect();
            HideNewTag();
            ST.UIManager.ItemPopUp(item, opensOnOverlay);
        });
    }

    public void OverrideRedBadge(bool active) => redDot.Active = active;

    public void SetLocked() => Show(overlayBlack, true);

    public void SetUnlocked() => Show(overlayBlack, false);

    /// <summary>Not used by the game.</summary>
    public void HideBg() => bg.Alpha = 0;

    /// <summary>Not used by the game.</summary>
    public void ShowBg() => bg.Alpha = 1;

    /// <summary>Not used by the game.</summary>
    public void HideLevelText() => Show(levelText, false);

    public void HideType()
    {
        Show(circleBg, false);
        Show(itemTypeIcon, false);
    }

    public void HideBadges()
    {
        redDot.Active = false;
        greenArrow?.Active = false;
    }

    public void HideNewTag() => newItemBadge.Active = false;

    public void HideRankPowerBar()
    {
        Show(fillBarBg, false);
        Show(fillBar, false);
    }

    private void HideGlow()
    {
        if (secureGlow is not null)
            secureGlow.Alpha = 0;
    }

    public void OverrideIcon(Sprite iconSpriteOverride, float iconScale)
    {
        itemIcon.Sprite = iconSpriteOverride;
        SetIconSize(iconScale);
    }

    /// <summary>Shows an empty slot with an icon for its intended contents.</summary>
    public void SetEmptyFor(Sprite contentIcon)
    {
        SetEmpty(null);
        itemIcon.Sprite = contentIcon;
        itemIcon.Object.Active = true;
    }

    public void SetIconSize(float scale) => itemIcon.Transform.LocalScale = new(scale);

    public void SetQuantityRange(long min, long max) => quantityText.Text = $"{ST.FormatNumber(min)} - {ST.FormatNumber(max)}";

    public void SetQuantityFontSize(int i) => quantityText.FontSize = i;

    /// <summary>Scales the quantity without moving its bottom right corner.</summary>
    public void SetQuantityScale(float f)
    {
        var rect = quantityText.Rect;
        rect.AnchoredPosition -= new Vector2((f - rect.LocalScale.X) * (1 - rect.Pivot.X) * rect.Width, 0);
        rect.LocalScale = new(f);
    }

    public void SetOpensOnOverlay(bool b) => opensOnOverlay = b;

    /// <summary>Shows the tag for new items when an item is listed for the first time. Items that the hero has equipped don't count as new.</summary>
    public void CheckNewItemStatus()
    {
        var item = itemData!;
        if (!item.seenInInventoryFlag && !item.isEquipped)
            newItemBadge.Active = true;
        else if (item.isEquipped || !HeroTab.IsOpen)
            HideNewTag();
        item.seenInInventoryFlag = true;
    }

    /// <summary>Shows or hides the green highlight of selected slots.</summary>
    public void SelectedForInteraction(bool selected)
    {
        float alpha = selected ? 1 : 0;
        if (secureGlow is null || secureGlow.Object.Active == selected && secureGlow.Alpha == alpha)
            return;
        secureGlow.Color = new(0, 1, 0, alpha);
        Show(secureGlow, selected);
    }

    public void SetClaimed()
    {
        RemoveClaimable();
        claimedGroup?.Active = true;
    }

    public void SetClaimable()
    {
        RemoveOnClick();
        RemoveClaimable();
        claimedGroup?.Active = false;
        if (claimableItemVfxPrefab is null)
            return;
        claimableItemVfxInstance = claimableItemVfxPrefab.Instantiate(Transform.Position, Quaternion.Identity, Transform);
        claimableItemVfxInstance.Transform.LocalScale = Vector3.One;
        claimableItemVfxInstance.Active = true;
        claimableItemVfxInstance.Transform.SiblingIndex = 3;
    }

    public void RemoveClaimable()
    {
        claimableItemVfxInstance.OrNull()?.Destroy();
        claimableItemVfxInstance = null;
    }

    public void AddBottomText(string text, Color color)
    {
        bottomTextInstance.OrNull()?.Object.Destroy();
        bottomTextInstance = bottomTextPrefab.Instantiate(Transform);
        bottomTextInstance.Text = text;
        bottomTextInstance.Color = color;
        bottomTextInstance.Transform.SetAsLastSibling();
    }

    /// <summary>Shows only the icon.</summary>
    public void CompactMode(float iconScale, float iconY, bool removeListeners)
    {
        HideForCompact();
        Show(quantityText, false);
        if (removeListeners)
            RemoveOnClick();
        if (sGradeIcon.Active && sGradeIcon.Transform is RectTransform gradeIcon)
            Place(gradeIcon, iconScale, iconY);
        Place(itemIcon.Rect, iconScale, iconY);
        UnsubscribeCurrencies();
    }

    /// <summary>Shows only the icon and the quantity. A click shows a description.</summary>
    public void CompactModeQuantity(
        float iconScale, float iconY, float quantityFontSize, TutorialTargetType targetType = Overlay, bool ignoreQuantityTextPosChange = false)
    {
        HideForCompact();
        Place(itemIcon.Rect, iconScale, iconY);
        quantityText.FontSize = quantityFontSize;
        if (!ignoreQuantityTextPosChange)
            quantityText.Rect.AnchoredPosition = new(-46.3f, 12.7f);
        var offset = new Vector3(0, 80, 0);
        RemoveOnClick();
        if (itemData is { } item)
            OnClick(() => Explain(itemIcon.Transform, item.itemType.ToString(), targetType, offset: offset, animates: false));
        else if (currencyData != CurrencyType.None)
            OnClick(() => Explain(itemIcon.Transform, ST.CurrencyManager.GetExplanation(currencyData), targetType, offset: offset, animates: false));
        else if (randomItemRank is { } rank)
            OnClick(() => Explain(Transform, ST.ContentManager.GetItemRankName(rank), targetType, offset: offset));
        UnsubscribeCurrencies();
    }

    /// <summary>Moves the quantity to the center of the bottom edge and removes the "x" before it.</summary>
    public void SetBottomCenterQuantityText(float scaleMultiplier, float fontSize, float addAnchorPosY, bool hideQuantityIfOne)
    {
        var rect = quantityText.Rect;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f, 0);
        rect.AnchoredPosition = new(0, addAnchorPosY);
        rect.LocalScale = new(scaleMultiplier);
        rect.Height = 50;
        quantityText.Align = TextAlign.Center;
        quantityText.Text = quantityText.Text.Replace("x ", "");
        quantityText.FontSize = Math.Clamp(fontSize, 20, 40);
        quantityText.ShrinkTo = 20;
        if (hideQuantityIfOne && currencyQuantity == 1)
            Show(quantityText, false);
    }

    /// <summary>Changes the slot to the style for relics in the item window.</summary>
    public void SetItemPopUpContainerForRelic()
    {
        if (itemData is not { } item || item.itemType != ItemGreaterType.Relic)
            return;
        Show(refineText, false);
        Show(levelText, false);
        Show(locked, false);
        SetIconSize(1.3f);
        itemIcon.Rect.Size = new(RelicIconSize);
        itemIcon.Rect.AnchoredPosition = new(0, 6);
        ShowRelicFrame(ST.ContentManager.GetItemGradePresentationData(item.itemGrade).color, isFilled: false);
    }

    /// <summary>Plays the animation for a changed item.</summary>
    public void ItemChangedEffect(float delay, bool changeSibling)
    {
        if (motion.IsRunning)
            return;
        var rest = Transform.LocalScale;
        this.CallAfter(() =>
        {
            var sweep = lightSweepVfx.Instantiate(Transform.Parent);
            if (sweep.Transform is RectTransform rect)
            {
                // The effect is a sibling of the slot, so it can't take its size from the slot.
                sweep.GetOrAdd<LayoutElement>().Ignore = true;
                rect.Anchor = Anchor.Center;
                rect.Size = ((RectTransform)Transform).Size;
                // Use the slot's final center. The slot is still enlarged, and its pivot may be in a corner.
                rect.LocalPosition = Transform.LocalPosition + rest * new Vector3(((RectTransform)Transform).Area.Center, 0);
            }
            sweep.Active = true;
            sweep.Destroy(SweepTime);
        }, 0.2f);
        Tweens.Stop(Transform);
        motion = Transform.TweenScale(rest, 0.5).From(rest * 1.5f).Delay(delay).Ease(Ease.OutBack, 3);
        if (changeSibling)
            Transform.SetAsLastSibling();
    }

    private static void Place(RectTransform icon, float scale, float y)
    {
        icon.LocalScale = new(scale);
        icon.AnchoredPosition = icon.AnchoredPosition with { Y = y };
    }

    private void HideForCompact()
    {
        HideType();
        foot?.Object.Active = false;
        Show(levelText, false);
        Show(gradeText, false);
        Show(refineText, false);
        Show(locked, false);
        Show(stateText, false);
        HideRankPowerBar();
        sparkleVfx.Active = lightSweepVfx.Active = false;
        HideBadges();
        HideGlow();
    }
}
