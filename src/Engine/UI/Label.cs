using System.Numerics;

namespace Engine;

/// <summary>A text in a rectangle. Its style in the theme sets the size, font, color and outline; properties set here override it.</summary>
public sealed class Label : Graphic
{
    private readonly TextLayout layout = new();
    private readonly TextLayout measure = new();
    [Authored] private string text = "";
    [Authored] private string style = "Body";
    [Authored] private bool hasColor;
    [Authored] private float fade = 1;
    [Authored] private float fontSize;
    [Authored] private float letterSpacing = float.NaN;
    private TextStyle? theme;
    private bool arranged;
    private Vector2 arrangedFor;
    private TextSettings arrangedWith, measuredWith;
    private Vector2 measured;
    private float measuredFor = -1;

    /// <summary>The text, including tags. Setting the same text again costs nothing.</summary>
    public string Text
    {
        get => text;
        set
        {
            value ??= "";
            if (text == value)
                return;
            text = value;
            Changed();
        }
    }

    /// <summary>
    /// Key of a text in a string table: "rewards" for the table Generic, "Buildings/mine_name" for any other.
    /// The label is updated when the language changes.
    /// </summary>
    public string TextKey
    {
        get;
        set
        {
            field = value;
            if (Object is { IsLive: true })
                FollowLanguage();
        }
    } = "";

    /// <summary>Name of a text style in the theme.</summary>
    public string Style
    {
        get => style;
        set
        {
            style = value;
            theme = null;
            Changed();
        }
    }

    public override Color Color
    {
        get => hasColor ? color : Theme.Color.WithAlpha(Theme.Color.A * fade);
        set
        {
            color = value;
            hasColor = true;
        }
    }

    /// <summary>Changing the opacity keeps the colors of the style.</summary>
    [NotAuthored]
    public override float Alpha
    {
        get => hasColor ? color.A : fade;
        set
        {
            if (hasColor)
                color = color.WithAlpha(value);
            else
                fade = value;
        }
    }

    /// <summary>
    /// Name of a shade in the theme that colors the letters from top to bottom, or empty for the style's colors. <see cref="Color"/> tints it.
    /// </summary>
    public string Gradient { get; set; } = "";

    /// <summary>Font size in units. By default, the style sets it.</summary>
    public float FontSize
    {
        get => fontSize > 0 ? fontSize : Theme.Size;
        set
        {
            if (fontSize == value)
                return;
            fontSize = value;
            Changed();
        }
    }

    /// <summary>Factor for font sizes set by tags. If the text shrinks, they shrink with it.</summary>
    public float TagScale { get; set; } = 1;

    /// <summary>Minimum font size when shrinking the text to fit its rectangle, or 0 to never shrink it.</summary>
    public float ShrinkTo { get; set; }

    public TextAlign Align { get; set; }

    /// <summary>Whether lines break at the right edge of the rectangle.</summary>
    public bool Wrap { get; set; } = true;

    public TextOverflow Overflow { get; set; }

    public float LetterSpacing
    {
        get => float.IsNaN(letterSpacing) ? Theme.LetterSpacing : letterSpacing;
        set
        {
            if (letterSpacing == value)
                return;
            letterSpacing = value;
            Changed();
        }
    }

    /// <summary>Whether tags are applied. If not, they are shown as text.</summary>
    public bool RichText { get; set; } = true;

    /// <summary>Moves the drawn text sideways by this number of units. The rectangle stays in place.</summary>
    [NotAuthored]
    public float Shift { get; set; }

    /// <summary>Number of characters shown, from the start, or -1 for all.</summary>
    [NotAuthored]
    public int VisibleCharacters { get; set; } = -1;

    /// <summary>Number of characters, including spaces and inline icons but not tags.</summary>
    public int CharacterCount => Arranged().Glyphs.Count;

    public int LineCount => Arranged().LineCount;

    public float PreferredWidth => MeasureFor(float.PositiveInfinity).X;

    public float PreferredHeight => HeightFor(Rect.Width);

