using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// The forging view of the hero page. Raises the rank of an item by one. This costs materials, and high ranks require a completed rift level.
/// </summary>
public class ForgingController : Component
{
    private const float ClickCooldown = 0.21f;
    private static readonly CurrencyType[] materials =
        [CurrencyType.PowerCore, CurrencyType.ForgingDust, CurrencyType.DivineEssence, CurrencyType.CelestialSigil, CurrencyType.EternalSphere];

    public Button removeSelectedItemButton = null!;
    public Button forgingDustsShopButton = null!;
    public SceneObject forgingDustsShopButtonRedBadge = null!;
    public CanvasGroup forgeCanvasGroup = null!;
    public GenericButton forgeButton = null!;
    public ItemContainer selectedItemContainer = null!;

    /// <summary>Preview of the forged item.</summary>
    public ItemContainer upgradedVersionContainer = null!;
    public UiSparks flameOrbPrefab = null!;
    public UiSparks forgeVFX = null!;
    public Image forgeBg = null!;

    /// <summary>Flickers while an item is selected.</summary>
    public Image forgeBgItemPlaced = null!;

    /// <summary>Flashes when an item is forged.</summary>
    public Image forgeBgItemForged = null!;
    public Image arrow = null!;
    public Label requirementText = null!;
    public Label currenciesText = null!;

    private SceneObject? activeRayCastBlocker;
    private Routine? activeHandleCoroutine;

    /// <summary>The item that has just been forged. Null once stats and windows have been updated, which happens after the animation.</summary>
    private QVInventory.QVItemData? justForged;
    private bool itemSelectOnCooldown;
    private float shopRedbadgeCheckTimer;

    private static HeroTab? Tab => ST.UIManager.HeroTab;

    private static int RiftLevel => ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel;

    private QVInventory.QVItemData? Item => selectedItemContainer.itemData;

    private static List<UpgradeCostDetails> CostOf(QVInventory.QVItemData item) =>
        GameProgressConfig.GetForgeCostForItemRank(item.itemGrade.Value + 1, item.itemType);

    private static int RequirementOf(QVInventory.QVItemData item) => GameProgressConfig.GetRequiredForgingRiftLevelRequirement(item.itemGrade.Value + 1);

    private static bool CanForge(QVInventory.QVItemData item) =>
        item.itemGrade < ItemRank.Eternal && RiftLevel >= RequirementOf(item) && GameProgressConfig.CanAffordCostDetails(CostOf(item));

    protected override void Created()
    {
        removeSelectedItemButton.Click.Add(RemoveItemFromSelected);
        forgingDustsShopButton.Click.Add(OpenForgingDustsShop);
        removeSelectedItemButton.Object.Active = upgradedVersionContainer.Object.Active = false;
        flameOrbPrefab.Object.Active = forgeVFX.Object.Active = false;
    }

    protected override void Activated()
    {
        forgeButton.Object.Active = false;
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        ST.GameplayManager.OnItemChanged.While(this, ItemChanged);
        selectedItemContainer.SetEmpty(null);
        UpdateOwnedCurrencies();
        UpdateRequirementText();
        HandleActiveSelectedForging();
        UpdateRedBadges();
    }

    protected override void Deactivated()
    {
        RemoveItemFromSelected();
        ApplyForgedRank();
        activeRayCastBlocker.OrNull()?.Destroy();
        activeRayCastBlocker = null;
    }

    protected override void Frame()
    {
        foreach (var slot in Tab?.inventoryOnUi ?? [])
            slot.SelectedForInteraction(Item is not null && slot.itemData == Item);
        if ((shopRedbadgeCheckTimer += Time.Step) < 0.5f)
            return;
        shopRedbadgeCheckTimer = 0;
        forgingDustsShopButtonRedBadge.Active =
            ST.GameplayManager.extraShopController.OrNull()?.AnyFreePacksAvailableForClaim(ExtraShopType.ForgingDustsShop) == true;
    }

    public void OpenForgingDustsShop() => ST.UIManager.OpenExtraShopPanel(ExtraShopType.ForgingDustsShop);

