namespace Game.Tests;

/// <summary>Tests the standard button with prices, rewarded videos and confirmations.</summary>
public class ButtonTests
{
    private readonly GenericButton button;
    private readonly List<bool> results = [];

    public ButtonTests()
    {
        TestGame.Start();
        button = UI.genericButtonPrefab.Instantiate(UI.MainCanvasRect);
        GameLoop.Step(0);
    }

    private static UIManager UI => ST.UIManager;

    private static CurrencyManager Currencies => ST.CurrencyManager;

    [Fact]
    public void Tooltip_disappears_with_its_button()
    {
        button.button.Hint = "shop";
        TestInput.Move(TestInput.PointOn(button.Object));
        TestInput.Wait(1);
        var tooltip = Scene.FindFirst<MouseHint>()!.sign.Object;
        Assert.True(tooltip.Active);
        button.Object.Destroy();
        TestInput.Wait(0.5);
        Assert.False(tooltip.Active);
    }

    [Fact]
    public void Tooltip_at_the_upper_edge_is_completely_visible_and_disappears_after_a_click()
    {
        var menu = Scene.Find("BreadCrumbButtonMenu")!.Get<Button>()!;
        TestInput.Move(TestInput.PointOn(menu.Object));
        TestInput.Wait(1);
        var tooltip = Scene.FindFirst<MouseHint>()!.sign;
        Assert.True(tooltip.Object.Active);
        var area = tooltip.ScreenArea;
        Assert.True(area.Y > 0 && area.X + area.Width <= Screen.Width && area.Y + area.Height <= menu.Rect.ScreenArea.Y, area.ToString());
        TestInput.Click(menu.Object);
        TestInput.Wait(1);
        Assert.False(tooltip.Object.Active);

        // The tooltip also stays hidden if the player moves the mouse to the button and clicks immediately.
        for (int i = 0; i < 4; i++)
        {
            TestInput.Move(new(Screen.Width / 2, Screen.Height / 2));
            TestInput.Wait(0.5 + i / 60.0);
            TestInput.Click(menu.Object);
            TestInput.Wait(1);
            Assert.False(tooltip.Object.Active);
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
        expected = expected.Replace("[gold]", $"<sprite name=\"{Currencies.GetCurrencyTag(CurrencyType.Gold)}\">");
        Currencies.SetAmount(CurrencyType.Gold, 700, triggerEvent: true);
        button.SetCurrencySpender(CurrencyType.Gold, 500, line, 0, oneLine, costFirst, showOwned);
        Assert.Equal(expected, button.title!.Text);
        Currencies.RemoveAmount(CurrencyType.Gold, 300);
        Assert.Contains("<color=red>", button.title.Text);
        Assert.False(button.button.Interactable);
        // A click shows how much is missing.
        TestInput.Click(button.Object);
        var bubble = UI.OverlayCanvasRect.GetInChildren<BubbleNotificationController>()!;
        TestInput.Wait(0.5);
        Assert.EndsWith(" 100", bubble.text.Text);
        Currencies.AddAmount(CurrencyType.Gold, 300);
        Assert.Equal((expected, true), (button.title.Text, button.button.Interactable));
    }

    [Fact]
    public void Gems_are_spent_after_a_confirmation_and_never_twice()
    {
        Currencies.SetAmount(CurrencyType.Gem, 15, triggerEvent: true);
        button.SetCurrencySpender(CurrencyType.Gem, 10);
        button.SetButtonOnClick(results.Add);

        TestInput.Click(button.Object);
        button.button.Press();
        TestInput.Wait(0.8);
        Assert.Equal((15L, 1), (Currencies.GetAmount(CurrencyType.Gem), UI.OverlayCanvasRect.GetAllInChildren<GenericPopUp>().Count));
        // The gems are spent elsewhere while the confirmation is open.
        Currencies.RemoveAmount(CurrencyType.Gem, 8);
        UI.OverlayCanvasRect.GetInChildren<GenericPopUp>()!.buttons[1].button.Press();
        Assert.Equal((7L, false), (Currencies.GetAmount(CurrencyType.Gem), results.Single()));

        // The player is offered more gems.
        var offer = UI.OverlayCanvasRect.GetInChildren<GemsPopUp>()!;
        Currencies.AddAmount(CurrencyType.Gem, 10);
        TestInput.Wait(0.6);
        offer.Close();
        TestInput.Wait(0.6);
        SaveManager.options.confirmationOnGemSpend = false;
        TestInput.Click(button.Object);
        Assert.Equal((7L, true), (Currencies.GetAmount(CurrencyType.Gem), results[^1]));
    }

    [Fact]
    public void Goods_are_only_delivered_if_the_player_can_pay()
    {
        SaveManager.options.confirmationOnGemSpend = false;
        int delivered = 0;
        button.SetCurrencySpender(CurrencyType.Gem, 10);
        button.WhenPaid(() => delivered++);
        foreach (int gems in (ReadOnlySpan<int>)[9, 10])
        {
            Currencies.SetAmount(CurrencyType.Gem, gems, triggerEvent: true);
            button.button.Press();
        }
        Assert.Equal((0L, 1), (Currencies.GetAmount(CurrencyType.Gem), delivered));
    }

    [Fact]
    public void Button_stays_usable_if_its_video_is_not_shown()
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
