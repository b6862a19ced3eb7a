namespace Game;

/// <summary>
/// The character editor. Every choice is immediately stored in the outfit and shown on the 3D model of the hero.
/// </summary>
public partial class CustomizationUiController : Component
{
    /// <summary>How many seconds input is disabled after each choice.</summary>
    private const float LockSeconds = 0.35f;
    private const float ConfirmFade = 0.25f;
    private const float LeaveFade = 0.5f;
    private const float DimmedAlpha = 0.5f;
    private const int CloseViewPriority = 20;

    [Authored]
    public class CustomizationCategory
    {
        public Button button = null!;
        public SceneObject group = null!;
    }

    /// <summary>Template of the button for a hairstyle, beard or mustache.</summary>
    public CustomizationScrollItemUi scrollItemPrefab = null!;

    public Sprite? selectedButtonSprite;
    public Sprite? defaultButtonSprite;
    public SceneTransitionFader transitionFaderPrefab = null!;
    public OrderedDictionary<CustomizationCategoryType, CustomizationCategory> tabGroups = [];

    public GenericPropertySelector bodyTypeSelector = null!;
    public GenericPropertySelector skinColorSelector = null!;
    public GenericPropertySelector underwearColorSelector = null!;

    /// <summary>For each <see cref="BodyType"/>, the key of the hairstyle in its picture.</summary>
    public List<int> bodyTypeHairs = [];

    public GenericPropertySelector hairGroupColorSelector = null!;

    /// <summary>Contains the buttons for hair and beards. Its first child isn't one of them and is never removed.</summary>
    public RectTransform hairGroupSelectorContainer = null!;

    public OrderedDictionary<CustomizationHairSubcategory, Button> hairSubCategoryTabButtons = [];

    public GenericPropertySelector eyeColorSelector = null!;
    public GenericPropertySelector lipColorSelector = null!;
    public GenericPropertySelector blushColorSelector = null!;

    /// <summary>Contains the whole editor.</summary>
    public CanvasGroup cg = null!;

    public Toggle hideHelmet = null!;
    public Toggle hideArmour = null!;
    public Toggle showCostume = null!;
    public CanvasGroup showCostumeCg = null!;
    public Button doneButton = null!;
    public Button randomizeButton = null!;
    public CanvasGroup confirmPopUp = null!;
    public Button confirmButton = null!;
    public Button cancelButton = null!;
    public UIDummyCharacter dummyChar = null!;

    /// <summary>Camera for a close view of the head. Used on the tabs for hair and face.</summary>
    public VirtualCamera? closeView;

    [NotAuthored] public CustomizationCategoryType currentTab = CustomizationCategoryType.Body;
    [NotAuthored] public CustomizationHairSubcategory currentHairSubCategory = CustomizationHairSubcategory.Hair;

    /// <summary>Whether the 3D model hasn't been dressed yet.</summary>
    [NotAuthored] public bool firstUpdateChar = true;

    [NotAuthored] public bool inputDisabled;

    private static Outfit outfit => ST.SaveManager.playerAccountData.outfitData;

    private static CharDresserDatabase database => ContentDatabase.GetDresserDatabase(outfit.bodyType);

    protected override void Created() => transitionFaderPrefab.Instantiate().JustFadeOut();

    protected override void Destroyed() => ST.UIManager.OrNull()?.UnHideNotificationCanvas();

    protected override void FirstFrame()
    {
        // Hide notifications until the player has finished customizing the hero.
        ST.UIManager.OrNull()?.notificationCanvasGroup.Alpha = 0;
        hideHelmet.IsOn = !SaveManager.options.helmetOn;
        showCostume.IsOn = outfit.costume != Costumes.None;
        cancelButton.Click.Add(OnDoneCancel);
        confirmButton.Click.Add(OnDoneAccepted);
        doneButton.Click.Add(OnDone);
        randomizeButton.Click.Add(() => OnRandomize().Forget());
        hideHelmet.Changed.Add(OnHelmetToggleChange);
        hideArmour.Changed.Add(isOn => OnArmourToggleChange(isOn).Forget());
        showCostume.Changed.Add(val => OnShowCostumeToggleChange(val).Forget());
        foreach (var (type, tab) in tabGroups)
        {
            tab.group.Active = false;
            Bind(tab.button, () => SetTab(type, force: false));
        }
        foreach (var (kind, button) in hairSubCategoryTabButtons)
            Bind(button, () => SetHairSubCategory(kind, force: false));
        UpdateDummyCharacter(disableDummyWhileOperation: false);
        SetUpBodyGroup();
        SetUpFaceGroup();
        SetTab(CustomizationCategoryType.Body, force: true);
        SetHairSubCategory(CustomizationHairSubcategory.Hair, force: true);
        CheckHairTabSubOptions();
        if (outfit.costume == Costumes.None)
        {
            showCostume.Interactable = false;
            showCostumeCg.Alpha = DimmedAlpha;
        }
        DisableInput();

        void Bind(Button button, Action handler)
        {
            button.Click.Clear();
            button.Click.Add(handler);
            button.Normal = defaultButtonSprite;
        }
    }

    protected override void Frame()
    {
        if (!inputDisabled)
            cg.Interactable = !dummyChar.charDresser.IsBusy();
    }

    public void DisableInput()
    {
        inputDisabled = true;
        cg.Interactable = false;
        this.OnceSoon(() =>
        {
            inputDisabled = false;
            cg.Interactable = true;
        }, LockSeconds);
    }