    /// <summary>Selects an item for forging.</summary>
    /// <param name="coolDownCheck">Whether to ignore clicks that follow each other too quickly.</param>
    public void ItemSelected(ItemContainer itemContainer, bool coolDownCheck)
    {
        if (coolDownCheck)
        {
            if (itemSelectOnCooldown)
                return;
            itemSelectOnCooldown = true;
            this.CallAfter(() => itemSelectOnCooldown = false, ClickCooldown);
        }
        if (itemContainer.itemData is not { } item)
            return;
        forgeButton.Object.Active = false;
        CraftingTools.Place(selectedItemContainer, item);
        ShowPreview(item);
        UpdateRequirementText();
        removeSelectedItemButton.Object.Active = true;
        ST.AudioManager.PlaySound("ForgeAddItem");
        selectedItemContainer.Transform.TweenScale(1.1f, 0.5).From(new Vector3(0.9f)).Ease(Ease.OutBack);
        Tweens.Stop(forgeBgItemPlaced);
        StartFlickering();
        HandleActiveSelectedForging();
    }

    private void ShowPreview(QVInventory.QVItemData item)
    {
        if (CanForge(item))
            upgradedVersionContainer.SetData(CraftingTools.Preview(item, rankSteps: 1));
        else
            upgradedVersionContainer.SetEmpty(null);
        upgradedVersionContainer.HideBadges();
    }

    private void StartFlickering() =>
        forgeBgItemPlaced.TweenAlpha(Rng.Between(0.2f, 0.65f), Rng.Between(0.25f, 1)).OnEnd(StartFlickering);

    private void ItemChanged(QVInventory.QVItemData item)
    {
        if (item == Item)
            ItemSelected(selectedItemContainer, coolDownCheck: false);
        UpdateRedBadges();
    }

    /// <summary>Deselects the item.</summary>
    public void RemoveItemFromSelected()
    {
        if (Item is null)
            return;
        CraftingTools.Place(selectedItemContainer, item: null);
        ST.AudioManager.OrNull()?.PlaySound("ForgeRemoveItem");
        upgradedVersionContainer.SetEmpty(null);
        removeSelectedItemButton.Object.Active = false;
        Tweens.Stop(forgeBgItemPlaced);
        forgeBgItemPlaced.TweenAlpha(0, 0.25);
        Tweens.Stop(selectedItemContainer.Transform);
        selectedItemContainer.Transform.TweenScale(0.9f, 0.35);
        UpdateRequirementText();
        HandleActiveSelectedForging();
    }

    private void HandleActiveSelectedForging()
    {
        activeHandleCoroutine?.Stop();
        if (Object.ActiveInHierarchy)
            activeHandleCoroutine = Run(HandleRoutine());
    }

    private IEnumerator HandleRoutine()
    {
        yield return Wait.Seconds(0.05);
        while (activeRayCastBlocker.Alive())
            yield return null;
        if (Item is { } item && CanForge(item))
            Enable(item);
        else
            Disable();
    }

    private void Enable(QVInventory.QVItemData item)
    {
        ST.AudioManager.PlaySound("ForgeFurnace");
        forgeButton.Object.Active = true;
        forgeButton.SetCurrencySpender(CostOf(item), ST.Text("forge"), 0, sideBySide: false, ignoreCostText: true);
        forgeButton.WhenPaid(ForgeItem);
        ShowPreview(item);
        upgradedVersionContainer.Object.Active = true;
        Slide(selectedItemContainer, -180, 0.3);
        Slide(upgradedVersionContainer, 180, 0.3);
        Tweens.Stop(arrow);
        arrow.TweenAlpha(1, 0.5).From(0.1f).Loops(-1, LoopMode.BackAndForth);
    }

    private void Disable()
    {
        forgeButton.Object.Active = false;
        Slide(selectedItemContainer, 0, 0.2);
        Slide(upgradedVersionContainer, 0, 0.2).OnEnd(() => upgradedVersionContainer.Object.Active = false);
        Tweens.Stop(arrow);
        arrow.TweenAlpha(0, 0.2);
    }

    private static Tween Slide(ItemContainer container, float x, double seconds)
    {
        Tweens.Stop((RectTransform)container.Transform);
        return ((RectTransform)container.Transform).TweenAnchoredX(x, seconds).Ease(Ease.OutBack);
    }

