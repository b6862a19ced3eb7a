namespace Engine;

/// <summary>A line to type into. While it has the focus the keyboard is its own.</summary>
public sealed class TextInput : Control, IClickHandler
{
    private const double RepeatDelay = 0.4, RepeatStep = 0.04;
    [Authored] private string text = "";
    private double repeatAt;
    private bool endIsShown;
    private TextAlign restingAlign;

    /// <summary>The field that gets the keys.</summary>
    public static TextInput? Focused { get; private set; }

    /// <summary>Reads and writes the device's clipboard; set by whoever owns the device.</summary>
    public static Func<string?>? Clipboard { get; set; }

    public Label? Display { get; set; }

    /// <summary>Shown while there is no text.</summary>
    public Label? Placeholder { get; set; }

    /// <summary>0 = no limit.</summary>
    public int CharacterLimit { get; set; }

    /// <summary>Shows dots instead of the text.</summary>
    public bool Secret { get; set; }

    /// <summary>May change or refuse (by '\0') a typed character; gets the text so far.</summary>
    public Func<string, char, char>? Filter { get; set; }

    public Signal<string> Changed { get; set; } = new();

    /// <summary>Enter was pressed.</summary>
    public Signal<string> Submitted { get; set; } = new();

    public Signal FocusGained { get; set; } = new();

    /// <summary>The focus went, by Enter, Escape or a press elsewhere.</summary>
    public Signal<string> FocusLost { get; set; } = new();

    public bool HasFocus => ReferenceEquals(Focused, this);

    public string Text
    {
        get => text;
        set => Set(value ?? "", silent: false);
    }

    public void SetSilently(string value) => Set(value, silent: true);

    public void Focus()
    {
        if (HasFocus || !Reacts)
            return;
        Focused?.Unfocus();
        Focused = this;
        ShowState();
        FocusGained.Raise(this);
    }

    public void Unfocus()
    {
        if (!HasFocus)
            return;
        Focused = null;
        ShowState();
        FocusLost.Raise(this, text);
    }

    /// <summary>Adds characters as if they were typed, through filter and limit.</summary>
    public void Type(string characters)
    {
        string typed = text;
        foreach (char character in characters)
        {
            char c = Filter?.Invoke(typed, character) ?? character;
            // Letters of two characters come whole or not at all.
            int length = char.IsHighSurrogate(c) ? 2 : 1;
            if (char.IsLowSurrogate(c) && (typed.Length == 0 || !char.IsHighSurrogate(typed[^1])))
                continue;
            if (c != '\0' && !char.IsControl(c) && (CharacterLimit <= 0 || typed.Length + length <= CharacterLimit))
                typed += c;
        }
        Text = typed;
    }

    void IClickHandler.Clicked(PointerEvent e) => Focus();

    protected override void Authored() => ShowState();

    protected override void Activated() => ShowState();

    protected override void Deactivated()
    {
        base.Deactivated();
        Unfocus();
    }

    protected override void Frame()
    {
        if (!HasFocus)
            return;
        if (Pointer.Typed.Count > 0)
            Type(string.Concat(Pointer.Typed));
        if (Keys.FieldIsHeld(Key.Control) && Keys.FieldWasPressed(Key.V) && Clipboard?.Invoke() is { } pasted)
            Type(pasted);
        if (Erases())
            Text = text[..^(text.Length > 1 && char.IsLowSurrogate(text[^1]) ? 2 : 1)];
        ShowState();
        if (Keys.FieldWasPressed(Key.Enter))
        {
            Submitted.Raise(this, text);
            Unfocus();
        }
        else if (Keys.FieldWasPressed(Key.Escape) || Pointer.WasPressed && !Rect.ContainsScreenPoint(Pointer.Position))
            Unfocus();
    }

    protected override void ShowState()
    {
        if (Placeholder is not null)
            Placeholder.Enabled = text.Length == 0 && !HasFocus;
        if (Display is null)
            return;
        Display.RichText = false;
        string shown = Secret ? new string('•', text.Length) : text;
        bool caret = HasFocus && Time.RealNow % 1 < 0.5;
        if (HasFocus)
            shown += caret ? "|" : " ";
        Display.Text = shown;
        if (!HasFocus)
            return;
        // What is being typed stays in sight.
        bool tooLong = !Display.Wrap && Display.PreferredWidth > Display.Rect.Width;
        if (tooLong != endIsShown)
            (endIsShown, Display.Align, restingAlign) = (tooLong, tooLong ? TextAlign.Right : restingAlign, tooLong ? Display.Align : restingAlign);
    }

    internal static void Reset() => Focused = null;

    private bool Erases()
    {
        if (text.Length == 0 || !Keys.FieldIsHeld(Key.Backspace) && !Keys.FieldWasPressed(Key.Backspace))
            return false;
        if (Keys.FieldWasPressed(Key.Backspace))
            repeatAt = Time.RealNow + RepeatDelay;
        else if (Time.RealNow < repeatAt)
            return false;
        else
            repeatAt = Time.RealNow + RepeatStep;
        return true;
    }

    private void Set(string value, bool silent)
    {
        if (CharacterLimit > 0 && value.Length > CharacterLimit)
            value = value[..(CharacterLimit - (char.IsHighSurrogate(value[CharacterLimit - 1]) ? 1 : 0))];
        if (text == value)
            return;
        text = value;
        ShowState();
        if (!silent && Object is { IsLive: true })
            Changed.Raise(this, text);
    }
}
