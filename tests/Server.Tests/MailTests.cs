namespace Server.Tests;

public sealed class MailTests : IDisposable
{
    private readonly TestWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    [Fact]
    public void Welcome_gift_can_be_collected_once()
    {
        var ann = world.LogIn("Ann", 10);
        Assert.Equal(1u, ann.Get<PlayerStatusData>(PacketType.GetPlayerStatus).UnreadInboxMessageCount);
        var mail = Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages);
        Assert.Equal((2u, 500u), (mail.Loot!.Currencies[0].CurrencyType, mail.Loot.Currencies[0].CurrencyAmount));
        var pickUp = new PickupInboxLootData { MessageId = mail.Id };

        var ben = world.LogIn("Ben", 10);
        Assert.Equal("There is nothing left to collect.", ben.Refusal(PacketType.PickupInboxLoot, pickUp));
        ben.Ask(PacketType.DeleteInboxMessage, new DeleteInboxMessageData { MessageId = mail.Id });
        ben.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = mail.Id });

        Assert.Equal(500u, ann.Get<PickupInboxLootSuccessData>(PacketType.PickupInboxLoot, pickUp).Loot.Currencies[0].CurrencyAmount);
        Assert.Equal("There is nothing left to collect.", ann.Refusal(PacketType.PickupInboxLoot, pickUp));
        // The game is killed before it has sent a save that contains the loot.
        ann.Save(TestWorld.Save(1, 2));
        world.Restart();
        ann = world.LogIn(ann.Player);
        Assert.Equal(500u, ann.Get<PickupInboxLootSuccessData>(PacketType.PickupInboxLoot, pickUp).Loot.Currencies[0].CurrencyAmount);
        ann.Save($$$"""{"playerProgressData":{"sessionCount":2,"saveCount":3},"playerWorldData":{},"playerAccountData":{"takenLetters":["{{{mail.Id}}}"]}}""");
        ann = world.LogIn(ann.Player);
        Assert.Equal("There is nothing left to collect.", ann.Refusal(PacketType.PickupInboxLoot, pickUp));
        mail = Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages);
        Assert.Null(mail.Loot);
        Assert.False(mail.IsRead);
        ann.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = mail.Id });
        Assert.Equal(0u, ann.Get<PlayerStatusData>(PacketType.GetPlayerStatus).UnreadInboxMessageCount);
    }

    /// <summary>The save contains the id of a letter that the player has collected on another server, or on this one before its data was lost.</summary>
    [Fact]
    public void Save_of_another_world_does_not_affect_letters()
    {
        var ann = world.LogIn("Ann", 10);
        string id = ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Id;
        ann.Save($$$"""{"playerProgressData":{"sessionCount":2,"saveCount":3},"playerWorldData":{},"playerAccountData":{"takenLetters":["{{{id}}}"]}}""");
        Assert.NotNull(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Loot);
    }

    /// <summary>The server handles the request, but the connection is closed before it can answer.</summary>
    [Fact]
    public void Loot_stays_in_letter_if_answer_cannot_be_sent()
    {
        var ann = world.LogIn("Ann", 10);
        string id = ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Id;
        world.Server.Requests.Add(PacketType.UpdateRegion, ErrorPacketCode.FailedToHandlePacketError, request => request.From.Drop());

        ann.Ask(PacketType.UpdateRegion);
        ann.Ask(PacketType.PickupInboxLoot, new PickupInboxLootData { MessageId = id });

        Assert.NotNull(world.LogIn(ann.Player).Get<InboxMenuData>(PacketType.ViewInbox).Messages[0].Loot);
    }

    [Fact]
    public void Full_mailbox_deletes_old_letters_but_no_loot()
    {
        var ann = world.LogIn("Ann", 10);
        var plain = new MailTemplate { Title = "News", Content = "{0}" };
        for (int i = 0; i < 130; i++)
            world.Server.Mailbox.Send(ann.Player, i % 2 == 0 ? "welcome" : "News", i % 2 == 0 ? [] : [i]);

        var messages = ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages;

        Assert.Equal((100, 66), (messages.Count, messages.Count(mail => mail.Loot is not null)));
    }

    [Fact]
    public void Old_letters_are_deleted_if_read_and_without_loot()
    {
        var ann = world.LogIn("Ann", 10);
        world.Server.Mailbox.Send(ann.Player, "Unread", []);
        long read = world.Server.Mailbox.Send(ann.Player, "Read", []);
        ann.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = $"{read}" });

        world.Server.Clock.Advance(TimeSpan.FromDays(59));
        Assert.Equal(3, ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages.Count);
        world.Server.Clock.Advance(TimeSpan.FromDays(2));
        Assert.Equal(["Unread", "Welcome, traveler"], ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages.Select(mail => mail.Title));
    }

    [Fact]
    public void Host_can_send_custom_letters()
    {
        var ann = world.LogIn("Ann", 10);
        string file = Path.Combine(world.Folder, "letter.json");
        File.WriteAllText(file, """
            { "sender": "Host", "title": "Sorry", "content": "100 % {fine} again", "currencies": { "Gem": 5 }, "items": [{ "item_id": 75, "item_grade": "Epic" }],
              "links": [{ "url": "https://example.org", "text": "News", "color": "#FFD700" }] }
            """);

        Assert.StartsWith("Sent", world.Execute($"mail {ann.Player} {file}"));
        var mail = Assert.Single(ann.ReceiveAll()).Record<InboxMessageData>();
        Assert.Equal(("100 % {fine} again", 75u, "https://example.org"), (mail.Content, mail.Loot!.Items[0].ItemId, mail.ButtonData![0].Url));

        File.WriteAllText(file, """{ "title": "Trap", "links": [{ "url": "file:///etc/passwd", "text": "x", "color": "" }] }""");
        Assert.Contains("https", world.Execute($"mail {ann.Player} {file}"));
        Assert.Empty(ann.ReceiveAll());

        // The player's name also works, as long as it is unique.
        Assert.Contains("https", world.Execute($"mail Ann {file}"));
        var other = world.LogIn("Ann", 10);
        Assert.Contains(other.Player, world.Execute($"mail Ann {file}"));
    }
}
