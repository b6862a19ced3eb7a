namespace Game.Tests;

/// <summary>Tests the guild window against the real server.</summary>
public sealed class GuildScreenTests
{
    [Fact]
    public void Guild_is_created_with_the_form_and_paid_when_it_exists()
    {
        using var fixture = new GuildFixture(isFounded: false);
        ST.CurrencyManager.AddAmount(CurrencyType.Gem, 20_000);
        long gems = ST.CurrencyManager.GetAmount(CurrencyType.Gem);
        ST.UIManager.OpenClanPanel();
        TestInput.WaitUntil(() => ST.UIManager.activeGuildMenu.Alive());
        TestInput.Wait(0.3);
        var menu = ST.UIManager.activeGuildMenu!;
        Assert.NotNull(menu.activePanel!.Get<GuildJoinOrCreateController>());

        var form = menu.ShowCreateGuildPanel();
        TestInput.Wait(0.8);
        form.guildTagInput.Text = "LMP";
        form.guildNameInput.Text = "Lamp_lighters";
        form.CreateGuild(true);
        Assert.True(form.createButton.button.Interactable);

        form.guildNameInput.Text = "Lamplighters";
        form.CreateGuild(true);
        Assert.Equal((false, gems), (form.createButton.button.Interactable, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
        fixture.Online.RunUntil(() => menu.activePanel.OrNull()?.Get<GuildHubPanelController>() is not null);
        Assert.Equal(("Lamplighters", gems - 20_000), (fixture.Guild.GetPlayerGuildData()!.GuildName, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));

        // The first Escape closes the message, and the second one closes the guild window.
        for (int i = 0; i < 2; i++)
        {
            Assert.True(menu.Alive());
            TestInput.Wait(1);
            TestInput.Tap(Key.Escape);
        }
        TestInput.Wait(0.5);
        Assert.False(menu.Alive());
    }

    [Fact]
    public void Disbanded_guild_is_removed_when_the_window_opens()
    {
        using var fixture = new GuildFixture();
        fixture.Online.RunServerCommand("fail server mute DisbandGuild");
        fixture.Server.SendGuildDisband();
        fixture.Online.RunUntil(() => fixture.Online.Server.Guilds.MemberOf(fixture.PlayerId) is null);
        ST.UIManager.OpenClanPanel();
        fixture.Online.RunUntil(static () => ST.UIManager.activeGuildMenu.OrNull()?.activePanel.OrNull()?.Get<GuildJoinOrCreateController>() is not null);
    }

    [Fact]
    public void Guild_hub_shows_its_data_from_the_first_frame()
    {
        using var fixture = new GuildFixture();
        ST.UIManager.OpenClanPanel();
        GuildHubPanelController? hub = null;
        fixture.Online.RunUntil(() => (hub = Scene.FindFirst<GuildHubPanelController>()) is not null);
        Assert.Equal("Night Owls [OWL]", hub!.guildNameText.Text);
        Assert.True(hub.tabGroups[GuildHubPanelController.HubTab.Default].Active);
    }

    /// <summary>On a slow connection, the form can open again before the window knows that the guild exists.</summary>
    [Fact]
    public void Player_does_not_pay_for_a_second_guild()
    {
        using var fixture = new GuildFixture();
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 20_000, triggerEvent: true);
        ST.UIManager.OpenClanPanel();
        fixture.Online.RunUntil(static () => ST.UIManager.activeGuildMenu.Alive());
        var form = ST.UIManager.activeGuildMenu!.ShowCreateGuildPanel();
        fixture.Online.Run(1);
        form.guildTagInput.Text = "LMP";
        form.guildNameInput.Text = "Lamplighters";
        TestInput.Click(form.createButton.Object);
        fixture.Online.RunUntil(() => !form.Alive());
        Assert.Equal(20_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Contributions_are_paid_counted_and_rewarded()
    {
        using var fixture = new GuildFixture();
        ST.CurrencyManager.AddAmount(CurrencyType.Gold, 50_000);
        var page = Open<GuildContributionPanelController>(fixture, GuildHubPanelController.HubTab.Contributions);
        fixture.Online.RunUntil(() => page.contributionContainers.Count > 0);
        Assert.Equal((true, false), (Row(CurrencyType.Gold).contributeButton.Interactable, Row(CurrencyType.Gem).contributeButton.Interactable));

        for (int i = 1; i <= 2; i++)
        {
            var button = Row(CurrencyType.Gold).contributeButton;
            TestInput.Click(button.Object);
            Assert.False(button.Object.Active);
            fixture.Online.RunUntil(() => Row(CurrencyType.Gold) is { contributeButton.Object.Active: true } row && row.personalText.Text == $"{i}/5");
        }
        var gold = Row(CurrencyType.Gold);
        Assert.Equal(
            (0, 30, false),
            (ST.CurrencyManager.GetAmount(CurrencyType.Gold), ST.CurrencyManager.GetAmount(CurrencyType.ClanBond), gold.contributeButton.Interactable));
        Assert.Equal(new Color(1, 0, 0), gold.costText.Color);

        TestInput.Click(page.detailsButton.Object);
        fixture.Online.RunUntil(() => Scene.FindAll<ContributerListItem>().Any());
        Assert.Equal(20u, Assert.Single(Scene.FindAll<ContributerListItem>()).contributionPoints);

        // The page is updated at midnight while it is open.
        fixture.Online.RunServerCommand("time add 1.00:00:00");
        fixture.Online.RunUntil(() => Row(CurrencyType.Gold).personalText.Text == "0/5");

        // Always look up the row again, because a late answer can recreate all rows.
        ContributionContainerController Row(CurrencyType currency) => page.contributionContainers.Find(row => row.GetContributionCurrency() == currency)!;
    }

    /// <summary>If the answer is lost, the player or the next start repeats the request. That removes the voucher without extending the boost again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Guild_boost_voucher_is_used_once_even_if_the_answer_is_lost(bool isKilled)
    {
        using var fixture = new GuildFixture();
        RootManager.iapManager = SceneObject.Create("Store").Add<ZavikIAPManager>();
        var owned = fixture.Hub.player.inventory.GetConsumableInventory()!;
        owned.AddRange([new(ConsumableItemType.ClanBoost, 1), new(ConsumableItemType.ClanBoost, 1)]);
        ST.UIManager.ConsumableItemPopUp(owned[1]);
        TestInput.Wait(1);
        var window = ST.UIManager.OverlayCanvasRect.GetInChildren<ConsumableItemPopUp>()!;
        var guilds = fixture.Online.Server.Guilds;

        fixture.Online.Server.Faults.Set("server", "mute", "AddGuildBoost");
        TestInput.Click(window.useButton.Object);
        fixture.Online.RunUntil(() => guilds.Find(fixture.GuildId)!.BoostEnd is not null);
        var end = guilds.Find(fixture.GuildId)!.BoostEnd;
        Assert.False(window.group.Interactable);
        fixture.Online.Run(10);
        Assert.Equal((true, 2), (window.group.Interactable, owned.Count));

        fixture.Online.Server.Faults.Clear();
        if (isKilled)
            fixture.Hub.Object.Add<GuildController>();
        else
            TestInput.Click(window.useButton.Object);
        fixture.Online.RunUntil(() => owned.Count == 1);
        fixture.Online.Run(1);
        Assert.Equal((end, null, 1), (guilds.Find(fixture.GuildId)!.BoostEnd, owned[0].useId, owned.Count));
        Assert.False(window.Alive());
    }

    /// <summary>The player was told that nothing has changed, but the next start would exchange a voucher with an id.</summary>
    [Fact]
    public void Voucher_keeps_no_id_if_the_server_was_not_asked()
    {
        using var fixture = new GuildFixture();
        var voucher = new QVInventory.QVConsumableItemData(ConsumableItemType.ClanBoost, 1);
        fixture.Hub.player.inventory.AddConsumableItemToInventory(voucher);
        fixture.Online.Server.Faults.Set("server", "error", "SaveGame");
        fixture.Guild.AskForBoost(voucher);
        fixture.Online.RunUntil(() => fixture.Feed.Contains(ST.Text("save_before_request_failed")));
        Assert.Null(voucher.useId);
    }

    /// <summary>If the server is slow, players click again. The second request is refused, because the first one has succeeded.</summary>
    [Fact]
    public void Second_request_to_found_or_boost_the_guild_shows_no_error()
    {
        using var fixture = new GuildFixture(isFounded: false);
        RootManager.iapManager = SceneObject.Create("Store").Add<ZavikIAPManager>();
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 65_000, triggerEvent: true);
        var voucher = new QVInventory.QVConsumableItemData(ConsumableItemType.ClanBoost, 1);
        fixture.Hub.player.inventory.AddConsumableItemToInventory(voucher);
        int refusedCount = 0;
        fixture.Server.OnError += _ => refusedCount++;

        FoundGuild();
        FoundGuild();
        fixture.Online.RunUntil(() => refusedCount == 1);
        Assert.Null(OnlineGame.TopPopUp);

        fixture.Guild.AskForBoost(voucher);
        fixture.Online.RunUntil(() => OnlineGame.TopPopUp is not null);
        OnlineGame.TopPopUp!.Close();
        fixture.Guild.AskForBoost(voucher);
        fixture.Online.RunUntil(() => refusedCount == 2);
        Assert.Null(OnlineGame.TopPopUp);

        void FoundGuild() => fixture.Guild.FoundGuild("Night Owls", "OWL", "", 0, 0, IngameLanguage.English);
    }

    /// <summary>The last session used both vouchers, but the boost can be extended by only one more week.</summary>
    [Fact]
    public void Refused_voucher_becomes_usable_again_and_the_other_one_is_exchanged()
    {
        using var fixture = new GuildFixture();
        RootManager.iapManager = SceneObject.Create("Store").Add<ZavikIAPManager>();
        var owned = fixture.Hub.player.inventory.GetConsumableInventory()!;
        owned.AddRange([new(ConsumableItemType.ClanBoost, 2) { useId = "month" }, new(ConsumableItemType.ClanBoost, 1) { useId = "week" }]);
        fixture.ChangeOnServer(() => fixture.Online.Server.Guilds.Set(fixture.GuildId, "boost_end", fixture.Online.Server.Clock.UtcNow.AddDays(350).Stored()));

        fixture.Hub.Object.Add<GuildController>();
        fixture.Online.RunUntil(() => owned is [{ useId: null }]);

        Assert.Equal(2, owned[0].itemId.Value);
    }

    [Fact]
    public void Search_can_be_repeated_if_the_server_does_not_answer()
    {
        using var fixture = new GuildFixture(isFounded: false);
        var search = Templates.Get("GuildSearch")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<SearchController>()!;
        search.SetUpSearch(SearchController.SearchType.FindPlayersForGuildInvite);
        fixture.Online.Run(1);
        // The timeout of an answered search must not end the next search.
        search.searchButton.Press();
        Assert.True(search.loadingIcon.Active);
        fixture.Online.RunUntil(() => !search.loadingIcon.Active);
        fixture.Online.Run(7);
        fixture.Online.RunServerCommand("fail server mute SearchPlayer");
        search.searchButton.Press();
        fixture.Online.Run(8);
        Assert.True(search.loadingIcon.Active);
        fixture.Online.Run(2.5);
        Assert.Equal((true, false), (search.searchButton.Interactable, search.loadingIcon.Active));
    }

    [Fact]
    public void Refused_invitation_shows_a_single_message()
    {
        using var fixture = new GuildFixture();
        foreach (string name in (ReadOnlySpan<string>)["Dan", "Eve", "Fay"])
            fixture.AddPlayer(name, joins: false);
        var search = Templates.Get("GuildSearch")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<SearchController>()!;
        search.SetUpSearch(SearchController.SearchType.FindPlayersForGuildInvite);
        fixture.Online.Run(1);
        TestInput.Click(search.searchButton.Object);
        List<SearchPlayerResultItemController> rows = [];
        fixture.Online.RunUntil(() =>
            (rows = Scene.FindAll<SearchPlayerResultItemController>().FindAll(static row => row.applyButton.Interactable)).Count == 3);
        int invited = 0;
        fixture.Server.OnGuildInviteSuccess += () => invited++;
        foreach (var (i, row) in rows.Index())
        {
            if (i == 2)
                fixture.Online.RunServerCommand("fail server error SendGuildInvite No.");
            TestInput.Click(row.applyButton.Object);
            fixture.Online.RunUntil(() => invited == i + 1 || OnlineGame.TopPopUp is not null);
        }
        Assert.Single(Scene.FindAll<GenericPopUp>());
        Assert.Equal([false, false, true], rows.Select(static row => row.applyButton.Interactable));
        Assert.Equal("Invite", rows[2].applyButtonText.Text);
    }

    /// <summary>The leader accepts both players before the server answers, but the guild has space for only one of them.</summary>
    [Fact]
    public void Each_answer_to_quickly_accepted_applications_belongs_to_one_player()
    {
        using var fixture = new GuildFixture();
        for (int i = 0; i < 18; i++)
            fixture.AddPlayer($"Member {i}");
        foreach (string name in (ReadOnlySpan<string>)["Dan", "Eve"])
        {
            string player = fixture.AddPlayer(name, joins: false);
            fixture.ChangeOnServer(() => fixture.Online.Server.GuildRequests.AddApplication(fixture.GuildId, player));
        }
        Templates.Get("GuildApplications")!.Instantiate(ST.UIManager.OverlayCanvasRect);
        List<SearchPlayerResultItemController> rows = [];
        fixture.Online.RunUntil(() => (rows = Scene.FindAll<SearchPlayerResultItemController>()).Count == 2);
        fixture.Online.Run(1);

        foreach (var row in rows.OrderBy(static row => row.playerNameText.Text))
            TestInput.Click(row.applyButton.Object);

        fixture.Online.RunUntil(() => Scene.FindAll<GenericPopUp>().Count == 2);
        string[] messages = ["Dan is now a member of the guild.", "The guild is full."];
        Assert.Equal(messages, Scene.FindAll<GenericPopUp>().Select(static popUp => popUp.message.Text));
        fixture.Online.RunUntil(() => Scene.FindAll<SearchPlayerResultItemController>() is [{ playerNameText.Text: "Eve" }]);
        Assert.Equal(1u, fixture.Guild.GetPlayerGuildData()!.GuildPendingJoinRequestCount);
    }

    [Fact]
    public void Chat_shows_the_newest_message()
    {
        using var fixture = new GuildFixture();
        string ben = fixture.AddPlayer("Ben");
        for (int i = 0; i < 12; i++)
            fixture.ChangeOnServer(() => fixture.Online.Server.Chat.Say(fixture.GuildId, ben, string.Concat(Enumerable.Repeat("Many words. ", 12))));
        ST.UIManager.OpenClanPanel();
        TestInput.WaitUntil(() => ST.UIManager.activeGuildMenu.Alive());
        fixture.Online.RunUntil(() => ST.UIManager.activeGuildMenu!.activePanel.Alive());
        ST.UIManager.activeGuildMenu!.ChangeTab(2);
        fixture.Online.Run(1);
        var page = Scene.FindFirst<GuildChatPanelController>()!;
        Assert.True(page.chatContent.Height > page.chatRect.Height);
        Assert.Equal(0, page.chatScrollRect.VerticalPosition, 0.001f);

        fixture.ChangeOnServer(() => fixture.Online.Server.Chat.Say(fixture.GuildId, ben, "The last word"));
        fixture.Online.Run(1);
        Assert.Equal(0, page.chatScrollRect.VerticalPosition, 0.001f);
    }

    [Theory]
    [InlineData(false, 100)]
    [InlineData(true, 200)]
    public void Bounty_pays_only_once_and_double_in_a_boosted_guild(bool isBoosted, int bonds)
    {
        using var fixture = new GuildFixture();
        fixture.Guild.GetPlayerGuildData()!.GuildBoostEndDate = isBoosted ? ZavikTimeManager.ServerTime.AddDays(1) : null;
        var bounty = new GuildController.GuildPersonalBountyQuestData
        {
            BountyQuestType = BountyQuestType.ForgeItem,
            BountyQuestTarget = 2,
            BountyQuestReward = 100,
            BountyQuestProgress = 1,
        };
        var row = Templates.Get("PersonalBounty")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<GuildBountyTracker>()!;
        row.SetBountyData(bounty);
        Assert.False(row.claimButton!.Interactable);

        bounty.BountyQuestProgress = 2;
        bounty.OnProgressUpdate.Raise();
        row.claimButton.Press();
        row.OnClaimPersonalBountyButtonClick();
        Assert.Equal((bonds, true, $"{bonds}"), (ST.CurrencyManager.GetAmount(CurrencyType.ClanBond), bounty.IsRewardClaimed, row.rewardText.Text));
    }

    /// <summary>The bonus of a guild level requires a hero of three times that level. Later updates also gray out the feature for weaker heroes.</summary>
    [Theory]
    [InlineData(10, 29, 1, 0, "Requires hero level 30")]
    [InlineData(10, 30, 0, 0, "")]
    [InlineData(9, 30, 1, 1, "Requires guild level 10")]
    [InlineData(9, 29, 1, 1, "Requires guild level 10<br>Requires hero level 30")]
    public void Growth_page_shows_missing_requirements(uint guildLevel, int heroLevel, int isStatGray, int isFeatureGray, string needs)
    {
        using var fixture = new GuildFixture();
        fixture.Guild.GetPlayerGuildData()!.GuildProgress.Level = guildLevel;
        fixture.Hub.playerLevelController.playerLevel = heroLevel;
        var page = Templates.Get("GuildGrowth")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<GuildPathOfGrowthController>()!;
        fixture.Online.Run(1);
        var slots = page.Object.GetAllInChildren<PathOfGrowthSlotController>().Where(slot => slot.level == 10).ToDictionary(slot => slot.feature);
        Assert.Equal((isStatGray, isFeatureGray), ((int)slots[false].icon.Grayscale, (int)slots[true].icon.Grayscale));

        page.OpenTooltip(slots[false]);
        fixture.Online.Run(0.6);
        var tooltip = Assert.Single(Scene.FindAll<GrowthPanelTooltipController>());
        Assert.Equal((needs, needs.Length == 0), (tooltip.requirements.Text, tooltip.checkmark.Object.Active));
        page.OpenTooltip(slots[false]);
        fixture.Online.Run(0.1);
        Assert.Empty(Scene.FindAll<GrowthPanelTooltipController>());

        page.UpdatePanel();
        Assert.Equal((isStatGray, isStatGray), ((int)slots[false].icon.Grayscale, (int)slots[true].icon.Grayscale));
    }

    [Theory]
    [InlineData(11, 2)]
    [InlineData(12, 6)]
    public void Guild_shop_sells_more_at_a_higher_guild_level(int guildLevel, int count)
    {
        using var fixture = new GuildFixture();
        fixture.ChangeOnServer(() => fixture.Online.Server.Guilds.Set(fixture.GuildId, "level", guildLevel));
        ST.CurrencyManager.SetAmount(CurrencyType.ClanBond, 9_000, triggerEvent: true);
        Open<GuildShopController>(fixture, GuildHubPanelController.HubTab.GuildShop);
        fixture.Online.RunUntil(() => Scene.FindFirst<ShopVendorController>() is { items.Count: 12 });
        Assert.Equal(count, Scene.FindFirst<ShopVendorController>()!.items.Count(offer => offer.itemContainer.buyButton.button.Interactable));
    }

    [Fact]
    public void Raid_is_started_and_joined_from_its_page()
    {
        using var fixture = new GuildFixture();
        var page = Open<RaidPanelController>(fixture, GuildHubPanelController.HubTab.GuildRaid);
        fixture.Online.RunUntil(() => page.group.Active);
        Assert.Equal("Rally your guild and start the raid!", page.inactiveNotification.Text);

        // The next level can be viewed, but not started yet.
        TestInput.Click(page.rightButton.Object);
        fixture.Online.RunUntil(() => page.group.Active);
        Assert.Equal(
            (2u, false, "Beat the previous raid first."), (page.currentLevel, page.startRaidButton.Object.Active, page.inactiveNotification.Text));
        TestInput.Click(page.leftButton.Object);
        fixture.Online.RunUntil(() => page.group.Active);

        Press(page.startRaidButton);
        fixture.Online.RunUntil(() => page.joinRaidButton.IsActiveAndEnabled);
        Assert.Equal("The boss is here. Join the raid!", page.inactiveNotification.Text);

        Press(page.joinRaidButton);
        fixture.Online.RunUntil(() => fixture.Hub.gameMode == GameMode.ClanRaid);
        fixture.Online.Run(0.1);
        Assert.False(ST.UIManager.activeGuildMenu.Alive());

        void Press(Button button)
        {
            fixture.Online.Run(0.5);
            TestInput.Click(button.Object);
            fixture.Online.Run(1);
            TestInput.Click(OnlineGame.TopPopUp!.buttons[1].Object);
        }
    }

    [Fact]
    public void Boss_of_a_repeated_raid_is_not_shown_as_defeated()
    {
        using var fixture = new GuildFixture();
        fixture.ChangeOnServer(() => fixture.Online.Server.Guilds.Set(fixture.GuildId, "highest_raid", 1));
        var page = Open<RaidPanelController>(fixture, GuildHubPanelController.HubTab.GuildRaid);
        fixture.Online.RunUntil(() => page.group.Active);
        TestInput.Click(page.leftButton.Object);
        fixture.Online.RunUntil(() => page.group.Active);
        Assert.Equal((1u, true), (page.currentLevel, page.defeatedText.Object.Active));

        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => page.joinRaidButton.IsActiveAndEnabled);
        Assert.False(page.defeatedText.Object.Active);
    }

    [Fact]
    public void Raid_page_shows_that_others_have_defeated_the_boss()
    {
        using var fixture = new GuildFixture();
        var raids = fixture.Online.Server.Raids;
        string ben = fixture.AddPlayer("Ben");
        fixture.Guild.StartGuildRaid(1);
        var page = Open<RaidPanelController>(fixture, GuildHubPanelController.HubTab.GuildRaid);
        fixture.Online.RunUntil(() => page.joinRaidButton.IsActiveAndEnabled);
        fixture.ChangeOnServer(() => raids.Strike(raids.Today(fixture.GuildId)!, ben, 100, 1e12));
        fixture.Online.RunUntil(() => page.group.Active && page.defeatedText.Object.Active);
        Assert.False(page.joinRaidButton.Object.Active);
    }

    [Fact]
    public void Raid_cannot_be_joined_a_second_time()
    {
        using var fixture = new GuildFixture();
        var raids = fixture.Online.Server.Raids;
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => raids.Today(fixture.GuildId) is not null);
        fixture.ChangeOnServer(() => raids.Strike(raids.Today(fixture.GuildId)!, fixture.PlayerId, 100, 10));
        var page = Open<RaidPanelController>(fixture, GuildHubPanelController.HubTab.GuildRaid);
        fixture.Online.RunUntil(() => page.group.Active);
        Assert.Equal((false, GuildController.Clan("already_participated")), (page.joinRaidButton.Object.Active, page.inactiveNotification.Text));
    }

