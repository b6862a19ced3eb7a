using System.Numerics;

namespace Game;

/// <summary>Makes a rectangle as high as others together, and a margin.</summary>
public sealed partial class RectSizeSetter : Component
{
    private const float Margin = 225;
    public RectTransform[] rects = [];
    public RectTransform rect = null!;
    private float last;

    protected override void Frame()
    {
        float total = 0;
        foreach (var part in rects)
            total += part.Height;
        if (total == last)
            return;
        last = total;
        rect.Height = total + Margin;
    }
}

/// <summary>Gives a label the height that its text needs.</summary>
public sealed partial class TMPHeightFitter : Component
{
    public Label? tmp;

    protected override void Created() => tmp ??= Get<Label>();

    protected override void Frame()
    {
        if (tmp is not null && MathF.Abs(tmp.PreferredHeight - tmp.Rect.Height) > 0.01f)
            tmp.Rect.Height = tmp.PreferredHeight;
    }
}

/// <summary>Has the size of its object's content found anew whenever it is shown.</summary>
public sealed partial class ContentSizeFitterUpdater : Component
{
    protected override void Activated()
    {
        if (Get<SizeFitter>() is not { } fitter)
            return;
        fitter.Enabled = false;
        fitter.Enabled = true;
    }
}

/// <summary>Keeps its object on top, free of any parent.</summary>
public sealed partial class LastSiblingSetter : Component
{
    protected override void Frame()
    {
        Transform.SetParent(null);
        Transform.SetAsLastSibling();
    }
}

/// <summary>Follows another object.</summary>
public sealed partial class AttachToTransform : Component
{
    [NotAuthored] public Transform? attachTo;
    [NotAuthored] public Vector3 offset;

    protected override void Frame()
    {
        if (attachTo.Alive())
            Transform.Position = attachTo.Position + offset;
    }
}

/// <summary>Lets a repeating picture run.</summary>
public sealed partial class ImageScroller : Component
{
    /// <summary>Pictures a second.</summary>
    public Vector2 scrollSpeed;
    private Image image = null!;

    protected override void Started() => image = Get<Image>()!;

    protected override void Frame() => image.Part += new Vector4(scrollSpeed * Time.Step, 0, 0);
}

/// <summary>A line of a list of stats; the screen that makes it fills it.</summary>
public sealed partial class StatLineController : Component
{
    public Label mainLine = null!;
    public Label? rollLine;
    public Button? button;

    /// <summary>Paper behind dark writing.</summary>
    public Image? strip;
}

/// <summary>A row of the options; its window fills it.</summary>
public sealed partial class CustomSettingsOptionReferences : Component
{
    public Image icon = null!;
    public Label title = null!;

    /// <summary>0 = off, 1 = on.</summary>
    public Slider toggle = null!;
    public TouchEvents? eventTrigger;
}

/// <summary>Marks the panel of the world tab.</summary>
public sealed partial class WorldTab : Component;
