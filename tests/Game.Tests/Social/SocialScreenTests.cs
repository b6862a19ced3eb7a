namespace Game.Tests;

/// <summary>Leaderboards, mail and other players, as the screens show them.</summary>
public sealed class SocialScreenTests
{
    [Theory]
    [InlineData(1, 1, "1st")]
    [InlineData(2, 2, "2nd")]
    [InlineData(11, 11, "11th")]
    [InlineData(21, 21, "21st")]
    [InlineData(4, 10, "4 - 10")]
    [InlineData(-1, 5, "---")]
    public void Bands_of_ranks_have_names(int min, int max, string name) => Assert.Equal(name, LeaderboardRewardListItem.NameOf(min, max));

    [Theory]
    [InlineData(LeaderboardPeriod.Daily, "2026-12-21 15:00", "2026-12-22")]
    [InlineData(LeaderboardPeriod.Weekly, "2026-12-21 15:00", "2026-12-28")]
    [InlineData(LeaderboardPeriod.Weekly, "2026-12-27 15:00", "2026-12-28")]
    [InlineData(LeaderboardPeriod.Monthly, "2026-12-21 15:00", "2027-01-01")]
    public void Boards_begin_anew_at_midnight(LeaderboardPeriod period, string now, string expected) =>
        Assert.Equal(DateTime.Parse(expected), LeaderboardController.GetNextReset(period, DateTime.Parse(now)));

    [Fact]
    public void A_board_tells_when_it_begins_anew_once_a_period_is_touched()
    {
        using var stage = new GuildStage();
        ST.UIManager.loading.Object.Active = false;
        ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.eternalRiftData);
        TestInput.WaitUntil(() => Scene.FindAll<LeaderboardController>().Any());
        var board = Scene.FindAll<LeaderboardController>().First();
        Ready();
        Assert.Equal((LeaderboardPeriod.Weekly, null, false), (board.currentLeaderboardPeriod, board.currentLeaderboardSpec, IsTold(0)));

        Touch(0);
        Assert.True(IsTold(0));
        Touch(1);
        Assert.Equal((LeaderboardPeriod.AllTime, false, false), (board.currentLeaderboardPeriod, IsTold(0), IsTold(1)));

        LeaderboardTabButton Period(int index) => board.leaderboardTypeTabButtonsContainer.Object.GetAllInChildren<LeaderboardTabButton>().ElementAt(index);

        bool IsTold(int index) => Period(index).textBelow.Object.Active;

        void Ready() => stage.World.Until(() => board.group.Interactable && !board.raycastBlocker.Active);

