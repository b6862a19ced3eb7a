namespace Game.Tests;

/// <summary>Tests the game's connection to the real server.</summary>
public sealed class ConnectionTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Guest_logs_in_saves_and_disconnects(bool overSocket)
    {
        using var online = new OnlineGame(overSocket);
        var hub = TestGame.Start();
        var states = new List<LoginState>();
        bool? isSaved = null;
        online.LogIn(server => server.LoginStateChanged += states.Add);
        var server = online.Connection;
        bool isConfirmed = false, isAnswered = false;
        server.OnSaveGameSuccess += () => isConfirmed = true;
        server.OnGetGameFeaturesData += features => isAnswered = features.Features.Count > 0;

        hub.playerLevelController.playerLevel = 42;
        ST.SaveManager.ForcedRemoteAndLocalSave(saved => isSaved = saved);
        server.SendGetGameFeatures();
        online.RunUntil(() => isConfirmed && isAnswered);

        Assert.True(isSaved);
        Assert.Equal([LoginState.LoggingIn, LoginState.LoggedIn], states);
        Assert.False(string.IsNullOrEmpty(server.ReconnectToken));

        GameLoop.Shutdown();
        Assert.Equal(SocketState.Closed, server.GetWebSocketState());
    }

    [Fact]
    public void Save_is_restored_on_a_new_device()
    {
        using var online = new OnlineGame();
        var hub = TestGame.Start();
        online.LogIn();
        hub.playerLevelController.playerLevel = 42;
        bool isConfirmed = false;
        online.Connection.OnSaveGameSuccess += () => isConfirmed = true;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        online.RunUntil(() => isConfirmed);

        var cloud = SceneObject.Create("Cloud").Add<ZavikCloudManager>();
        SaveManager.CombinedPlayerSaveData? copy = null;
        Download().Forget();
        online.RunUntil(() => copy is not null);
        Assert.Equal(42, copy!.playerProgressData.level.Value);

        // If the game logs in with an older save, the server sends back the newer one.
        TestGame.Start();
        LoginSuccessData? login = null;
        online.LogIn(server => server.OnLoginSuccess += answer => login = answer);
        Assert.Equal(42, GameServerManager.SaveOf(login!)!.playerProgressData.level.Value);

        async Task Download() => copy = await cloud.GetPlayerData();
    }

    [Fact]
    public void Progress_lost_through_a_wrong_date_during_play_is_restored_at_the_next_start()
    {
        using var online = new OnlineGame();
        TestGame.Start();
        online.LogIn();
        var (progress, account) = (ST.SaveManager.playerProgressData, ST.SaveManager.playerAccountData);
        progress.loyaltyData.GetLoyaltyData("Weekly");
        progress.loyaltyData.loyaltyPointsGained = 350;

        SetClock("2027-09-20T12:00:00", 2027);
        progress.loyaltyData.GetLoyaltyData("Weekly");
        Assert.Equal(0, progress.loyaltyData.loyaltyPointsGained.Value);
        SetClock("2026-05-13T12:10:00", 2026);
        account.lastDate = ZavikTimeManager.ServerTime;
        ClockChangeBackup.CheckDate(new(progress, ST.SaveManager.playerWorldData, account), ZavikTimeManager.ServerTime);

        Assert.Equal(350, progress.loyaltyData.loyaltyPointsGained.Value);

        void SetClock(string time, int year)
        {
            online.RunServerCommand("time set " + time);
            online.RunUntil(() => ZavikTimeManager.ServerTime.Year == year);
        }
    }

    [Fact]
    public void Game_is_paused_until_a_lost_connection_is_restored()
    {
        using var online = new OnlineGame();
        online.LogIn();
        var server = online.Connection;
        string token = server.ReconnectToken!;
        int logins = 0;
        server.OnLoginSuccess += _ => logins++;
        online.Run(1);
        Assert.Null(ConnectionWarning);

        server.GetWebSocket()!.Abort();
        online.Run(0.35);
        Assert.Equal("Connection lost. Reconnecting…", ConnectionWarning);
        Assert.Equal(0, Time.Scale);

        // The game tries to reconnect every eight seconds.
        online.Run(8);
        online.RunUntil(() => server.ConnectedAndLoggedIn);
        online.Run(0.5);
        Assert.Equal((1, token), (logins, server.ReconnectToken));
        Assert.Null(ConnectionWarning);
        Assert.Equal(1, Time.Scale);
    }

    /// <summary>Logs in, then ends the connection. The server doesn't answer attempts to reconnect. Returns the old socket.</summary>
    private static GameSocket LoseHangingServer(OnlineGame online)
    {
        online.LogIn();
        online.Server.Faults.Set("server", "hang");
        var socket = online.Connection.GetWebSocket()!;
        socket.Abort();
        return socket;
    }

    [Fact]
    public void Socket_that_hangs_while_connecting_is_replaced()
    {
        using var online = new OnlineGame();
        var oldSocket = LoseHangingServer(online);
        var server = online.Connection;
        online.Run(9);
        Assert.Equal("Connecting…", ConnectionWarning);
        online.Run(5);
        Assert.Equal("Still trying to connect…", ConnectionWarning);
        online.Run(3);
        Assert.NotSame(oldSocket, server.GetWebSocket());

        online.Server.Faults.Clear();
        online.RunUntil(() => server.ConnectedAndLoggedIn);
    }

    /// <summary>On a very slow network, opening a connection can take longer than the first attempt lasts.</summary>
    [Fact]
    public void Second_attempt_to_connect_lasts_longer()
    {
        using var online = new OnlineGame();
        var oldSocket = LoseHangingServer(online);
        var server = online.Connection;
        online.RunUntil(() => server.GetWebSocket() is { State: SocketState.Connecting } socket && socket != oldSocket);
        var secondSocket = server.GetWebSocket();

        online.Run(10);

        Assert.Same(secondSocket, server.GetWebSocket());
    }

    [Fact]
    public void Banned_player_sees_the_reason_and_cannot_reconnect()
    {
        using var online = new OnlineGame();
        online.LogIn();
        var server = online.Connection;
        var received = new List<string>();
        server.OnKick += kick => received.Add(kick.Reason);
        server.OnError += error => received.Add($"{error.Code} {error.Message}");
        server.OnClose += () => received.Add("closed");
        server.LoginStateChanged += state => received.Add(state.ToString());

        online.RunServerCommand($"ban {online.Services.Accounts.PlayerId}");
        online.RunUntil(() => received.Contains("closed"));
        Assert.Equal(["This account is disabled.", "LoggedOut", "closed"], received);

        received.Clear();
        online.Run(8.5);
        online.RunUntil(() => received.Contains("closed"));
        Assert.Equal(["LoggingIn", "LoginError This account is disabled.", "LoggedOut", "closed"], received);
        online.Run(0.3);
        Assert.EndsWith("…\nThis account is disabled.", ConnectionWarning);

        // The second ban command lifts the ban, so the next attempt succeeds.
        online.RunServerCommand($"ban {online.Services.Accounts.PlayerId}");
        online.Run(8.5);
        online.RunUntil(() => server.ConnectedAndLoggedIn);
    }

    [Fact]
    public void Server_time_follows_the_server_and_stops_while_offline()
    {
        using var online = new OnlineGame();
        online.LogIn();
        online.RunServerCommand("time set 2026-03-01T00:00:00");
        online.RunUntil(() => ZavikTimeManager.ServerTime.Year == 2026 && ZavikTimeManager.ServerTime.Month == 3);
        Assert.Equal(DateTimeKind.Utc, ZavikTimeManager.ServerTime.Kind);

        var before = ZavikTimeManager.Now();
        Time.Scale = 0;
        online.Run(5);
        Assert.Equal(5, (ZavikTimeManager.ServerTime - before).TotalSeconds, 0.3);
        Assert.Equal("1h 1m 1s", ST.GetRelativeTime(ZavikTimeManager.ServerTime.AddSeconds(-3661)));

        // A ping corrects the server time every ten seconds.
        ZavikTimeManager.ServerTime = before.AddDays(-9);
        online.Run(10);
        online.RunUntil(() => ZavikTimeManager.ServerTime > before.AddMinutes(-1));

        online.Server.Faults.Set("server", "refuse");
        online.Connection.GetWebSocket()!.Abort();
        online.Run(0.1);
        before = ZavikTimeManager.ServerTime;
        online.Run(3);
        Assert.Equal(before, ZavikTimeManager.ServerTime);
    }

    [Fact]
    public void Requests_that_cannot_be_sent_report_the_reason()
    {
        using var online = new OnlineGame();
        online.SignIn();
        var server = SceneObject.Create("Server").Add<GameServerManager>();
        var failures = new List<string>();
        server.Initialize();
        server.SendGetDiscordToken(OnSentSuccess: null, failures.Add);
        server.ConnectToWebSocket().Forget();
        online.RunUntil(() => server.GetWebSocketState() == SocketState.Open);
        server.SendSaveGame("no json", OnSentSuccess: null, failures.Add);
        server.SendGetDiscordToken(OnSentSuccess: null, failures.Add);
        server.Login("forged", saveData: null, OnSentSuccess: null, failures.Add);
        server.Login("forged", saveData: null, OnSentSuccess: null, failures.Add);
        online.RunUntil(() => failures.Count == 4);

        Assert.Equal("WebSocket is not open.", failures[0]);
        Assert.Contains("Trying to send a packet while not logged in.", failures);
        Assert.Contains("Already logging in.", failures);
    }

    [Fact]
    public void Small_packet_does_not_overtake_a_large_one()
    {
        using var online = new OnlineGame();
        online.LogIn();
        var sent = new List<string>();

        online.Connection.SendPacket(new() { Type = PacketType.GetServerTime, Data = Enumerable.Repeat("data", 1_000_000) }, () => sent.Add("large"));
        online.Connection.SendPacket(new() { Type = PacketType.GetServerTime }, () => sent.Add("small"));

        online.RunUntil(() => sent.Count == 2);
        Assert.Equal(["large", "small"], sent);
    }

    [Fact]
    public void Messages_are_delivered_in_order_even_after_invalid_ones()
    {
        using var online = new OnlineGame();
        var server = SceneObject.Create("Server").Add<GameServerManager>();
        var received = new List<string>();
        server.OnIngameMessage += message => received.Add("first " + message.Message);
        server.OnIngameMessage += message => received.Add("second " + message.Message);
        server.OnGuildMenu += _ => received.Add("guild");

        foreach (string packet in new[]
        {
            """{"type":"GuildMenu","data":{"guild_members":3}}""",
            """{"type":"RejectGuildJoinRequest","data":{"player_id":"x"}}""",
            """{"type":"Leaderboards","data":{"leaderboards":[]}}""",
            """{"type":"IngameMessage","data":{"sender_name":null,"message":"hello"}}""",
        })
            server.HandlePacket(PacketJson.Read(packet));

        Assert.Equal(["first hello", "second hello"], received);
    }

    [Fact]
    public void Player_status_follows_the_messages_of_the_server()
    {
        using var online = new OnlineGame();
        var hub = TestGame.Start();
        online.LogIn();
        var client = hub.playerClientData;
        var changes = new List<string>();
        client.OnUnreadMailCountChanged += count => changes.Add($"mail {count}");
        client.OnPlayerDiscordIdChanged += id => changes.Add($"discord {id}");
        online.Connection.InitialPlayerStatus = new() { UnreadInboxMessageCount = 3, ServerTester = true };
        client.Initialize();
        Assert.Equal((3, false), (client.UnreadMailCount, client.IsServerTester()));
        Assert.Null(online.Connection.InitialPlayerStatus);

        client.OnPlayerStatus(new() { UnreadInboxMessageCount = 3, ServerTester = true });
        client.OnMessageReceive(new() { Title = "Hello" });
        client.UnreadMailCount--;
        online.RunServerCommand($"link {online.Services.Accounts.PlayerId} 4711");
        online.RunUntil(() => client.PlayerDiscordId is not null);

        Assert.True(client.IsServerTester());
        Assert.Equal(["mail 4", "mail 3", "discord 4711"], changes);
    }

    [Theory]
    [InlineData("")]
    [InlineData("wrong-type")]
    public void Remote_configuration_falls_back_to_default_values(string fault)
    {
        using var online = new OnlineGame();
        var config = SceneObject.Create("Config").Add<ConfigManager>();
        if (fault.Length > 0)
            online.Server.Faults.Set("configuration", fault);
        bool isFetched = false;
        online.Services.Configuration.FetchCompleted += _ => isFetched = true;
        Assert.Equal(20, config.GetConfigInt("announcement_minLevel"));
        online.Services.Configuration.Fetch().Forget();
        online.RunUntil(() => isFetched);

        Assert.Equal(
            (20, 1f, "default"),
            (config.GetConfigInt("announcement_minLevel"), config.GetConfigFloat("mastery_xp_multiplier"), config.GetConfigString("variant_id")));
        Log.Clear();
        Assert.Equal((0, 0f, null), (config.GetConfigInt("typo"), config.GetConfigFloat("typo"), config.GetConfigString("typo")));
        Assert.Equal("Config key 'typo' not found.", Log.Entries[0].Text);
    }

    private static string? ConnectionWarning => Scene.FindAll<GenericBlockerIndependent>().SingleOrDefault()?.text.Text;
}
