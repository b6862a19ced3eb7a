namespace Game;

/// <summary>Shows the result of a guild raid and the player's damage.</summary>
public class RaidEndUIController : Component
{
    private const float AdviceHeight = 170;
    private const float FadeInSeconds = 0.5f, FadeOutSeconds = 0.25f, CountSeconds = 1;

    public RectTransform window = null!;
    public Label levelTitle = null!;
    public Label mainTitle = null!;
    public Label description = null!;
    public Label damageDone = null!;
    public Button leaveButton = null!;
    public CanvasGroup canvasGroup = null!;
    public Image winImage = null!;
    public Image playerDeadImage = null!;
    public Image timeOutImage = null!;
    public Image dmgIcon = null!;
    public Image bar = null!;

    /// <param name="extraReason">Explains why the player was removed or defeated. Empty if there is nothing to add.</param>
    public void SetUp(RaidEndState endState, long damageDone, int level, Action? onLeaveClick, string extraReason)
    {
        canvasGroup.Interactable = false;
        canvasGroup.TweenAlpha(1, FadeInSeconds).From(0).RealTime().OnEnd(() => canvasGroup.Interactable = true);
        levelTitle.Text = ST.GetLocalizedString(LocalizationTable.Clan, "raid_level_x", level);
        this.damageDone.TweenText(ST.FormatNumber(damageDone), CountSeconds).Ease(Ease.Linear).RealTime();

        var (picture, title, text) = endState switch
        {
            RaidEndState.Win => (winImage, "victory", "boss_defeated_game_mode"),
            RaidEndState.Defeat => (playerDeadImage, "defeat", "defeat_msg"),
            RaidEndState.TimeOut => (timeOutImage, "time_is_up", "time_is_up_msg"),
            RaidEndState.Kicked => (null, "time_is_up", "time_is_up_msg"),
            _ => throw new ArgumentOutOfRangeException(nameof(endState), endState, null),
        };
        foreach (var image in new[] { winImage, playerDeadImage, timeOutImage })
            image.Object.Active = image == picture;
        mainTitle.Text = ST.Text(title);
        bool isKicked = endState == RaidEndState.Kicked;
        description.Text = ST.Text(text);
        if (extraReason.Length > 0 && isKicked)
            description.Text += "<br>" + extraReason;
        else if (extraReason.Length > 0 && endState == RaidEndState.Defeat)
        {
            description.Text += "<br><br>" + extraReason;
            window.Height += AdviceHeight;
        }
        this.damageDone.Object.Active = bar.Object.Active = dmgIcon.Object.Active = !isKicked;
        leaveButton.Click.Clear();
        leaveButton.Click.Add(() => Leave(onLeaveClick));
    }

    private void Leave(Action? onLeaveClick)
    {
        onLeaveClick?.Invoke();
        canvasGroup.Interactable = false;
        canvasGroup.TweenAlpha(0, FadeOutSeconds).RealTime().OnEnd(Object.Destroy);
    }
}
