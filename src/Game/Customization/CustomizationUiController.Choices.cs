namespace Game;

// The choices that the player can make. They are stored in the outfit.
public partial class CustomizationUiController
{
    private List<Sprite>? bodyTypePictures;

    public void SetUpBodyGroup()
    {
        int count = Enum.GetValues<BodyType>().Length;
        bodyTypeSelector.Setup(InRange((int)outfit.bodyType, count), count);
        bodyTypeSelector.ClearSubscribers();
        bodyTypeSelector.OnValueChange += index =>
        {
            outfit.bodyType = (BodyType)index;
            DisableInput();
            Click();
            ShowBodyType();
            UpdateDummyCharacter(disableDummyWhileOperation: true);
            SetUpBodyGroup();
            SetUpFaceGroup();
            CheckHairTabSubOptions();
        };
        bodyTypePictures ??= [.. bodyTypeHairs.Select(static (hair, type) => ContentDatabase.GetDresserDatabase((BodyType)type).GetPortrait(hair))];
        bodyTypeSelector.ShowOptions([.. bodyTypePictures.Select(static _ => Color.White)], bodyTypePictures);
        ShowBodyType();
        OfferColors(skinColorSelector, ColorOptionType.Skin, static o => o.skinColorIndex, static (o, index) => o.skinColorIndex = index);
        // Hide the armor, which would cover the underwear whose color the player is choosing.
        OfferColors(underwearColorSelector, ColorOptionType.Underwear, static o => o.clothesColorIndex, static (o, index) => o.clothesColorIndex = index,
            () => hideArmour.IsOn = true);

        void ShowBodyType() => bodyTypeSelector.SetStyle(ST.Text($"body_{outfit.bodyType}".ToLowerInvariant()), title: null);
    }

    public void SetUpFaceGroup()
    {
        OfferColors(eyeColorSelector, ColorOptionType.Eye, static o => o.eyeColorIndex, static (o, index) => o.eyeColorIndex = index);
        OfferColors(lipColorSelector, ColorOptionType.Lip, static o => o.lipColorIndex, static (o, index) => o.lipColorIndex = index);
        OfferColors(blushColorSelector, ColorOptionType.Blush, static o => o.blushColorIndex, static (o, index) => o.blushColorIndex = index);
    }

    /// <summary>Shows the models and colors for the current kind of hair.</summary>
    public void SetUpHairGroup()
    {
        var kind = currentHairSubCategory;
        var buttons = new List<CustomizationScrollItemUi>();
        hairGroupSelectorContainer.DestroyAllChildrenImmediate(skipIndex: 0);
        var (colors, getColor, setColor) = ColorsOf(kind);
        OfferColors(hairGroupColorSelector, colors, getColor, setColor, RefreshButtons);
        for (int i = -1; i < database.ModelsOf(kind).Count; i++)
            buttons.Add(scrollItemPrefab.Instantiate(hairGroupSelectorContainer));
        for (int i = 0; i < buttons.Count; i++)
        {
            int model = i - 1;
            buttons[i].index = model;
            buttons[i].GetButton().Click.Add(() =>
            {
                SetModel(kind, model);
                DisableInput();
                Click();
                RefreshButtons();
                UpdateDummyCharacter(disableDummyWhileOperation: false);
            });
        }
        RefreshButtons();
        // Scroll to the current model.
        hairGroupSelectorContainer.LayoutNow();
        if (buttons.Find(button => button.GetIndex() == GetModel(kind)) is { } button)
            hairGroupSelectorContainer.Object.GetInParents<ScrollView>()?.ShowItem((RectTransform)button.Transform);

        void RefreshButtons()
        {
            var color = database.GetColorMaterial(colors, getColor(outfit));
            foreach (var button in buttons)
            {
                button.SetUp(outfit.bodyType, kind, button.GetIndex(), GetModel(kind)).Forget();
                if (color is not null)
                    button.SetIconColor(ST.GetColorDimFromMaterial(color));
            }
        }
    }

    /// <summary>Fills a selector with the colors that this body type offers.</summary>
    private void OfferColors(GenericPropertySelector selector, ColorOptionType option, Func<Outfit, int> get, Action<Outfit, int> set, Action? changed = null)
    {
        var colors = database.colorOptions.GetValueOrDefault(option)?.Select(ST.GetColorDimFromMaterial).ToList() ?? [];
        selector.Setup(CurrentIndex(), colors.Count);
        selector.ClearSubscribers();
        selector.OnValueChange += index =>
        {
            set(outfit, index);
            DisableInput();
            Click();
            Show();
            changed?.Invoke();
            UpdateDummyCharacter(disableDummyWhileOperation: false);
        };
        selector.ShowOptions([.. colors.Select(static color => color.WithAlpha(1))]);
        Show();

        void Show()
        {
            if (colors.Count > 0)
                selector.SetStyle(colors[CurrentIndex()], title: null);
        }

        // This body type may not offer the stored color.
        int CurrentIndex() => Math.Clamp(get(outfit), 0, Math.Max(0, colors.Count - 1));
    }

    private static int InRange(int index, int count) => index >= 0 && index < count ? index : 0;

    private static int GetModel(CustomizationHairSubcategory kind) => kind switch
    {
        CustomizationHairSubcategory.Beard => outfit.beardId,
        CustomizationHairSubcategory.Moustache => outfit.moustaceId,
        _ => outfit.hairId,
    };

    private static void SetModel(CustomizationHairSubcategory kind, int model)
    {
        if (kind == CustomizationHairSubcategory.Beard)
            outfit.beardId = model;
        else if (kind == CustomizationHairSubcategory.Moustache)
            outfit.moustaceId = model;
        else
            outfit.hairId = model;
    }

    private static (ColorOptionType Colors, Func<Outfit, int> Get, Action<Outfit, int> Set) ColorsOf(CustomizationHairSubcategory kind) => kind switch
    {
        CustomizationHairSubcategory.Beard => (ColorOptionType.Beard, static o => o.beardColorIndex, static (o, index) => o.beardColorIndex = index),
        CustomizationHairSubcategory.Moustache =>
            (ColorOptionType.Moustache, static o => o.mustacheColorIndex, static (o, index) => o.mustacheColorIndex = index),
        _ => (ColorOptionType.Hair, static o => o.hairColorIndex, static (o, index) => o.hairColorIndex = index),
    };
}
