namespace Game;

/// <summary>Shows an entry of a leaderboard.</summary>
public class LeaderboardListItemController : Component
{
    public Image containerBg = null!;
    public Image trophyIcon = null!;
    public Label rankText = null!;
    public Label playerNameText = null!;
    public Label playerScoreText = null!;
    public Image playerAvatar = null!;
    public SceneObject playerAvatarGroup = null!;
    public GuildEmblemController guildEmblem = null!;
    public Button playerProfileButton = null!;

    // Backgrounds for the first three ranks, and for the player's own entry.
    public Sprite? bestSprite;
    public Sprite? youSprite;

    /// <param name="rank">The rank, or -1 if there is none.</param>
    public void Fill(int rank, string name, string score, bool isOwn, Action? open)
    {
        LeaderboardTrophies.Show(trophyIcon, rank);
        rankText.Text = rank switch
        {
            -1 => "---",
            1 or 2 or 3 => ST.Text("ordinal_" + rank, rank),
            _ => ST.Text("ordinal_default", rank),
        };
        playerNameText.Text = name;
        playerScoreText.Text = score;
        if (isOwn || rank is 1 or 2 or 3)
        {
            containerBg.Sprite = isOwn ? youSprite : bestSprite;
            rankText.Style = playerNameText.Style = playerScoreText.Style = "Paper";
        }
        if (isOwn)
            playerProfileButton.Style = "Yellow";
        playerProfileButton.Click.Clear();
        playerProfileButton.Interactable = open is not null;
        playerProfileButton.Click.Add(() =>
        {
            Transform.ClickEffect();
            open!();
        });
    }

    public void ShowAvatar(int index)
    {
        playerAvatarGroup.Active = true;
        guildEmblem.Object.Active = false;
        playerAvatar.Sprite = ST.UIManager.GetAvatarSprite(index);
    }

    public void ShowEmblem(int emblem, int icon)
    {
        playerAvatarGroup.Active = false;
        guildEmblem.Object.Active = true;
        guildEmblem.SetEmblem(emblem);
        guildEmblem.SetIcon(icon);
    }
}
