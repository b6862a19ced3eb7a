namespace Game.Tests;

/// <summary>Tests what happens in windows if the server doesn't answer.</summary>
public sealed class LostAnswerTests
{
    /// <summary>Each entry opens a window, sends its request, and returns the control that the player needs to repeat the request.</summary>
    private static readonly Dictionary<string, Func<GuildFixture, Control>> requests = new()
    {
        ["Contribute"] = static fixture =>
        {
            ST.CurrencyManager.AddAmount(CurrencyType.Gold, 50_000);
            var page = OpenTab<GuildContributionPanelController>(fixture, GuildHubPanelController.HubTab.Contributions);
            fixture.Online.RunUntil(() => page.contributionContainers.Count > 0);
            return Press(page.contributionContainers.Find(static row => row.GetContributionCurrency() == CurrencyType.Gold)!.contributeButton);
        },
        ["History"] = static fixture => Press(OpenHub(fixture).guildHistoryButton),
        ["Leave"] = static fixture =>
        {
            OpenHub(fixture);
            fixture.Guild.GetPlayerGuildData()!.GuildMasterId = "";
            ST.UIManager.activeGuildMenu!.ChangeTab(3);
            fixture.Online.Run(1);
            return Confirm(fixture, Scene.FindFirst<GuildSettingsController>()!.leaveButton);
        },
        ["Leaderboard"] = static fixture =>
        {
            ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.eternalRiftData);
            TestInput.Wait(1);
            return Scene.FindFirst<LeaderboardTabButton>()!.button;
        },
        ["Start a raid"] = static fixture => Confirm(fixture, OpenRaid(fixture).startRaidButton),
        ["Join a raid"] = static fixture =>
        {
            StartRaid(fixture);
            return Confirm(fixture, OpenRaid(fixture).joinRaidButton);
        },
        ["Participants of a raid"] = static fixture =>
        {
            StartRaid(fixture);
            return Press(OpenRaid(fixture).raidersDetailButton);
        },
        ["Change a rank"] = static fixture =>
        {
            var ben = fixture.Guild.GetGuildMemberData(fixture.AddPlayer("Ben"))!;
            var window = Show<MemberManagementController>(fixture, "MemberManagement");
            window.SetPlayerData(ben);
            window.officerToggle.IsOn = true;
            return window.officerToggle;
        },
        ["Remove a member"] = static fixture =>
        {
            var ben = fixture.Guild.GetGuildMemberData(fixture.AddPlayer("Ben"))!;
            var window = Show<MemberManagementController>(fixture, "MemberManagement");
            window.SetPlayerData(ben);
            return Confirm(fixture, window.kickButton);
        },
        ["Found a guild"] = static fixture =>
        {
            ST.CurrencyManager.SetAmount(CurrencyType.Gem, 20_000, triggerEvent: true);
            fixture.Server.SendGuildDisband();
            fixture.Online.RunUntil(() => !fixture.Guild.IsPlayerInGuild());
            var form = Show<CreateGuildController>(fixture, "CreateGuild");
            (form.guildTagInput.Text, form.guildNameInput.Text) = ("LMP", "Lamplighters");
            return Press(form.createButton.button);
        },
        ["Search"] = static fixture =>
        {
            var search = Show<SearchController>(fixture, "GuildSearch");
            search.SetUpSearch(SearchController.SearchType.FindPlayersForGuildInvite);
            return Press(search.searchButton);
        },
        ["Apply from the search"] = static fixture =>
        {
            var row = Show<SearchGuildResultItemController>(fixture, "FoundGuild");
            row.SetGuildData(new() { GuildId = "1", GuildMaxMemberCount = 20, GuildMaster = new() });
            row.applyButton.Object.Active = true;
            return Press(row.applyButton);
        },
        ["Apply from the guild's page"] = static fixture =>
        {
            var page = Show<GuildInspectPanel>(fixture, "InspectGuild");
            page.InspectGuild(fixture.GuildId);
            fixture.Online.RunUntil(() => page.allContainer.Active);
            page.applyButton.Interactable = true;
            return Press(page.applyButton);
        },
        ["Invite"] = static fixture => Press(ShowPlayer(fixture, SearchController.SearchType.FindPlayersForGuildInvite).applyButton),
        ["Accept an application"] = static fixture => Press(ShowPlayer(fixture, SearchController.SearchType.ApplicationsResults).applyButton),
        ["Reject an application"] = static fixture => Press(ShowPlayer(fixture, SearchController.SearchType.ApplicationsResults).rejectButton),
        ["Cancel an invitation"] = static fixture => Press(ShowPlayer(fixture, SearchController.SearchType.PendingInvite).rejectButton),
        ["Claim the rewards of a mail"] = static fixture => Press(OpenMail(fixture, new() { Loot = new() }).claimButton),
        ["Delete a mail"] = static fixture => Press(OpenMail(fixture, new()).deleteButton),
        ["Accept an invitation"] = static fixture => Press(OpenMail(fixture, new() { MessageType = MailListItemUI.Invitation }).claimButton),
        ["Decline an invitation"] = static fixture => Press(OpenMail(fixture, new() { MessageType = MailListItemUI.Invitation }).deleteButton),
    };

    public static TheoryData<string> Names => [.. requests.Keys];

    /// <summary>The server doesn't answer, because <see cref="TestInput.Wait"/> updates only the game.</summary>
    [Theory]
    [MemberData(nameof(Names))]
    public void Request_can_be_repeated_after_ten_seconds(string name)
    {
        using var fixture = new GuildFixture();
        var control = requests[name](fixture);

        TestInput.Wait(9);
        Assert.False(IsUsable());
        TestInput.Wait(1.5);
        Assert.True(IsUsable());

        bool IsUsable() => control.Interactable && TestInput.PositionOf(control.Object) is not null;
    }

    [Fact]
    public void Late_answer_still_counts()
    {
        using var fixture = new GuildFixture();
        var window = requests["Remove a member"](fixture).GetInParents<MemberManagementController>()!;
        TestInput.Wait(11);
        fixture.Online.RunUntil(() => !window.Alive());
        Assert.Contains("Ben", OnlineGame.TopPopUp!.message.Text);
    }

    /// <summary>The server refuses the second invitation, because the first one has succeeded.</summary>
    [Fact]
    public void Player_can_be_invited_with_two_clicks()
    {
        using var fixture = new GuildFixture();
        bool isRefused = false;
        fixture.Server.OnError += _ => isRefused = true;
        var row = ShowPlayer(fixture, SearchController.SearchType.FindPlayersForGuildInvite, fixture.AddPlayer("Ben", joins: false));
        for (int i = 0; i < 2; i++)
        {
            Press(row.applyButton);
            TestInput.Wait(10.5);
        }
        fixture.Online.RunUntil(() => isRefused);
        Assert.Null(OnlineGame.TopPopUp);
        Assert.Equal(ST.Text("invited"), row.applyButtonText.Text);
    }

    [Fact]
    public void Closed_window_stops_covering_the_screen()
    {
        using var fixture = new GuildFixture();
        var window = requests["Change a rank"](fixture).GetInParents<MemberManagementController>()!;
        Assert.Single(Scene.FindAll<GenericBlockerLoading>());
        window.Object.Destroy();
        TestInput.Wait(0.1);
        Assert.Empty(Scene.FindAll<GenericBlockerLoading>());
    }

    /// <summary>The server has removed the player from the guild, but the answer was lost.</summary>
    [Fact]
    public void Guild_is_left_with_the_second_click()
    {
        using var fixture = new GuildFixture();
        fixture.Online.RunServerCommand("fail server mute LeaveGuild");
        fixture.Guild.Leave();
        fixture.Online.Run(1);
        Assert.True(fixture.Guild.IsPlayerInGuild());

        fixture.Online.Server.Faults.Clear();
        fixture.Guild.Leave();
        fixture.Online.RunUntil(() => !fixture.Guild.IsPlayerInGuild());
    }

    private static Button Press(Button button)
    {
        TestInput.Click(button.Object);
        return button;
    }

    /// <summary>Presses a button that asks for confirmation, and confirms.</summary>
    private static Button Confirm(GuildFixture fixture, Button button)
    {
        Press(button);
        fixture.Online.Run(1);
        TestInput.Click(OnlineGame.TopPopUp!.buttons[1].Object);
        return button;
    }

    private static T Show<T>(GuildFixture fixture, string template) where T : Component
    {
        var window = Templates.Get(template)!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<T>()!;
        fixture.Online.Run(1);
        return window;
    }

    private static GuildHubPanelController OpenHub(GuildFixture fixture)
    {
        ST.UIManager.OpenClanPanel();
        fixture.Online.RunUntil(static () => Scene.FindFirst<GuildHubPanelController>() is { activeTab: not null });
        fixture.Online.Run(1);
        return Scene.FindFirst<GuildHubPanelController>()!;
    }

    private static T OpenTab<T>(GuildFixture fixture, GuildHubPanelController.HubTab tab) where T : Component
    {
        var hub = OpenHub(fixture);
        hub.ChangeTab(tab);
        fixture.Online.Run(1);
        return hub.GetInChildren<T>()!;
    }

    private static RaidPanelController OpenRaid(GuildFixture fixture)
    {
        var page = OpenTab<RaidPanelController>(fixture, GuildHubPanelController.HubTab.GuildRaid);
        fixture.Online.RunUntil(() => page.group.Active);
        return page;
    }

    private static void StartRaid(GuildFixture fixture)
    {
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => fixture.Guild.GetActiveRaidStatus() is not null);
    }

    private static SearchPlayerResultItemController ShowPlayer(GuildFixture fixture, SearchController.SearchType type, string player = "1")
    {
        var row = Show<SearchPlayerResultItemController>(fixture, "FoundPlayer");
        row.SetPlayerData(new() { PlayerId = player, PlayerName = "Ben" }, type);
        return row;
    }

    private static MailDetailsUI OpenMail(GuildFixture fixture, InboxMessageData mail)
    {
        var window = Show<MailDetailsUI>(fixture, "MailDetails");
        window.OnOpen(mail);
        fixture.Online.Run(0.1);
        return window;
    }
}
