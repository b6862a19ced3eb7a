using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>Tests signing in, linking accounts, and the account window.</summary>
public sealed class AccountTests : IDisposable
{
    private readonly OnlineGame online = new();
    private readonly List<string> received = [];

    public void Dispose() => online.Dispose();

    [Theory]
    [InlineData("guest", "", "started|signed in", AuthType.Guest)]
    [InlineData("guest", "request", "started|The request failed.", AuthType.NotDetermined)]
    [InlineData("google", "", "started|signed in", AuthType.GooglePlayGames)]
    [InlineData("google", "platform-unavailable", "started|Game services are not available.", AuthType.NotDetermined)]
    [InlineData("google", "platform-error", "started|The platform refused the sign-in.", AuthType.NotDetermined)]
    [InlineData("google", "platform-without-result", "started|Game services didn't respond.", AuthType.NotDetermined)]
    [InlineData("google", "authentication", "started|The sign-in was refused.", AuthType.NotDetermined)]
    [InlineData("facebook", "", "started|signed in", AuthType.Facebook)]
    [InlineData("facebook", "social-missing", "started|Facebook login result is null.", AuthType.NotDetermined)]
    [InlineData("facebook", "social-error", "started|[Facebook Login] Cancelled or failed with error: The network refused the login.", AuthType.NotDetermined)]
    [InlineData("facebook", "social-cancelled", "started|[Facebook Login] Cancelled or failed with error: {\"cancelled\":true}", AuthType.NotDetermined)]
    [InlineData("facebook", "social-empty", "started|[Facebook Login] empty result", AuthType.NotDetermined)]
    [InlineData("facebook", "social-without-token", "started|[Facebook Login] Token was null or empty", AuthType.NotDetermined)]
    [InlineData("automatic", "", "Invalid auth type", AuthType.NotDetermined)]
    public void Every_sign_in_attempt_ends_with_one_event(string kind, string fault, string events, AuthType remembered)
    {
        if (fault.Length > 0)
            online.Server.Faults.Set("sign-in", fault);
        var manager = CreateManager();
        SignIn(manager, kind);
        online.Run(31);
        Assert.Equal(events, string.Join('|', received));
        var kept = JsonConvert.DeserializeObject<AuthData>(Preferences.GetString("QVAuthData")) ?? AuthData.Empty;
        Assert.Equal((remembered, ""), (kept.authType, kept.idToken));
    }

    [Fact]
    public void Next_start_signs_in_automatically()
    {
        SignIn(CreateManager(), "google");
        online.RunUntil(() => received.Contains("signed in"));
        string player = online.Services.Accounts.PlayerId!;
        online.Services.Accounts.SignOut();
        received.Clear();

        SignIn(CreateManager(), "automatic");
        online.RunUntil(() => received.Contains("signed in"));
        Assert.Equal((player, AuthType.GooglePlayGames), (online.Services.Accounts.PlayerId, CreateManager().AuthData.authType));

        // Without a cached session, the player has to choose how to sign in.
        online.Server.Faults.Set("sign-in", "no-session");
        Assert.Equal(AuthType.NotDetermined, CreateManager().AuthData.authType);
    }

    [Fact]
    public void Each_server_remembers_the_last_way_to_sign_in()
    {
        TestGame.Start();
        online.LogIn();
        var manager = CreateManager();
        manager.LinkWithFacebook();
        online.RunUntil(() => manager.AuthData.authType == AuthType.Facebook);
        manager.Logout(_ => { });
        online.RunUntil(() => ZavikAuthManager.ReturnAuthType == AuthType.Facebook);

        var home = OutsideServices.Current;
        OutsideServices.Current = StandIns.For(
            new ServerInvitation("localhost", 1, "friend", home.LoginKey, home.LoginIv), new Faults(), new StandInOptions { Dialogs = new TestDialogs() });
        Assert.Null(ZavikAuthManager.ReturnAuthType);
        OutsideServices.Current = home;
        SignIn(manager, "facebook");
        online.RunUntil(() => ZavikAuthManager.ReturnAuthType is null);
    }

    [Fact]
    public void New_name_and_avatar_apply_only_after_confirmation()
    {
        TestGame.Start();
        online.SignIn();
        var account = ST.SaveManager.playerAccountData;
        foreach (bool isConfirmed in new[] { false, true })
        {
            var window = WindowHelper.Open<PlayerDetailsController>(ST.UIManager.OpenPlayerDetails);
            window.playerNameInput.Text = "Ash";
            var avatar = window.avatarDisplays[2];
            TestInput.Click(avatar.Object);
            Assert.Same(avatar, Assert.Single(window.avatarDisplays, static avatar => avatar.feedbackBorder!.Object.Active));
            TestInput.Click(isConfirmed ? window.applyButton.Object : window.closeButton!.Object);
            TestInput.Wait(0.5);
            Assert.Equal(isConfirmed, (account.playerName, account.avatarIndex) == ("Ash", ST.UIManager.avatarSpriteDictionary.Keys.ElementAt(2)));
        }
    }

