using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Opens and closes a window with a short fade and zoom. Closing can hide the window instead of destroying it.</summary>
public class GenericPopUpBehaviourScaleDown : Window
{
    public RectTransform rect = null!;
    public Button? closeButtonBg;
    public CanvasGroup canvasGroup = null!;

    /// <summary>Whether to skip the fades. The window then also closes immediately.</summary>
    public bool ignoreFade;

    /// <summary>Whether closing only hides the window, so that it can be shown again.</summary>
    public bool ignoreDestroyOnClose;

    /// <summary>Whether the window can be used while it opens.</summary>
    public bool ignoreInteractable;

    /// <summary>
    /// Seconds until the window can be used. Should be longer for windows that open by themselves, because the player may be about to click on something else.
    /// </summary>
    public float settle = 0.3f;

    protected override CanvasGroup Content => canvasGroup;

    protected override Button? OutsideButton => closeButtonBg;

    protected override bool IsKept => ignoreDestroyOnClose;

    protected override void Created()
    {
        if (!ignoreInteractable)
            canvasGroup.Interactable = false;
    }

    protected override void Activated() => Run(Show());

    protected override IEnumerator Appear()
    {
        ST.AudioManager.OrNull()?.PlaySound("GenericPopUp", isForced: true);
        if (!ignoreFade)
            canvasGroup.TweenAlpha(1, 0.25).From(0);
        rect.TweenScale(1, 0.35).From(new Vector3(1.06f));
        yield return Wait.Seconds(settle);
    }

    protected override float Disappear()
    {
        if (ignoreFade)
            return 0;
        canvasGroup.TweenAlpha(0, 0.15).From(1);
        rect.TweenScale(1.025f, 0.15).From(Vector3.One);
        return 0.2f;
    }
}
