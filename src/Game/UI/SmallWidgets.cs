using System.Collections;

namespace Game;

/// <summary>A light that runs over its image again and again.</summary>
public sealed partial class ShineAnimator : Component
{
    public float duration = 1;

    /// <summary>Seconds between two lights.</summary>
    public float interval = 1;

    protected override void Started()
    {
        var material = Get<Image>()!.Material;
        Tweens.Sequence(this)
            .Append(material.TweenFloat("_ShineLocation", 1, duration).From(0).Ease(Ease.InQuad))
            .Join(material.TweenFloat("_ShineWidth", 0.2f, duration / 2).From(0.05f).Ease(Ease.Linear))
            .Insert(duration / 1.25, material.TweenFloat("_ShineWidth", 0.05f, duration / 2).Ease(Ease.Linear))
            .Wait(interval)
            .Loops(-1);
    }
}

/// <summary>A page as wide as the interface.</summary>
public sealed partial class StretchedHorizontalScrollItem : Component
{
    private float width;

    protected override void Frame()
    {
        if (!ST.UIManager.Alive() || Maths.NearlyEqual(ST.UIManager.GetSize().X, width))
            return;
        width = ST.UIManager.GetSize().X;
        ((RectTransform)Transform).Width = width;
    }
}

/// <summary>Holds the scroll view of a row of such pages.</summary>
public sealed partial class StretchedHorizontalRectGroup : Component
{
    public ScrollView? scrollRect;
}

/// <summary>Scrolls the list of a drop-down to the chosen option when it opens.</summary>
public sealed partial class DropdownScrollFix : Component, IClickHandler
{
    void IClickHandler.Clicked(PointerEvent e) => this.CallAfter(ShowChosen, 0.05f);

    private void ShowChosen()
    {
        if (Get<DropDown>() is not { Options.Count: > 1 } choice || Object.Find("Dropdown List")?.GetInChildren<ScrollView>() is not { } list)
            return;
        list.VerticalPosition = Math.Clamp(1 - choice.Value / (choice.Options.Count - 1f), 0, 1);
    }
}

/// <summary>Lets authored events write a text.</summary>
public sealed partial class TextTargetReceiver : Component
{
    public Label? label;
    public WorldLabel? worldLabel;

    public void SetText(string val)
    {
        if (label is not null)
            label.Text = val;
        else
            worldLabel?.Text = val;
    }
}