    [Fact]
    public void Account_window_can_link_an_account_save_and_log_out()
    {
        var hub = TestGame.Start();
        online.LogIn();
        var panel = Templates.Get("AccountSettings")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<AccountSettingsController>()!;
        online.Run(1);
        Assert.Equal((true, 0f), (hub.gamePaused, Time.Scale));
        Assert.Contains(online.Services.Accounts.PlayerId!, panel.playerId.Text);
        Assert.Equal("save logout google facebook", VisibleButtons());

        TestInput.Click(panel.facebookLoginButton.Object);
        online.Run(1);
        Assert.Contains(Audio.Played, static sound => sound.Clip == "positive");
        Assert.Equal("save logout google delete", VisibleButtons());
        Assert.EndsWith("Facebook.", panel.mainText.Text);
        TestInput.Click(Assert.Single(Scene.FindAll<AccountLinkedSuccessfulPopUp>()).closeButton.Object);
        online.Run(0.5);

        TestInput.Click(panel.saveToCloudButton.Object);
        online.RunUntil(() => OnlineGame.TopPopUp is not null);
        Assert.Equal("Your progress is saved.", OnlineGame.TopPopUp!.message.Text);
        CloseMessage(0);

        // Without a connection, saving fails and the player stays signed in.
        online.Server.Faults.Set("server", "refuse");
        online.Connection.GetWebSocket()!.Abort();
        online.Run(0.05);
        panel.OnLogoutAccepted();
        online.RunUntil(() => OnlineGame.TopPopUp is not null);
        Assert.Equal("Failed to log out.", OnlineGame.TopPopUp!.message.Text);
        Assert.True(online.Services.Accounts.IsSignedIn);

        // The connection warning covers the message until the game is connected again.
        online.Server.Faults.Clear();
        online.Run(8);
        online.RunUntil(() => online.Connection.ConnectedAndLoggedIn);
        CloseMessage(0);
        TestInput.Click(panel.logoutButton.Object);
        online.Run(0.6);
        CloseMessage(1);
        online.RunUntil(() => GameLoop.QuitRequested);
        Assert.False(online.Services.Accounts.HasCachedSession);

        string VisibleButtons() => string.Join(' ', new[]
        {
            ("save", panel.saveToCloudButton), ("logout", panel.logoutButton), ("apple", panel.appleLoginButton), ("google", panel.googleLoginButton),
            ("facebook", panel.facebookLoginButton), ("delete", panel.deleteAccountButton),
        }.Where(button => button.Item2.Object.Active).Select(button => button.Item1));

        void CloseMessage(int button)
        {
            online.Run(0.6);
            TestInput.Click(OnlineGame.TopPopUp!.buttons[button].Object);
            online.Run(0.5);
        }
    }

    [Fact]
    public void Linked_account_is_not_treated_as_a_guest()
    {
        TestGame.Start();
        online.LogIn();
        CreateManager().AuthData = new(AuthType.Guest, "");
        online.Services.SocialNetwork.LogIn([], _ => { });
        online.Services.Accounts.LinkWithFacebook(online.Services.SocialNetwork.AccessToken!);
        var manager = Templates.Get("AccountSettings")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<ZavikAuthManager>()!;

        online.RunUntil(() => manager.AuthData.authType == AuthType.Facebook);
    }

    /// <summary>The server closes the connection. If the game reconnected and logged in, it would create a new account.</summary>
    [Fact]
    public void Deleting_an_account_does_not_create_a_new_one()
    {
        TestGame.Start();
        online.LogIn();
        var deletion = CreateManager().DeleteAccount();

        online.RunUntil(() => deletion.IsCompleted);
        online.Run(20);

        Assert.True(deletion.IsCompletedSuccessfully);
        Assert.False(online.Services.Accounts.HasCachedSession);
        Assert.Equal(0, online.Server.Data.First("SELECT count(*) FROM account", row => row.GetInt32(0)));
    }

    [Fact]
    public void Closing_the_account_window_resumes_the_game()
    {
        var hub = TestGame.Start();
        online.LogIn();
        var panel = Templates.Get("AccountSettings")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<AccountSettingsController>()!;
        online.Run(1);
        TestInput.Click(panel.closeButton!.Object);
        online.Run(1);
        Assert.False(panel.Alive());
        Assert.Equal((false, 1f), (hub.gamePaused, Time.Scale));
    }

    private ZavikAuthManager CreateManager()
    {
        var manager = SceneObject.Create("Auth").Add<ZavikAuthManager>();
        manager.OnAuthStart += () => received.Add("started");
        manager.OnAuthFail += received.Add;
        return manager;
    }

    private void SignIn(ZavikAuthManager manager, string kind)
    {
        online.Services.Accounts.SignedIn += () => received.Add("signed in");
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
