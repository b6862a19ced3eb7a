namespace Game;

/// <summary>A mount in the list of the stables. The player can ride it, or see how to get it.</summary>
public class MountContainerController : Component
{
    private static readonly Color LockedBackground = new(0.25f, 0.25f, 0.25f);

    public Image mountImage = null!;
    public Image bg = null!;
    public Image eventIcon = null!;
    public GenericButton interactButton = null!;

    /// <summary>Shows the 3D model of a locked mount.</summary>
    public GenericButton previewButton = null!;
    public Label mountName = null!;
    public Label mountStats = null!;
    public Label mountPower = null!;

    /// <summary>Replaces the button while the event that offers the mount isn't active.</summary>
    public Label interactButtonReplaceText = null!;

    [NotAuthored] public MountType bindMount;
    [NotAuthored] public StablesPanelController? stablesPanelController;

    public MountType MountType => bindMount;

    private static SeasonalEventsController? Events => ST.GameplayManager.seasonalEventsController.OrNull();

    public GenericButton GetInspectButton() => previewButton;

    public void UpdateSelf() => SetFor(bindMount, stablesPanelController!);

    public void SetFor(MountType mountType, StablesPanelController panel)
    {
        bindMount = mountType;
        stablesPanelController ??= panel;
        var record = ST.SaveManager.playerProgressData.mountData;
        var definition = ST.ContentManager.GetMountData(mountType);
        var state = StablesPanelController.StateOf(mountType);
        var color = ST.ContentManager.GetItemGradePresentationData(state.rank).color;
        bool isOwned = record.IsMountUnlocked(mountType), isRidden = record.lastMountType == mountType;

        mountImage.Sprite = definition.image;
        mountImage.Grayscale = isOwned ? 0 : 1;
        mountName.Text = ContentDatabase.GetMountName(mountType);
        mountPower.Text = ST.HeroPowerText(GameProgressConfig.CalculateMountPower(state, definition.baseHeroPower));
        mountStats.Text = $"{StablesPanelController.RankName(state.rank)} / {ST.Text("level_x", state.level.Value)}"
            + (isOwned ? "" : $" / <color=#FFAFAF>{ST.Text("locked")}</color>");
        interactButtonReplaceText.Object.Active = false;
        previewButton.SetButtonVisibility(!isOwned);
        ShowEvent(definition);

        interactButton.ClearOnClick();
        if (isRidden)
            Offer(ButtonGenericTypes.Negative, "stables_mount_unmount", "ButtonNegative", ST.GameplayManager.playerMountController.Dismount);
        else if (isOwned)
            Offer(ButtonGenericTypes.Positive, "stables_mount_ride", "ButtonPositive", () => ST.GameplayManager.playerMountController.MountUp(mountType));
        else
        {
            Offer(ButtonGenericTypes.Yellow, "unlock", "ButtonPositive", () => Unlock(definition));
            bool isUnavailable = definition.acquisitionType == AcquisitionType.Event && Events?.IsEventActive(definition.eventType) != true;
            interactButton.SetButtonVisibility(!isUnavailable);
            interactButtonReplaceText.Object.Active = isUnavailable;
            interactButtonReplaceText.Text = isUnavailable ? StablesPanelController.SeasonText(definition.eventType) : "";
        }
        bg.Color = isRidden ? color.Brightness(1.1f).Saturation(1.5f) : isOwned ? color.Brightness(0.5f) : LockedBackground;
    }

    private void Offer(ButtonGenericTypes style, string caption, string sound, Action action)
    {
        interactButton.SetButtonGenericType(style);
        interactButton.SetButtonTitle(ST.Text(caption));
        interactButton.button.Sound = sound;
        interactButton.SetButtonOnClick(_ => action());
    }

    private void ShowEvent(MountsData.MountDefinition definition)
    {
        var season = definition.acquisitionType == AcquisitionType.Event ? Events?.GetEventDefinition(definition.eventType) : null;
        eventIcon.Object.Active = season is not null;
        if (season is not null)
            ST.UIManager.SetSpriteAsync(eventIcon, season.mainMenuButtonIconSpriteKey);
    }

    /// <summary>Opens the page or window where the player can get the mount.</summary>
    private void Unlock(MountsData.MountDefinition definition)
    {
        stablesPanelController.OrNull()?.Close();
        if (bindMount == MountType.Goat)
            OpenVendor(VendorType.LoyaltyVendor).Forget();
        else if (bindMount == MountType.ImperialWyrm)
            OpenVendor(VendorType.LeaderboardMedalShop).Forget();
        else if (definition.acquisitionType == AcquisitionType.Purchase)
            ST.UIManager.RedirectToMounts();
        else if (Events?.IsEventActive(definition.eventType) == true)
            ST.UIManager.OpenSeasonalEventPanel(definition.eventType);
    }

    /// <summary>Opens the window of a vendor. Closing it leads back to the stables.</summary>
    private static async Task OpenVendor(VendorType vendor)
    {
        if (await ST.UIManager.OpenVendorWindow(vendor) is { } window)
            window.OnClose += ST.UIManager.OpenStablesPanel;
    }
}
