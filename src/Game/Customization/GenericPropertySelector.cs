using System.Numerics;

namespace Game;

/// <summary>Steps through a list of texts or colours, whose number alone it knows. Options can also lie open, to be chosen at once.</summary>
public partial class GenericPropertySelector : Component
{
    private const float HiddenAlpha = 0.1f;
    private const float Lightness = 1.5f;
    private const double MoveSeconds = 0.2;

    public CanvasGroup canvasGroup = null!;
    public Label titleText = null!;
    public Button previousButton = null!;
    public Button nextButton = null!;

    /// <summary>Shown for texts.</summary>
    public SceneObject textOptionPanel = null!;

    public Label currentOptionText = null!;

    /// <summary>Shown for colours.</summary>
    public SceneObject colorOptionPanel = null!;

    public Image colorOptionImage = null!;
    public Image colorOptionLightImage = null!;

    /// <summary>Holds the open options.</summary>
    public RectTransform? options;

    /// <summary>A button with a picture named "Face": one open option.</summary>
    public SceneObject? optionPrefab;

    /// <summary>Lies on the chosen one of the open options.</summary>
    public RectTransform? marker;

    /// <summary>From one open option to the next, at most.</summary>
    public float optionDistance = 74;

    [NotAuthored] public int maxIndex;
    [NotAuthored] public int currentIndex;

    public event Action<int>? OnValueChange;

    /// <param name="setMaxIndex">How many options there are; without any the selector is hidden.</param>
    public void Setup(int setCurrentIndex, int setMaxIndex)
    {
        Hide(setMaxIndex == 0);
        if (setMaxIndex == 0)
            return;
        (currentIndex, maxIndex) = (setCurrentIndex, setMaxIndex);
        Bind(previousButton, OnPrevious);
        Bind(nextButton, OnNext);

        static void Bind(Button button, Action handler)
        {
            button.Click.Clear();
            button.Click.Add(handler);
        }
    }

    /// <summary>Lays all options open, each with its colour and perhaps a picture.</summary>
    public void ShowOptions(IReadOnlyList<Color> colors, IReadOnlyList<Sprite>? pictures = null)
    {
        if (options is null || optionPrefab is null)
            return;
        options.Object.DestroyChildren(now: true);
        for (int i = 0; i < colors.Count; i++)
        {
            int index = i;
            var option = optionPrefab.Instantiate(options);
            ((RectTransform)option.Transform).AnchoredPosition = PlaceOf(i);
            option.Find("Face")!.Get<Image>()!.Color = colors[i];
            if (pictures is not null && option.Find("Picture")?.Get<Image>() is { } picture)
                (picture.Sprite, picture.Object.Active) = (pictures[i], true);
            option.Get<Button>()!.Click.Add(() => SelectIndex(index));
        }
        if (marker is not null)
            marker.AnchoredPosition = PlaceOf(currentIndex);
    }

    public void SetStyle(Color activeOptionColor, string? title)
    {
        SetStyle(title, isColor: true);
        colorOptionImage.Color = activeOptionColor.WithAlpha(1);
        colorOptionLightImage.Color = activeOptionColor.Brightness(Lightness);
    }

    public void SetStyle(string activeOptionText, string? title)
    {
        SetStyle(title, isColor: false);
        currentOptionText.Text = activeOptionText;
    }

    /// <param name="active">True hides.</param>
    public void Hide(bool active)
    {
        canvasGroup.Alpha = active ? HiddenAlpha : 1;
        canvasGroup.Interactable = canvasGroup.BlocksTouches = !active;
    }

    public void SelectIndex(int index)
    {
        if (index < 0 || index >= maxIndex)
        {
            Log.Warning($"Index {index} is out of bounds for options list.");
            return;
        }
        currentIndex = index;
        OnValueChange?.Invoke(index);
    }

    public void OnPrevious() => SelectIndex(currentIndex > 0 ? currentIndex - 1 : maxIndex - 1);

    public void OnNext() => SelectIndex(currentIndex + 1 < maxIndex ? currentIndex + 1 : 0);

    public void ClearSubscribers() => OnValueChange = null;

    private void SetStyle(string? title, bool isColor)
    {
        textOptionPanel.Active = !isColor;
        colorOptionPanel.Active = isColor;
        if (title is not null)
            titleText.Text = title;
        marker?.TweenAnchored(PlaceOf(currentIndex), MoveSeconds).Ease(Ease.OutBack);
    }

    /// <summary>All in one row, closer together when they are many.</summary>
    private Vector2 PlaceOf(int index) =>
        new((index - (maxIndex - 1) / 2f) * MathF.Min(optionDistance, (options?.Size.X ?? 0) / maxIndex), 0);
}