    public void SetTab(CustomizationCategoryType type, bool force)
    {
        if (type == currentTab && !force)
            return;
        if (tabGroups.TryGetValue(currentTab, out var before))
        {
            before.group.Active = false;
            before.button.Normal = defaultButtonSprite;
        }
        if (tabGroups.TryGetValue(type, out var next))
        {
            next.group.Active = true;
            next.button.Normal = selectedButtonSprite;
            currentTab = type;
        }
        bool showsHead = type != CustomizationCategoryType.Body;
        closeView?.Priority = showsHead ? CloseViewPriority : 0;
        dummyChar.charDresser.BareHead(showsHead || hideArmour.IsOn);
        if (type == CustomizationCategoryType.Hair)
            SetHairSubCategory(CustomizationHairSubcategory.Hair, force: true);
        Click();
        DisableInput();
    }

    public void SetHairSubCategory(CustomizationHairSubcategory subCategory, bool force)
    {
        if (subCategory == currentHairSubCategory && !force)
            return;
        if (hairSubCategoryTabButtons.TryGetValue(currentHairSubCategory, out var before))
            before.Normal = defaultButtonSprite;
        if (hairSubCategoryTabButtons.TryGetValue(subCategory, out var next))
        {
            next.Normal = selectedButtonSprite;
            currentHairSubCategory = subCategory;
        }
        SetUpHairGroup();
        Click();
        DisableInput();
    }

    /// <summary>Shows only the kinds of hair that this body type has.</summary>
    public void CheckHairTabSubOptions()
    {
        foreach (var (kind, button) in hairSubCategoryTabButtons)
            button.Object.Active = database.ModelsOf(kind).Count > 0;
    }

    /// <summary>Shows the current outfit on the 3D model. Calls within the same frame are combined.</summary>
    /// <param name="disableDummyWhileOperation">Whether to hide the model until it is dressed.</param>
    public void UpdateDummyCharacter(bool disableDummyWhileOperation)
    {
        DisableInput();
        this.OnceSoon(() => Dress(disableDummyWhileOperation).Forget());
    }

    private async Task Dress(bool hidesModel)
    {
        if (hidesModel)
            dummyChar.Object.Active = false;
        // Only the first call shows the costume. Later ones don't change it.
        await dummyChar.charDresser.WearOutfit(outfit, ignoreCostume: !firstUpdateChar || !showCostume.IsOn);
        if (!this.Alive())
            return;
        if (!hideArmour.IsOn && ST.Hero?.inventory.OrNull() is { } inventory)
            dummyChar.charDresser.WearEquipmentSet(inventory.activeEquipment);
        firstUpdateChar = false;
        if (hidesModel)
            dummyChar.Object.Active = true;
    }

    public void OnHelmetToggleChange(bool isOn)
    {
        Click();
        if (!isOn)
            hideArmour.IsOn = false;
        // Show the helmet if the player has just turned it on, even on the tabs for hair and face.
        dummyChar.charDresser.isBareHeaded = false;
        SaveManager.options.helmetOn = !isOn;
        DisableInput();
    }

    public async Task OnArmourToggleChange(bool isOn)
    {
        Click();
        DisableInput();
        var dresser = dummyChar.charDresser;
        if (isOn)
        {
            dresser.RemoveAllArmorAndCostume();
            return;
        }
        dresser.isBareHeaded = currentTab != CustomizationCategoryType.Body;
        if (showCostume.IsOn && outfit.costume != Costumes.None)
            await dresser.WearCostume(outfit.costume, wearLastEquipmentSet: false);
        if (dresser.Alive())
            dresser.WearLastEquipmentSet();
    }

    /// <summary>Shows or hides the costume on the 3D model. Doesn't change the outfit.</summary>
    public async Task OnShowCostumeToggleChange(bool val)
    {
        Click();
        DisableInput();
        if (!val)
            await dummyChar.charDresser.WearCostume(Costumes.None, wearLastEquipmentSet: true);
        else if (outfit.costume != Costumes.None)
            await dummyChar.charDresser.WearCostume(outfit.costume, wearLastEquipmentSet: false);
        // The model now wears armor or a costume again, so the option to hide both must be off.
        if (this.Alive())
            hideArmour.IsOn = false;
    }

    public async Task OnRandomize()
    {
        DisableInput();
        randomizeButton.Interactable = false;
        await dummyChar.charDresser.RandomizeOutfit(RebuildUi);
        if (this.Alive())
            randomizeButton.Interactable = true;
    }

    public void RebuildUi()
    {
        SetTab(CustomizationCategoryType.Body, force: true);
        SetUpBodyGroup();
        SetUpFaceGroup();
    }

    public void OnDone()
    {
        confirmPopUp.Object.Active = true;
        Tweens.Stop(confirmPopUp);
        confirmPopUp.TweenAlpha(1, ConfirmFade).From(0);
    }

    public void OnDoneCancel() => confirmPopUp.Object.Active = false;

    public void OnDoneAccepted()
    {
        confirmPopUp.Interactable = false;
        transitionFaderPrefab.Instantiate().FadeIn(LeaveFade, ST.GameplayManager.EndCustomization);
    }

    private static void Click() => ST.AudioManager.OrNull()?.PlaySound("ClickSound", isForced: true);
}
