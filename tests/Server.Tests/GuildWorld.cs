namespace Server.Tests;

/// <summary>A test server with a guild. The stranger isn't a member.</summary>
internal sealed class GuildWorld : IDisposable
{
    public GuildWorld(bool onDisk = false)
    {
        World = new TestWorld(onDisk);
        Master = World.LogIn("Mia", 400);
        Officer = World.LogIn("Otto", 300);
        Member = World.LogIn("Ben", 200);
        Stranger = World.LogIn("Sam", 100);
        Master.Ask(PacketType.CreateGuild, NewGuild());
        Id = World.Server.Guilds.MemberOf(Master.Player)!.Guild;
        Join(Officer);
        Join(Member);
        Master.Ask(PacketType.UpdateGuildMemberRank, new UpdateGuildMemberRankData { PlayerId = Officer.Player, NewRank = PlayerGuildRank.Officer });
        DiscardMessages();
    }

    public TestWorld World { get; }

    public string Id { get; }

    public TestGame Master { get; private set; }

    public TestGame Officer { get; private set; }

    public TestGame Member { get; private set; }

    public TestGame Stranger { get; private set; }

    public TestGame[] All => [Master, Officer, Member, Stranger];

    public Guild Guild => World.Server.Guilds.Find(Id)!;

    public static CreateGuildData NewGuild(string name = "Night Owls", string tag = "OWL") =>
        new() { GuildName = name, GuildAbbreviation = tag, GuildDescription = "Hoo.", GuildLanguage = IngameLanguage.English };

    public TestGame Of(string who) => who switch
    {
        "master" => Master,
        "officer" => Officer,
        "member" => Member,
        _ => Stranger,
    };

    public void Join(TestGame player)
    {
        Master.Ask(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = player.Player });
        player.Ask(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = Id });
    }

    /// <summary>Sends a save in which the player is using a voucher for a guild boost. The server requires this before it grants the boost.</summary>
    public static void UseVoucher(TestGame player, GuildBoostPeriod period, string use) => player.Save(
        $$$"""{"playerProgressData":{"sessionCount":2,"consumableInventoryData":[{"consumableType":6,"itemId":{{{(int)period + 1}}}},{"consumableType":6,"itemId":{{{(int)period + 1}}},"useId":"{{{use}}}"}]},"playerWorldData":{},"playerAccountData":{}}""");

    /// <summary>Discards all messages that the players have received so far.</summary>
    public void DiscardMessages()
    {
        foreach (var game in All)
            game.ReceiveAll();
    }

    /// <summary>Kills the server, starts it again and logs all players in.</summary>
    public void Kill()
    {
        World.Kill();
        Master = Reconnect(Master);
        Officer = Reconnect(Officer);
        Member = Reconnect(Member);
        Stranger = Reconnect(Stranger);
        DiscardMessages();

        TestGame Reconnect(TestGame before)
        {
            var game = World.Connect();
            game.LogIn(World.TokenOf(before.Player), null);
            game.Player = before.Player;
            return game;
        }
    }

    public void Dispose() => World.Dispose();
}