    /// <summary>Approximate size of the text in units. Costs nothing if <see cref="PreferredWidth"/> was the last size that was read.</summary>
    public Vector2 RoughSize
    {
        get
        {
            var (line, width) = (MeasureFor(float.PositiveInfinity), MathF.Max(Rect.Width, 1));
            return new(MathF.Min(line.X, width), line.Y * MathF.Max(MathF.Ceiling(line.X / width), 1));
        }
    }

    /// <summary>The label's text style in the theme.</summary>
    public TextStyle Theme => theme ??= Engine.Theme.Current.Text(style);

    /// <summary>Returns the height of the text at a given width.</summary>
    public float HeightFor(float width) => MeasureFor(Wrap ? width : float.PositiveInfinity).Y;

    /// <summary>Colors at the top and the bottom of the letters, before opacity is applied.</summary>
    internal (Color Head, Color Foot) LetterColors
    {
        get
        {
            var own = Color;
            if (Gradient.Length == 0)
                return (own, Theme.Foot.A > 0 && !hasColor ? Theme.Foot : own);
            var (top, bottom) = Engine.Theme.Current.Shade(Gradient);
            return hasColor ? (top * own, bottom * own) : (top, bottom);
        }
    }

    /// <summary>Returns the positioned characters, relative to the upper left corner of the rectangle.</summary>
    public TextLayout Arranged()
    {
        var size = Rect.Size;
        var settings = Settings(FontSize);
        if (arranged && arrangedFor == size && arrangedWith == settings)
            return layout;
        arranged = true;
        arrangedFor = size;
        arrangedWith = settings;
        if (ShrinkTo > 0 && ShrinkTo < settings.Size)
            settings = Shrunk(settings, size);
        layout.Arrange(text, settings, size);
        return layout;
    }

    protected override void Activated()
    {
        UiLayout.Invalidate(Rect);
        FollowLanguage();
    }

    /// <summary>Updates the text now and when the language changes.</summary>
    private void FollowLanguage()
    {
        if (TextKey.Length > 0)
            StringTables.LanguageChanged.While(this, UpdateText);
        UpdateText();
    }

    private void UpdateText()
    {
        if (TextKey.Length == 0)
            return;
        int slash = TextKey.IndexOf('/');
        Text = StringTables.Get(slash < 0 ? "Generic" : TextKey[..slash], TextKey[(slash + 1)..]);
    }

    protected override void Authored() => Changed();

    private TextSettings Shrunk(TextSettings full, Vector2 box)
    {
        float low = ShrinkTo, high = full.Size;
        if (Fits(high))
            return full;
        while (high - low > 0.5f)
        {
            float middle = (low + high) / 2;
            if (Fits(middle))
                low = middle;
            else
                high = middle;
        }
        return At(low);

        bool Fits(float size)
        {
            measuredFor = -1;
            measure.Arrange(text, At(size) with { Overflow = TextOverflow.Visible }, new(box.X, float.PositiveInfinity));
            return measure.Size.X <= box.X + 0.01f && measure.Size.Y <= box.Y + 0.01f;
        }

        TextSettings At(float size) => full with { Size = size, TagScale = full.TagScale * size / full.Size };
    }

    private Vector2 MeasureFor(float width)
    {
        var settings = Settings(FontSize) with { Overflow = TextOverflow.Visible };
        if (measuredFor == width && measuredWith == settings)
            return measured;
        measuredFor = width;
        measuredWith = settings;
        measure.Arrange(text, settings, new(width, float.PositiveInfinity));
        return measured = measure.Size;
    }

    private TextSettings Settings(float size) => new(size, Theme.Font)
    {
        LetterSpacing = LetterSpacing,
        LineSpacing = Theme.LineSpacing,
        Wrap = Wrap,
        Overflow = Overflow,
        Align = Align,
        RichText = RichText,
        TagScale = TagScale,
    };

    private void Changed()
    {
        arranged = false;
        measuredFor = -1;
        if (Object is { IsLive: true })
            UiLayout.Invalidate(Rect);
    }
}
