namespace Game;

/// <summary>Opens and closes a window of its own template like the standard pop-up; closing destroys it.</summary>
public partial class GenericPopUpBehaviour : PanelWindow
{
    /// <summary>How dark the background becomes.</summary>
    public float bgFadeIn = 0.95f;

    protected override Pace Motion => Pace.Usual with { Darkness = bgFadeIn };

    public CanvasGroup GetGroup() => group;

    protected override void Opening() => ST.AudioManager?.PlaySound("GenericPopUp", isForced: true);

    protected override void Grow() => groupRect.Squash(0.035f, 0.1, IgnoreTimeScale);
}