        void Touch(int index)
        {
            TestInput.Click(Period(index).Object);
            Ready();
        }
    }

    [Fact]
    public void Lists_opened_in_a_wide_window_are_as_high_in_a_narrow_one()
    {
        using var stage = new GuildStage();
        Screen.Resize(1080, 1920);
        var usual = Heights();
        Screen.Resize(1920, 1080);
        Assert.Equal(usual, Heights(() => Screen.Resize(1080, 1920)));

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
    public void Two_rings_find_two_places_and_a_third_takes_the_second()
    {
        Playing.Start();
        uint Ring(int index) => (uint)Data.All<ItemDatabase.ItemDatabaseEntry>()
            .Where(static e => e.itemType == ItemGreaterType.Jewelry && e.itemSlot == EquipmentSlot.Jewelry1)
            .ElementAt(index).id;
        var worn = InspectPlayer.ParseEquippedItems([Item(Ring(0)), Item(Ring(1)), Item(Ring(2)), Item(1), Item(999_999), Item(2, true)]);
        Assert.Equal((17, (int)Ring(0), (int)Ring(2), 1), (
            worn.Count, (int)worn[EquipmentSlot.Jewelry1]!.itemId, (int)worn[EquipmentSlot.Jewelry2]!.itemId, (int)worn[EquipmentSlot.Weapon]!.itemId));
    }

    private static ItemData Item(uint id, bool isTest = false) =>
        new() { ItemId = id, IsTest = isTest, ItemGrade = ItemRank.Epic, UpgradeLevel = 3, RankRoll = 1 };

    /// <summary>The answer about a player whose page was closed again comes late, into the page of the next one.</summary>
    [Fact]
    public void Nothing_of_one_player_stays_on_the_page_of_another()
    {
        Playing.Start();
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
    public void News_of_letters_waits_until_it_can_be_read()
    {
        using var stage = new GuildStage(isFounded: false);
        // As before the mirror.
        ST.UIManager.SetNotificationsShown(false);
        stage.Server.InitialPlayerStatus = new() { UnreadInboxMessageCount = 3 };
        stage.Hub.playerClientData.SetPlayerStatusData();
        stage.World.Pass(12);
        ST.UIManager.SetNotificationsShown(true);
        stage.World.Pass(1);
        Assert.Contains(ST.Text("unread_mail", 3), stage.Feed);
    }

    [Fact]
    public void Loot_of_a_mail_comes_once_even_when_the_window_is_closed_meanwhile()
    {
        using var stage = new GuildStage();
        var letter = new InboxMessageData
        {
            MessageType = "PlainMessage",
            Id = "letter",
            Title = "<b>Thanks",
            Date = new(2026, 1, 1),
            Loot = new() { Currencies = [new() { CurrencyType = (int)CurrencyType.Gem, CurrencyAmount = 50 }] },
        };
        ST.UIManager.loading.Object.Active = false;
        ST.UIManager.OpenMailbox();
        TestInput.WaitUntil(() => ST.UIManager.activeMailbox.Alive());
        TestInput.Wait(1);
        var box = ST.UIManager.activeMailbox!;
        box.OnInboxMenu(new() { Messages = [letter] });
        // It had come before anybody counted.
        Assert.Equal(1, stage.Hub.playerClientData.UnreadMailCount);
        long gems = ST.CurrencyManager.GetAmount(CurrencyType.Gem);
        box.OpenMail(letter);
        Assert.Equal((0, true), (stage.Hub.playerClientData.UnreadMailCount, letter.IsRead));
        TestInput.Wait(0.8);
        TestInput.Click("ClaimButton");
        box.Close();
        TestInput.Wait(0.5);
        var answer = PacketJson.Write(PacketType.PickupInboxLootDataSuccess, new PickupInboxLootSuccessData { MessageId = "letter", Loot = letter.Loot! });
        stage.Server.HandlePacket(PacketJson.Read(answer));
        stage.Server.HandlePacket(PacketJson.Read(answer));
        Assert.Equal(gems + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    /// <summary>For the server he has had it.</summary>
    [Fact]
    public void Loot_of_a_mail_whose_answer_was_lost_comes_with_the_next_look_into_the_box()
    {
        using var stage = new GuildStage();
        long gems = ST.CurrencyManager.GetAmount(CurrencyType.Gem);
        MailClaims.Claim(new() { Id = "lost", Loot = new() { Currencies = [new() { CurrencyType = (int)CurrencyType.Gem, CurrencyAmount = 50 }] } });
        ST.UIManager.loading.Object.Active = false;
        ST.UIManager.OpenMailbox();
        TestInput.WaitUntil(() => ST.UIManager.activeMailbox.Alive());
        for (int look = 0; look < 2; look++)
            ST.UIManager.activeMailbox!.OnInboxMenu(new() { Messages = [new() { Id = "lost" }] });
        Assert.Equal(gems + 50, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    /// <summary>The list is still the one in which the letter was full.</summary>
    [Fact]
    public void Loot_of_a_mail_whose_answer_was_lost_comes_with_the_second_touch()
    {
        using var stage = new GuildStage();
        var server = stage.World.Server;
        stage.Do(() => server.Mailbox.Send(stage.Own, new MailTemplate { Title = "Thanks", Currencies = new() { [CurrencyType.Gem] = 50 } }, []));
        ST.UIManager.loading.Object.Active = false;
        ST.UIManager.OpenMailbox();
        stage.World.Until(() => Rows().Count > 0);
        var letter = Rows()[0].mail!;
        stage.World.Say("fail server mute PickupInboxLoot");
        Claim();
        stage.World.Until(() => server.Data.First("SELECT 1 FROM mail WHERE handed IS NOT NULL", static _ => true));
        TestInput.Tap(Key.Escape);
        stage.World.Pass(1);
        Claim();
        stage.World.Until(() => ST.CurrencyManager.GetAmount(CurrencyType.Gem) == 50);
        ST.UIManager.activeMailbox!.MailDeleted(letter);
        stage.World.Pass(0.1);
        Assert.Empty(Rows());

        static List<MailListItemUI> Rows() => Scene.FindAll<MailListItemUI>().FindAll(static row => row.mail!.Title == "Thanks");

        void Claim()
        {
            ST.UIManager.activeMailbox!.OpenMail(letter);
            stage.World.Pass(1);
            TestInput.Click("ClaimButton");
        }
    }

    /// <summary>There the letters lie over the header, and the game stands still.</summary>
    [Fact]
    public void What_a_letter_brings_can_be_looked_at_during_a_run()
    {
        using var stage = new GuildStage();
        (stage.Hub.gameMode, ST.UIManager.uiHidden) = (GameMode.Labyrinth, true);
        ST.UIManager.loading.Object.Active = false;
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
