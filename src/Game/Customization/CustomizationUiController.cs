namespace Game;

/// <summary>
/// Where the player shapes the hero. Every choice goes into the saved outfit at once, and the figure in the scene shows it.
/// </summary>
public partial class CustomizationUiController : Component
{
    /// <summary>No touch counts for so long after the last choice.</summary>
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

    /// <summary>One kind of hair.</summary>
    public CustomizationScrollItemUi scrollItemPrefab = null!;

    public Sprite? selectedButtonSprite;
    public Sprite? defaultButtonSprite;
    public SceneTransitionFader transitionFaderPrefab = null!;
    public OrderedDictionary<CustomizationCategoryType, CustomizationCategory> tabGroups = [];

    // The body.
    public GenericPropertySelector bodyTypeSelector = null!;
    public GenericPropertySelector skinColorSelector = null!;
    public GenericPropertySelector underwearColorSelector = null!;

    /// <summary>The hair in the picture of each body.</summary>
    public List<int> bodyTypeHairs = [];

    // The hair.
    public GenericPropertySelector hairGroupColorSelector = null!;

    /// <summary>Its first child stays.</summary>
    public RectTransform hairGroupSelectorContainer = null!;

    public OrderedDictionary<CustomizationHairSubcategory, Button> hairSubCategoryTabButtons = [];

    // The face.
    public GenericPropertySelector eyeColorSelector = null!;
    public GenericPropertySelector lipColorSelector = null!;
    public GenericPropertySelector blushColorSelector = null!;

    /// <summary>The whole editor.</summary>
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

    /// <summary>Shows the head while hair and face are chosen.</summary>
    public VirtualCamera? closeView;

    [NotAuthored] public CustomizationCategoryType currentTab = CustomizationCategoryType.Body;
    [NotAuthored] public CustomizationHairSubcategory currentHairSubCategory = CustomizationHairSubcategory.Hair;

    /// <summary>The figure has not been dressed yet.</summary>
    [NotAuthored] public bool firstUpdateChar = true;

    [NotAuthored] public bool inputDisabled;

    private static Outfit outfit => ST.SaveManager.playerAccountData.outfitData;

    private static CharDresserDatabase database => ContentDatabase.GetDresserDatabase(outfit.bodyType);

    protected override void Created() => transitionFaderPrefab.Instantiate().JustFadeOut();

    protected override void Destroyed() => ST.UIManager.OrNull()?.UnHideNotificationCanvas();

    protected override void Started()
    {
        // News of the game can wait until the hero is ready.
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
            Bind(tab.button, () => SetTab(type, false));
        }
        foreach (var (kind, button) in hairSubCategoryTabButtons)
            Bind(button, () => SetHairSubCategory(kind, false));
        UpdateDummyCharacter(false);
        SetUpBodyGroup();
        SetUpFaceGroup();
        SetTab(CustomizationCategoryType.Body, true);
        SetHairSubCategory(CustomizationHairSubcategory.Hair, true);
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
        const string tag = "CustomizationDisableInput";
        inputDisabled = true;
        cg.Interactable = false;
        this.OnceSoon(tag, () => (cg.Interactable, inputDisabled) = (true, false), LockSeconds);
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
        bool isAboutHead = type != CustomizationCategoryType.Body;
        closeView?.Priority = isAboutHead ? CloseViewPriority : 0;
        dummyChar.charDresser.BareHead(isAboutHead || hideArmour.IsOn);
        if (type == CustomizationCategoryType.Hair)
            SetHairSubCategory(CustomizationHairSubcategory.Hair, true);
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

    /// <summary>Offers only what the body can have.</summary>
    public void CheckHairTabSubOptions()
    {
        foreach (var (kind, button) in hairSubCategoryTabButtons)
            button.Object.Active = database.ModelsOf(kind).Count > 0;
    }

    // The figure.

    /// <summary>Dresses the figure in what the outfit says now, once for a burst of changes.</summary>
    /// <param name="disableDummyWhileOperation">It is not seen meanwhile.</param>
    public void UpdateDummyCharacter(bool disableDummyWhileOperation)
    {
        const string tag = "CustomizationUpdateDummyCharacter";
        DisableInput();
        this.OnceSoon(tag, () => Dress(disableDummyWhileOperation).Forget());
    }

    private async Task Dress(bool isUnseen)
    {
        if (isUnseen)
            dummyChar.Object.Active = false;
        // The costume is put on at first; later changes leave it alone.
        await dummyChar.charDresser.WearOutfit(outfit, ignoreCostume: !firstUpdateChar || !showCostume.IsOn);
        if (!this.Alive())
            return;
        if (!hideArmour.IsOn && ST.Hero?.inventory.OrNull() is { } inventory)
            dummyChar.charDresser.WearEquipmentSet(inventory.activeEquipment);
        firstUpdateChar = false;
        if (isUnseen)
            dummyChar.Object.Active = true;
    }

    public void OnHelmetToggleChange(bool isOn)
    {
        Click();
        if (!isOn)
            hideArmour.IsOn = false;
        // He sees the helmet that he has just switched on.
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
            await dresser.WearCostume(outfit.costume, false);
        if (dresser.Alive())
            dresser.WearLastEquipmentSet();
    }

    /// <summary>Only shows the costume or not: the outfit keeps it.</summary>
    public async Task OnShowCostumeToggleChange(bool val)
    {
        Click();
        DisableInput();
        if (!val)
            await dummyChar.charDresser.WearCostume(Costumes.None, true);
        else if (outfit.costume != Costumes.None)
            await dummyChar.charDresser.WearCostume(outfit.costume, false);
        // Either way something is worn again.
        if (this.Alive())
            hideArmour.IsOn = false;
    }

    // Chance.

    public async Task OnRandomize()
    {
        DisableInput();
        Click();
        randomizeButton.Interactable = false;
        await dummyChar.charDresser.RandomizeOutfit(RebuildUi);
        if (this.Alive())
            randomizeButton.Interactable = true;
    }

    public void RebuildUi()
    {
        SetTab(CustomizationCategoryType.Body, true);
        SetUpBodyGroup();
        SetUpFaceGroup();
    }

    // The end.

    public void OnDone()
    {
        Play("ButtonPositive");
        confirmPopUp.Object.Active = true;
        Tweens.Stop(confirmPopUp);
        confirmPopUp.TweenAlpha(1, ConfirmFade).From(0);
    }

    public void OnDoneCancel()
    {
        Play("ButtonNegative");
        confirmPopUp.Object.Active = false;
    }

    public void OnDoneAccepted()
    {
        Click();
        confirmPopUp.Interactable = false;
        transitionFaderPrefab.Instantiate().FadeIn(LeaveFade, ST.GameplayManager.EndCustomization);
    }

    private static void Click() => Play("ClickSound");

    private static void Play(string sound) => ST.AudioManager.OrNull()?.PlaySound(sound, isForced: true);
}
