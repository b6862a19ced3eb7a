using System.Collections;

namespace Game;

/// <summary>Opens and closes a window of its own template like the standard pop-up; closing destroys it.</summary>
public partial class GenericPopUpBehaviour : Component
{
    public RectTransform groupRect = null!;
    public Image bg = null!;
    public Button? bgButton;
    public Button closeButton = null!;
    public CanvasGroup group = null!;
    public bool IgnoreTimeScale;

    /// <summary>Switches real time on when the window is made.</summary>
    public bool IgnoreTimeScaleEditorSet;

    /// <summary>How dark the background becomes.</summary>
    public float bgFadeIn = 0.95f;

    /// <summary>Closing has begun.</summary>
    [NotAuthored] public bool isDone;

    /// <summary>When the window has closed, just before it is gone.</summary>
    public event Action? OnClose;

    public CanvasGroup GetGroup() => group;

    public void Close()
    {
        if (isDone)
            return;
        isDone = true;
        ST.AudioManager?.PlaySound("Close", isForced: true);
        bg.TweenAlpha(0, 0.2).RealTime(IgnoreTimeScale);
        Tweens.Stop(groupRect);
        groupRect.TweenScale(0.9f, 0.2).RealTime(IgnoreTimeScale);
        group.TweenAlpha(0, 0.2).RealTime(IgnoreTimeScale);
        group.Interactable = false;
        this.CallAfter(
            () =>
            {
                OnClose?.Invoke();
                Object.Destroy();
            },
            0.3f, isTimeScaleDependent: !IgnoreTimeScale);
    }

    protected override void Created()
    {
        IgnoreTimeScale |= IgnoreTimeScaleEditorSet;
        group.Object.Active = false;
        group.Interactable = false;
    }

    protected override void Started() => Run(Open());

    private IEnumerator Open()
    {
        ST.AudioManager?.PlaySound("GenericPopUp", isForced: true);
        bg.TweenAlpha(bgFadeIn, 0.25).From(0).RealTime(IgnoreTimeScale);
        yield return Pause(0.15);

        group.Object.Active = true;
        group.TweenAlpha(1, 0.35).From(0).RealTime(IgnoreTimeScale);
        groupRect.Squash(0.035f, 0.1, IgnoreTimeScale);
        yield return Pause(0.4);

        bgButton?.Click.Add(Close);
        closeButton.Click.Add(Close);
        group.Interactable = true;
    }

    private Wait Pause(double seconds) => IgnoreTimeScale ? Wait.RealSeconds(seconds) : Wait.Seconds(seconds);
}