    [Fact]
    public void Guild_page_shows_at_midnight_that_no_raid_has_started()
    {
        using var fixture = new GuildFixture();
        fixture.Guild.StartGuildRaid(1);
        ST.UIManager.OpenClanPanel();
        fixture.Online.RunUntil(() => Shown() == "Started");
        fixture.Online.RunServerCommand("time add 1.00:00:00");
        fixture.Online.RunUntil(() => Shown() == ST.Text("not_started"));

        static string? Shown() => Scene.FindAll<GuildHubPanelController>().FirstOrDefault()?.activeTextAboveGuildRaid.Text;
    }

    /// <summary>Opens a page of the guild window.</summary>
    private static T Open<T>(GuildFixture fixture, GuildHubPanelController.HubTab tab) where T : Component
    {
        ST.UIManager.OpenClanPanel();
        GuildHubPanelController? hub = null;
        fixture.Online.RunUntil(() => (hub = Scene.FindAll<GuildHubPanelController>().FirstOrDefault()) is { activeTab: not null });
        fixture.Online.Run(0.5);
        hub!.ChangeTab(tab);
        fixture.Online.Run(0.1);
        return hub.GetInChildren<T>()!;
    }

    private static GuildSettingsController OpenSettings(GuildFixture fixture)
    {
        Open<GuildLobbyPanelController>(fixture, GuildHubPanelController.HubTab.Default);
        ST.UIManager.activeGuildMenu!.ChangeTab(3);
        fixture.Online.Run(0.1);
        return Scene.FindFirst<GuildSettingsController>()!;
    }

