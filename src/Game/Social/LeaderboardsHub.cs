namespace Game;

/// <summary>All leaderboards, and the shop for what they bring.</summary>
public partial class LeaderboardsHub : Component
{
    public LeaderboardHubButton leaderboardHubButtonPrefab = null!;
    public RectTransform grid = null!;
    public Button medalShopButton = null!;

    protected override void Started()
    {
        medalShopButton.Click.Add(static () =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            ST.UIManager.OpenVendorWindow(VendorType.LeaderboardMedalShop).Forget();
        });
        foreach (var data in LeaderboardDataFactory.leaderboards.Values)
            leaderboardHubButtonPrefab.Instantiate(grid).SetData(data);
    }
}

public partial class LeaderboardHubButton : Component
{
    public Button button = null!;
    public Image leaderboardIcon = null!;
    public Image leaderboardIconSmallLeft = null!;
    public Image leaderboardIconSmallRight = null!;
    public Label leaderboardText = null!;

    public void SetData(LeaderboardData data)
    {
        leaderboardText.Text = LeaderboardDataFactory.GetLeaderboardName(data.IdEnum, null);
        button.Click.Clear();
        button.Click.Add(() => ST.UIManager.OpenLeaderboard(data));
        ST.UIManager.SetSpriteAsync(leaderboardIcon, data.IconKey!);
        ST.UIManager.SetSpriteAsync(leaderboardIconSmallLeft, data.IconKeySmall!);
        ST.UIManager.SetSpriteAsync(leaderboardIconSmallRight, data.IconKeySmall!);
    }
}
