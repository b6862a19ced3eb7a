namespace Game;

/// <summary>Shows the level and experience of one mastery.</summary>
public sealed class MasteryContainerController : Component
{
    public CanvasGroup? group;
    public Label title = null!;
    public Label level = null!;
    public Label? desc;
    public Label currentProgress = null!;

    /// <summary>Shown if another mastery is active.</summary>
    public Label? condition;

    public Slider xpBar = null!;
    public Image masteryIcon = null!;
    [NotAuthored] public WeaponMasteryType type;

    /// <summary>Duration of the fades, in milliseconds.</summary>
    public int transitionDuration = 250;

    public void UpdateForMastery(WeaponMasteryType mastery)
    {
        type = mastery;
        var masteries = ST.MasteryManager;
        masteryIcon.Sprite = masteries.GetMasteryPresentation(type).masteryIcon;
        title.Text = MasteryManager.GetMasteryName(type);
        desc?.Text = "";
        level.Text = ST.Text("level_x", masteries.GetMasteryLevel(type));
        condition?.Object.Active = type != masteries.activeMasteryCache;
        MasteryProgress.Show(type, xpBar, currentProgress, MasteryProgress.InFull, ST.Text("max_level_reached"));
    }

    public void FadeIn(bool isInstant)
    {
        if (group is null)
            return;
        Tweens.Stop(group);
        Object.Active = true;
        if (isInstant)
            group.Alpha = 1;
        else
            group.TweenAlpha(1, transitionDuration / 1000.0).From(0);
    }

    /// <summary>Not used by the game.</summary>
    public void FadeOut(bool isInstant)
    {
        if (group is null)
            return;
        Tweens.Stop(group);
        if (isInstant)
        {
            group.Alpha = 0;
            Object.Active = false;
        }
        else
            group.TweenAlpha(0, transitionDuration / 1000.0).From(1).OnEnd(() => Object.Active = false);
    }
}
