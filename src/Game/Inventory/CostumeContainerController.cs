namespace Game;

/// <summary>One costume in the list of all costumes, with buttons to wear, unlock or preview it.</summary>
public class CostumeContainerController : Component
{
    private static readonly Color LockedBackground = new(0.25f, 0.25f, 0.25f);

    public Image costumeImage = null!;
    public Image bg = null!;
    public GenericButton interactButton = null!;

    /// <summary>Shows a locked costume on the 3D model of the hero.</summary>
    public GenericButton previewButton = null!;

    public Label costumeName = null!;
    public Label costumeStatus = null!;

    /// <summary>Shown instead of the button while the event with this costume isn't active.</summary>
    public Label interactButtonReplaceText = null!;

    public Image eventIcon = null!;
    [NotAuthored] public Costumes bindCostume;

    private static HeroTab? Tab => ST.UIManager.HeroTab.OrNull();

    protected override void Created() => previewButton.SetButtonOnClick(_ => Preview());

    public void Preview() => Tab?.PreviewCostume(bindCostume);

    public void SetFor(Costumes costumeType)
    {
        bindCostume = costumeType;
        var account = ST.SaveManager.playerAccountData;
        var content = ST.ContentManager;
        var costume = content.costumesDatabase.GetCostumeData(costumeType);
        var color = content.GetItemGradePresentationData(costume.rank).color;
        bool isOwned = account.IsCostumeOwned(costumeType), isWorn = account.outfitData.costume == costumeType;
        costumeImage.Sprite = costume.image;
        costumeName.Text = ST.Text(costume.nameKey);
        previewButton.SetButtonVisibility(!isWorn && !isOwned);

        var (state, stateColor, style, caption, background) =
            isWorn ? ("active", "#AEFFB7", ButtonGenericTypes.Negative, "unequip", color)
            : isOwned ? ("claimed", "#AEFFB7", ButtonGenericTypes.Positive, "equip", color.Brightness(0.25f))
            : ("locked", "#FFAFAF", ButtonGenericTypes.Yellow, "unlock", LockedBackground);
        costumeStatus.Text = $"<color={ST.ColorToHex(color)}>{content.GetItemRankName(costume.rank)}</color> / <color={stateColor}>{ST.Text(state)}</color>";
        bg.Color = background;
        costumeImage.Grayscale = isWorn || isOwned ? 0 : 1;
        interactButton.SetButtonGenericType(style);
        interactButton.SetButtonTitle(ST.Text(caption));
        interactButton.SetButtonOnClick(_ =>
        {
            if (isWorn || isOwned)
                Tab?.EquipCostume(isWorn ? Costumes.None : costumeType);
            else
                ST.UIManager.RedirectToCostumes();
        });
        ShowEvent(costume, isOwned);
    }

    private void ShowEvent(CostumesData.CostumeDefinition costume, bool isOwned)
    {
        eventIcon.Object.Active = interactButtonReplaceText.Object.Active = false;
        var season = costume.seasonalEventType;
        if (costume.source != ItemSource.Event || ST.GameplayManager.seasonalEventsController.OrNull()?.GetEventDefinition(season) is not { } definition)
            return;
        eventIcon.Object.Active = true;
        ST.UIManager.SetSpriteAsync(eventIcon, definition.mainMenuButtonIconSpriteKey);
        if (isOwned)
            return;
        if (!definition.IsActive())
        {
            interactButton.ClearOnClick();
            interactButton.SetButtonVisibility(false);
            interactButtonReplaceText.Object.Active = true;
            interactButtonReplaceText.Text = definition.GetAvailability();
            return;
        }
        interactButton.SetButtonVisibility(true);
        interactButton.SetButtonOnClick(_ =>
        {
            if (!SeasonalEventsController.IsPlayerEligibleForEvents)
                return;
            ST.AudioManager.PlaySound("ButtonPositive");
            ST.UIManager.RedirectToWorldTab(skipAnimation: false);
            if (definition.IsActive())
                ST.UIManager.OpenSeasonalEventPanel(season);
        });
    }
}
