using System.Reflection;

namespace Game.Tests;

/// <summary>Checks that each view of the showcase opens without errors, and that its texts don't overlap.</summary>
public sealed class ShowcaseTests : IDisposable
{
    private readonly OnlineGame online = new();

    public ShowcaseTests()
    {
        online.SignIn();
        Log.Clear();
        Scene.AddNow("InterfaceStage");
        online.RunUntil(() => InterfaceStage.IsReady);
    }

    public static TheoryData<string> Views => [.. typeof(InterfaceShowcase)
        .GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        .Where(static view => view.ReturnType == typeof(void) && view.GetParameters().Length == 0)
        .Select(static view => view.Name)];

    public void Dispose() => online.Dispose();

    [Theory]
    [MemberData(nameof(Views))]
    public void Every_view_opens_without_errors_or_overlapping_texts(string view)
    {
        var page = Show("Showcase");
        online.Run(0.2);
        Assert.True(Operations.Call(page, view));
        online.Run(4);
        foreach (var (width, height) in (ReadOnlySpan<(int, int)>)[(1366, 768), (1080, 1920)])
        {
            Screen.Resize(width, height);
            online.Run(1);
            Assert.Equal("", VisibleTexts.FindOverlap());
        }
        Check.NoErrors();
    }

    [Theory]
    [InlineData("Mine", "BuildingsPanel/InfoButton", "InspectDetailsBg")]
    [InlineData("Buildings", "TotalBonusButton", "TotalDetailsBg")]
    [InlineData("Buildings", "TotalProductionButton", "TotalDetailsBg")]
    [InlineData("GuildContributions", "Gifts/DetailsButton", "CloseDetailsButton")]
    [InlineData("Jewels", "OpenFilters", "BgFilters")]
    [InlineData("Mounts", "MountCard/InteractButton", "MountNameContainer")]
    [InlineData("Transfusion", "InventoryGridItems/ItemContainer", "ClearSelection")]
    public void Double_click_does_not_close_what_it_has_opened(string view, string button, string opened)
    {
        Operations.Call(Show("Showcase"), view);
        online.Run(2.5);
        var position = TestInput.PointOn(TestInput.Find(button));
        TestInput.Click(position);
        online.Run(0.3);
        TestInput.Click(position);
        online.Run(0.5);
        TestInput.Find(opened);
    }

    [Fact]
    public void Mailbox_shows_mail_from_the_server()
    {
        Show("Mailbox");
        online.RunUntil(() => Scene.FindFirst<MailListItemUI>() is not null);
        Check.NoErrors();
    }

    private static SceneObject Show(string page)
    {
        var canvas = SceneObject.Create("Canvas", null, typeof(RectTransform));
        canvas.Add<Canvas>();
        return Templates.Get(page)!.Instantiate(canvas.Transform);
    }
}
