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
        WindowMotion.Close(bg, group, groupRect, IgnoreTimeScale);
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
        yield return WindowMotion.Open(bg, group, groupRect, IgnoreTimeScale, bgFadeIn, 0.035f, 0.1);
        bgButton?.Click.Add(Close);
        closeButton.Click.Add(Close);
        group.Interactable = true;
    }
}
