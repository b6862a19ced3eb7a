using System.Reflection;

namespace Game.Tests;

/// <summary>What one can look at alone stands without an error in the log, and all its texts can be read.</summary>
public sealed class ShowcaseTests : IDisposable
{
    private readonly OnlineWorld online = new();

    public ShowcaseTests()
    {
        Workbench.Open();
        online.SignIn();
        Log.Clear();
        Scene.AddNow("InterfaceStage");
        online.Until(() => InterfaceStage.IsReady);
    }

    public static TheoryData<string> Views => [.. typeof(InterfaceShowcase)
        .GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        .Where(static view => view.ReturnType == typeof(void) && view.GetParameters().Length == 0)
        .Select(static view => view.Name)];

    public void Dispose()
    {
        // One of them shows heroic runs, and this computer would remember that.
        new ProvingGroundsData().SetHeroicMode(false);
        online.Dispose();
    }

    [Theory]
    [MemberData(nameof(Views))]
    public void Each_showcase_stands(string view)
    {
        var page = Show("Showcase");
        online.Pass(0.2);
        Assert.True(Operations.Call(page, view));
        online.Pass(4);
        foreach (var (width, height) in (ReadOnlySpan<(int, int)>)[(1366, 768), (1080, 1920)])
        {
            Screen.Resize(width, height);
            online.Pass(1);
            Assert.Equal("", SeenTexts.FindClash());
        }
        Check.NoErrors();
    }

    [Fact]
    public void A_page_that_asks_the_server_is_answered()
    {
        Show("Mailbox");
        online.Until(() => Scene.FindFirst<MailListItemUI>() is not null);
        Check.NoErrors();
    }

    private static SceneObject Show(string page)
    {
        var sheet = SceneObject.Create("Canvas", null, typeof(RectTransform));
        sheet.Add<Canvas>();
        return Templates.Get(page)!.Instantiate(sheet.Transform);
    }
}
