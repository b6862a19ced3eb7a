using System.Numerics;

namespace Engine;

/// <summary>Base class of UI elements that react to clicks. They can be disabled, individually or together with the group that contains them.</summary>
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

    /// <summary>
    /// Text key of the tooltip that appears while the mouse is over the control, or empty for none. Used for controls that only show an icon.
    /// </summary>
    public string Hint { get; set; } = "";

    /// <summary>Whether the tooltip appears below the control, because the player needs to see what is above it.</summary>
    public bool HintIsBelow { get; set; }

    /// <summary>Whether the control is active and interactable, and all groups that contain it allow interaction.</summary>
    public bool Reacts => interactable && IsActiveAndEnabled && CanvasGroup.AllowsInteraction(Transform);

    [NotAuthored]
    public bool IsPressed { get; private set; }

    /// <summary>How brightly the control is highlighted while the mouse is over it, from 0 to 1.</summary>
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

    void IReleaseHandler.Released(PointerEvent e) => Release();

    void ICancelHandler.Cancelled(PointerEvent e) => Release();

    protected override void Deactivated() => Release();

    protected virtual void OnPressed(PointerEvent e) { }

    protected virtual void ShowState() { }

    private void Release()
    {
        if (!IsPressed)
            return;
        IsPressed = false;
        ShowState();
    }
}

/// <summary>A button. Its style sets the images for its states; code can replace them.</summary>
public sealed class Button : Control, IClickHandler
{
    private const string CaptionName = "Text", IconName = "Icon";
    private const double SpringSeconds = 0.22;
    [Authored] private string style = "";
    [Authored] private string text = "", textKey = "", icon = "";
    [Authored] private Sprite? normal, pressed, disabled;

    /// <summary>Raised when the button is clicked. Templates set it to the name of an operation.</summary>
    public Signal Click { get; set; } = new();

    /// <summary>Raised when the player clicks the button while it is disabled, for example to explain how to unlock it.</summary>
    public Signal Refused { get; set; } = new();

    /// <summary>Key of the sound that a click plays, or empty for none.</summary>
    public string Sound { get; set; } = "";

    /// <summary>Raised with the key of the sound when a button that has one is clicked. The game plays it.</summary>
    public static Event<string> Sounded = new();

    /// <summary>Whether Enter presses this button. Set it only for harmless answers.</summary>
    public bool IsYes { get; set; }

    /// <summary>Whether Escape presses this button. Not needed for buttons with names such as "Cancel" or "Close".</summary>
    public bool IsWayOut { get; set; }

    /// <inheritdoc cref="IClickHandler.IsToggle"/>
    public bool IsToggle { get; set; }

    /// <summary>The image that shows the state, or null for the image on the button's own object.</summary>
    public Image? Face { get; set; }

    /// <summary>Name of a button style in the theme. Sets the images for all states.</summary>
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

    /// <summary>The caption. Its label is created as a child of the button when it is first needed.</summary>
    public string Text
    {
        get => Caption?.Text ?? text;
        set
        {
            if (textKey.Length > 0 && Caption is { } caption)
                caption.TextKey = "";
            text = value;
            textKey = "";
            if (Object is not { IsLive: true })
                return;
            if (value.Length == 0)
                Caption?.Text = "";
            MakeParts();
        }
    }

    /// <summary>Text key of the caption, as in <see cref="Label.TextKey"/>.</summary>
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

    /// <summary>Name of an icon to the left of the caption, or in the center if there is no caption.</summary>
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

    /// <summary>The first label among the button's descendants, or null if there is none.</summary>
    public Label? Caption => Object?.GetInChildren<Label>();

    /// <summary>Image for the normal state. If null, the states don't change the button's image.</summary>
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

    /// <summary>Does the same as a click, if the button can be used.</summary>
    public void Press()
    {
        if (Reacts)
            RaiseClick();
    }

    void IClickHandler.Clicked(PointerEvent e)
    {
        // Don't check again after raising the event, because a handler may disable the button.
        if (Reacts)
            RaiseClick();
        else if (!Interactable && CanvasGroup.AllowsInteraction(Transform))
            Refused.Raise(this);
    }