    [Fact]
    public void Rank_can_be_changed_again_if_the_server_does_not_answer()
    {
        using var fixture = new GuildFixture();
        string ben = fixture.AddPlayer("Ben");
        Open<GuildLobbyPanelController>(fixture, GuildHubPanelController.HubTab.Lobby);
        fixture.Online.Run(1);
        TestInput.Click(Scene.FindAll<GuildMemberListItemController>().First(row => row.playerId == ben).manageButton!.Object);
        fixture.Online.Run(1);
        var window = Scene.FindFirst<MemberManagementController>()!;

        // The server doesn't answer, because TestInput.Wait updates only the game.
        TestInput.Click(window.officerToggle.Object);
        TestInput.Wait(11);
        Assert.True(window.memberToggle.IsOn);
        fixture.Online.RunUntil(() => window.officerToggle.IsOn);

        // The window still works after the guild data has been reloaded.
        fixture.ChangeOnServer(() => fixture.Online.Server.Sessions.SendStatus(fixture.PlayerId));
        TestInput.Click(window.memberToggle.Object);
        fixture.Online.RunUntil(() => fixture.Online.Server.Guilds.MemberOf(ben)!.Rank == PlayerGuildRank.Member);
    }

    [Fact]
    public void Lobby_shows_new_contributions_and_the_member_limit_of_a_new_level()
    {
        using var fixture = new GuildFixture();
        var server = fixture.Online.Server;
        string ben = fixture.AddPlayer("Ben");
        var page = Open<GuildLobbyPanelController>(fixture, GuildHubPanelController.HubTab.Lobby);
        fixture.ChangeOnServer(() => server.Economy.Contribute(server.Guilds.MemberOf(ben)!, CurrencyType.Gold));
        fixture.Online.RunUntil(() => Scene.FindAll<GuildMemberListItemController>().First(row => row.playerId == ben).playerContributions.Text.EndsWith(" 10"));

        string places = page.membersText.Text;
        fixture.ChangeOnServer(() => server.Guilds.Grow(fixture.GuildId, 1_000_000));
        fixture.Online.RunUntil(() => page.membersText.Text != places);
        Assert.Equal($"2 / {server.Guilds.Find(fixture.GuildId)!.MaxMembers}", page.membersText.Text);
    }

