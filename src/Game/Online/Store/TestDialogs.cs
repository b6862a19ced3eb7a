namespace Game;

/// <summary>Opens the windows of the test store and the test videos.</summary>
public sealed class TestDialogs : ITestDialogs
{
    public Task<bool> ConfirmPurchase(StoreProduct product, PlayMoney money) => Open<TestPurchaseWindow>().Ask(product, money);

    public Task<bool> ShowVideo(string placement, TimeSpan watchTime) => Open<DummyRewardedAd>().Play(watchTime);

    private static T Open<T>() where T : Component
    {
        var window = Templates.Get(typeof(T).Name)!.Instantiate().Get<T>()!;
        window.Object.SurvivesSceneLoads = true;
        return window;
    }
}
