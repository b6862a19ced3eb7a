using System.Text.RegularExpressions;

namespace Game.Tests;

/// <summary>Checks that a page that is open at midnight then shows the same as if it had been opened after midnight.</summary>
public sealed class NewDayTests : IDisposable
{
    private const double SettleSeconds = 0.7;

    private static readonly string[] needServer = ["OpenMailbox", "OpenClanPanel", "OpenLeaderboardHub", "OpenHeroPassPanel"];

    private static UIManager UI => ST.UIManager;

    private static PlayerShopData Shop => ST.SaveManager.playerAccountData.shopData;

    /// <summary>All pages that open without a server. New pages are included automatically.</summary>
    private static IEnumerable<(string Name, Action Open)> Pages =>
    [
        .. Each<SeasonalEventPanelTab>(static tab =>
        {
            UI.OpenSeasonalEventPanel(SeasonalEventType.Summer);
            TestInput.WaitUntil(static () => Scene.FindFirst<SeasonalEventPanel>() is { isInitialized: true });
            Scene.FindFirst<SeasonalEventPanel>()!.SwitchTab(tab);
        }),
        .. typeof(UIManager).GetMethods()
            .Where(static method => method.Name.StartsWith("Open") && method.GetParameters().Length == 0 && !needServer.Contains(method.Name))
            .Where(static method => method.Name != nameof(UIManager.OpenSelectionFlowMenu))
            .Select(static method => (method.Name, method.CreateDelegate<Action>(UI))),
        ("Rift", static () => UI.OpenEternalRiftPanel(heroic: false)),
        .. Each<RewardTracksPanel.RewardTrackPanels>(static track =>
        {
            UI.OpenRewardTracksPanel(track);
            TestInput.WaitUntil(static () => UI.activeRewardTrackPanel.Alive());
            UI.activeRewardTrackPanel!.ShowPanelActual(track);
        }),
        .. Each<ExtraShopType>(UI.OpenExtraShopPanel),
        .. Each<ShopTabType>(UI.RedirectToShopTab),
        .. Each<VendorType>(static vendor => UI.OpenVendorWindow(vendor).Forget()),
    ];

    private static IEnumerable<(string Name, Action Open)> Each<T>(Action<T> open) where T : struct, Enum =>
        Enum.GetValues<T>().Select(value => ($"{value}", (Action)(() => open(value))));

    public void Dispose() => TestInput.FrameLength = 1.0 / 60;

    [Fact]
    public void Every_open_page_shows_the_new_day()
    {
        TestGame.Reset();
        Scene.AddNow("HudTest");
        TestInput.WaitUntil(() => UI.footer!.ready);
        ST.GameplayManager.resetController = ST.GameplayManager.Object.Add<ResetController>();
        TestInput.FrameLength = 0.05;
        var midnight = new DateTime(2027, 6, 20);
        var faults = new List<string>();
        int changed = 0;
        foreach (var (name, open) in Pages)
        {
            ZavikTimeManager.ServerTime = midnight.AddMinutes(-1);
            TestInput.Step();
            // The first visit creates the usage counters. It isn't compared, because it can show explanations that don't appear again.
            Visit(open);
            CloseAll();
            UseUpLimits();
            var evening = Visit(open);
            ZavikTimeManager.ServerTime = midnight;
            TestInput.Wait(SettleSeconds);
            var keptOpen = ReadPages();
            CloseAll();
            var reopened = Visit(open);
            CloseAll();
            faults.AddRange(keptOpen.Except(reopened).Select(part => $"{name} still shows {part}"));
            faults.AddRange(reopened.Except(keptOpen).Select(part => $"{name} does not show {part}"));
            changed += evening.SetEquals(reopened) ? 0 : 1;
            midnight = midnight.AddDays(1);
        }
        Check.None(faults);
        Assert.True(changed > 10, $"Only {changed} pages changed at midnight.");
    }

    private static void UseUpLimits()
    {
        foreach (var limit in ST.SaveManager.playerProgressData.limitedUsageData.Values)
            limit.UsedLimit = limit.MaxLimit;
        foreach (var kind in GameProgressConfig.ShopSettings.ShopTreasureChest.itemChests.Keys)
            while (Shop.treasureChestHistory.GetFreeChestsLeft(kind) > 0)
                Shop.treasureChestHistory.TakeFreeChest(kind);
        foreach (var tracker in new[] { Shop.signinTrackers.weekly, Shop.signinTrackers.monthly })
        {
            tracker.ClaimDay(ZavikTimeManager.ServerTime.Date, premium: false);
            tracker.claimedBonus = [.. Enumerable.Range(1, tracker.claimedDaysFree.Count)];
        }
    }

    private static HashSet<string> Visit(Action open)
    {
        open();
        TestInput.Wait(SettleSeconds);
        return ReadPages();
    }

    private static void CloseAll()
    {
        foreach (var window in Scene.FindAll<Window>())
            window.Close();
        UI.footer!.RedirectToGameplay();
        TestInput.Wait(SettleSeconds);
    }

    /// <summary>Returns the texts (without remaining times), buttons and badges of the open pages, each with its path.</summary>
    private static HashSet<string> ReadPages() =>
    [
        .. OfPages<Label>().Select(static label => $"{PathOf(label)}: {Regex.Replace(label.Text, @"\d+ ?(d|h|m|s)\b ?", "")}"),
        .. OfPages<Button>().Select(static button => $"{PathOf(button)}: {(button.Interactable ? "enabled" : "disabled")}"),
        .. OfPages<Image>().Where(static image => image.Name.Contains("Dot") || image.Name.Contains("Badge")).Select(PathOf),
    ];

    private static IEnumerable<T> OfPages<T>() where T : Component => Scene.FindAll<T>()
        .Where(static part => part.Object.ActiveInHierarchy && (part.GetInParents<Window>() is not null || part.GetInParents<ShopTab>() is not null));

    private static string PathOf(Component part)
    {
        string path = part.Name;
        for (var ancestor = part.Transform; ancestor.Parent is { } parent; ancestor = parent)
            path = $"{parent.Object.Name}/{ancestor.SiblingIndex} {path}";
        return path;
    }
}