    [Fact]
    public void Lobby_shows_who_comes_online_and_goes_offline()
    {
        using var fixture = new GuildFixture();
        string ben = fixture.AddPlayer("Ben");
        Open<GuildLobbyPanelController>(fixture, GuildHubPanelController.HubTab.Lobby);
        Tell(PacketType.GuildPlayerOnline, new GuildPlayerOnlineData { PlayerId = ben });
        Assert.Equal(1, Row().canvasGroup.Alpha);
        Tell(PacketType.GuildPlayerOffline, new GuildPlayerOfflineData { PlayerId = ben });
        Assert.NotEqual(1, Row().canvasGroup.Alpha);

        GuildMemberListItemController Row() => Scene.FindAll<GuildMemberListItemController>().First(row => row.playerId == ben);

        void Tell(PacketType type, object data) => fixture.ChangeOnServer(() => fixture.Online.Server.Guilds.Tell(fixture.GuildId, type, data));
    }

    [Fact]
    public void Contributions_advance_the_displayed_guild_bounty()
    {
        using var fixture = new GuildFixture();
        var server = fixture.Online.Server;
        fixture.ChangeOnServer(() =>
        {
            server.Economy.BountiesOf(fixture.GuildId);
            server.Data.Run("UPDATE bounty SET kind = $1, target = 100", (int)BountyQuestType.GuildContribution);
        });
        var page = Open<GuildContributionPanelController>(fixture, GuildHubPanelController.HubTab.Contributions);
        TestInput.Click(page.guildTabButton.Object);
        fixture.Online.RunUntil(() => Progress() == "0/100");
        fixture.ChangeOnServer(() => server.Economy.Contribute(server.Guilds.MemberOf(fixture.PlayerId)!, CurrencyType.Gold));
        fixture.Online.RunUntil(() => Progress() == "1/100");

        static string? Progress() => Scene.FindFirst<GuildBountyTracker>()?.progressText.Text;
    }

