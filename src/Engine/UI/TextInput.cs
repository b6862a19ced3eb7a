using System.Numerics;

namespace Engine;

/// <summary>A single-line text field. While it has the focus, it receives all keyboard input.</summary>
public sealed class TextInput : Control, IClickHandler, IDragHandler
{
    private const double RepeatDelay = 0.4, RepeatStep = 0.04, DoubleClick = 0.4;
    private const float CursorWidth = 4, SelectionAlpha = 0.45f;
    [Authored] private string text = "";
    private double nextRepeatTime;
    private long focusFrame;

    /// <summary>Cursor position and the other end of the selection, as numbers of characters before them.</summary>
    private int caret, anchor;

    /// <summary>Cursor position at which the mouse button was pressed, or null once the mouse has moved to another character.</summary>
    private int? pressedCaret;
    private double pressTime;

    /// <summary>The field that receives keyboard input, or null if there is none.</summary>
    public static TextInput? Focused { get; private set; }

    public Label? Display { get; set; }

    /// <summary>Shown while the field is empty and doesn't have the focus.</summary>
    public Label? Placeholder { get; set; }

    /// <summary>Background of the selected text. If nothing is selected, it serves as the cursor.</summary>
    public Image? Selection { get; set; }

    /// <summary>Maximum number of characters, or 0 for no limit.</summary>
    public int CharacterLimit { get; set; }

    /// <summary>Whether the text is shown as dots and can't be copied.</summary>
    public bool Secret { get; set; }

    /// <summary>Replaces a typed character, or rejects it by returning '\0'. Arguments: the text so far and the character.</summary>
    public Func<string, char, char>? Filter { get; set; }

    public Signal<string> Changed { get; set; } = new();

    /// <summary>Raised when the player presses Enter.</summary>
    public Signal<string> Submitted { get; set; } = new();

    public Signal FocusGained { get; set; } = new();

    /// <summary>Raised when the field has lost the focus, for example because the player pressed Enter or Escape or clicked elsewhere.</summary>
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
        focusFrame = Time.Frame;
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

