namespace Server.Tests;

/// <summary>A guild with a leader, an officer and a member, and a stranger outside.</summary>
internal sealed class GuildWorld : IDisposable
{
    public GuildWorld(bool onDisk = false)
    {
        World = new TestWorld(onDisk);
        (Master, Officer, Member, Stranger) = (World.Enter("Mia", 400), World.Enter("Otto", 300), World.Enter("Ben", 200), World.Enter("Sam", 100));
        Master.Ask(PacketType.CreateGuild, Wanted());
        Id = World.Server.Guilds.MemberOf(Master.Player)!.Guild;
        Join(Officer);
        Join(Member);
        Master.Ask(PacketType.UpdateGuildMemberRank, new UpdateGuildMemberRankData { PlayerId = Officer.Player, NewRank = PlayerGuildRank.Officer });
        Quiet();
    }

    public TestWorld World { get; }

    public string Id { get; }

    public TestGame Master { get; private set; }

    public TestGame Officer { get; private set; }

    public TestGame Member { get; private set; }

    public TestGame Stranger { get; private set; }

    public TestGame[] All => [Master, Officer, Member, Stranger];

    public Guild Guild => World.Server.Guilds.Find(Id)!;

    public static CreateGuildData Wanted(string name = "Night Owls", string tag = "OWL") =>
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

    /// <summary>His next save brings a voucher for the guild's boost, which he is using.</summary>
    public static void UseVoucher(TestGame player, GuildBoostPeriod period, string use) => player.Save(
        $$$"""{"playerProgressData":{"sessionCount":2,"consumableInventoryData":[{"consumableType":6,"itemId":{{{(int)period + 1}}}},{"consumableType":6,"itemId":{{{(int)period + 1}}},"useId":"{{{use}}}"}]},"playerWorldData":{},"playerAccountData":{}}""");

    /// <summary>Everybody has heard what there was to hear.</summary>
    public void Quiet()
    {
        foreach (var game in All)
            game.HearAll();
    }

    /// <summary>The server is killed in the middle of things and started again; everybody comes back.</summary>
    public void Kill()
    {
        World.Kill();
        (Master, Officer, Member, Stranger) = (Back(Master), Back(Officer), Back(Member), Back(Stranger));
        Quiet();

        TestGame Back(TestGame before)
        {
            var game = World.Connect();
            game.LogIn(World.TokenOf(before.Player), null);
            game.Player = before.Player;
            return game;
        }
    }

    public void Dispose() => World.Dispose();
}
