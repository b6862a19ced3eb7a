using System.Numerics;

namespace Engine;

/// <summary>Something that reacts to touches while it and the groups above it allow that.</summary>
public abstract class Control : Component, IPressHandler, IReleaseHandler, ICancelHandler
{
    [Authored] private bool interactable = true;

    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            ShowState();
        }
    }

    /// <summary>For one that has only a picture: the key of its name, which is told while the mouse rests on it.</summary>
    public string Hint { get; set; } = "";

    /// <summary>Above it stands what one looks at while using it.</summary>
    public bool HintIsBelow { get; set; }

    /// <summary>Interactable, and so are all groups above.</summary>
    public bool Reacts => interactable && IsActiveAndEnabled && CanvasGroup.AllowsInteraction(Transform);

    [NotAuthored]
    public bool IsPressed { get; private set; }

    /// <summary>How far it is lit by the mouse over it, 0..1.</summary>
    [NotAuthored]
    public float Light { get; internal set; }

    public RectTransform Rect => (RectTransform)Transform;

    void IPressHandler.Pressed(PointerEvent e)
    {
        if (!Reacts)
            return;
        IsPressed = true;
        ShowState();
        OnPressed(e);
    }

    void IReleaseHandler.Released(PointerEvent e) => LetGo();

    void ICancelHandler.Cancelled(PointerEvent e) => LetGo();

    protected override void Deactivated() => LetGo();

    protected virtual void OnPressed(PointerEvent e) { }

    protected virtual void ShowState() { }

    private void LetGo()
    {
        if (!IsPressed)
            return;
        IsPressed = false;
        ShowState();
    }
}

/// <summary>A button. Its style names the pictures of its states; code may set others.</summary>
public sealed class Button : Control, IClickHandler
{
    private const string CaptionName = "Text", IconName = "Icon";
    private const double SpringSeconds = 0.22;
    [Authored] private string style = "";
    [Authored] private string text = "", textKey = "", icon = "";
    [Authored] private Sprite? normal, pressed, disabled;

    /// <summary>Reactions in their order; in a template the name of an operation.</summary>
    public Signal Click { get; set; } = new();

    /// <summary>A touch that found the button locked: a chance to say what opens it.</summary>
    public Signal Refused { get; set; } = new();

    /// <summary>For Enter: the harmless answer to what is asked.</summary>
    public bool IsYes { get; set; }

    /// <summary>For Escape: what leads out of here.</summary>
    public bool IsWayOut { get; set; }

    /// <summary>Where the state pictures are shown; the own image until it is set.</summary>
    public Image? Face { get; set; }

    /// <summary>A button style of the theme; sets the pictures of all states.</summary>
    public string Style
    {
        get => style;
        set
        {
            style = value;
            if (value.Length == 0)
                return;
            var look = Theme.Current.Button(value);
            normal = Sprite.Panel(look.Panel);
            pressed = look.Pressed.Length > 0 ? Sprite.Panel(look.Pressed) : null;
            disabled = look.Disabled.Length > 0 ? Sprite.Panel(look.Disabled) : null;
            ShowState();
        }
    }

    /// <summary>The caption: a label below the button, made when it is first needed.</summary>
    public string Text
    {
        get => Caption?.Text ?? text;
        set
        {
            if (textKey.Length > 0 && Caption is { } caption)
                caption.TextKey = "";
            (text, textKey) = (value, "");
            if (Object is not { IsLive: true })
                return;
            if (value.Length == 0)
                Caption?.Text = "";
            MakeParts();
        }
    }

    /// <summary>The caption from a string table, as <see cref="Label.TextKey"/>.</summary>
    public string TextKey
    {
        get => textKey;
        set
        {
            textKey = value;
            if (Object is { IsLive: true })
                MakeParts();
        }
    }

    /// <summary>An icon left of the caption, or in the middle without one.</summary>
    public string Icon
    {
        get => icon;
        set
        {
            icon = value;
            if (Object is { IsLive: true })
                MakeParts();
        }
    }

    /// <summary>The first label below the button.</summary>
    public Label? Caption => Object?.GetInChildren<Label>();

    /// <summary>Nothing = the image keeps what it shows.</summary>
    public Sprite? Normal
    {
        get => normal;
        set
        {
            normal = value;
            ShowState();
        }
    }

    public Sprite? Pressed
    {
        get => pressed;
        set
        {
            pressed = value;
            ShowState();
        }
    }

    public Sprite? Disabled
    {
        get => disabled;
        set
        {
            disabled = value;
            ShowState();
        }
    }

