namespace Game.Tests;

/// <summary>Tests the windows for leaderboards, mail and other players.</summary>
public sealed class SocialScreenTests
{
    [Theory]
    [InlineData(1, 1, "1st")]
    [InlineData(2, 2, "2nd")]
    [InlineData(11, 11, "11th")]
    [InlineData(21, 21, "21st")]
    [InlineData(4, 10, "4 - 10")]
    [InlineData(-1, 5, "---")]
    public void Leaderboard_ranks_are_shown_as_ordinals_or_ranges(int min, int max, string name) =>
        Assert.Equal(name, LeaderboardRewardListItem.NameOf(min, max));

    [Theory]
    [InlineData(LeaderboardPeriod.Daily, "2026-12-21 15:00", "2026-12-22")]
    [InlineData(LeaderboardPeriod.Weekly, "2026-12-21 15:00", "2026-12-28")]
    [InlineData(LeaderboardPeriod.Weekly, "2026-12-27 15:00", "2026-12-28")]
    [InlineData(LeaderboardPeriod.Monthly, "2026-12-21 15:00", "2027-01-01")]
    public void Leaderboards_reset_at_midnight(LeaderboardPeriod period, string now, string expected) =>
        Assert.Equal(DateTime.Parse(expected), LeaderboardController.GetNextReset(period, DateTime.Parse(now)));

    /// <summary>After ten seconds without an answer, the player can select another tab.</summary>
    [Fact]
    public void Late_answer_does_not_appear_under_another_tab()
    {
        using var fixture = new GuildFixture(isFounded: false);
        ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.eternalRiftData);
        // The server doesn't answer yet, because this updates only the game.
        TestInput.Wait(GameServerManager.AnswerLimit + 0.5);
        var board = Scene.FindFirst<LeaderboardController>()!;
        TestInput.Click(board.leaderboardTypeTabButtonsContainer.Object.GetAllInChildren<LeaderboardTabButton>().ElementAt(1).button.Object);

