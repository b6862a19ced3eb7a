using System.Collections;

namespace Game;

/// <summary>A lighter way to open and close a window: it fades and shrinks into place. It can hide instead of ending.</summary>
public partial class GenericPopUpBehaviourScaleDown : Component
{
    public RectTransform rect = null!;
    public Button? closeButton;
    public Button? closeButtonBg;
    public CanvasGroup canvasGroup = null!;

    /// <summary>No fades; closing is immediate.</summary>
    public bool ignoreFade;

    /// <summary>Closing hides the window, and it can be shown again.</summary>
    public bool ignoreDestroyOnClose;

    /// <summary>The window reacts while it opens.</summary>
    public bool ignoreInteractable;

    /// <summary>Closing has begun; over when the window is shown again.</summary>
    [NotAuthored] public bool isDone;

    public event Action? OnClose;

    public void Close()
    {
        if (isDone)
            return;
        isDone = true;
        ST.AudioManager?.PlaySound("Close", isForced: true);
        canvasGroup.Interactable = false;
        if (ignoreFade)
        {
            End();
            return;
        }
        canvasGroup.TweenAlpha(0, 0.15).From(1);
        rect.TweenScale(1.025f, 0.15).From(System.Numerics.Vector3.One);
        this.CallAfter(End, 0.2f);
    }

    /// <summary>The opening; runs whenever the window is shown.</summary>
    public IEnumerator Animate()
    {
        ST.AudioManager?.PlaySound("GenericPopUp", isForced: true);
        if (!ignoreFade)
            canvasGroup.TweenAlpha(1, 0.25).From(0);
        rect.TweenScale(1, 0.35).From(new System.Numerics.Vector3(1.06f));
        yield return Wait.Seconds(0.3);
        // The close buttons may know the operation from an earlier opening.
        foreach (var button in new[] { closeButton, closeButtonBg })
        {
            button?.Click.Remove(Close);
            button?.Click.Add(Close);
        }
        canvasGroup.Interactable = true;
    }

    protected override void Created()
    {
        if (!ignoreInteractable)
            canvasGroup.Interactable = false;
    }

    protected override void Activated()
    {
        isDone = false;
        Run(Animate());
    }

    private void End()
    {
        OnClose?.Invoke();
        if (ignoreDestroyOnClose)
            Object.Active = false;
        else
            Object.Destroy();
    }
}
