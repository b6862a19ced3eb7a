using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>Signing in, linking, and the panel where the player secures the account.</summary>
public sealed class AccountTests : IDisposable
{
    private readonly OnlineWorld world = new();
    private readonly List<string> heard = [];

    public AccountTests() => Preferences.Delete("QVAuthData");

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("guest", "", "started|signed in", AuthType.Guest)]
    [InlineData("guest", "request", "started|The request failed.", AuthType.NotDetermined)]
    [InlineData("google", "", "started|signed in", AuthType.GooglePlayGames)]
    [InlineData("google", "platform-unavailable", "started|Game services are not available.", AuthType.NotDetermined)]
    [InlineData("google", "platform-error", "started|The platform refused the sign-in.", AuthType.NotDetermined)]
    [InlineData("google", "platform-without-result", "started|Game services did not answer.", AuthType.NotDetermined)]
    [InlineData("google", "authentication", "started|The sign-in was refused.", AuthType.NotDetermined)]
    [InlineData("facebook", "", "started|signed in", AuthType.Facebook)]
    [InlineData("facebook", "social-missing", "started|Facebook login result is null.", AuthType.NotDetermined)]
    [InlineData("facebook", "social-error", "started|[Facebook Login] Cancelled or failed with error: The network refused the login.", AuthType.NotDetermined)]
    [InlineData("facebook", "social-cancelled", "started|[Facebook Login] Cancelled or failed with error: {\"cancelled\":true}", AuthType.NotDetermined)]
    [InlineData("facebook", "social-empty", "started|[Facebook Login] empty result", AuthType.NotDetermined)]
    [InlineData("facebook", "social-without-token", "started|[Facebook Login] Token was null or empty", AuthType.NotDetermined)]
    [InlineData("automatic", "", "Invalid auth type", AuthType.NotDetermined)]
    public void Every_attempt_ends_in_one_event(string kind, string fault, string events, AuthType remembered)
    {
        if (fault.Length > 0)
            world.Server.Faults.Set("sign-in", fault);
        var manager = Manager();
        Sign(manager, kind);
        world.Pass(31);
        Assert.Equal(events, string.Join('|', heard));
        var kept = JsonConvert.DeserializeObject<AuthData>(Preferences.GetString("QVAuthData")) ?? AuthData.Empty;
        Assert.Equal((remembered, ""), (kept.authType, kept.idToken));
    }

    [Fact]
    public void The_next_start_resumes_the_account_without_asking()
    {
        Sign(Manager(), "google");
        world.Until(() => heard.Contains("signed in"));
        string player = world.Services.Accounts.PlayerId!;
        world.Services.Accounts.SignOut();
        heard.Clear();

        Sign(Manager(), "automatic");
        world.Until(() => heard.Contains("signed in"));
        Assert.Equal((player, AuthType.GooglePlayGames), (world.Services.Accounts.PlayerId, Manager().AuthData.authType));

        // Without the cached session the buttons come back.
        world.Server.Faults.Set("sign-in", "no-session");
        Assert.Equal(AuthType.NotDetermined, Manager().AuthData.authType);
    }

    [Fact]
    public void Each_server_remembers_the_way_back_to_the_hero_who_was_logged_out_there()
    {
        Playing.Start();
        world.LogIn();
        var manager = Manager();
        manager.LinkWithFacebook();
        world.Until(() => manager.AuthData.authType == AuthType.Facebook);
        manager.Logout(_ => { });
        world.Until(() => ZavikAuthManager.WayBack == AuthType.Facebook);

        var home = OutsideServices.Current;
        OutsideServices.Current = StandIns.For(
            new ServerInvitation("localhost", 1, "friend", home.LoginKey, home.LoginIv), new Faults(), new StandInOptions { Dialogs = new TestDialogs() });
        Assert.Null(ZavikAuthManager.WayBack);
        OutsideServices.Current = home;
        Sign(manager, "facebook");
        world.Until(() => ZavikAuthManager.WayBack is null);
    }

    [Fact]
    public void The_panel_links_saves_and_logs_out()
    {
        var hub = Playing.Start();
        world.LogIn();
        var panel = Templates.Get("AccountSettings")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<AccountSettingsController>()!;
        world.Pass(1);
        Assert.Equal((true, 0f), (hub.gamePaused, Time.Scale));
        Assert.Contains(world.Services.Accounts.PlayerId!, panel.playerId.Text);
        Assert.Equal("save logout google facebook", Offered());

        TestInput.Click(panel.facebookLoginButton.Object);
        world.Pass(1);
        Assert.Equal("save logout google delete", Offered());
        Assert.EndsWith("Facebook.", panel.mainText.Text);
        TestInput.Click(Assert.Single(Scene.FindAll<AccountLinkedSuccessfulPopUp>()).closeButton.Object);
        world.Pass(0.5);

        TestInput.Click(panel.saveToCloudButton.Object);
        world.Until(() => OnlineWorld.TopPopUp is not null);
        Assert.Equal("Your progress is saved.", OnlineWorld.TopPopUp!.message.Text);
        CloseMessage(0);

        // Without a line the save fails, and the player stays signed in.
        world.Server.Faults.Set("server", "refuse");
        world.Connection.GetWebSocket()!.Abort();
        world.Pass(0.05);
        panel.OnLogoutAccepted();
        world.Until(() => OnlineWorld.TopPopUp is not null);
        Assert.Equal("Failed to log out.", OnlineWorld.TopPopUp!.message.Text);
        Assert.True(world.Services.Accounts.IsSignedIn);

        // The notice of the connection lies over the message until the line is back.
        world.Server.Faults.Clear();
        world.Pass(8);
        world.Until(() => world.Connection.ConnectedAndLoggedIn);
        CloseMessage(0);
        TestInput.Click(panel.logoutButton.Object);
        world.Pass(0.6);
        CloseMessage(1);
        world.Until(() => GameLoop.QuitRequested);
        Assert.False(world.Services.Accounts.HasCachedSession);

        string Offered() => string.Join(' ', new[]
        {
            ("save", panel.saveToCloudButton), ("logout", panel.logoutButton), ("apple", panel.appleLoginButton), ("google", panel.googleLoginButton),
            ("facebook", panel.facebookLoginButton), ("delete", panel.deleteAccountButton),
        }.Where(button => button.Item2.Object.Active).Select(button => button.Item1));

        void CloseMessage(int button)
        {
            world.Pass(0.6);
            TestInput.Click(OnlineWorld.TopPopUp!.buttons[button].Object);
            world.Pass(0.5);
        }
    }

    [Fact]
    public void A_linked_hero_whom_play_has_found_is_no_guest()
    {
        Playing.Start();
        world.LogIn();
        Manager().AuthData = new(AuthType.Guest, "");
        world.Services.SocialNetwork.LogIn([], _ => { });
        world.Services.Accounts.LinkWithFacebook(world.Services.SocialNetwork.AccessToken!);
        var manager = Templates.Get("AccountSettings")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<ZavikAuthManager>()!;

        world.Until(() => manager.AuthData.authType == AuthType.Facebook);
    }

    /// <summary>The server ends the line, and until the game ends the watchdog would connect and log in again.</summary>
    [Fact]
    public void A_deleted_account_leaves_no_new_one_behind()
    {
        Playing.Start();
        world.LogIn();
        var deletion = Manager().DeleteAccount();

        world.Until(() => deletion.IsCompleted);
        world.Pass(20);

        Assert.True(deletion.IsCompletedSuccessfully);
        Assert.False(world.Services.Accounts.HasCachedSession);
        Assert.Equal(0, world.Server.Data.First("SELECT count(*) FROM account", row => row.GetInt32(0)));
    }

    [Fact]
    public void Closing_the_panel_lets_the_game_go_on()
    {
        var hub = Playing.Start();
        world.LogIn();
        var panel = Templates.Get("AccountSettings")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<AccountSettingsController>()!;
        world.Pass(1);
        TestInput.Click(panel.closeButton!.Object);
        world.Pass(1);
        Assert.False(panel.Alive());
        Assert.Equal((false, 1f), (hub.gamePaused, Time.Scale));
    }

    private ZavikAuthManager Manager()
    {
        var manager = SceneObject.Create("Auth").Add<ZavikAuthManager>();
        manager.OnAuthStart += () => heard.Add("started");
        manager.OnAuthFail += heard.Add;
        return manager;
    }

    private void Sign(ZavikAuthManager manager, string kind)
    {
        world.Services.Accounts.SignedIn += () => heard.Add("signed in");
        Action sign = kind switch
        {
            "guest" => manager.LoginAsGuest,
            "google" => manager.LoginWithGooglePlayGames,
            "facebook" => manager.LoginWithFacebook,
            _ => manager.AutoLogin,
        };
        sign();
    }
}
