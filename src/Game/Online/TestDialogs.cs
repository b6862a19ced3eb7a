namespace Game;

/// <summary>The two screens with which the test store and the test videos ask the player.</summary>
public sealed class TestDialogs : ITestDialogs
{
    public Task<bool> ConfirmPurchase(StoreProduct product) => Open<TestPurchaseWindow>().Ask(product);

    public Task<bool> ShowVideo(string placement, TimeSpan watchTime) => Open<DummyRewardedAd>().Play(watchTime);

    private static T Open<T>() where T : Component
    {
        var screen = Templates.Get(typeof(T).Name)!.Instantiate().Get<T>()!;
        screen.Object.SurvivesSceneLoads = true;
        return screen;
    }
}

/// <summary>A question over everything; the game stands still until it is answered.</summary>
public abstract class TestQuestion : Component
{
    private readonly TaskCompletionSource<bool> answer = new();

    protected Task<bool> Answer => answer.Task;

    protected override void Created() => Time.Stopped.While(this);

    protected override void Destroyed() => answer.TrySetResult(false);

    protected void End(bool isYes)
    {
        answer.TrySetResult(isYes);
        Object.Destroy();
    }
}

/// <summary>The test store's till.</summary>
public sealed class TestPurchaseWindow : TestQuestion
{
    public Label productTitle = null!;
    public Label price = null!;
    public Button buy = null!;
    public Button cancel = null!;

    public Task<bool> Ask(StoreProduct product)
    {
        productTitle.Text = RichText.Literal(product.LocalizedTitle);
        price.Text = RichText.Literal(product.LocalizedPriceText);
        buy.Click.Add(() => End(true));
        cancel.Click.Add(() => End(false));
        return Answer;
    }
}

/// <summary>Stands in for a rewarded video.</summary>
public sealed class DummyRewardedAd : TestQuestion
{
    public Label remaining = null!;
    public Image filling = null!;
    public Button watched = null!;
    public Button cancel = null!;

    public Task<bool> Play(TimeSpan watchTime)
    {
        watched.Interactable = false;
        watched.Click.Add(() => End(true));
        cancel.Click.Add(() => End(false));
        Calls.During(
            this, watchTime.TotalSeconds,
            step =>
            {
                filling.FillAmount = step.Progress;
                remaining.Text = Math.Ceiling(watchTime.TotalSeconds * (1 - step.Progress)).ToString("0");
            },
            () => watched.Interactable = true, realTime: true);
        return Answer;
    }
}
