namespace Game;

// Switching between the views.
public partial class HeroTab
{
    /// <summary>Switches to a view. Also recreates the slots of the bag, even if the view doesn't change.</summary>
    public void SwitchState(ViewState newState)
    {
        var old = groups[currentState];
        ShowAll(old.disable, true);
        ShowAll(old.enable, false);
        Leave();
        ShowAll(groups[newState].disable, false);
        ShowAll(groups[newState].enable, true);
        if (newState != ViewState.Inventory)
        {
            if (currentFilter == InventoryFilter.Consumables)
                FilterButtonClicked(InventoryFilter.All);
            filterButtons.consumables.SetButtonVisibility(false);
        }
        filterButtons.relics.SetButtonVisibility(true);
        Enter(newState);
        currentState = newState;
        SetUpInventory();
        UpdateContents();
    }

    private void Leave()
    {
        switch (currentState)
        {
            case ViewState.Forge:
                forging.OrNull()?.FadeOut();
                break;
            case ViewState.Costumes:
                Tweens.Stop(charContainers.allTogether);
                charContainers.allTogether.TweenScale(1, 0.5).Ease(Ease.OutBack);
                PreviewCostume(Costumes.None);
                EquipCostume(ST.SaveManager.playerAccountData.outfitData.costume);
                break;
        }
    }

    private void Enter(ViewState view)
    {
        switch (view)
        {
            case ViewState.Inventory:
                ScrollTop(0.3f, 0.1f);
                ShouldEnableRefiningButton();
                ShouldEnableForgingButton();
                ShouldEnableSalvagingButton();
                ShouldShowConsumableFinger();
                if (!filterButtons.consumables.Object.Active)
                {
                    filterButtons.consumables.SetButtonVisibility(true);
                    CheckConsumablesRedBadge();
                }
                break;
            case ViewState.Forge:
                forging.OrNull()?.FadeIn();
                break;
            case ViewState.Costumes:
                Tweens.Stop(charContainers.allTogether);
                charContainers.allTogether.TweenScale(1.35f, 0.5).Ease(Ease.OutBack);
                UpdateCostumesGrid();
                costumesCanvasGroup.TweenAlpha(1, 0.25).From(0).Ease(Ease.OutBack);
                break;
            case ViewState.Refining:
                if (currentFilter == InventoryFilter.Relics)
                    FilterButtonClicked(InventoryFilter.All);
                filterButtons.relics.SetButtonVisibility(false);
                break;
        }
    }

    /// <summary>Updates everything that depends on the player's items.</summary>
    public void UpdateContents()
    {
        UpdateItemSlots();
        UpdateInventory();
        UpdatePlayerInfo();
        UpdateLoadoutButton();
        UpdatePets();
    }

    public void ScrollTop(float duration, float delay)
    {
        Tweens.Stop(scrollView);
        scrollView.TweenScrollY(1, duration).Delay(delay).Ease(Ease.OutBack);
    }

    // Called when the player comes from another page. The footer needs a moment to open this page first.

    public void RedirectToInventory() => this.CallAfter(() => SwitchState(ViewState.Inventory), 0);

    public void RedirectToConsumables() => this.CallAfter(() => FilterButtonClicked(InventoryFilter.Consumables), 0);

    public void RedirectToForging() => this.CallAfter(() => SwitchState(ViewState.Forge), 0);

    public void RedirectToRefining() => this.CallAfter(() => SwitchState(ViewState.Refining), 0);

    private static void ShowAll(SceneObject[] parts, bool isShown)
    {
        foreach (var part in parts)
            part.Active = isShown;
    }
}
