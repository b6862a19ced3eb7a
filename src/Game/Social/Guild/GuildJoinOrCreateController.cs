namespace Game;

/// <summary>The page for players without a guild, where they can join or create one.</summary>
public class GuildJoinOrCreateController : Component
{
    private const double AnimationSeconds = 0.75;

    public Button? joinButton;
    public Button createButton = null!;
    public Label description = null!;
    public Image[] leaves = [];
    public Image guildIcon = null!;

    protected override void Created()
    {
        joinButton?.Click.Add(static () => ST.UIManager.activeGuildMenu!.ShowJoinGuildPanel());
        createButton.Click.Add(() =>
        {
            LockInputs();
            ST.UIManager.activeGuildMenu!.ShowCreateGuildPanel().guildJoinOrCreateController = this;
        });
    }

    protected override void Activated()
    {
        joinButton?.Transform.TweenScale(1, AnimationSeconds).From(0.5f).Ease(Ease.OutBack);
        createButton.Transform.TweenScale(1, AnimationSeconds).From(0.5f).Ease(Ease.OutBack);
        guildIcon.Transform.TweenScale(1, AnimationSeconds).From(1.5f).Ease(Ease.OutBack);
        foreach (var leaf in leaves)
            leaf.Transform.TweenScale(1, AnimationSeconds).From(0).Ease(Ease.OutBack);
        description.TweenAlpha(1, AnimationSeconds).From(0);
    }

    public void LockInputs() => SetInputs(false);

    public void UnlockInputs() => SetInputs(true);

    public void OnGuildCreated() => Object.Destroy();

    private void SetInputs(bool areEnabled)
    {
        if (joinButton is null)
            return;
        joinButton.Interactable = createButton.Interactable = areEnabled;
    }
}