    [Fact]
    public void New_officer_can_open_the_applications()
    {
        using var fixture = new GuildFixture();
        var server = fixture.Online.Server;
        string ben = fixture.AddPlayer("Ben");
        fixture.ChangeOnServer(() =>
        {
            SetRank(ben, PlayerGuildRank.Master);
            SetRank(fixture.PlayerId, PlayerGuildRank.Member);
            server.Sessions.SendStatus(fixture.PlayerId);
        });
        var hub = Open<GuildHubPanelController>(fixture, GuildHubPanelController.HubTab.Default);
        Assert.False(hub.applicationsButton.Object.Active);
        fixture.ChangeOnServer(() => SetRank(fixture.PlayerId, PlayerGuildRank.Officer));
        fixture.Online.RunUntil(() => hub.applicationsButton.Object.Active);

        void SetRank(string player, PlayerGuildRank rank) => server.Guilds.SetRank(server.Guilds.MemberOf(player)!, rank);
    }

    [Fact]
    public void Guild_boost_does_not_change_the_open_page()
    {
        using var fixture = new GuildFixture();
        Open<GuildLobbyPanelController>(fixture, GuildHubPanelController.HubTab.Lobby);
        var menu = ST.UIManager.activeGuildMenu!;
        Boost();
        Assert.Equal("Back", menu.navigationTabs[0].title.Text);

        TestInput.Click(menu.navigationTabs[3].Object);
        var page = menu.activePanel;
        Boost();
        Assert.Same(page, menu.activePanel);

        void Boost()
        {
            bool isRead = false;
            fixture.Server.OnGuildMenu += _ => isRead = true;
            fixture.ChangeOnServer(() => fixture.Online.Server.Guilds.Tell(fixture.GuildId, PacketType.GuildBoosted, new GuildBoostedData()));
            fixture.Online.RunUntil(() => isRead);
            fixture.Online.Run(0.1);
        }
    }

