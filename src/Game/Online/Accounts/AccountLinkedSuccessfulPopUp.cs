namespace Game;

/// <summary>Confirms that the player has linked an outside account, for example Google Play Games.</summary>
public class AccountLinkedSuccessfulPopUp : Component
{
    public CanvasGroup canvasGroup = null!;
    public RectTransform window = null!;
    public Image checkMark = null!;
    public Button closeButton = null!;

    /// <summary>Covers everything outside the window.</summary>
    public Button outerButton = null!;

    protected override void Activated()
    {
        canvasGroup.TweenAlpha(1, 0.2).From(0).RealTime();
        checkMark.Transform.TweenScale(1.1f, 0.5).Loops(-1, LoopMode.BackAndForth).RealTime();
        window.TweenScale(window.LocalScale, 0.35).From(window.LocalScale * 0.95f).RealTime();
    }

    protected override void FirstFrame() => this.CallAfter(
        () =>
        {
            closeButton.Click.Add(Close);
            outerButton.Click.Add(Close);
        },
        0.5f, isTimeScaleDependent: false);

    public void Close()
    {
        canvasGroup.Interactable = false;
        canvasGroup.TweenAlpha(0, 0.2).RealTime().OnEnd(Object.Destroy);
    }
}