    private void RaiseClick()
    {
        if (Sound.Length > 0)
            Sounded.Raise(Sound);
        Click.Raise(this);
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
        // Center the content on the button's face, which doesn't include the panel's lower edge.
        float lift = normal is { Kind: SpriteKind.Panel } panel && Theme.Current.Panel(panel.Name).Lip > 0 ? 0.05f : 0;
        if (icon.Length > 0)
        {
            var image = Part<Image>(IconName);
            image.Icon = icon;
            image.TakesTouches = false;
            var rect = image.Rect;
            rect.Anchor = hasCaption ? Anchor.Left : Anchor.Center;
            rect.Pivot = new(0.5f);
            rect.Size = new(height * 0.56f);
            rect.AnchoredPosition = new(hasCaption ? height * 0.62f : 0, height * lift);
        }
        // If the button has no text, an existing label keeps its position and text.
        if (!hasCaption)
            return;
        var caption = Caption ?? Part<Label>(CaptionName);
        if (caption.Object.Name == CaptionName && ReferenceEquals(caption.Transform.Parent, Transform))
        {
            if (style.Length > 0)
                caption.Style = height < 100 ? Theme.Current.Button(style).SmallText : Theme.Current.Button(style).Text;
            caption.Wrap = text.Contains('\n');
            caption.ShrinkTo = 18;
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
        if (Object.Find(name) is { } existing)
            return existing.GetOrAdd<T>();
        var created = SceneObject.Create(name, Transform, typeof(RectTransform));
        created.Layer = Object.Layer;
        return created.Add<T>();
    }

    protected override void ShowState()
    {
        if (normal is null || Object is null || (Face ?? Get<Image>()) is not { } image)
            return;
        image.Sprite = !Interactable ? disabled ?? normal : IsPressed ? pressed ?? normal : normal;
        Sink(Face is null && image.Sprite is { Kind: SpriteKind.Panel } panel ? Theme.Current.Panel(panel.Name).Sink : 0);
    }

    /// <summary>Moves the content down with the pressed face. When the button is released, the whole button springs back.</summary>
    private void Sink(float depth)
    {
        if (Rect.Sunk > depth && Object.IsLive && Rect.LocalScale == Vector3.One)
        {
            var scale = Vector3.One;
            Call spring = default;
            spring = Calls.During(this, SpringSeconds, step =>
            {
                // Stop if something else changes the scale.
                if (Rect.LocalScale != scale)
                {
                    spring.Cancel();
                    return;
                }
                Rect.LocalScale = scale = Vector3.Lerp(new(1.035f, 0.94f, 1), Vector3.One, Ease.OutBack.At((float)step.Progress));
            }, realTime: true);
        }
        Rect.Sunk = depth;
    }
}

/// <summary>A switch with a mark. Only one toggle in a group can be on.</summary>
public sealed class Toggle : Control, IClickHandler
{
    [Authored] private bool isOn;

    /// <summary>Shown while the toggle is on.</summary>
    public SceneObject? Mark { get; set; }

    /// <summary>Shown while the toggle is off.</summary>
    public SceneObject? OffMark { get; set; }

    /// <summary>Raised when the value has changed, unless it was set with <see cref="SetSilently"/>.</summary>
    public Signal<bool> Changed { get; set; } = new();

    /// <summary>The toggle group that contains the toggle, or null if there is none.</summary>
    public ToggleGroup? Group => GetInParents<ToggleGroup>();

    public bool IsOn
    {
        get => isOn;
        set => Set(value, silent: false);
    }

    public void SetSilently(bool value) => Set(value, silent: true);

    bool IClickHandler.IsToggle => true;

    void IClickHandler.Clicked(PointerEvent e)
    {
        if (Reacts && !(isOn && Group is not null))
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

/// <summary>A group of toggles. At most one of them is on.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> toggles = [];

    internal void TurnOffOthers(Toggle activeToggle, bool silent)
    {
        foreach (var toggle in Toggles().ToArray())
            if (!ReferenceEquals(toggle, activeToggle))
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

/// <summary>A control for choosing a number. A fill and a handle show where it is between the minimum and the maximum.</summary>
public sealed class Slider : Control, IDragHandler
{
    [Authored] private float min, max = 1, value;
    [Authored] private bool wholeNumbers;

    /// <summary>Image whose fill amount follows the value.</summary>
    public Image? Filling { get; set; }

    /// <summary>Handle that moves along its parent with the value.</summary>
    public RectTransform? Handle { get; set; }

    /// <summary>Raised when the value has changed, unless it was set with <see cref="SetSilently"/>.</summary>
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

    /// <summary>Position of the value between <see cref="Min"/> and <see cref="Max"/>, from 0 to 1.</summary>
    [NotAuthored]
    public float Share
    {
        get => max == min ? 0 : Math.Clamp((value - min) / (max - min), 0, 1);
        set => Value = min + (max - min) * value;
    }

    public void SetSilently(float newValue) => Set(newValue, silent: true);

    /// <summary>Changes the value by one keyboard step: by 1 if only whole numbers are allowed, otherwise by 1/20 of the range.</summary>
    internal void Step(int direction) => Value += direction * (wholeNumbers ? 1 : (max - min) / 20);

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
            Filling.FillAmount = Share;
        }
        if (Handle is null)
            return;
        Handle.AnchorMin = Handle.AnchorMin with { X = Share };
        Handle.AnchorMax = Handle.AnchorMax with { X = Share };
    }

    private void Follow(PointerEvent e)
    {
        var track = Handle?.Parent as RectTransform ?? Rect;
        var area = track.Area;
        if (area.Width > 0)
            Share = Math.Clamp((track.FromScreen(e.Position).X - area.X) / area.Width, 0, 1);
    }

    private void Set(float newValue, bool silent)
    {
        if (wholeNumbers)
            newValue = MathF.Round(newValue);
        // Don't use Math.Clamp. While both limits are being changed, min can be greater than max.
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
