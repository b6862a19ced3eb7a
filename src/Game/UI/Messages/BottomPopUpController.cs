namespace Game;

/// <summary>The prompt that slides up when the hero gets near something that he can use. The game continues while it is open.</summary>
public class BottomPopUpController : Component
{
    /// <summary>Dark background. Slides in with the content.</summary>
    public Image gradient = null!;
    public Image contentIcon = null!;
    public Image vignette = null!;
    public CanvasGroup canvasGroup = null!;

    /// <summary>The panel that slides up from the lower edge of the game window.</summary>
    public RectTransform content = null!;
    public RectTransform buttonContainer = null!;
    public Label text = null!;
    public Label title = null!;

    /// <summary>The only button, or the template if there are several.</summary>
    public GenericButton actionButton = null!;
    public Button closeButton = null!;

    /// <summary>Whether the prompt has started to close.</summary>
    [NotAuthored] public bool isDone;

    /// <summary>Prompts that haven't started to close, oldest first. Only the newest one is visible, because they all appear in the same place.</summary>
    private static readonly List<BottomPopUpController> open = [];

    /// <summary>Whether the prompt is hidden because a page or window covers the world, or because there is a newer prompt.</summary>
    private bool isCovered;

    /// <summary>Whether a click on a button closes the prompt. <see cref="OnClose"/> isn't raised in this case.</summary>
    [NotAuthored] public bool isActionAutoClose = true;

    /// <summary>Raised when the prompt closes, unless a button has closed it (see <see cref="isActionAutoClose"/>).</summary>
    public Event OnClose = new();

    public void SetContent(string title, string message, string? buttonText, Action? action, string? icon)
    {
        this.title.Text = title;
        text.Text = message;
        actionButton.Object.Active = actionButton.button.IsYes = !string.IsNullOrEmpty(buttonText);
        Prepare(actionButton, buttonText ?? "", action);
        Show(icon);
    }

    public void SetContent(
        string title, string message, List<(string Caption, Action? Action, ButtonGenericTypes Style)> buttons, string? icon, bool isActionAutoClose)
    {
        this.title.Text = title;
        text.Text = message;
        this.isActionAutoClose = isActionAutoClose;
        foreach (var (caption, action, style) in buttons)
        {
            var button = actionButton.Instantiate(buttonContainer);
            Prepare(button, caption, action);
            button.SetButtonGenericType(style);
        }
        actionButton.Object.Active = false;
        actionButton.ClearOnClick();
        Show(icon);
    }

    public void ActionOnClick(Action? action)
    {
        if (isDone)
            return;
        if (isActionAutoClose)
            OnClose.Clear();
        action?.Invoke();
        if (isActionAutoClose)
            Close();
    }

    public void Appear()
    {
        StopTweens();
        ST.AudioManager.PlaySound("BottomPopUp");
        vignette.TweenAlpha(1, 0.4).From(0);
        text.TweenText(text.Text, 0.4);
        canvasGroup.TweenAlpha(1, 0.4).From(0);
        content.AnchoredPosition = new(content.AnchoredPosition.X, -content.Height);
        content.TweenAnchoredY(0, 0.65).Ease(Ease.OutBack, 0.65f)
            .OnEnd(() => content.TweenAnchoredY(8, 0.5).Relative().Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth));
        gradient.Rect.TweenAnchoredY(0, 0.4).From(-content.Height);
    }

    public void Close()
    {
        if (isDone)
            return;
        isDone = true;
        open.Remove(this);
        canvasGroup.Interactable = false;
        StopTweens();
        vignette.TweenAlpha(0, 0.4);
        canvasGroup.TweenAlpha(0, 0.4);
        content.TweenAnchoredY(-content.Height, 0.4).Ease(Ease.InBack).OnEnd(Object.Destroy);
        gradient.Rect.TweenAnchoredY(-content.Height, 0.4);
        OnClose.Raise();
        Object.Destroy(0.41);
    }

    protected override void Created() => closeButton.Click.Add(Close);

    protected override List<BottomPopUpController> ActiveList => open;

    protected override void Activated()
    {
        if (ST.UIManager.OrNull() is { } ui)
            ui.CloseBottomPopUpTriggered.While(this, Close);
    }

    protected override void Frame()
    {
        if (isDone)
            return;
        bool isNowCovered = ST.Hero?.disabledByUi == true || open[^1] != this;
        if (isNowCovered == isCovered)
            return;
        isCovered = isNowCovered;
        canvasGroup.BlocksTouches = !isCovered;
        Tweens.Stop(canvasGroup);
        canvasGroup.TweenAlpha(isCovered ? 0 : 1, 0.15);
    }

    private void Prepare(GenericButton button, string caption, Action? action)
    {
        button.SetButtonOnClick(_ => ActionOnClick(action));
        button.SetButtonTitle(caption);
    }

    private void Show(string? icon)
    {
        contentIcon.Object.Active = icon is not null;
        Appear();
        if (icon is not null)
            ST.UIManager.SetSpriteAsync(contentIcon, icon);
    }

    private void StopTweens()
    {
        foreach (object target in new object[] { canvasGroup, content, gradient.Rect, text, vignette })
            Tweens.Stop(target);
    }
}
