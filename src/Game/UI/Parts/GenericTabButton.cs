using System.Numerics;

namespace Game;

/// <summary>A tab button whose appearance shows whether it is selected.</summary>
public class GenericTabButton : Component
{
    public Sprite? selectedSprite;
    public Sprite? unselectedSprite;
    public Label text = null!;
    public Button button = null!;
    public Color selectedTextColor = Color.White;
    public Color unselectedTextColor = Color.White;

    /// <summary>Shown only while the tab is selected. Usually its page.</summary>
    public RectTransform? enableRect;
    public bool alsoScale;
    [NotAuthored] public bool isSelected;

    public Button GetButton() => button;

    public void SetSelected(bool selected)
    {
        isSelected = selected;
        button.Normal = selected ? selectedSprite : unselectedSprite;
        text.Color = selected ? selectedTextColor : unselectedTextColor;
        enableRect.OrNull()?.Object.Active = selected;
        if (alsoScale)
            Transform.TweenScale(new Vector3(selected ? 1.05f : 1), 0.25).RealTime();
    }
}