    /// <summary>The player was removed from the guild while offline, and the guild window is open.</summary>
    [Fact]
    public void Window_shows_the_new_guild_of_a_player_removed_from_another()
    {
        using var fixture = new GuildFixture();
        Open<GuildLobbyPanelController>(fixture, GuildHubPanelController.HubTab.Default);
        var menu = ST.UIManager.activeGuildMenu!;
        fixture.ChangeOnServer(() =>
        {
            fixture.Online.Server.Data.Run("DELETE FROM member WHERE player = $1", fixture.PlayerId);
            fixture.Online.Server.Sessions.SendStatus(fixture.PlayerId);
        });
        fixture.Online.RunUntil(() => menu.activePanel.OrNull()?.Get<GuildJoinOrCreateController>() is not null);

        fixture.Server.SendCreateGuild("Day Larks", "LRK", "", 0, 0, IngameLanguage.English);
        fixture.Online.RunUntil(() => menu.activePanel.OrNull()?.Get<GuildHubPanelController>() is not null);
    }

    /// <summary>The answer confirms only the settings that were sent.</summary>
    [Fact]
    public void Settings_changed_while_saving_can_still_be_saved()
    {
        using var fixture = new GuildFixture();
        var page = OpenSettings(fixture);
        page.languageDropdown.SetLanguage(IngameLanguage.Danish);
        page.SaveChanges();
        page.languageDropdown.SetLanguage(IngameLanguage.Swedish);
        fixture.Online.RunUntil(() => page.languageResult.Text != "");
        Assert.Equal((IngameLanguage.Danish, true), (fixture.Guild.GetPlayerGuildData()!.GuildLanguage, page.saveButton.Object.Active));
    }

