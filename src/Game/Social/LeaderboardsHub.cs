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
