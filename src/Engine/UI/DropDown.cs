namespace Engine;

[Authored]
public sealed class DropDownOption
{
    public string Text = "";
    public Sprite? Picture;

    public DropDownOption() { }

    public DropDownOption(string text, Sprite? picture = null) => (Text, Picture) = (text, picture);

    public static DropDownOption Parse(string text) => new(text);
}

/// <summary>Shows the selected option. A click opens the list of all options.</summary>
public sealed class DropDown : Control, IClickHandler
{
    private const float RowHeight = 84;
    private const int MaxRows = 7;
    [Authored] private List<DropDownOption> options = [];
    [Authored] private int value;
    private SceneObject? list;

    public Label? Caption { get; set; }

    public Image? Picture { get; set; }

    /// <summary>Raised when the selection has changed, unless it was set with <see cref="SetSilently"/>.</summary>
    public Signal<int> Changed { get; set; } = new();

    /// <summary>The options to choose from. To change them, replace the whole list.</summary>
    public List<DropDownOption> Options
    {
        get => options;
        set
        {
            options = value;
            Close();
            this.value = Math.Clamp(this.value, 0, Math.Max(0, options.Count - 1));
            ShowState();
        }
    }

    public int Value
    {
        get => value;
        set => Set(value, silent: false);
    }

    public bool IsOpen => list.Alive();

    public void SetSilently(int newValue) => Set(newValue, silent: true);

    bool IClickHandler.IsToggle => true;

    void IClickHandler.Clicked(PointerEvent e)
    {
        if (!Reacts)
            return;
        if (IsOpen)
            Close();
        else
            Open();
    }

    public void Open()
    {
        if (IsOpen || options.Count == 0)
            return;
        float height = Math.Min(options.Count, MaxRows) * RowHeight + 24;
        list = SceneObject.Create("Dropdown List", Transform, typeof(RectTransform));
        list.Layer = Object.Layer;
        list.Add<DrawOnTop>();
        list.Add<Image>().Panel = "DropDownList";
        var frame = (RectTransform)list.Transform;
        // Open the list above the control if there isn't enough space below it.
        bool below = Rect.ScreenArea.Y > height * (Rect.Canvas?.PixelFactor ?? 1);
        frame.AnchorMin = new(0, below ? 0 : 1);
        frame.AnchorMax = new(1, below ? 0 : 1);
        frame.Pivot = new(0.5f, below ? 1 : 0);
        frame.ExtraSize = new(0, height);
        frame.AnchoredPosition = new(0, below ? -6 : 6);

        var view = Make("Viewport", frame, Anchor.Fill);
        view.Insets = new(12);
        view.Object.Add<Mask>();
        view.Object.Add<TouchArea>();
        var content = Make("Content", view, Anchor.StretchTop);
        content.ExtraSize = new(0, options.Count * RowHeight);
        for (int i = 0; i < options.Count; i++)
            MakeRow(content, i);
        var scroll = view.Object.Add<ScrollView>();
        scroll.Content = content;
        scroll.VerticalPosition = 1;
        scroll.ShowItem((RectTransform)content.Child(Math.Clamp(value, 0, options.Count - 1)));
    }

    public void Close()
    {
        if (list.Alive())
            list!.DestroyNow();
        list = null;
    }

    protected override void Authored() => ShowState();

    protected override void Activated() => ShowState();

    protected override void Deactivated()
    {
        base.Deactivated();
        Close();
    }

    protected override void Frame()
    {
        if (IsOpen && Pointer.WasPressed && !((RectTransform)list!.Transform).ContainsScreenPoint(Pointer.Position)
            && !Rect.ContainsScreenPoint(Pointer.Position))
            Close();
    }

    protected override void ShowState()
    {
        var option = value >= 0 && value < options.Count ? options[value] : null;
        if (Caption is not null)
            Caption.Text = option?.Text ?? "";
        if (Picture is null)
            return;
        Picture.Sprite = option?.Picture;
        Picture.Enabled = option?.Picture is not null;
    }

    private static RectTransform Make(string name, RectTransform parent, Anchor anchor)
    {
        var created = (RectTransform)SceneObject.Create(name, parent, typeof(RectTransform)).Transform;
        created.Object.Layer = parent.Object.Layer;
        created.Anchor = anchor;
        return created;
    }

    private void MakeRow(RectTransform content, int index)
    {
        var option = options[index];
        var row = Make("Item " + index, content, Anchor.StretchTop);
        row.ExtraSize = new(0, RowHeight - 6);
        row.AnchoredPosition = new(0, -index * RowHeight);
        row.Object.Add<Image>().Panel = index == value ? "DropDownChosen" : "DropDownItem";
        float left = 24;
        if (option.Picture is not null)
        {
            var picture = Make("Picture", row, Anchor.Left);
            picture.ExtraSize = new(52);
            picture.AnchoredPosition = new(18, 0);
            var image = picture.Object.Add<Image>();
            image.Sprite = option.Picture;
            image.TakesTouches = false;
            left = 84;
        }
        var text = Make("Text", row, Anchor.Fill);
        text.Insets = new(left, 4, 16, 4);
        var label = text.Object.Add<Label>();
        label.Style = "DropDown";
        label.Align = TextAlign.Left;
        label.Wrap = false;
        label.ShrinkTo = 20;
        label.Text = option.Text;
        row.Object.Add<Button>().Click.Add(() =>
        {
            Close();
            Value = index;
        });
    }

    private void Set(int newValue, bool silent)
    {
        if (options.Count > 0)
            newValue = Math.Clamp(newValue, 0, options.Count - 1);
        if (newValue == value)
            return;
        value = newValue;
        ShowState();
        if (!silent && Object is { IsLive: true })
            Changed.Raise(this, value);
    }
}
