namespace Engine;

/// <summary>A line to type into. While it has the focus the keyboard is its own.</summary>
public sealed class TextInput : Control, IClickHandler
{
    private const double RepeatDelay = 0.4, RepeatStep = 0.04;
    [Authored] private string text = "";
    private double repeatAt;
    private long focusedAt;

    /// <summary>Characters before the cursor.</summary>
    private int caret;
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
        focusedAt = Time.Frame;
        caret = text.Length;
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
        int at = Math.Min(caret, text.Length);
        foreach (char character in characters)
        {
            char c = Filter?.Invoke(typed, character) ?? character;
            // Letters of two characters come whole or not at all.
            int length = char.IsHighSurrogate(c) ? 2 : 1;
            if (char.IsLowSurrogate(c) && (at == 0 || !char.IsHighSurrogate(typed[at - 1])))
                continue;
            if (c != '\0' && !char.IsControl(c) && (CharacterLimit <= 0 || typed.Length + length <= CharacterLimit))
                typed = typed.Insert(at++, c.ToString());
        }
        Text = typed;
        caret = Math.Min(at, text.Length);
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
        Edit();
        ShowState();
        if (Keys.FieldWasPressed(Key.Enter))
        {
            Submitted.Raise(this, text);
            Unfocus();
        }
        // Not with the same press that led here.
        else if (Keys.FieldWasPressed(Key.Tab) && focusedAt != Time.Frame)
            Next()?.Focus();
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
        bool isAtEnd = caret >= text.Length;
        // Within a word it stays: a gap that comes and goes cannot be read.
        if (HasFocus)
            shown = isAtEnd ? shown + (Time.RealNow % 1 < 0.5 ? "|" : " ") : shown.Insert(caret, "|");
        Display.Text = shown;
        if (!HasFocus)
            return;
        // What is being typed stays in sight.
        bool tooLong = !Display.Wrap && Display.PreferredWidth > Display.Rect.Width && caret * 2 > text.Length;
        if (tooLong != endIsShown)
            (endIsShown, Display.Align, restingAlign) = (tooLong, tooLong ? TextAlign.Right : restingAlign, tooLong ? Display.Align : restingAlign);
    }

    internal static void Reset() => Focused = null;

    private void Edit()
    {
        int before = Step(-1), behind = Step(1);
        if (Repeats(Key.Backspace))
            Cut(before, caret);
        else if (Repeats(Key.Delete))
            Cut(caret, behind);
        else if (Repeats(Key.Left))
            caret = before;
        else if (Repeats(Key.Right))
            caret = behind;
        else if (Keys.FieldWasPressed(Key.Home))
            caret = 0;
        else if (Keys.FieldWasPressed(Key.End))
            caret = text.Length;

        void Cut(int from, int to)
        {
            Text = text.Remove(from, to - from);
            caret = Math.Min(from, text.Length);
        }
    }

    /// <summary>Where the caret stands after one letter more or less; some have two characters.</summary>
    private int Step(int way)
    {
        int next = Math.Clamp(caret + way, 0, text.Length);
        return next > 0 && next < text.Length && char.IsLowSurrogate(text[next]) ? next + way : next;
    }

    /// <summary>The next field of the same window.</summary>
    private TextInput? Next()
    {
        var fields = Scene.FindAll<TextInput>().FindAll(static field => field.Reacts && field.Rect.IsReachable);
        return fields.Count < 2 ? null : fields[(fields.IndexOf(this) + 1) % fields.Count];
    }

    private bool Repeats(Key key)
    {
        if (!Keys.FieldIsHeld(key) && !Keys.FieldWasPressed(key))
            return false;
        if (Keys.FieldWasPressed(key))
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
        caret = text.Length;
        ShowState();
        if (!silent && Object is { IsLive: true })
            Changed.Raise(this, text);
    }
}
