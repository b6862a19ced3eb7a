namespace Game;

// The button that switches to another favorite loadout in play mode.
public partial class MainMenuView
{
    private const float SwapDelay = 0.2f;
    private const float SwapCooldown = 1.5f;

    public Button quickSwapButton = null!;
    public CanvasGroup quickSwapButtonGroup = null!;
    [NotAuthored] public bool quickSwapOnCooldown;

    private void ShowQuickSwapButton(bool show)
    {
        const float edgeDistance = 75;
        var rect = (RectTransform)quickSwapButton.Transform;
        float edge = SaveManager.options.quickSwapButtonOnLeft ? 0 : 1;
        rect.AnchorMin = rect.AnchorMin with { X = edge };
        rect.AnchorMax = rect.AnchorMax with { X = edge };
        rect.AnchoredPosition = rect.AnchoredPosition with { X = edge == 0 ? edgeDistance : -edgeDistance };
        if (show && !quickSwapButton.Object.Active)
            quickSwapButtonGroup.TweenAlpha(1, 0.5).From(0);
        quickSwapButton.Object.Active = show;
    }

    private bool ShouldShowQuickSwapButton() =>
        !isGroupsVisible && IsMenuPossible && !quickSwapOnCooldown
        && Hub.player.OrNull() is { heroicLanding: false, teleporting: false } player && !player.InCombat()
        && Hub.ActiveMode is not { MaySwapLoadouts: false }
        && ST.SaveManager.playerProgressData.loadouts.Values.Count(static loadout => loadout.isFavorite) > 1;

    private void QuickSwapLoadout()
    {
        if (Hub.IsInBossFight() || quickSwapOnCooldown)
            return;
        ST.AudioManager.PlaySound("ButtonPositive");
        ClickEffect(quickSwapButton.Transform);
        quickSwapOnCooldown = true;
        Hub.player.SwappingLoadout(true);
        this.CallAfter(EquipOtherFavorite, SwapDelay);
        this.CallAfter(() => quickSwapOnCooldown = false, SwapCooldown);
    }

    private static void EquipOtherFavorite()
    {
        var progress = ST.SaveManager.playerProgressData;
        var player = Hub.player;
        foreach (var (id, loadout) in progress.loadouts)
        {
            if (!loadout.isFavorite || id == progress.activeLoadoutIndex)
                continue;
            progress.activeLoadoutIndex = id;
            player.inventory.LoadEquipmentFromLoadOut(id);
            ST.AudioManager.PlaySound("ItemEquip");
            ST.FloatingTextManager.ShowFloatingText(
                player.Transform.Position, $"{ST.Text("loadout")}: {RichText.Literal(loadout.name ?? "")}", 2, 7,
                color: Color.White, type: FloatingTextType.Notification);
            break;
        }
        player.SwappingLoadout(false);
    }
}
