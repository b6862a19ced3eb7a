namespace Game;

/// <summary>Lists all leaderboards. A button opens the shop for the medals won there.</summary>
public class LeaderboardsHub : Component
{
    public LeaderboardHubButton leaderboardHubButtonPrefab = null!;
    public RectTransform grid = null!;
    public Button medalShopButton = null!;

    protected override void FirstFrame()
    {
        medalShopButton.Click.Add(static () => ST.UIManager.OpenVendorWindow(VendorType.LeaderboardMedalShop).Forget());
        foreach (var data in LeaderboardDataFactory.leaderboards.Values)
            leaderboardHubButtonPrefab.Instantiate(grid).SetData(data);
    }
}
