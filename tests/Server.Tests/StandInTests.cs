using System.Net;
using System.Net.Sockets;
using Microsoft.Extensions.Time.Testing;
using Newtonsoft.Json.Linq;

namespace Server.Tests;

/// <summary>Tests the outside services through the same interfaces that the game uses.</summary>
public sealed class StandInTests : IDisposable, ITestDialogs, IStoreListener
{
    private readonly TestWorld world = new(onDisk: true);
    private readonly List<string> events = [];
    private IStoreController? store;
    private bool accepts = true;
    private decimal savings = 100;
    private PlayMoney? money;
    private Action? duringConfirmation;

    public void Dispose() => world.Dispose();

    [Fact]
    public async Task Guest_keeps_account_until_session_is_cleared()
    {
        var accounts = Services().Accounts;
        int signIns = 0;
        accounts.SignedIn += () => signIns++;
        Assert.False(accounts.HasCachedSession);
        await accounts.SignInAnonymously();
        string first = accounts.PlayerId!;
        Assert.Matches("^[A-Za-z]{20}[0-9]{5}$", first);
        Assert.Equal(new DateTime(2026, 1, 1, 12, 0, 0), (await accounts.GetPlayerInformation()).CreatedAt);

        var next = Services().Accounts;
        Assert.True(next.HasCachedSession);
        await next.SignInAnonymously();
        Assert.Equal(first, next.PlayerId);

        next.SignOut(clearCredentials: true);
        Assert.False(next.IsSignedIn);
        await next.SignInAnonymously();
        Assert.NotEqual(first, next.PlayerId);
        Assert.Equal(1, signIns);
    }

    [Fact]
    public async Task Player_keeps_id_after_world_is_lost()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string player = accounts.PlayerId!;

        world.Restart(meanwhile: () => File.Delete(Path.Combine(world.Folder, "world.db")));
        var after = Services().Accounts;
        await after.SignInAnonymously();

