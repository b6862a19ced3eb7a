using System.Numerics;

namespace Engine;

/// <summary>A line to type into. While it has the focus the keyboard is its own.</summary>
public sealed class TextInput : Control, IClickHandler, IDragHandler
{
    private const double RepeatDelay = 0.4, RepeatStep = 0.04, DoubleClick = 0.4;
    private const float CursorWidth = 4, SelectionAlpha = 0.45f;
    [Authored] private string text = "";
    private double repeatAt;
    private long focusedAt;

    /// <summary>Characters before the cursor, and before the other end of what is selected.</summary>
    private int caret, anchor;

    /// <summary>Where the mouse went down, until it has left that place.</summary>
    private int? pressedAt;
    private double pressedWhen;

    /// <summary>The field that gets the keys.</summary>
    public static TextInput? Focused { get; private set; }

    public Label? Display { get; set; }

    /// <summary>Shown while there is no text.</summary>
    public Label? Placeholder { get; set; }

    /// <summary>Lies behind what is selected; else it is the cursor.</summary>
    public Image? Selection { get; set; }

    /// <summary>0 = no limit.</summary>
    public int CharacterLimit { get; set; }

    /// <summary>Shows dots instead of the text, and gives none of it away.</summary>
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

    public void Focus() => Focus(text.Length);

    private void Focus(int at)
    {
        if (HasFocus || !Reacts)
            return;
        Focused?.Unfocus();
        Focused = this;
        focusedAt = Time.Frame;
        caret = anchor = at;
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

    /// <summary>Adds characters as if they were typed, through filter and limit, in place of what is selected.</summary>
    public void Type(string characters)
    {
        var (from, to) = Selected;
        string typed = text.Remove(from, to - from);
        int at = from;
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
        if (at == from)
            return;
        Text = typed;
        caret = anchor = Math.Min(at, text.Length);
    }

    /// <summary>The mouse selects; a finger moves the list behind, unless it only taps.</summary>
    bool ITouchHandler.Wants(TouchKind kind) => kind is not TouchKind.Drag || Pointer.IsMouse && Reacts;

    protected override void OnPressed(PointerEvent e)
    {
        if (Pointer.IsMouse)
            Point(e.PressPosition);
    }

    void IClickHandler.Clicked(PointerEvent e)
    {
        if (!Pointer.IsMouse)
            Point(e.PressPosition);
    }

    void IDragHandler.DragBegan(PointerEvent e) { }

    void IDragHandler.Dragged(PointerEvent e) { }

    void IDragHandler.DragEnded(PointerEvent e) { }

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
        if (IsPressed && Pointer.IsMouse && CaretAt(Pointer.Position) is var under && under != pressedAt)
            (caret, pressedAt) = (under, null);
        foreach (char c in Pointer.Typed)
            Obey(c);
        if (Pointer.Typed.Count > 0)
            Type(string.Concat(Pointer.Typed));
        Edit();
        ShowState();
        if (Keys.FieldWasPressed(Key.Enter) && !Keys.IsWith(Key.Alt))
        {
            Submitted.Raise(this, text);
            Unfocus();
        }
        // Not with the same press that led here.
        else if (Keys.FieldWasPressed(Key.Tab) && focusedAt != Time.Frame)
            Next()?.Focus();
        else if (Keys.FieldWasPressed(Key.Escape) || Pointer.WasPressed && !Rect.ContainsScreenPoint(Pointer.PressPosition))
            Unfocus();
    }

    protected override void ShowState()
    {
        if (Placeholder is not null)
            Placeholder.Enabled = text.Length == 0 && !HasFocus;
        if (Display is null)
            return;
        Display.RichText = false;
        Display.Text = Secret ? new string('•', text.Length) : text;
        Selection?.Enabled = HasFocus && (caret != anchor || Time.RealNow % 1 < 0.5);
        if (!HasFocus)
        {
            Display.Shift = 0;
            return;
        }
        // What is being typed stays in sight.
        var layout = Display.Arranged();
        float cursor = layout.CursorAt(caret), other = layout.CursorAt(anchor), room = Display.Rect.Width - CursorWidth;
        Display.Shift = Math.Clamp(
            Display.Shift, Math.Max(-cursor, Math.Min(0, room - layout.CursorAt(text.Length))), Math.Min(0, room - cursor));
        if (Selection is null)
            return;
        Selection.Alpha = caret == anchor ? 1 : SelectionAlpha;
        Selection.Rect.AnchoredPosition = new(Math.Min(cursor, other) + Display.Shift, 0);
        Selection.Rect.Width = caret == anchor ? CursorWidth : Math.Abs(cursor - other);
    }

