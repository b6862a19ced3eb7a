namespace Server.Tests;

public sealed class MailTests : IDisposable
{
    private readonly TestWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    [Fact]
    public void Everybody_is_welcomed_once_and_takes_the_gift_once()
    {
        var ann = world.Enter("Ann", 10);
        Assert.Equal(1u, ann.Get<PlayerStatusData>(PacketType.GetPlayerStatus).UnreadInboxMessageCount);
        var mail = Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages);
        Assert.Equal((2u, 500u), (mail.Loot!.Currencies[0].CurrencyType, mail.Loot.Currencies[0].CurrencyAmount));
        var pickUp = new PickupInboxLootData { MessageId = mail.Id };

        var ben = world.Enter("Ben", 10);
        Assert.Equal("There is nothing left to collect.", ben.Refusal(PacketType.PickupInboxLoot, pickUp));
        ben.Ask(PacketType.DeleteInboxMessage, new DeleteInboxMessageData { MessageId = mail.Id });
        ben.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = mail.Id });

        Assert.Equal(500u, ann.Get<PickupInboxLootSuccessData>(PacketType.PickupInboxLoot, pickUp).Loot.Currencies[0].CurrencyAmount);
        Assert.Equal("There is nothing left to collect.", ann.Refusal(PacketType.PickupInboxLoot, pickUp));
        // A save that was on its way does not hold it yet, and then the game is killed.
        ann.Save(TestWorld.Save(1, 2));
        world.Restart();
        ann = world.Enter(ann.Player);
        Assert.Equal(500u, ann.Get<PickupInboxLootSuccessData>(PacketType.PickupInboxLoot, pickUp).Loot.Currencies[0].CurrencyAmount);
        ann.Save($$$"""{"playerProgressData":{"sessionCount":2,"saveCount":3},"playerWorldData":{},"playerAccountData":{"takenLetters":["{{{mail.Id}}}"]}}""");
        ann = world.Enter(ann.Player);
        Assert.Equal("There is nothing left to collect.", ann.Refusal(PacketType.PickupInboxLoot, pickUp));
        mail = Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages);
        Assert.Null(mail.Loot);
        Assert.False(mail.IsRead);
        ann.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = mail.Id });
        Assert.Equal(0u, ann.Get<PlayerStatusData>(PacketType.GetPlayerStatus).UnreadInboxMessageCount);
    }

    /// <summary>Brought along from another world, or from before this one was made anew.</summary>
    [Fact]
    public void A_save_empties_no_letter_that_it_has_never_seen()
    {
        var ann = world.Enter("Ann", 10);
        string id = ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Id;
        ann.Save($$$"""{"playerProgressData":{"sessionCount":2,"saveCount":3},"playerWorldData":{},"playerAccountData":{"takenLetters":["{{{id}}}"]}}""");
        Assert.NotNull(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Loot);
    }

    /// <summary>The request is served, but its answer finds nobody.</summary>
    [Fact]
    public void Loot_that_cannot_be_handed_over_stays_in_the_mail()
    {
        var ann = world.Enter("Ann", 10);
        string id = ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Id;
        world.Server.Requests.Add(PacketType.UpdateRegion, ErrorPacketCode.FailedToHandlePacketError, request => request.From.Drop());

        ann.Ask(PacketType.UpdateRegion);
        ann.Ask(PacketType.PickupInboxLoot, new PickupInboxLootData { MessageId = id });

        Assert.NotNull(world.Enter(ann.Player).Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Loot);
    }

    [Fact]
    public void A_full_box_loses_old_letters_but_no_loot()
    {
        var ann = world.Enter("Ann", 10);
        var plain = new MailTemplate { Title = "News", Content = "{0}" };
        for (int i = 0; i < 130; i++)
            world.Server.Mailbox.Send(ann.Player, i % 2 == 0 ? "welcome" : "News", i % 2 == 0 ? [] : [i]);

        var messages = ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages;

        Assert.Equal((100, 66), (messages.Count, messages.Count(mail => mail.Loot is not null)));
    }

    [Fact]
    public void Old_letters_go_when_they_were_read_and_hold_nothing()
    {
        var ann = world.Enter("Ann", 10);
        world.Server.Mailbox.Send(ann.Player, "Unread", []);
        long read = world.Server.Mailbox.Send(ann.Player, "Read", []);
        ann.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = $"{read}" });

        world.Server.Clock.Advance(TimeSpan.FromDays(59));
        Assert.Equal(3, ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages.Count);
        world.Server.Clock.Advance(TimeSpan.FromDays(2));
        Assert.Equal(["Unread", "Welcome, traveler"], ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages.Select(mail => mail.Title));
    }

    [Fact]
    public void The_host_writes_letters_by_hand()
    {
        var ann = world.Enter("Ann", 10);
        string file = Path.Combine(world.Folder, "letter.json");
        File.WriteAllText(file, """
            { "sender": "Host", "title": "Sorry", "content": "100 % {fine} again", "currencies": { "Gem": 5 }, "items": [{ "item_id": 75, "item_grade": "Epic" }],
              "links": [{ "url": "https://example.org", "text": "News", "color": "#FFD700" }] }
            """);

        Assert.StartsWith("Sent", world.Say($"mail {ann.Player} {file}"));
        var mail = Assert.Single(ann.HearAll()).Record<InboxMessageData>();
        Assert.Equal(("100 % {fine} again", 75u, "https://example.org"), (mail.Content, mail.Loot!.Items[0].ItemId, mail.ButtonData![0].Url));

        File.WriteAllText(file, """{ "title": "Trap", "links": [{ "url": "file:///etc/passwd", "text": "x", "color": "" }] }""");
        Assert.Contains("https", world.Say($"mail {ann.Player} {file}"));
        Assert.Empty(ann.HearAll());

        // By the name that others see, as long as only one has it.
        Assert.Contains("https", world.Say($"mail Ann {file}"));
        var other = world.Enter("Ann", 10);
        Assert.Contains(other.Player, world.Say($"mail Ann {file}"));
    }
}
