namespace Game.Tests;

/// <summary>The standard button with prices, videos and questions.</summary>
public class ButtonTests
{
    private readonly GenericButton button;
    private readonly List<bool> results = [];

    public ButtonTests()
    {
        Playing.Start();
        SaveManager.options = new();
        UI.loading.Object.Active = false;
        button = UI.genericButtonPrefab.Instantiate(UI.MainCanvasRect);
        GameLoop.Step(0);
    }

    private static UIManager UI => ST.UIManager;

    private static CurrencyManager Wallet => ST.CurrencyManager;

    [Fact]
    public void The_name_of_a_button_is_gone_with_it()
    {
        button.button.Hint = "shop";
        TestInput.Move(TestInput.PointOn(button.Object));
        TestInput.Wait(1);
        var sign = Scene.FindFirst<MouseHint>()!.sign.Object;
        Assert.True(sign.Active);
        button.Object.Destroy();
        TestInput.Wait(0.5);
        Assert.False(sign.Active);
    }

    [Fact]
    public void The_name_of_a_button_at_the_upper_edge_is_whole_and_leaves_it_free_until_it_is_pressed()
    {
        var menu = Scene.Find("BreadCrumbButtonMenu")!.Get<Button>()!;
        TestInput.Move(TestInput.PointOn(menu.Object));
        TestInput.Wait(1);
        var sign = Scene.FindFirst<MouseHint>()!.sign;
        Assert.True(sign.Object.Active);
        var area = sign.ScreenArea;
        Assert.True(area.Y > 0 && area.X + area.Width <= Screen.Width && area.Y + area.Height <= menu.Rect.ScreenArea.Y, area.ToString());
        TestInput.Click(menu.Object);
        TestInput.Wait(1);
        Assert.False(sign.Object.Active);

        // Nor for a mouse that comes and presses at once.
        for (int i = 0; i < 4; i++)
        {
            TestInput.Move(new(Screen.Width / 2, Screen.Height / 2));
            TestInput.Wait(0.5 + i / 60.0);
            TestInput.Click(menu.Object);
            TestInput.Wait(1);
            Assert.False(sign.Object.Active);
        }
    }

    [Theory]
    [InlineData("", false, false, false, "[gold] 500")]
    [InlineData("Upgrade", false, false, false, "Upgrade\n [gold] 500")]
    [InlineData("Upgrade", true, false, false, "Upgrade [gold] 500")]
    [InlineData("Upgrade", false, true, false, "[gold] 500\n Upgrade")]
    [InlineData("Upgrade", true, false, true, "Upgrade [gold] 500/700")]
    public void Captions_show_the_price(string line, bool oneLine, bool costFirst, bool showOwned, string expected)
    {
        expected = expected.Replace("[gold]", $"<sprite name=\"{Wallet.GetCurrencyTag(CurrencyType.Gold)}\">");
        Wallet.SetAmount(CurrencyType.Gold, 700, true);
        button.SetCurrencySpender(CurrencyType.Gold, 500, line, 0, oneLine, costFirst, showOwned);
        Assert.Equal(expected, button.title!.Text);
        Wallet.RemoveAmount(CurrencyType.Gold, 300);
        Assert.Contains("<color=red>", button.title.Text);
        Assert.False(button.button.Interactable);
        // Who touches it learns what is missing.
        TestInput.Click(button.Object);
        var bubble = UI.OverlayCanvasRect.GetInChildren<BubbleNotificationController>()!;
        TestInput.Wait(0.5);
        Assert.EndsWith(" 100", bubble.text.Text);
        Wallet.AddAmount(CurrencyType.Gold, 300);
        Assert.Equal((expected, true), (button.title.Text, button.button.Interactable));
    }

    [Fact]
    public void Gems_are_spent_after_a_question_and_never_twice()
    {
        Wallet.SetAmount(CurrencyType.Gem, 15, true);
        button.SetCurrencySpender(CurrencyType.Gem, 10);
        button.SetButtonOnClick(results.Add);

        TestInput.Click(button.Object);
        button.button.Press();
        TestInput.Wait(0.8);
        Assert.Equal((15L, 1), (Wallet.GetAmount(CurrencyType.Gem), UI.OverlayCanvasRect.GetAllInChildren<GenericPopUp>().Count));
        // Meanwhile the gems went elsewhere.
        Wallet.RemoveAmount(CurrencyType.Gem, 8);
        UI.OverlayCanvasRect.GetInChildren<GenericPopUp>()!.buttons[1].button.Press();
        Assert.Equal((7L, false), (Wallet.GetAmount(CurrencyType.Gem), results.Single()));

        // He is led to where there are more.
        var offer = UI.OverlayCanvasRect.GetInChildren<GemsPopUp>()!;
        Wallet.AddAmount(CurrencyType.Gem, 10);
        TestInput.Wait(0.6);
        offer.Close();
        TestInput.Wait(0.6);
        SaveManager.options.confirmationOnGemSpend = false;
        TestInput.Click(button.Object);
        Assert.Equal((7L, true), (Wallet.GetAmount(CurrencyType.Gem), results[^1]));
    }

    [Fact]
    public void A_button_whose_video_request_is_dropped_stays_alive()
    {
        var ads = SceneObject.Create("Ads").Add<ZavikAdsManager>();
        button.SetButtonTitle("Revive");
        button.SetRewarded("Revive");
        button.SetButtonOnClick(results.Add);
        Assert.Equal("<sprite index=4> Revive", button.title!.Text);
        ads.isAdShowing = true;
        TestInput.Click(button.Object);
        Assert.Equal((true, 0), (button.button.Interactable, results.Count));
        button.RemoveRewarded();
        TestInput.Click(button.Object);
        Assert.Equal(("Revive", true), (button.title.Text, results.Single()));
    }
}
