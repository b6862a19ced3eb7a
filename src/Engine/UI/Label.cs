using System.Numerics;

namespace Engine;

/// <summary>A text in a rectangle. The style names size, font, colour and outline in the theme; fields set here go before it.</summary>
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
    private int themeVersion;
    private bool arranged;
    private Vector2 arrangedFor;
    private TextSettings arrangedWith, measuredWith;
    private Vector2 measured;
    private float measuredFor = -1;

    /// <summary>As it was set, tags included. Setting an equal text costs nothing.</summary>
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

    /// <summary>Takes the text from a string table and follows the language: "rewards" from the table Generic, "Buildings/mine_name" from another.</summary>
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

    /// <summary>A text style of the theme.</summary>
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
        set => (color, hasColor) = (value, true);
    }

    /// <summary>Fading leaves the style's colours in force.</summary>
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

    /// <summary>A shade of the theme for the letters' heads and feet; the style's colours without one. The colour tints it.</summary>
    public string Gradient { get; set; } = "";

    /// <summary>Height of the letters in units; the style's until it is set.</summary>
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

    /// <summary>How much larger than they say the sizes are shown that tags name. They shrink with the text.</summary>
    public float TagScale { get; set; } = 1;

    /// <summary>Smallest size to which the text shrinks to fit its rectangle; 0 = it keeps its size.</summary>
    public float ShrinkTo { get; set; }

    public TextAlign Align { get; set; }

    /// <summary>Breaks lines at the rectangle's right edge.</summary>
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

    /// <summary>Off: tags are shown as they stand.</summary>
    public bool RichText { get; set; } = true;

    /// <summary>Moves the drawn text sideways, without touching the rectangle.</summary>
    [NotAuthored]
    public float Shift { get; set; }

    /// <summary>How many signs are shown, from the start; −1 = all.</summary>
    [NotAuthored]
    public int VisibleCharacters { get; set; } = -1;

    /// <summary>Signs of the whole text: letters, blanks and pictures, no tags.</summary>
    public int CharacterCount => Arranged().Glyphs.Count;

    public int LineCount => Arranged().LineCount;

    public float PreferredWidth => MeasureFor(float.PositiveInfinity).X;

    public float PreferredHeight => HeightFor(Rect.Width);

    /// <summary>Roughly the room that the text takes, at no cost for who has asked for its width before.</summary>
    public Vector2 RoughSize
    {
        get
        {
            var (line, room) = (MeasureFor(float.PositiveInfinity), MathF.Max(Rect.Width, 1));
            return new(MathF.Min(line.X, room), line.Y * MathF.Max(MathF.Ceiling(line.X / room), 1));
        }
    }

    /// <summary>The style in the theme behind this label.</summary>
    public TextStyle Theme
    {
        get
        {
            if (theme is null || themeVersion != Engine.Theme.Version)
                (theme, themeVersion) = (Engine.Theme.Current.Text(style), Engine.Theme.Version);
            return theme;
        }
    }

    /// <summary>The height that the text takes at a width.</summary>
    public float HeightFor(float width) => MeasureFor(Wrap ? width : float.PositiveInfinity).Y;

    /// <summary>Colours of the letters' heads and feet, before opacity.</summary>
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

    /// <summary>The placed signs, seen from the rectangle's upper left corner.</summary>
    public TextLayout Arranged()
    {
        var size = Rect.Size;
        var settings = Settings(FontSize);
        if (arranged && arrangedFor == size && arrangedWith == settings)
            return layout;
        (arranged, arrangedFor, arrangedWith) = (true, size, settings);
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

    protected override void Deactivated() => StringTables.LanguageChanged -= LookUp;

    /// <summary>Never twice: what becomes active before this label may have given it its key already.</summary>
    private void FollowLanguage()
    {
        StringTables.LanguageChanged -= LookUp;
        if (IsActiveAndEnabled && TextKey.Length > 0)
            StringTables.LanguageChanged += LookUp;
        LookUp();
    }

    private void LookUp()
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
        (measuredFor, measuredWith) = (width, settings);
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