    internal static void Reset() => Focused = null;

    private (int From, int To) Selected => (Math.Min(caret, anchor), Math.Max(caret, anchor));

    /// <summary>A press of the mouse, or a finger's tap. The second one takes the whole word.</summary>
    private void Point(Vector2 point)
    {
        if (!Reacts)
            return;
        int at = CaretAt(point);
        bool isSecond = at == pressedAt && Time.RealNow - pressedWhen < DoubleClick;
        (pressedAt, pressedWhen) = (at, Time.RealNow);
        Focus(at);
        GoTo(Math.Min(at, text.Length));
        if (!isSecond)
            return;
        while (anchor > 0 && !IsGap(text[anchor - 1]))
            anchor--;
        while (caret < text.Length && !IsGap(text[caret]))
            caret++;
    }

    /// <summary>Where the cursor comes to stand for a point of the screen.</summary>
    private int CaretAt(Vector2 point)
    {
        if (Display is null)
            return text.Length;
        // With the mouse beyond its ends a long text runs along, letter by letter.
        float width = Display.Rect.Width, beyond = Rect.ContainsScreenPoint(point) ? 0 : Display.FontSize / 2;
        float x = Math.Clamp(Display.Rect.FromScreen(point).X - Display.Rect.Area.X, -beyond, width + beyond);
        return Display.Arranged().CharactersBefore(x - Display.Shift);
    }

    /// <summary>Shift takes along what lies between.</summary>
    private void GoTo(int at)
    {
        caret = at;
        if (!IsWith(Key.Shift))
            anchor = at;
    }

    /// <summary>Control and a letter.</summary>
    private void Obey(char sign)
    {
        var (from, to) = Selected;
        switch (sign + '@')
        {
            case 'A':
                (anchor, caret) = (0, text.Length);
                break;
            case 'C' or 'X' when from < to && !Secret:
                Device.Clipboard = text[from..to];
                if (sign + '@' == 'X')
                    Cut(from, to);
                break;
            case 'V':
                Type(Device.Clipboard);
                break;
        }
    }

    private void Edit()
    {
        var (from, to) = Selected;
        bool isSelected = from < to, leaves = isSelected && !IsWith(Key.Shift) && !IsWith(Key.Control);
        if (Repeats(Key.Backspace))
            Cut(isSelected ? from : Step(-1), to);
        else if (Repeats(Key.Delete))
            Cut(from, isSelected ? to : Step(1));
        else if (Repeats(Key.Left))
            GoTo(leaves ? from : Step(-1));
        else if (Repeats(Key.Right))
            GoTo(leaves ? to : Step(1));
        else if (Keys.FieldWasPressed(Key.Home))
            GoTo(0);
        else if (Keys.FieldWasPressed(Key.End))
            GoTo(text.Length);
    }

    private void Cut(int from, int to)
    {
        Text = text.Remove(from, to - from);
        caret = anchor = Math.Min(from, text.Length);
    }

    /// <summary>Where the caret stands after one letter more or less, of which some have two characters, or with Control at a word's beginning.</summary>
    private int Step(int way)
    {
        bool byWords = IsWith(Key.Control);
        int next = caret + way;
        while (next > 0 && next < text.Length && (byWords ? IsGap(text[next]) || !IsGap(text[next - 1]) : char.IsLowSurrogate(text[next])))
            next += way;
        return Math.Clamp(next, 0, text.Length);
    }

    /// <summary>In a slow frame it may be up again already.</summary>
    private static bool IsWith(Key key) => Keys.FieldIsHeld(key) || Keys.FieldWasPressed(key);

    private static bool IsGap(char c) => char.IsWhiteSpace(c) || char.IsPunctuation(c);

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
        caret = anchor = text.Length;
        ShowState();
        if (!silent && Object is { IsLive: true })
            Changed.Raise(this, text);
    }
}
