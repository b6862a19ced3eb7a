namespace Game;

/// <summary>A button for choosing a hairstyle, beard or mustache. Shows it on the head of the current body type.</summary>
public class CustomizationScrollItemUi : Component
{
    private const float AdditiveAlpha = 0.5f;
    private const double SelectSeconds = 0.15;

    public Sprite? defaultSelectorBackgroundSprite;
    public Sprite? selectedSelectorBackgroundSprite;

    /// <summary>The frame of the button.</summary>
    public Image containerImage = null!;

    public Image glowImage = null!;

    /// <summary>Image of the head.</summary>
    public Image mainIconImage = null!;

    /// <summary>Image of the hair or beard, tinted with the selected color.</summary>
    public Image coloredImage = null!;

    /// <summary>The same image with additive blending, which makes it brighter.</summary>
    public Image coloredImageAdditive = null!;

    public Button button = null!;

    /// <summary>Key of the model, or -1 for none.</summary>
    [NotAuthored] public int index;

    [NotAuthored] public Loading<Sprite>? cachedBodySpriteHandle;
    [NotAuthored] public Loading<Sprite>? cachedIconSpriteHandle;
    [NotAuthored] public BodyType? lastBodyType;

    public async Task SetUp(BodyType body, CustomizationHairSubcategory type, int setIndex, int activeIndex)
    {
        index = setIndex;
        var database = ContentDatabase.GetDresserDatabase(body);
        SetSelected(index == activeIndex);
        if (lastBodyType != body)
        {
            if (cachedBodySpriteHandle is not { IsValid: true, Status: LoadStatus.Succeeded })
                cachedBodySpriteHandle = Loader.Begin(() => database.GetIcon(database.body));
            if (await cachedBodySpriteHandle is { } head && this.Alive())
            {
                mainIconImage.Sprite = head;
                mainIconImage.Enabled = true;
            }
        }
        lastBodyType = body;
        if (index < 0 || !this.Alive())
            return;
        if (cachedIconSpriteHandle is not { IsValid: true, Status: LoadStatus.Succeeded })
            cachedIconSpriteHandle = Loader.Begin(() => database.GetIcon(database.ModelsOf(type)[index]));
        if (await cachedIconSpriteHandle is not { } icon || !this.Alive())
            return;
        coloredImage.Sprite = coloredImageAdditive.Sprite = icon;
        coloredImageAdditive.Alpha = AdditiveAlpha;
        coloredImage.Enabled = coloredImageAdditive.Enabled = true;
    }

    public void SetSelected(bool selected)
    {
        glowImage.Object.Active = selected;
        containerImage.Sprite = selected ? selectedSelectorBackgroundSprite : defaultSelectorBackgroundSprite;
        if (selected)
        {
            containerImage.TweenColor(Color.Green, SelectSeconds);
            glowImage.TweenColor(Color.Green, SelectSeconds);
            return;
        }
        Tweens.Stop(containerImage);
        containerImage.Color = Color.White;
    }

    public void SetIconColor(Color materialColor)
    {
        if (index < 0)
            return;
        coloredImage.Color = materialColor;
        coloredImageAdditive.Color = materialColor.WithAlpha(AdditiveAlpha);
    }

    public int GetIndex() => index;

    public Button GetButton() => button;

    protected override void Deactivated()
    {
        if (Release(ref cachedBodySpriteHandle))
        {
            mainIconImage.Sprite = null;
            mainIconImage.Enabled = false;
        }
        if (Release(ref cachedIconSpriteHandle))
            coloredImage.Sprite = coloredImageAdditive.Sprite = null;

        static bool Release(ref Loading<Sprite>? handle)
        {
            bool isHeld = handle is { IsValid: true };
            handle?.Release();
            handle = null;
            return isHeld;
        }
    }
}