        var shown = new List<bool>();
        fixture.Server.OnLeaderboardScreen += _ => shown.Add(board.youGroup.Object.Active);
        fixture.Online.RunUntil(() => shown.Count == 2);
        Assert.Equal([false, true], shown);
    }

    [Fact]
    public void Leaderboard_shows_the_reset_time_of_a_period_after_a_click()
    {
        using var fixture = new GuildFixture();
        ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.eternalRiftData);
        TestInput.WaitUntil(() => Scene.FindAll<LeaderboardController>().Any());
        var board = Scene.FindAll<LeaderboardController>().First();
        WaitForAnswer();
        Assert.Equal((LeaderboardPeriod.Weekly, null, false), (board.currentLeaderboardPeriod, board.currentLeaderboardSpec, IsResetTimeShown(0)));

        ClickPeriod(0);
        Assert.True(IsResetTimeShown(0));
        string countdown = Period(0).textBelow.Text;
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddMinutes(-1);
        TestInput.Wait(0.1);
        Assert.NotEqual(countdown, Period(0).textBelow.Text);
        ClickPeriod(1);
        Assert.Equal((LeaderboardPeriod.AllTime, false, false), (board.currentLeaderboardPeriod, IsResetTimeShown(0), IsResetTimeShown(1)));

        LeaderboardTabButton Period(int index) => board.leaderboardTypeTabButtonsContainer.Object.GetAllInChildren<LeaderboardTabButton>().ElementAt(index);

        bool IsResetTimeShown(int index) => Period(index).textBelow.Object.Active;

        void WaitForAnswer() => fixture.Online.RunUntil(() => board.group.Interactable && !board.raycastBlocker.Active);

        void ClickPeriod(int index)
        {
            TestInput.Click(Period(index).Object);
            WaitForAnswer();
        }
    }

    [Fact]
    public void Lists_opened_in_landscape_have_the_same_height_in_portrait()
    {
        using var fixture = new GuildFixture();
        Screen.Resize(1080, 1920);
        var expected = Heights();
        Screen.Resize(1920, 1080);
        Assert.Equal(expected, Heights(() => Screen.Resize(1080, 1920)));

        static (float, float) Heights(Action? then = null)
        {
            var search = Templates.Get("GuildSearch")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<SearchController>()!;
            search.SetUpSearch(SearchController.SearchType.FindPlayersForGuildInvite);
            ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.guildRaidData);
            TestInput.WaitUntil(static () => Scene.FindFirst<LeaderboardController>() is not null);
            var board = Scene.FindFirst<LeaderboardController>()!;
            then?.Invoke();
            TestInput.Wait(0.2);
            var heights = (search.searchResultsRect.Height, board.mainGroup.Height);
            search.Object.DestroyNow();
            board.Object.DestroyNow();
            return heights;
        }
    }

    [Fact]
    public void Two_rings_use_both_slots_and_a_third_replaces_the_second()
    {
        TestGame.Start();
        uint Ring(int index) => (uint)Data.All<ItemDatabase.ItemDatabaseEntry>()
            .Where(static e => e.itemType == ItemGreaterType.Jewelry && e.itemSlot == EquipmentSlot.Jewelry1)
            .ElementAt(index).id;
        var equipped = InspectPlayer.ParseEquippedItems([Item(Ring(0)), Item(Ring(1)), Item(Ring(2)), Item(1), Item(999_999), Item(2, isTest: true)]);
        Assert.Equal((17, (int)Ring(0), (int)Ring(2), 1), (
            equipped.Count, (int)equipped[EquipmentSlot.Jewelry1]!.itemId, (int)equipped[EquipmentSlot.Jewelry2]!.itemId,
            (int)equipped[EquipmentSlot.Weapon]!.itemId));
    }

    /// <summary>Otherwise an error would leave the window of such an item incomplete.</summary>
    [Fact]
    public void Unknown_jewels_of_other_players_are_left_out()
    {
        TestGame.Start();
        var sword = Item(1);
        sword.Jewels = [new() { Rank = ItemRank.Basic }, new() { Rank = ItemRank.Rare, Family = JewelFamily.Ruby }, new() { Rank = ItemRank.Rare, Family = (JewelFamily)99 }];
        var jewel = Assert.Single(InspectPlayer.ParseEquippedItems([sword])[EquipmentSlot.Weapon]!.jewels!);
        Assert.Equal(JewelFamily.Ruby, jewel!.family);
    }

    /// <summary>Otherwise the windows of their items would show levels such as "90/80".</summary>
    [Fact]
    public void Items_of_simulated_players_do_not_exceed_the_maximum_level()
    {
        using var online = new OnlineGame();
        Assert.All(
            online.Server.Content.Population.Value.Gear,
            static set => Assert.InRange((int)set.UpgradeLevel, 1, GameProgressConfig.GetMaxUpgradeLevelForRank(set.Grade)));
    }

    private static ItemData Item(uint id, bool isTest = false) =>
        new() { ItemId = id, IsTest = isTest, ItemGrade = ItemRank.Epic, UpgradeLevel = 3, RankRoll = 1 };

    /// <summary>The answer about one player can arrive late, when the profile of another player is already open.</summary>
    [Fact]
    public void Profile_shows_nothing_of_the_previous_player()
    {
        TestGame.Start();
        var page = Templates.Get("InspectPlayer")!.Instantiate(ST.UIManager.OverlayCanvasRect).Get<InspectPlayer>()!;
        TestInput.Step();
        page.PlayerInspectDataReceived(new() { Name = "Cheat", AccountDisabled = true });
        uint pet = (uint)Data.All<ItemDatabase.ItemDatabaseEntry>().First(static e => e.itemType == ItemGreaterType.Follower).id;
        foreach (string name in (ReadOnlySpan<string>)["Anna", "Ben"])
            page.PlayerInspectDataReceived(new() { Name = name, MaxAttackPower = 10, EquippedItems = [Item(pet)] });
        TestInput.Step();
        Assert.Equal((false, "Ben", 1, 8), (
            page.bannedGroup.Active, page.playerName.Text, page.follower1Container.ChildCount, page.heroPowerDisplayer.powerContainer.ChildCount));
    }

    [Fact]
    public void Mail_notification_waits_until_notifications_are_visible()
    {
        using var fixture = new GuildFixture(isFounded: false);
        // The character editor hides notifications, for example.
        ST.UIManager.SetNotificationsShown(false);
        fixture.Server.InitialPlayerStatus = new() { UnreadInboxMessageCount = 3 };
        fixture.Hub.playerClientData.SetPlayerStatusData();
        fixture.Online.Run(12);
        ST.UIManager.SetNotificationsShown(true);
        fixture.Online.Run(1);
        Assert.Contains(ST.Text("unread_mail", 3), fixture.Feed);
    }

    [Fact]
    public void Mail_loot_is_received_once_even_if_the_window_is_closed()
    {
        using var fixture = new GuildFixture();
        var mail = new InboxMessageData
        {
            MessageType = "PlainMessage",
            Id = "mail",
            Title = "<b>Thanks",
            Date = new(2026, 1, 1),
            Loot = new() { Currencies = [new() { CurrencyType = (int)CurrencyType.Gem, CurrencyAmount = 50 }] },
        };
        ST.UIManager.OpenMailbox();
        TestInput.WaitUntil(() => ST.UIManager.activeMailbox.Alive());
        TestInput.Wait(1);
        var box = ST.UIManager.activeMailbox!;
        box.OnInboxMenu(new() { Messages = [mail] });
        // The mailbox adds mail that the last unread count didn't include.
        Assert.Equal(1, fixture.Hub.playerClientData.UnreadMailCount);
        long gems = ST.CurrencyManager.GetAmount(CurrencyType.Gem);
        box.OpenMail(mail);
        Assert.Equal((0, true), (fixture.Hub.playerClientData.UnreadMailCount, mail.IsRead));
        TestInput.Wait(0.8);
        TestInput.Click("ClaimButton");
        box.Close();
        TestInput.Wait(0.5);
        var answer = PacketJson.Write(PacketType.PickupInboxLootDataSuccess, new PickupInboxLootSuccessData { MessageId = "mail", Loot = mail.Loot! });
        fixture.Server.HandlePacket(PacketJson.Read(answer));
        fixture.Server.HandlePacket(PacketJson.Read(answer));
        Assert.Equal(gems + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    /// <summary>The server has marked the loot as received, but its answer was lost.</summary>
    [Fact]
    public void Lost_mail_loot_is_received_when_the_mailbox_is_opened_again()
    {
        using var fixture = new GuildFixture();
        long gems = ST.CurrencyManager.GetAmount(CurrencyType.Gem);
        MailClaims.Claim(new() { Id = "lost", Loot = new() { Currencies = [new() { CurrencyType = (int)CurrencyType.Gem, CurrencyAmount = 50 }] } });
        ST.UIManager.OpenMailbox();
        TestInput.WaitUntil(() => ST.UIManager.activeMailbox.Alive());
        for (int look = 0; look < 2; look++)
            ST.UIManager.activeMailbox!.OnInboxMenu(new() { Messages = [new() { Id = "lost" }] });
        Assert.Equal(gems + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Newest_mail_comes_first()
    {
        using var fixture = new GuildFixture();
        ST.UIManager.OpenMailbox();
        fixture.Online.RunUntil(static () => Scene.FindAll<MailListItemUI>().Any());
        ST.UIManager.activeMailbox!.OnInboxMenu(
            new() { Messages = [.. new[] { 2, 3, 1 }.Select(static day => new InboxMessageData { Id = $"{day}", Date = new(2026, 5, day) })] });
        fixture.Online.Run(0.1);
        Assert.Equal(["3", "2", "1"], Scene.FindAll<MailListItemUI>().OrderBy(static row => row.Transform.SiblingIndex).Select(static row => row.mail!.Id));
    }

    /// <summary>The open mailbox still shows the loot, because its list hasn't been reloaded.</summary>
    [Fact]
    public void Lost_mail_loot_is_received_with_the_second_click()
    {
        using var fixture = new GuildFixture();
        var server = fixture.Online.Server;
        fixture.ChangeOnServer(() =>
            server.Mailbox.Send(fixture.PlayerId, new MailTemplate { Title = "Thanks", Currencies = new() { [CurrencyType.Gem] = 50 } }, []));
        ST.UIManager.OpenMailbox();
        fixture.Online.RunUntil(() => Rows().Count > 0);
        var mail = Rows()[0].mail!;
        fixture.Online.RunServerCommand("fail server mute PickupInboxLoot");
        Claim();
        fixture.Online.RunUntil(IsHanded);
        TestInput.Tap(Key.Escape);
        fixture.Online.Run(1);
        Claim();
        fixture.Online.RunUntil(() => ST.CurrencyManager.GetAmount(CurrencyType.Gem) == 50);
        // The save confirms that the player has the loot. Otherwise the next session could collect it again.
        fixture.Online.RunUntil(() => !IsHanded());
        ST.UIManager.activeMailbox!.MailDeleted(mail);
        fixture.Online.Run(0.1);
        Assert.Empty(Rows());

        bool IsHanded() => server.Data.First("SELECT 1 FROM mail WHERE handed IS NOT NULL", static _ => true);

        static List<MailListItemUI> Rows() => Scene.FindAll<MailListItemUI>().FindAll(static row => row.mail!.Title == "Thanks");

        void Claim()
        {
            ST.UIManager.activeMailbox!.OpenMail(mail);
            fixture.Online.Run(1);
            TestInput.Click("ClaimButton");
        }
    }

    /// <summary>During a run, the mailbox covers the header and the game is paused.</summary>
    [Fact]
    public void Mail_loot_can_be_inspected_during_a_run()
    {
        using var fixture = new GuildFixture();
        fixture.Hub.gameMode = GameMode.Labyrinth;
        ST.UIManager.uiHidden = true;
        ST.UIManager.OpenMailbox();
        TestInput.WaitUntil(() => ST.UIManager.activeMailbox.Alive());
        TestInput.Wait(1);
        var box = ST.UIManager.activeMailbox!;
        box.OpenMail(new() { Loot = new() { Items = [Item(1), new() { ItemId = 1, ConsumableType = ConsumableItemType.Mount }] } });
        TestInput.Wait(1);
        var slots = box.Object.GetAllInChildren<ItemContainer>();
        TestInput.Click(slots[0].Object);
        TestInput.Wait(1);
        var item = Scene.FindFirst<ItemPopUp>()!;
        Assert.NotEmpty(item.titleName.Text);
        TestInput.Tap(Key.Escape);
        TestInput.Wait(1);
        Assert.False(item.Alive());
        TestInput.Click(slots[1].Object);
        TestInput.Wait(1);
        Assert.NotEmpty(Scene.FindFirst<ConsumableItemPopUp>()!.titleName.Text);
    }
}