    /// <summary>Calls the reactions as a click does, if the button reacts.</summary>
    public void Press()
    {
        if (Reacts)
            Click.Raise(this);
    }

    void IClickHandler.Clicked(PointerEvent e)
    {
        // A click may lock the button itself.
        if (Reacts)
            Click.Raise(this);
        else if (!Interactable && CanvasGroup.AllowsInteraction(Transform))
            Refused.Raise(this);
    }

    protected override void Authored()
    {
        MakeParts();
        ShowState();
    }

    protected override void Activated() => ShowState();

    private void MakeParts()
    {
        if (normal is not null && Face is null && Get<Image>() is null)
            Object.Add<Image>();
        float height = Rect.Height;
        bool hasCaption = text.Length > 0 || textKey.Length > 0;
        // The foot below a face is no part of it.
        float lift = normal is { Kind: SpriteKind.Panel } panel && Theme.Current.Panel(panel.Name).Lip > 0 ? 0.05f : 0;
        if (icon.Length > 0)
        {
            var image = Part<Image>(IconName);
            (image.Icon, image.TakesTouches) = (icon, false);
            var rect = image.Rect;
            rect.Anchor = hasCaption ? Anchor.Left : Anchor.Center;
            rect.Pivot = new(0.5f);
            rect.Size = new(height * 0.56f);
            rect.AnchoredPosition = new(hasCaption ? height * 0.62f : 0, height * lift);
        }
        // A label that stands there by itself keeps its place and its words.
        if (!hasCaption)
            return;
        var caption = Caption ?? Part<Label>(CaptionName);
        if (caption.Object.Name == CaptionName && ReferenceEquals(caption.Transform.Parent, Transform))
        {
            if (style.Length > 0)
                caption.Style = height < 100 ? Theme.Current.Button(style).SmallText : Theme.Current.Button(style).Text;
            (caption.Wrap, caption.ShrinkTo) = (text.Contains('\n'), 18);
            caption.Rect.Anchor = Anchor.Fill;
            caption.Rect.Insets = new Vector4(icon.Length > 0 ? 0.95f : 0.15f, 0.08f - lift, icon.Length > 0 ? 0.3f : 0.15f, 0.08f + lift) * height;
        }
        if (textKey.Length > 0)
            caption.TextKey = textKey;
        else
            caption.Text = text;
    }

    private T Part<T>(string name) where T : Component, new()
    {
        if (Object.Find(name) is { } there)
            return there.GetOrAdd<T>();
        var made = SceneObject.Create(name, Transform, typeof(RectTransform));
        made.Layer = Object.Layer;
        return made.Add<T>();
    }

    protected override void ShowState()
    {
        if (normal is null || Object is null || (Face ?? Get<Image>()) is not { } image)
            return;
        image.Sprite = !Interactable ? disabled ?? normal : IsPressed ? pressed ?? normal : normal;
        Sink(Face is null && image.Sprite is { Kind: SpriteKind.Panel } panel ? Theme.Current.Panel(panel.Name).Sink : 0);
    }

    /// <summary>What stands on the face sinks with it, and all springs back together.</summary>
    private void Sink(float depth)
    {
        if (Rect.Sunk > depth && Object.IsLive && Rect.LocalScale == Vector3.One)
        {
            var shown = Vector3.One;
            Call spring = default;
            spring = Calls.During(this, SpringSeconds, step =>
            {
                // Whoever else moves the button goes first.
                if (Rect.LocalScale != shown)
                {
                    spring.Cancel();
                    return;
                }
                Rect.LocalScale = shown = Vector3.Lerp(new(1.035f, 0.94f, 1), Vector3.One, Ease.OutBack.At((float)step.Progress));
            }, realTime: true);
        }
        Rect.Sunk = depth;
    }
}

/// <summary>A switch with a mark. In a group only one is on.</summary>
public sealed class Toggle : Control, IClickHandler
{
    [Authored] private bool isOn;

    /// <summary>Shown while the switch is on.</summary>
    public SceneObject? Mark { get; set; }

    /// <summary>Shown while it is off.</summary>
    public SceneObject? OffMark { get; set; }

    /// <summary>Runs when the value has really changed, also by code.</summary>
    public Signal<bool> Changed { get; set; } = new();

    /// <summary>The group among the parents, if there is one.</summary>
    public ToggleGroup? Group => GetInParents<ToggleGroup>();

    public bool IsOn
    {
        get => isOn;
        set => Set(value, silent: false);
    }

    public void SetSilently(bool value) => Set(value, silent: true);