    /// <summary>Inserts characters as if they were typed, replacing the selection. The filter and the character limit apply.</summary>
    public void Type(string characters)
    {
        var (from, to) = Selected;
        string typed = text.Remove(from, to - from);
        int at = from;
        foreach (char character in characters)
        {
            char c = Filter?.Invoke(typed, character) ?? character;
            // Some symbols consist of two characters. Insert both or neither.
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

    /// <summary>Dragging with the mouse selects text. Dragging with a finger scrolls the list that contains the field.</summary>
    bool ITouchHandler.Wants(TouchKind kind) => kind is not TouchKind.Drag || Pointer.IsMouse && Reacts;

    protected override void OnPressed(PointerEvent e)
    {
        if (Pointer.IsMouse)
            PlaceCursor(e.PressPosition);
    }

    void IClickHandler.Clicked(PointerEvent e)
    {
        if (!Pointer.IsMouse)
            PlaceCursor(e.PressPosition);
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
        if (IsPressed && Pointer.IsMouse && CaretAt(Pointer.Position) is var under && under != pressedCaret)
        {
            caret = under;
            pressedCaret = null;
        }
        foreach (char c in Pointer.Typed)
            RunShortcut(c);
        if (Pointer.Typed.Count > 0)
            Type(string.Concat(Pointer.Typed));
        Edit();
        ShowState();
        if (Keys.FieldWasPressed(Key.Enter) && !Keys.IsWith(Key.Alt))
        {
            Submitted.Raise(this, text);
            Unfocus();
        }
        // Ignore the key press that moved the focus to this field.
        else if (Keys.FieldWasPressed(Key.Tab) && focusFrame != Time.Frame)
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
        // Scroll long texts so that the cursor stays visible.
        var layout = Display.Arranged();
        float cursor = layout.CursorAt(caret), other = layout.CursorAt(anchor), width = Display.Rect.Width - CursorWidth;
        Display.Shift = Math.Clamp(
            Display.Shift, Math.Max(-cursor, Math.Min(0, width - layout.CursorAt(text.Length))), Math.Min(0, width - cursor));
        if (Selection is null)
            return;
        Selection.Alpha = caret == anchor ? 1 : SelectionAlpha;
        Selection.Rect.AnchoredPosition = new(Math.Min(cursor, other) + Display.Shift, 0);
        Selection.Rect.Width = caret == anchor ? CursorWidth : Math.Abs(cursor - other);
    }

    private (int From, int To) Selected => (Math.Min(caret, anchor), Math.Max(caret, anchor));

    /// <summary>Places the cursor at a clicked position. A double-click selects the whole word.</summary>
    private void PlaceCursor(Vector2 point)
    {
        if (!Reacts)
            return;
        int at = CaretAt(point);
        bool isSecond = at == pressedCaret && Time.RealNow - pressTime < DoubleClick;
        pressedCaret = at;
        pressTime = Time.RealNow;
        Focus(at);
        MoveCursor(Math.Min(at, text.Length));
        if (!isSecond)
            return;
        while (anchor > 0 && !IsSeparator(text[anchor - 1]))
            anchor--;
        while (caret < text.Length && !IsSeparator(text[caret]))
            caret++;
    }

    /// <summary>Returns the cursor position for a screen position.</summary>
    private int CaretAt(Vector2 point)
    {
        if (Display is null)
            return text.Length;
        // While the mouse is outside the field, a long text scrolls letter by letter.
        float width = Display.Rect.Width, margin = Rect.ContainsScreenPoint(point) ? 0 : Display.FontSize / 2;
        float x = Math.Clamp(Display.Rect.FromScreen(point).X - Display.Rect.Area.X, -margin, width + margin);
        return Display.Arranged().CharactersBefore(x - Display.Shift);
    }

    /// <summary>Moves the cursor. If Shift is held, the text in between is selected.</summary>
    private void MoveCursor(int at)
    {
        caret = at;
        if (!IsHeld(Key.Shift))
            anchor = at;
    }

    /// <summary>Runs the shortcut for Control and a letter.</summary>
    private void RunShortcut(char character)
    {
        var (from, to) = Selected;
        switch (character + '@')
        {
            case 'A':
                anchor = 0;
                caret = text.Length;
                break;
            case 'C' or 'X' when from < to && !Secret:
                Device.Clipboard = text[from..to];
                if (character + '@' == 'X')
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
        bool isSelected = from < to, leaves = isSelected && !IsHeld(Key.Shift) && !IsHeld(Key.Control);
        if (Repeats(Key.Backspace))
            Cut(isSelected ? from : Step(-1), to);
        else if (Repeats(Key.Delete))
            Cut(from, isSelected ? to : Step(1));
        else if (Repeats(Key.Left))
            MoveCursor(leaves ? from : Step(-1));
        else if (Repeats(Key.Right))
            MoveCursor(leaves ? to : Step(1));
        else if (Keys.FieldWasPressed(Key.Home))
            MoveCursor(0);
        else if (Keys.FieldWasPressed(Key.End))
            MoveCursor(text.Length);
    }

    private void Cut(int from, int to)
    {
        Text = text.Remove(from, to - from);
        caret = anchor = Math.Min(from, text.Length);
    }

    /// <summary>
    /// Returns the cursor position after moving by one letter or, with Control, to the next start of a word. A letter can consist of two characters.
    /// </summary>
    private int Step(int direction)
    {
        bool byWords = IsHeld(Key.Control);
        int next = caret + direction;
        while (next > 0 && next < text.Length && (byWords ? IsSeparator(text[next]) || !IsSeparator(text[next - 1]) : char.IsLowSurrogate(text[next])))
            next += direction;
        return Math.Clamp(next, 0, text.Length);
    }

    /// <summary>Returns whether a key is held, or was at some time during the frame.</summary>
    private static bool IsHeld(Key key) => Keys.FieldIsHeld(key) || Keys.FieldWasPressed(key);

    private static bool IsSeparator(char c) => char.IsWhiteSpace(c) || char.IsPunctuation(c);

    /// <summary>Returns the next text field that the player can click, or null if there is no other.</summary>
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
            nextRepeatTime = Time.RealNow + RepeatDelay;
        else if (Time.RealNow < nextRepeatTime)
            return false;
        else
            nextRepeatTime = Time.RealNow + RepeatStep;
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