    /// <summary>On a slow server, the leader can change the setting again before the first change is confirmed.</summary>
    [Fact]
    public void Refused_setting_does_not_replace_the_saved_one()
    {
        using var fixture = new GuildFixture();
        var page = OpenSettings(fixture);
        int answerCount = 0;
        fixture.Server.OnEditGuildLanguageSuccess += () => answerCount++;
        fixture.Server.OnError += _ => answerCount++;
        Save(IngameLanguage.Danish, "slow 1000");
        fixture.Online.RunUntil(() => fixture.Online.Server.Guilds.Find(fixture.GuildId)!.Language == IngameLanguage.Danish);
        Save(IngameLanguage.Swedish, "error EditGuildLanguage");
        fixture.Online.RunUntil(() => answerCount == 2);
        Assert.Equal(IngameLanguage.Danish, fixture.Guild.GetPlayerGuildData()!.GuildLanguage);

        void Save(IngameLanguage language, string fault)
        {
            fixture.Online.RunServerCommand("fail server " + fault);
            page.languageDropdown.SetLanguage(language);
            page.SaveChanges();
        }
    }

    /// <summary>The server's answers are so late that the leader has clicked again. The second one is a refusal, because there is no guild left.</summary>
    [Fact]
    public void Disbanding_twice_shows_no_error()
    {
        using var fixture = new GuildFixture();
        OpenSettings(fixture).DisbandGuild();
        fixture.Online.Run(0.5);
        var window = Scene.FindFirst<DisbandGuildController>()!;
        window.inputField.Text = GuildController.Clan("disband");
        for (int i = 0; i < 2; i++)
        {
            Assert.True(window.confirmButton.Interactable);
            window.OnConfirm();
            TestInput.Wait(10.5);
        }
        fixture.Online.RunUntil(() => !fixture.Guild.IsPlayerInGuild());
        fixture.Online.Run(0.5);
        Assert.Null(OnlineGame.TopPopUp);
    }

