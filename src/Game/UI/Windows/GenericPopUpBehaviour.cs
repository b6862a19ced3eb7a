namespace Game;

/// <summary>Opens and closes a window in the same way as the standard pop-up. Closing destroys the window.</summary>
public class GenericPopUpBehaviour : PanelWindow
{
    /// <summary>Opacity (0 to 1) of the dark background.</summary>
    public float bgFadeIn = 0.95f;

    protected override Pace Motion => Pace.Usual with { BackgroundOpacity = bgFadeIn };

    /// <summary>Not used by the game.</summary>
    public CanvasGroup GetGroup() => group;

    protected override void Opening() => ST.AudioManager.OrNull()?.PlaySound("GenericPopUp", isForced: true);

    protected override void Grow() => groupRect.Squash(0.035f, 0.1);
}