    /// <summary>
    /// Raises the item's rank immediately, because the player has already paid. Stats and windows are updated after the animation, or when the player leaves
    /// the view.
    /// </summary>
    private void ForgeItem()
    {
        if (activeRayCastBlocker.Alive() || Item is not { } item)
            return;
        forgeButton.Object.Active = false;
        activeRayCastBlocker = ST.UIManager.CreateRayCastBlocker();
        item.itemGrade = item.itemGrade.Value + 1;
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.ItemForged, 1);
        justForged = item;
        ST.GameplayManager.OnItemForgeEvent(item.itemGrade);
        Run(ForgeHappening(item));
        UpdateRedBadges();
    }

    private void ApplyForgedRank()
    {
        if (justForged is not { } item || !ST.GameplayManager.Alive())
            return;
        justForged = null;
        item.ItemDataUpdated();
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private IEnumerator ForgeHappening(QVInventory.QVItemData item)
    {
        var rank = item.itemGrade.Value;
        var orb = flameOrbPrefab.Instantiate(Transform);
        CraftingTools.SetParticleColor(orb, CraftingTools.ColorOf(rank));
        CraftingTools.SetParticleColor(forgeVFX, CraftingTools.ColorOf(rank));
        orb.Object.Active = true;
        orb.Transform.Position = forgeButton.Transform.Position;
        orb.Transform.TweenPosition(forgeVFX.Transform.Position, 0.5).Ease(Ease.OutQuad);
        Tweens.Stop(forgeBgItemForged);
        forgeBgItemForged.TweenAlpha(0.3f, 0.4).From(0);
        ST.AudioManager.PlaySound("ForgeFurnace");
        yield return Wait.Seconds(0.5);

        orb.Object.Destroy();
        forgeBgItemForged.TweenAlpha(0, 1).From(1).Ease(Ease.InQuad);
        forgeVFX.Object.Active = false;
        forgeVFX.Object.Active = true;
        ST.AudioManager.PlaySound("ForgeSuccess");
        ApplyForgedRank();
        if (rank is ItemRank.Ascended or ItemRank.Divine or ItemRank.Celestial or >= ItemRank.Eternal)
            ST.UIManager.ShowItemForgedPromotion(item);
        yield return Wait.Seconds(0.2);

        activeRayCastBlocker.OrNull()?.Destroy();
        activeRayCastBlocker = null;
    }

    private void UpdateRequirementText()
    {
        if (Item is not { } item)
            requirementText.Text = ST.Text("forge_select_item");
        else if (item.itemGrade >= ItemRank.Eternal)
            requirementText.Text = ST.Text("forge_selected_item_max");
        else
        {
            int required = RequirementOf(item);
            string rift = required < 1 ? "" : $"<size=36>{ST.Text("forge_required_rift_level", required)}{CraftingTools.Mark(RiftLevel >= required)}</size>\n";
            requirementText.Text = "  " + rift + string.Concat(CostOf(item).Select(CraftingTools.Describe));
        }
    }

    private void UpdateOwnedCurrencies() =>
        currenciesText.Text = $"{ST.Text("highest_rift_level")}: {RiftLevel}\n" + string.Concat(materials.Select(CraftingTools.Owned));

    private void CurrencyChanged(CurrencyType type, long before, long after)
    {
        UpdateOwnedCurrencies();
        UpdateRequirementText();
        HandleActiveSelectedForging();
        selectedItemContainer.HideBadges();
        upgradedVersionContainer.HideBadges();
        UpdateRedBadges();
    }

    /// <summary>Shows a badge on each item that can be forged now. Calls within the same frame are combined.</summary>
    private void UpdateRedBadges()
    {
        this.OnceSoon(() =>
        {
            foreach (var slot in Tab?.inventoryOnUi ?? [])
            {
                slot.HideBadges();
                if (slot.itemData is { } item)
                    slot.OverrideRedBadge(CanForge(item));
            }
        });
    }

    public void FadeIn()
    {
        Fade(1, 0, 1.25f, 1, 0.4, "ForgeOpen");
        forgeCanvasGroup.TweenAlpha(1, 0.25).From(0);
        CraftingTools.ScrollBagUp();
        UpdateRequirementText();
    }

    public void FadeOut()
    {
        Fade(0, 1, 1, 1.25f, 0.25, "ForgeClose");
        forgeCanvasGroup.TweenAlpha(0, 0.25).From(1);
    }

    private void Fade(float fromAlpha, float toAlpha, float fromSize, float toSize, double seconds, string sound)
    {
        foreach (object target in new object[] { forgeBgItemForged, forgeBg, forgeCanvasGroup })
            Tweens.Stop(target);
        forgeBgItemForged.TweenAlpha(toAlpha, seconds).From(fromAlpha);
        forgeBg.Transform.TweenScale(toSize, seconds).From(new Vector3(fromSize));
        forgeBgItemForged.Transform.TweenScale(toSize, seconds).From(new Vector3(fromSize));
        ST.AudioManager.PlaySound(sound);
    }
}