    [Fact]
    public void Late_answer_about_one_guild_is_not_shown_for_another()
    {
        using var fixture = new GuildFixture();
        string dan = fixture.AddPlayer("Dan", joins: false);
        fixture.ChangeOnServer(() =>
        {
            fixture.Online.Server.Guilds.Add(new() { Id = "larks", Name = "Day Larks", Tag = "LRK" });
            fixture.Online.Server.Guilds.Join("larks", dan, PlayerGuildRank.Master);
        });
        ST.UIManager.OpenGuildInspect(fixture.GuildId);
        TestInput.Wait(1);
        TestInput.Tap(Key.Escape);
        TestInput.Wait(1);
        ST.UIManager.OpenGuildInspect("larks");
        TestInput.Wait(1);
        var window = Scene.FindFirst<GuildInspectPanel>()!;
        fixture.Online.RunUntil(() => window.allContainer.Active);
        Assert.Equal("Day Larks [LRK]", window.guildNameText.Text);
    }

    [Fact]
    public void Search_can_include_all_languages()
    {
        TestGame.Start();
        var languages = Templates.Get("GuildSearch")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<SearchController>()!.languageDropdown;
        Assert.Null(languages.selectedLanguage);
        languages.SetLanguage(IngameLanguage.German);
        var list = languages.Get<DropDown>()!;
        Assert.Equal((5, IngameLanguage.German), (list.Value, languages.selectedLanguage));
        list.Value = 0;
        Assert.Null(languages.selectedLanguage);
    }

    [Theory]
    [InlineData(59, "59 seconds")]
    [InlineData(3600, "1 hour")]
    [InlineData(86399, "23 hours")]
    public void History_shows_how_long_ago_something_happened(int seconds, string expected) =>
        Assert.Contains($"( {expected} ago )", GuildHistoryPanel.FormatSeconds(seconds));
}
