namespace Game;

public class LeaderboardHubButton : Component
{
    public Button button = null!;
    public Image leaderboardIcon = null!;
    public Image leaderboardIconSmallLeft = null!;
    public Image leaderboardIconSmallRight = null!;
    public Label leaderboardText = null!;

    public void SetData(LeaderboardData data)
    {
        leaderboardText.Text = LeaderboardDataFactory.GetLeaderboardName(data.IdEnum, currentLeaderboardSpec: null);
        button.Click.Clear();
        button.Click.Add(() => ST.UIManager.OpenLeaderboard(data));
        ST.UIManager.SetSpriteAsync(leaderboardIcon, data.IconKey!);
        ST.UIManager.SetSpriteAsync(leaderboardIconSmallLeft, data.IconKeySmall!);
        ST.UIManager.SetSpriteAsync(leaderboardIconSmallRight, data.IconKeySmall!);
    }
}
