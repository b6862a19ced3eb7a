using System.Numerics;

namespace Game;

/// <summary>Lets the player choose one of several texts or colors with two arrow buttons. Can also show a button for each option.</summary>
public class GenericPropertySelector : Component
{
    private const float HiddenAlpha = 0.1f;
    private const float Lightness = 1.5f;
    private const double MoveSeconds = 0.2;

    public CanvasGroup canvasGroup = null!;
    public Label titleText = null!;
    public Button previousButton = null!;
    public Button nextButton = null!;

    /// <summary>Shown if the options are texts.</summary>
    public SceneObject textOptionPanel = null!;

    public Label currentOptionText = null!;

    /// <summary>Shown if the options are colors.</summary>
    public SceneObject colorOptionPanel = null!;

    public Image colorOptionImage = null!;
    public Image colorOptionLightImage = null!;

    /// <summary>Contains the buttons of the options.</summary>
    public RectTransform? options;

    /// <summary>Template for the button of an option. It must contain an image named "Face", which gets the option's color.</summary>
    public SceneObject? optionPrefab;

    /// <summary>Marks the selected option.</summary>
    public RectTransform? marker;

    /// <summary>Maximum distance between the centers of two options.</summary>
    public float optionDistance = 74;

    [NotAuthored] public int maxIndex;
    [NotAuthored] public int currentIndex;

    public Event<int> OnValueChange = new();

    /// <param name="setMaxIndex">Number of options. If there are none, the selector is disabled.</param>
    public void Setup(int setCurrentIndex, int setMaxIndex)
    {
        Hide(setMaxIndex == 0);
        if (setMaxIndex == 0)
            return;
        currentIndex = setCurrentIndex;
        maxIndex = setMaxIndex;
        Bind(previousButton, OnPrevious);
        Bind(nextButton, OnNext);

        static void Bind(Button button, Action handler)
        {
            button.Click.Clear();
            button.Click.Add(handler);
        }
    }

    /// <summary>Shows a button for each option, with its color and optionally an image.</summary>
    public void ShowOptions(IReadOnlyList<Color> colors, IReadOnlyList<Sprite>? pictures = null)
    {
        if (options is null || optionPrefab is null)
            return;
        options.Object.DestroyChildren(now: true);
        for (int i = 0; i < colors.Count; i++)
        {
            int index = i;
            var option = optionPrefab.Instantiate(options);
            ((RectTransform)option.Transform).AnchoredPosition = PositionOf(i);
            option.Find("Face")!.Get<Image>()!.Color = colors[i];
            if (pictures is not null && option.Find("Picture")?.Get<Image>() is { } picture)
            {
                picture.Sprite = pictures[i];
                picture.Object.Active = true;
            }
            option.Get<Button>()!.Click.Add(() => SelectIndex(index));
        }
        if (marker is not null)
            marker.AnchoredPosition = PositionOf(currentIndex);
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

    /// <param name="active">Whether to make the selector almost invisible and disable it.</param>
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
        OnValueChange.Raise(index);
    }

    public void OnPrevious() => SelectIndex(currentIndex > 0 ? currentIndex - 1 : maxIndex - 1);

    public void OnNext() => SelectIndex(currentIndex + 1 < maxIndex ? currentIndex + 1 : 0);

    public void ClearSubscribers() => OnValueChange.Clear();

    private void SetStyle(string? title, bool isColor)
    {
        textOptionPanel.Active = !isColor;
        colorOptionPanel.Active = isColor;
        if (title is not null)
            titleText.Text = title;
        marker?.TweenAnchored(PositionOf(currentIndex), MoveSeconds).Ease(Ease.OutBack);
    }

    /// <summary>Returns the position of an option in the row. If there are many, they are closer together.</summary>
    private Vector2 PositionOf(int index) =>
        new((index - (maxIndex - 1) / 2f) * MathF.Min(optionDistance, (options?.Size.X ?? 0) / maxIndex), 0);
}