    void IClickHandler.Clicked(PointerEvent e)
    {
        if (Reacts && !(isOn && Group is { AllowNone: false }))
            IsOn = !isOn;
    }

    protected override void Authored() => ShowState();

    protected override void Activated() => ShowState();

    protected override void ShowState()
    {
        if (Mark is not null)
            Mark.Active = isOn;
        if (OffMark is not null)
            OffMark.Active = !isOn;
    }

    private void Set(bool value, bool silent)
    {
        if (isOn == value)
            return;
        isOn = value;
        ShowState();
        if (Object is null)
            return;
        if (value)
            Group?.TurnOffOthers(this, silent);
        if (!silent)
            Changed.Raise(this, value);
    }
}

/// <summary>A group of toggles of which at most one is on.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> toggles = [];

    /// <summary>The one that is on may be switched off by a touch.</summary>
    public bool AllowNone { get; set; }

    public Toggle? Current
    {
        get
        {
            foreach (var toggle in Toggles())
                if (toggle.IsOn)
                    return toggle;
            return null;
        }
    }

    internal void TurnOffOthers(Toggle chosen, bool silent)
    {
        foreach (var toggle in Toggles().ToArray())
            if (!ReferenceEquals(toggle, chosen))
                if (silent)
                    toggle.SetSilently(false);
                else
                    toggle.IsOn = false;
    }

    private List<Toggle> Toggles()
    {
        toggles.Clear();
        Object.GetAllInChildren(toggles);
        return toggles;
    }
}

/// <summary>A value between two ends, shown by a fill and a handle.</summary>
public sealed class Slider : Control, IDragHandler
{
    [Authored] private float min, max = 1, value;
    [Authored] private bool wholeNumbers;

    /// <summary>Its fill amount follows the value.</summary>
    public Image? Filling { get; set; }

    /// <summary>Moves along its parent with the value.</summary>
    public RectTransform? Handle { get; set; }

    /// <summary>Runs when the value has really changed, also by code.</summary>
    public Signal<float> Changed { get; set; } = new();

    public float Min
    {
        get => min;
        set
        {
            min = value;
            Value = this.value;
        }
    }

    public float Max
    {
        get => max;
        set
        {
            max = value;
            Value = this.value;
        }
    }

    public bool WholeNumbers
    {
        get => wholeNumbers;
        set
        {
            wholeNumbers = value;
            Value = this.value;
        }
    }

    public float Value
    {
        get => value;
        set => Set(value, silent: false);
    }

    /// <summary>The value as a part of the way from min to max.</summary>
    [NotAuthored]
    public float Part
    {
        get => max == min ? 0 : Math.Clamp((value - min) / (max - min), 0, 1);
        set => Value = min + (max - min) * value;
    }

    public void SetSilently(float newValue) => Set(newValue, silent: true);

    /// <summary>One step of the keyboard: a whole number, or a twentieth of the way.</summary>
    internal void Step(int way) => Value += way * (wholeNumbers ? 1 : (max - min) / 20);

    protected override void OnPressed(PointerEvent e) => Follow(e);

    void IDragHandler.DragBegan(PointerEvent e) { }

    void IDragHandler.Dragged(PointerEvent e)
    {
        if (IsPressed && Reacts)
            Follow(e);
    }

    void IDragHandler.DragEnded(PointerEvent e) { }

    protected override void Authored() => ShowState();

    protected override void Activated() => ShowState();

    protected override void ShowState()
    {
        if (Filling is not null)
        {
            if (Filling.Fill == Fill.All)
                Filling.Fill = Fill.FromLeft;
            Filling.FillAmount = Part;
        }
        if (Handle is null)
            return;
        Handle.AnchorMin = Handle.AnchorMin with { X = Part };
        Handle.AnchorMax = Handle.AnchorMax with { X = Part };
    }

    private void Follow(PointerEvent e)
    {
        var track = Handle?.Parent as RectTransform ?? Rect;
        var area = track.Area;
        if (area.Width > 0)
            Part = Math.Clamp((track.FromScreen(e.Position).X - area.X) / area.Width, 0, 1);
    }

    private void Set(float newValue, bool silent)
    {
        if (wholeNumbers)
            newValue = MathF.Round(newValue);
        // While both ends are being set, min may stand above max for a moment.
        newValue = MathF.Max(min, MathF.Min(max, newValue));
        if (newValue == value)
        {
            ShowState();
            return;
        }
        value = newValue;
        ShowState();
        if (!silent && Object is { IsLive: true })
            Changed.Raise(this, value);
    }
}