        Assert.Equal(player, after.PlayerId);
    }

    /// <summary>The running game writes its save to the empty folder again, so the player must get the same id.</summary>
    [Fact]
    public async Task Player_keeps_id_after_files_are_lost_while_playing()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string player = accounts.PlayerId!;
        File.Delete(Path.Combine(world.Folder, "device.json"));
        File.Delete(Path.Combine(world.Folder, "device.json.copy"));
        world.Pass(TimeSpan.FromMinutes(1));

        world.Restart(meanwhile: () => File.Delete(Path.Combine(world.Folder, "world.db")));
        var after = Services().Accounts;
        await after.SignInAnonymously();

        Assert.Equal(player, after.PlayerId);
    }

    /// <summary>If the player hasn't linked an account, only the session on the device leads to their hero.</summary>
    [Theory]
    [InlineData("{}", null)]
    [InlineData("{}", "{}")]
    [InlineData("damaged", "damaged")]
    [InlineData("damaged", "damaged", true)]
    [InlineData("""{"Session":{"Player":"SomewhereElseEntirely12345","Secret":"theirs"},"PlatformSecret":"p"}""", "{}")]
    public async Task Device_without_session_finds_its_hero_again(string deviceFile, string? copy, bool isLinked = false)
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string player = accounts.PlayerId!;
        world.LogIn(player);
        // Later, a friend has played on this server from another device.
        world.Pass(TimeSpan.FromMinutes(1));
        world.LogIn((string)(await world.Server.AskService("sign-in/guest", [], peer: "10.0.0.1"))["player"]!);

        File.WriteAllText(Path.Combine(world.Folder, "device.json"), deviceFile);
        if (copy is not null)
            File.WriteAllText(Path.Combine(world.Folder, "device.json.copy"), copy);
        // The game asks for this permission before it signs in, and may be closed in between.
        Services().Notifications.RequestPermission(NotificationKinds.Badge, explainFirst: true, _ => { });
        var services = Services();
        accounts = services.Accounts;
        await (isLinked ? accounts.SignInWithGooglePlayGames(Credentials(services)) : accounts.SignInAnonymously());

        Assert.Equal(player, accounts.PlayerId);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task New_player_never_gets_hero_of_friend(bool hasSignedIn)
    {
        if (hasSignedIn)
            await Services().Accounts.SignInAnonymously();
        string friend = (string)(await world.Server.AskService("sign-in/guest", [], peer: "10.0.0.1"))["player"]!;
        world.LogIn(friend);

        DeleteDeviceFile();
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();

        Assert.NotEqual(friend, accounts.PlayerId);
    }

    /// <summary>A world from an older version doesn't say which player uses the server's own computer.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Old_world_belongs_to_its_first_player_unless_made_for_friends(bool isForFriends)
    {
        // An account that has never had a save doesn't count.
        world.NewPlayer();
        world.Pass(TimeSpan.FromMinutes(1));
        string oldest = world.LogIn("Ann", 100).Player;
        world.Server.Data.Run("DELETE FROM setting WHERE name = 'player at home'");
        string ownKeys = $$"""{"loginKey":"{{new string('k', 32)}}","loginIv":"{{new string('i', 16)}}","testerCodes":[]}""";
        if (isForFriends)
            File.WriteAllText(Path.Combine(world.Folder, ServerSettings.FileName), ownKeys);
        world.Restart();

        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();

        Assert.Equal(!isForFriends, accounts.PlayerId == oldest);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Players_on_same_computer_never_get_each_others_hero(bool isLinked)
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string first = accounts.PlayerId!;
        world.LogIn(first);

        var services = Services("Bob");
        if (isLinked)
        {
            await services.Accounts.SignInWithGooglePlayGames(Credentials(services));
            services.Accounts.SignOut(clearCredentials: true);
        }
        await services.Accounts.SignInAnonymously();
        if (isLinked)
        {
            services.Accounts.SignOut(clearCredentials: true);
            await services.Accounts.SignInWithGooglePlayGames(Credentials(services));
        }
        string second = services.Accounts.PlayerId!;
        world.LogIn(second);
        Assert.NotEqual(first, second);

        DeleteDeviceFile();
        foreach (var (name, player) in new[] { (null, first), ("Bob", second), ("Bob", second) })
        {
            accounts = Services(name).Accounts;
            await accounts.SignInAnonymously();
            Assert.Equal(player, accounts.PlayerId);
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Visiting_another_server_keeps_session_of_own_server(bool hasWorld)
    {
        string path = Path.Combine(world.Folder, "visits", "device.json");
        Directory.CreateDirectory(Path.Combine(world.Folder, "visits", hasWorld ? "world" : ""));
        CachedSession home = new("Home", "1"), away = new("Away", "2");
        At(null).Session = home;

        // A folder without a world has only been used to visit other servers, so its old session belongs to one of them.
        Assert.Equal(hasWorld ? null : home, At("friend").Session);
        At("friend").Session = away;
        Assert.Equal((hasWorld ? home : null, away, null), (At(null).Session, At("friend").Session, At("another").Session));

        DeviceFile At(string? server) => new(path, server, new ServerLog(null));
    }

    [Fact]
    public async Task Player_id_is_rejected_without_its_secret()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();

        var forged = new JObject { ["player"] = accounts.PlayerId, ["secret"] = "guessed" };

        await Assert.ThrowsAsync<AuthenticationFailedException>(() => world.Server.AskService("sign-in/guest", forged, peer: null));
        forged = new JObject { ["name"] = accounts.PlayerId, ["player"] = accounts.PlayerId };
        await Assert.ThrowsAsync<AuthenticationFailedException>(() => world.Server.AskService("sign-in/guest", forged, peer: "10.0.0.1"));
    }

    /// <summary>After a failed start, the player can choose another way to sign in, although the device still has the guest's session.</summary>
    [Fact]
    public async Task Guest_who_signs_in_with_platform_keeps_hero()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string player = accounts.PlayerId!;

        for (int starts = 0; starts < 2; starts++)
        {
            var services = Services();
            await services.Accounts.SignInWithGooglePlayGames(Credentials(services));
            Assert.Equal(player, services.Accounts.PlayerId);
            services.Accounts.SignOut(clearCredentials: true);
        }
    }

    [Fact]
    public async Task Platform_account_can_only_be_linked_to_one_hero()
    {
        var services = Services();
        await services.Accounts.SignInAnonymously();
        string player = services.Accounts.PlayerId!;
        await services.Accounts.LinkWithGooglePlayGames(Credentials(services));
        var information = await services.Accounts.GetPlayerInformation();
        Assert.NotEqual("", information.GooglePlayGamesId);
        Assert.Equal("", information.FacebookId);

        services.Accounts.SignOut(clearCredentials: true);
        await services.Accounts.SignInAnonymously();
        var refusal = await Assert.ThrowsAsync<AuthenticationFailedException>(() => services.Accounts.LinkWithGooglePlayGames(Credentials(services)));
        Assert.StartsWith("This account is already linked to another hero.", refusal.Message);
        Assert.Contains("\"Google Play Games\"", refusal.Message);

        await services.Accounts.SignInWithGooglePlayGames(Credentials(services));
        Assert.Equal(player, services.Accounts.PlayerId);
    }

    /// <summary>The platforms recognize the device by its file, so a new file looks like another device to them.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Linked_accounts_still_work_after_device_file_is_lost(bool usesPlatformFirst)
    {
        var services = Services();
        await services.Accounts.SignInAnonymously();
        string player = services.Accounts.PlayerId!;
        await services.Accounts.LinkWithGooglePlayGames(Credentials(services));
        await services.Accounts.LinkWithFacebook(FacebookToken(services));
        world.LogIn(player);
        DeleteDeviceFile();

        services = Services();
        await (usesPlatformFirst ? services.Accounts.SignInWithFacebook(FacebookToken(services)) : services.Accounts.SignInAnonymously());
        services.Accounts.SignOut(clearCredentials: true);
        await services.Accounts.SignInWithGooglePlayGames(Credentials(services));

        Assert.Equal(player, services.Accounts.PlayerId);
    }

    [Fact]
    public async Task Session_is_renewed_before_it_expires()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string token = accounts.AccessToken!;

        for (int quarter = 0; quarter < 12; quarter++)
        {
            world.Time.Advance(TimeSpan.FromMinutes(15));
            Assert.True(accounts.IsAuthorized);
        }

        Assert.NotEqual(token, accounts.AccessToken);
        Assert.Equal("LoginSuccess", world.Connect().LogIn(accounts.AccessToken!, null)["type"]!.ToString());
    }

    /// <summary>When a computer wakes up, the time has jumped forward, but no timer has run yet.</summary>
    [Fact]
    public async Task Player_is_still_signed_in_after_computer_wakes_up()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();

        world.Time.AdjustTime(world.Time.GetUtcNow().AddHours(8));

        await accounts.GetPlayerInformation();
    }

    [Theory]
    [InlineData(-400)]
    [InlineData(3)]
    public async Task Session_lasts_even_if_clock_is_wrong(int days)
    {
        var clock = new FakeTimeProvider(world.Time.GetUtcNow().AddDays(days));
        var accounts = StandIns.For(world.Server, new StandInOptions { Dialogs = this, DataFolder = world.Folder, Time = clock }).Accounts;
        await accounts.SignInAnonymously();
        string token = accounts.AccessToken!;
        clock.Advance(TimeSpan.FromMinutes(50));
        Assert.Equal((true, token), (accounts.IsAuthorized, accounts.AccessToken));
        clock.Advance(TimeSpan.FromMinutes(15));
        Assert.True(accounts.IsAuthorized);
    }

    [Fact]
    public async Task Players_with_names_can_share_a_computer()
    {
        var ann = Services("Ann").Accounts;
        var bob = Services("Bob").Accounts;
        await ann.SignInAnonymously();
        await bob.SignInAnonymously();
        string annsId = ann.PlayerId!;
        Assert.NotEqual(annsId, bob.PlayerId);

        ann.SignOut(clearCredentials: true);
        var again = Services("Ann").Accounts;
        await again.SignInAnonymously();

        Assert.Equal(annsId, again.PlayerId);
        Assert.Throws<ServerStartException>(() => Services("../Ann"));
    }

    [Fact]
    public async Task Deleting_account_also_deletes_save()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string player = accounts.PlayerId!;
        world.LogIn(player);

        await accounts.DeleteAccount();

        Assert.Null(world.Server.Accounts.Find(player));
        Assert.Null(world.Server.Saves.Text(player));
        Assert.False(accounts.HasCachedSession);
    }

    [Fact]
    public async Task Cloud_provides_save_and_gift_codes()
    {
        Assert.Equal("OmAiZn93Og==", SaveScramble.Scramble("""{"a":1}""", "ABCDEFGHIJKLMNOPQRST", "p1"));
        var services = Services();
        await services.Accounts.SignInAnonymously();
        Assert.Empty(await services.Cloud.CallFunction("LoadGame", new Dictionary<string, object?>()));
        world.LogIn(services.Accounts.PlayerId!, TestWorld.Save(1, 2));

        string masked = (string)(await services.Cloud.CallFunction("LoadGame", new Dictionary<string, object?>()))["saveData"]!;
        Assert.Equal(SaveScramble.Scramble(TestWorld.Save(1, 2), services.ScrambleText, services.Accounts.PlayerId!), masked);

        var codes = await services.Cloud.LoadGameItems("gift_codes_v2", new HashSet<string> { "WELCOMETRAVELLER", "welcometraveller" });
        Assert.Equal("Gem", (string?)JObject.Parse(Assert.Single(codes).Value)["rewards"]!["currencyRewards"]![0]!["currencyType"]);
    }

    [Theory]
    [InlineData("LET-ME-TEST", true)]
    [InlineData("let-me-test", false)]
    [InlineData("", false)]
    public async Task Only_correct_code_makes_player_a_tester(string code, bool accepted)
    {
        var services = Services();
        await services.Accounts.SignInAnonymously();
        var game = world.LogIn(services.Accounts.PlayerId!);

        var answer = await services.Cloud.CallFunction("ActivateTestAccount", new Dictionary<string, object?> { ["AccessToken"] = code });

        Assert.Equal(accepted, (bool)answer["success"]!);
        Assert.Equal(accepted ? "true" : null, game.Receive()?["data"]!["server_tester"]!.ToString());
    }

    [Fact]
    public async Task Cloud_call_without_answer_fails_after_10_seconds()
    {
        var services = Services();
        await services.Accounts.SignInAnonymously();
        world.Execute("fail cloud no-answer");

        var call = services.Cloud.CallFunction("LoadGame", new Dictionary<string, object?>());
        Assert.False(call.IsCompleted);
        world.Time.Advance(TimeSpan.FromSeconds(10));

        Assert.Equal("The online services didn't respond.", (await Assert.ThrowsAsync<RequestFailedException>(() => call)).Message);
    }

    [Fact]
    public async Task Remote_settings_use_defaults_if_missing_or_invalid()
    {
        var configuration = Services().Configuration;
        var statuses = new List<ConfigurationStatus>();
        configuration.FetchCompleted += response => statuses.Add(response.Status);
        Assert.Equal(7, configuration.GetInt("announcement_minLevel", 7));

        world.Server.Content.RemoteConfiguration.Value["announcement_id"] = System.Text.Json.JsonDocument.Parse("99999999999999999999").RootElement;
        await configuration.Fetch();
        Assert.Equal(7, configuration.GetInt("announcement_id", 7));
        Assert.Equal(20, configuration.GetInt("announcement_minLevel", 7));
        Assert.Equal(1, configuration.GetFloat("mastery_xp_multiplier", 2));
        Assert.Equal("default", configuration.GetString("variant_id", "other"));
        Assert.Equal(7, configuration.GetInt("variant_id", 7));

        world.Execute("fail configuration status");
        await configuration.Fetch();
        Assert.Equal([ConfigurationStatus.Success, ConfigurationStatus.Failed], statuses);
    }

    [Fact]
    public void Store_keeps_receipts_of_permanent_products()
    {
        OpenStore();
        Assert.Equal("$1.99", store!.Find("gempack_1500")!.LocalizedPriceText);
        _ = Buy("pet_pingu");
        _ = Buy("gempack_1500");
        accepts = false;
        _ = Buy("gempack_1500");
        Assert.Equal(["bought pet_pingu", "bought gempack_1500", "UserCancelled gempack_1500"], events);

        OpenStore();

        Assert.True(store.Find("pet_pingu")!.HasReceipt);
        Assert.False(store.Find("gempack_1500")!.HasReceipt);
        Assert.Null(store.Find("no such thing"));
    }

    /// <param name="expected">The player's play money at the last start, and what happens when they try to buy a pet with it.</param>
    /// <param name="days">Dates of the computer's clock at each start, in days from the first one.</param>
    [Theory]
    [InlineData("$2.00, 2 to go: PaymentDeclined pet_pingu", 0, 0)]
    [InlineData("$4.00, 1 to go: PaymentDeclined pet_pingu", 0, 400)]
    [InlineData("$4.00, 1 to go: PaymentDeclined pet_pingu", 0, 400, 0, 400, 0)]
    [InlineData("$6.00, 0 to go: bought pet_pingu", 0, 400, 1)]
    public void Each_day_of_play_gives_play_money_once(string expected, params int[] days)
    {
        savings = 0;
        var began = world.Time.GetUtcNow();
        foreach (int day in days)
        {
            world.Restart(() => world.Time.AdjustTime(began.AddDays(day)));
            OpenStore();
        }
        _ = Buy("pet_pingu");
        Assert.Equal(expected, $"{money!.Owned}, {money.DaysToPlay} to go: {string.Join(", ", events)}");
    }

    [Fact]
    public void Long_session_gives_play_money_for_each_day()
    {
        savings = 0;
        var services = Services();
        OpenStore(services);
        var game = world.LogIn(services.Accounts.PlayerId!);
        for (int day = 1; day <= 3; day++)
        {
            world.Time.Advance(TimeSpan.FromDays(1));
            game.Save(TestWorld.Save(1, day));
        }
        _ = Buy("pet_pingu");
        Assert.Equal("$8.00", money!.Owned);
    }

    /// <summary>The device's file contains a copy of the play money. After an update from an older version, it is the only one.</summary>
    [Fact]
    public async Task Play_money_is_kept_if_device_file_or_world_is_lost()
    {
        savings = 0;
        var services = Services();
        await services.Accounts.SignInAnonymously();
        string player = services.Accounts.PlayerId!;
        world.LogIn(player);
        string file = Path.Combine(world.Folder, "device.json");
        var device = JObject.Parse(File.ReadAllText(file));
        device["Purses"] = new JObject { [player] = new JObject { ["Days"] = new JArray("2025-12-30", "2025-12-31", "2026-01-01"), ["Spent"] = 1.99 } };
        File.WriteAllText(file, device.ToString());

        foreach (var lose in new Action[] { () => { }, DeleteDeviceFile, () => File.Delete(Path.Combine(world.Folder, "world.db")) })
        {
            world.Restart(lose);
            for (int start = 0; start < 2; start++)
                OpenStore();
            await Buy("pet_pingu");
            Assert.Equal(("$4.01", "PaymentDeclined pet_pingu"), (money!.Owned, events[^1]));
            world.LogIn(player);
        }
        await Buy("gempack_1500");
        DeleteDeviceFile();
        OpenStore();
        await Buy("gempack_1500");
        Assert.Equal("$2.02", money!.Owned);
    }

    [Fact]
    public async Task Repeated_payment_is_charged_once()
    {
        var accounts = Services().Accounts;
        await accounts.SignInAnonymously();
        string player = accounts.PlayerId!;
        foreach (string transaction in new[] { "1", "1", "2" })
        {
            Assert.NotNull(await Pay(transaction, peer: null));
            // The extra play money for tests counts only if the game runs on the server's own computer.
            Assert.Null(await Pay("3", peer: "10.0.0.1"));
        }
        Assert.Equal((3.98m, 2), (world.Server.Purses.Of(player).Spent, world.Server.Purses.Open(player).Count));

        // If the connection is slow, the repeated request can arrive when a save already contains the product.
        const string save = """{"playerProgressData":{},"playerWorldData":{},"playerAccountData":{"shopData":{"history":{"transactions":["1"]}}}}""";
        world.LogIn(player, save);
        await Pay("1", peer: null);
        Assert.Equal((3.98m, 1), (world.Server.Purses.Of(player).Spent, world.Server.Purses.Open(player).Count));

        async Task<string?> Pay(string transaction, string? peer)
        {
            var payment = new JObject { ["token"] = accounts.AccessToken, ["product"] = "gempack_1500", ["transaction"] = transaction, ["savings"] = 10 };
            return (string?)(await world.Server.AskService("store/payment", payment, peer))["receipt"];
        }
    }

    [Fact]
    public async Task Guest_cannot_claim_play_money_for_impossible_days()
    {
        var guest = await world.Server.AskService("sign-in/guest", [], peer: "10.0.0.1");
        world.Pass(TimeSpan.FromDays(3));
        var copy = new Purse { Days = [.. Enumerable.Range(1, 100).Select(day => new DateOnly(2025, 1, 1).AddDays(day))], Spent = 1 };
        var question = new JObject { ["token"] = world.TokenOf((string)guest["player"]!), ["copy"] = JObject.FromObject(copy) };

        for (int i = 0; i < 2; i++)
            Assert.Equal(9, (await world.Server.AskService("store/purse", question, peer: "10.0.0.1"))["purse"]!.ToObject<Purse>()!.Money);
    }

    [Fact]
    public void Store_reports_payment_again_if_game_was_killed()
    {
        OpenStore();
        world.Execute("fail store late");
        _ = Buy("gempack_1500");
        Assert.Empty(events);

        world.Kill();
        for (int start = 0; start < 2; start++)
            OpenStore();
        Assert.Equal(["bought gempack_1500", "bought gempack_1500"], events);

        // The store stops reporting the purchase when a save contains it.
        var services = Services();
        _ = services.Accounts.SignInAnonymously();
        string player = services.Accounts.PlayerId!;
        string transaction = (string)JObject.Parse(Assert.Single(world.Server.Purses.Open(player)))["transaction"]!;
        world.LogIn(
            player,
            $$$"""
            {"playerProgressData":{},"playerWorldData":{},"playerAccountData":{"shopData":{"history":{"transactions":["{{{transaction}}}"]} } } }
            """);
        events.Clear();
        OpenStore();
        Assert.Empty(events);
    }

    [Fact]
    public void Payment_without_answer_fails_after_10_seconds()
    {
        OpenStore();
        using var silence = new ManualResetEventSlim();
        duringConfirmation = () =>
        {
            world.Server.Queue.StartThread();
            world.Server.Queue.Post(silence.Wait);
        };
        _ = Buy("gempack_1500");
        world.Time.Advance(TimeSpan.FromSeconds(10));
        silence.Set();
        Assert.Equal(["Unknown gempack_1500"], events);
    }

    [Fact]
    public async Task Store_reports_payment_only_to_player_who_paid()
    {
        var services = Services();
        string code = Credentials(services);
        await services.Accounts.SignInWithGooglePlayGames(code);
        OpenStore(services);
        _ = Buy("pet_pingu");
        world.Execute("fail store late");
        _ = Buy("gempack_1500");
        services.Accounts.SignOut(clearCredentials: true);
        events.Clear();

        services = Services();
        await services.Accounts.SignInAnonymously();
        OpenStore(services);
        Assert.False(store!.Find("pet_pingu")!.HasReceipt);
        Assert.Empty(events);

        services = Services();
        await services.Accounts.SignInWithGooglePlayGames(code);
        OpenStore(services);
        Assert.True(store.Find("pet_pingu")!.HasReceipt);
        Assert.Equal(["bought pet_pingu", "bought gempack_1500"], events);
    }

    [Theory]
    [InlineData("", true, "rewarded EternalRiftRevive, closed")]
    [InlineData("", false, "closed")]
    [InlineData("no-reward", true, "closed")]
    [InlineData("late-reward", true, "closed, rewarded EternalRiftRevive")]
    [InlineData("show", true, "failed")]
    public void Video_raises_events_in_order(string failure, bool watched, string order)
    {
        var videos = Services().Videos;
        accepts = watched;
        videos.Closed += () => events.Add("closed");
        videos.Rewarded += placement => events.Add($"rewarded {placement}");
        videos.ShowFailed += _ => events.Add("failed");
        Assert.False(videos.IsVideoAvailable);
        videos.Initialize("key", "player");
        Assert.True(videos.IsVideoAvailable);
        if (failure.Length > 0)
            world.Server.Faults.Set("videos", failure);

        _ = videos.Show("EternalRiftRevive");

        Assert.Equal(order, string.Join(", ", events));
    }

    [Fact]
    public void Planned_notifications_are_stored_by_id()
    {
        var notifications = Services().Notifications;
        notifications.RequestPermission(NotificationKinds.Alert, explainFirst: true, permission => events.Add(permission.ToString()));
        notifications.Schedule(new LocalNotification("1", "Ready", "Come back", new DateTime(2026, 1, 2), Repeats: true));
        notifications.Schedule(new LocalNotification("5", "World Boss", "Old", new DateTime(2026, 1, 2), Repeats: false));
        notifications.Schedule(new LocalNotification("5", "World Boss", "New", new DateTime(2026, 1, 3), Repeats: false));
        notifications.Cancel("1");

        var next = Services().Notifications;

        Assert.Equal("New", Assert.Single(next.Planned).Body);
        Assert.Equal(NotificationPermission.Authorized, next.CachedPermission);
        Assert.Equal(["Authorized"], events);
    }

    [Fact]
    public async Task Guest_can_use_all_services_over_the_network()
    {
        using var host = GameServer.Start(new ServerOptions());
        var services = StandIns.For(host.Invitation!, new Faults(), new StandInOptions { Dialogs = this });

        await services.Accounts.SignInAnonymously();
        await services.Configuration.Fetch();

        Assert.NotNull((await services.Accounts.GetPlayerInformation()).CreatedAt);
        Assert.Equal(20, services.Configuration.GetInt("announcement_minLevel", 7));
        Assert.Empty(await services.Cloud.CallFunction("LoadGame", new Dictionary<string, object?>()));
        await Assert.ThrowsAsync<AuthenticationFailedException>(() => services.Accounts.SignInWithFacebook("short"));
        await Assert.ThrowsAsync<RequestFailedException>(() => services.Cloud.CallFunction("Nothing", new Dictionary<string, object?>()));
    }

    [Fact]
    public async Task Request_that_timed_out_is_not_delivered_later()
    {
        using var host = GameServer.Start(new ServerOptions());
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var invitation = host.Invitation! with { Port = ((IPEndPoint)listener.LocalEndpoint).Port };
        var services = StandIns.For(invitation, new Faults(), new StandInOptions { Dialogs = this, Time = world.Time });
        var asked = services.Accounts.SignInAnonymously();
        using var fromGame = await listener.AcceptTcpClientAsync();
        world.Time.Advance(TimeSpan.FromSeconds(10));
        await Assert.ThrowsAsync<RequestFailedException>(() => asked);

        using var toServer = new TcpClient(host.Invitation!.Host, host.Invitation.Port);
        _ = fromGame.GetStream().CopyToAsync(toServer.GetStream());
        _ = toServer.GetStream().CopyToAsync(fromGame.GetStream());
        await Task.Delay(500);
        Assert.Equal(0, await host.Queue.Ask(() => host.Data.First("SELECT COUNT(*) FROM account", row => row.GetInt64(0))));
    }

    Task<bool> ITestDialogs.ConfirmPurchase(StoreProduct product, PlayMoney money)
    {
        this.money = money;
        duringConfirmation?.Invoke();
        return Task.FromResult(accepts);
    }

    Task<bool> ITestDialogs.ShowVideo(string placement, TimeSpan watchTime) => Task.FromResult(accepts);

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureDescription description) => events.Add($"{description.Reason} {product.Id}");

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureReason reason) => events.Add($"{reason} {product.Id}");

    void IStoreListener.OnInitializeFailed(StoreFailureReason reason, string message) => events.Add(message);

    void IStoreListener.OnInitialized(IStoreController controller) => store = controller;

    PurchaseProcessing IStoreListener.ProcessPurchase(StoreProduct? purchased)
    {
        Assert.Equal(purchased!.Id, (string?)JObject.Parse(purchased.Receipt!)["product"]);
        events.Add($"bought {purchased.Id}");
        return PurchaseProcessing.Complete;
    }

    private void DeleteDeviceFile()
    {
        foreach (string file in Directory.GetFiles(world.Folder, "device.json*"))
            File.Delete(file);
    }

    private static string Credentials(OutsideServices services)
    {
        string? code = null;
        services.GameServices.LoadServerCredentials((given, _) => code = given);
        return code!;
    }

    private static string FacebookToken(OutsideServices services)
    {
        services.SocialNetwork.LogIn([], _ => { });
        return services.SocialNetwork.AccessToken!;
    }

    private void OpenStore(OutsideServices? services = null)
    {
        store = null;
        services ??= Services();
        if (!services.Accounts.IsSignedIn)
            _ = services.Accounts.SignInAnonymously();
        _ = services.Store.Initialize(
            [("pet_pingu", StoreProductType.NonConsumable), ("gempack_1500", StoreProductType.Consumable), ("no such thing", StoreProductType.Consumable)],
            this);
        world.Time.Advance(TimeSpan.FromSeconds(0.1));
    }

    private Task Buy(string product) => store!.StartPurchase(product, Guid.NewGuid().ToString("N"));

    /// <summary>Creates the services again, as if the game had been restarted on the same device.</summary>
    private OutsideServices Services(string? playerName = null) => StandIns.For(
        world.Server,
        new StandInOptions { Dialogs = this, DataFolder = world.Folder, PlayerName = playerName, Time = world.Time, Savings = savings });
}
