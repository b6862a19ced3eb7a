namespace Server;

/// <summary>
/// What invented players do around real ones: they answer, apply, contribute and fight. They look around once a minute, and only while
/// somebody is connected.
/// </summary>
internal sealed class PopulationLife
{
    /// <summary>Within them everybody has fought.</summary>
    private const double RaidHours = 1;

    private const int MostCompanions = 3;

    /// <summary>Share of his companions' damage that is left for a real member to deal.</summary>
    private const double LeftForReal = 0.75;

    private const int MostContributions = 25;
    private const int MostOpenApplications = 5;
    private const int HoursPerApplication = 6;
    private const uint LevelForInvitation = 50;
    private static readonly TimeSpan round = TimeSpan.FromMinutes(1);

    private readonly GameServer server;
    private readonly Dictionary<string, bool> shownOnline = [];
    private readonly Dictionary<string, DateTime> nextLine = [];

    /// <summary>Guilds where the next word of a real player gets no reply: one in two does.</summary>
    private readonly HashSet<string> silent = [];

    public PopulationLife(GameServer server)
    {
        this.server = server;
        server.Membership.Applied += (guild, player) => Soon(20, 90, () => Decide(guild, player));
        server.Chat.Spoken += (guild, sender) =>
        {
            if (Guilds.IsReal(sender) && !silent.Remove(guild) && silent.Add(guild))
                Speak(guild, Lines.Replies);
        };
        server.Guilds.Joined += guild => Speak(guild, Lines.Greetings);
        server.Guilds.LevelReached += guild => Speak(guild, Lines.LevelUps);
        server.Raids.Won += raid => Speak(raid.Guild, Lines.Victories);
        server.Raids.Joined += raid => Soon(1, 5, () => Accompany(raid));
        server.Calendar.DayBegins += EndRaids;
        server.Queue.Later(round, LookAround);
    }

    private ChatLines Lines => server.Content.Population.Value.Chat;

    private DateTime Now => server.Clock.UtcNow;

    private void LookAround()
    {
        server.Queue.Later(round, LookAround);
        if (server.Sessions.Players.Count == 0)
            return;
        Do(AnswerInvitations);
        Do(() =>
        {
            foreach (var (guild, player) in server.Data.All(
                "SELECT guild, player FROM application WHERE sent < $1", row => (row.GetString(0), row.GetString(1)), Now.AddSeconds(-90).Stored()))
                Decide(guild, player);
        });
        foreach (string player in server.Sessions.Players.ToList())
            if (server.Guilds.MemberOf(player) is null)
                Do(() => InviteOnce(player));
        foreach (string guild in server.Sessions.Players.Select(server.Guilds.MemberOf).OfType<Member>().Select(member => member.Guild).Distinct().ToList())
            LiveIn(guild);
    }

    private void LiveIn(string guild)
    {
        var members = server.Guilds.MembersOf(guild);
        var invented = members.FindAll(IsInvented);
        Do(() => ShowPresence(guild, invented));
        foreach (var member in invented)
            Do(() => Contribute(member));
        if (members.Find(member => member.IsMaster) is { } master)
            Do(() => Lead(master, members));
        Do(() => Fight(guild, members));
        if (!nextLine.TryGetValue(guild, out var due) || due <= Now)
        {
            nextLine[guild] = Now.AddMinutes(Random.Shared.Next(30, 91));
            if (due != default)
                Speak(guild, Lines.Lines);
        }
    }

    /// <summary>And known: whoever has come into the world since is not there when the clock is set back.</summary>
    private bool IsInvented(Member member) => server.Population.PlayerOf(member.Player) is not null;

    /// <summary>Nobody who was "last seen" hours ago does anything.</summary>
    private void Act(string player, DateTime? at = null)
    {
        if (server.Population.PlayerOf(player) is { } number)
            server.Population.Act(number, at ?? Now);
    }

    /// <summary>Each on its own, and what the rules forbid simply does not happen.</summary>
    private void Do(Action action)
    {
        try
        {
            server.Data.Transaction(action);
        }
        catch (Refusal)
        {
            // Invented players have to keep to the rules too.
        }
    }

    private void Soon(int fromSeconds, int toSeconds, Action action) => server.Data.OnCommit(() =>
        server.Queue.Later(TimeSpan.FromSeconds(fromSeconds + Random.Shared.NextDouble() * (toSeconds - fromSeconds)), () => Do(action)));

    private void Speak(string guild, string[] lines) => Soon(5, 40, () =>
    {
        string[] there =
        [
            .. server.Guilds.MembersOf(guild).Select(member => member.Player).Where(player => !Guilds.IsReal(player) && server.Profiles.IsOnline(player)),
        ];
        if (there.Length == 0 || !server.Guilds.IsStored(guild))
            return;
        var said = server.Chat.Last(guild).Select(message => message.Message).OfType<string>().TakeLast(lines.Length / 2);
        string[] fresh = [.. lines.Except(said)];
        if (fresh.Length > 0)
            server.Chat.Say(guild, Random.Shared.GetItems(there, 1)[0], Random.Shared.GetItems(fresh, 1)[0]);
    });

    /// <summary>Guilds with an invented leader take whoever may join.</summary>
    private void Decide(string id, string player)
    {
        bool isOpen = server.Data.First("SELECT 1 FROM application WHERE guild = $1 AND player = $2", _ => true, id, player);
        if (!isOpen || server.Guilds.Find(id) is not { } guild
            || server.Guilds.MembersOf(id).Find(member => member.IsMaster) is not { Player: var master } || Guilds.IsReal(master))
            return;
        if (server.Membership.ObstacleToJoin(guild, player) is null)
        {
            Act(master);
            server.Membership.Admit(id, player);
        }
        else
            server.Data.Run("DELETE FROM application WHERE guild = $1 AND player = $2", id, player);
    }

    private void AnswerInvitations()
    {
        var open = server.Data.All("SELECT guild, player, sent FROM invitation", row => (row.GetString(0), row.GetString(1), row.Moment(2)));
        foreach (var (guild, player, sent) in open)
        {
            if (server.Population.PlayerOf(player) is not { } number)
                continue;
            var draw = server.Population.Drawn(number, Population.Topic.Reply, sent.Stored());
            bool isWilling = draw.Sample() < 0.7;
            if (isWilling && Now >= sent.AddMinutes(draw.Between(0.5, 5)) && server.Membership.ObstacleToJoin(server.Guilds.Find(guild)!, player) is null)
            {
                Act(player);
                server.Guilds.Join(guild, player);
            }
            else if (Now >= sent.AddDays(1))
                server.Data.Run("DELETE FROM invitation WHERE guild = $1 AND player = $2", guild, player);
        }
    }

    /// <summary>An experienced player without a guild is asked once in his life.</summary>
    private void InviteOnce(string player)
    {
        string mark = $"invited {player}";
        if (server.Profiles.Find(player) is not { Level: >= LevelForInvitation }
            || server.Data.Run("INSERT OR IGNORE INTO setting (name, value) VALUES ($1, '')", mark) == 0)
            return;
        long power = server.Profiles.PowerOf(player);
        var guild = server.Guilds.All().Where(guild => !server.Guilds.IsStored(guild.Id) && guild.MinimumPower <= power).MaxBy(guild => guild.MinimumPower);
        if (guild is null)
            return;
        string master = server.Guilds.MembersOf(guild.Id)[0].Player;
        Act(master);
        server.Membership.SendInvitation(guild, master, player);
    }

    /// <summary>One at a time, so that the game's notices stay readable.</summary>
    private void ShowPresence(string guild, List<Member> invented)
    {
        foreach (var member in invented)
        {
            bool isOnline = server.Profiles.IsOnline(member.Player);
            if (shownOnline.TryAdd(member.Player, isOnline) || shownOnline[member.Player] == isOnline)
                continue;
            shownOnline[member.Player] = isOnline;
            if (isOnline)
                server.Guilds.Tell(guild, PacketType.GuildPlayerOnline, new GuildPlayerOnlineData { PlayerId = member.Player });
            else
                server.Guilds.Tell(guild, PacketType.GuildPlayerOffline, new GuildPlayerOfflineData { PlayerId = member.Player });
            return;
        }
    }

    /// <summary>Each gives something of his own measure, spread over the day, and does as large a part of the bounties.</summary>
    private void Contribute(Member member)
    {
        int number = server.Population.PlayerOf(member.Player)!.Value;
        var draw = server.Population.Drawn(number, Population.Topic.Contribution, server.Clock.Day);
        var began = member.Joined > Now.Date ? member.Joined : Now.Date;
        var until = server.Population.IsOnline(number) ? Now : server.Population.Person(number).LastLogin;
        int due = (int)(draw.Next(MostContributions + 1) * (until - began).TotalDays);
        int members = server.Guilds.MembersOf(member.Guild).Count;
        for (uint given = server.Economy.GivenBy(member.Player); given < due; given++)
        {
            var offers = server.Content.Guilds.Value.Offers;
            try
            {
                server.Economy.Contribute(member, offers[given % offers.Length].Currency);
            }
            catch (Refusal)
            {
                // The guild has enough of this. Nothing was changed, and what else he gives still counts.
                continue;
            }
            foreach (var (_, bounty) in server.Economy.BountiesOf(member.Guild))
                if (bounty.QuestType != BountyQuestType.GuildContribution && Share(bounty.QuestTarget, members) is > 0 and var done)
                    server.Economy.Count(member.Guild, bounty.QuestType, [(done, _ => true)], done);
        }
    }

    /// <summary>A part that is no whole number comes now and then.</summary>
    private static uint Share(uint target, int members) => (uint)((double)target / members / MostContributions + Random.Shared.NextDouble());

    private void Lead(Member master, List<Member> members)
    {
        if (!Guilds.IsReal(master.Player))
        {
            if (server.Raids.Today(master.Guild) is not null)
                return;
            Act(master.Player);
            server.Raids.Start(master, NextRaid(master.Guild, members));
            return;
        }
        long slot = Now.Ticks / TimeSpan.FromHours(HoursPerApplication).Ticks;
        uint open = server.Data.First("SELECT count(*) FROM application WHERE guild = $1", row => row.Count(0), master.Guild);
        if (open >= MostOpenApplications || members.Count >= server.Guilds.Find(master.Guild)!.Room
            || server.Data.Run(
                "INSERT INTO setting (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = excluded.value WHERE value <> excluded.value",
                $"applied {master.Guild}",
                slot.ToString(System.Globalization.CultureInfo.InvariantCulture)) == 0)
            return;
        uint minimum = server.Guilds.Find(master.Guild)!.MinimumPower;
        string? applicant = Enumerable.Range(1, server.Population.Count)
            .OrderBy(_ => Random.Shared.Next())
            .Select(Population.PlayerId)
            .FirstOrDefault(player => server.Guilds.MemberOf(player) is null && server.Profiles.PowerOf(player) >= minimum
                && !server.Data.First("SELECT 1 FROM application WHERE player = $1", _ => true, player));
        if (applicant is null)
            return;
        Act(applicant);
        server.Membership.AddApplication(master.Guild, applicant);
    }

    /// <summary>One further than ever, as long as guild and real members are up to it; after a defeat once more what it can do.</summary>
    private uint NextRaid(string guild, List<Member> members)
    {
        uint highest = server.Guilds.Find(guild)!.HighestRaid;
        bool isBeaten = server.Raids.Last(guild) is { Hp: > 0 } last && last.Level > highest;
        var rules = server.Content.Raids.Value;
        uint boldest = rules.HighestWon([.. members.Select(member => (double)server.Profiles.PowerOf(member.Player))]) + 1;
        uint fitting = members.FindAll(member => Guilds.IsReal(member.Player)).Max(member => rules.LevelFor(OwnPower(member.Player)));
        return Math.Clamp(Math.Min(isBeaten ? highest : highest + 1, Math.Min(boldest, fitting)), 1, GuildRaidStatus.MostLevel);
    }

    /// <summary>A great guild lends power, but little strength.</summary>
    private double OwnPower(string player) => server.Profiles.Details(player) is { } hero ? (double)hero.AttackPower - hero.GuildPower : 0;

    /// <summary>
    /// Everybody fights once, at a time of his own. As long as a real member has not come, the boss is left to him and his companions: together
    /// they can win.
    /// </summary>
    private void Fight(string guild, List<Member> members)
    {
        if (server.Raids.Today(guild) is not { Hp: > 0 } raid || server.Raids.IsUnderWay(raid))
            return;
        // An invented leader has called his guild when the day began, though nobody looked.
        var called = Guilds.IsReal(members.Find(member => member.IsMaster)?.Player ?? "")
            ? server.Data.First("SELECT started FROM raid WHERE id = $1", row => row.Moment(0), raid.Id)
            : Now.Date;
        var fresh = members.FindAll(member => !server.Raids.HasFought(raid, member.Player));
        bool isAwaited = fresh.Exists(member => Guilds.IsReal(member.Player));
        fresh.RemoveAll(member => !IsInvented(member));
        int companions = isAwaited ? Math.Min(MostCompanions, fresh.Count) : 0;
        double left = fresh.Take(companions).Sum(member => Strength(member, raid).Damage) * LeftForReal;
        foreach (var member in fresh.Skip(companions))
        {
            int number = server.Population.PlayerOf(member.Player)!.Value;
            var fights = called.AddHours(server.Population.Drawn(number, Population.Topic.Raid, raid.Day).Between(0, RaidHours));
            if (fights > Now)
                continue;
            var (health, damage) = Strength(member, raid);
            damage = Math.Min(damage, server.Raids.Today(guild)!.Hp - left);
            if (damage <= 0)
                return;
            Act(member.Player, fights);
            server.Raids.Strike(raid, member.Player, health, damage);
        }
    }

    /// <summary>Whoever has not fought by midnight has done so unseen: what a real member has begun is not lost because he went to bed.</summary>
    private void EndRaids()
    {
        foreach (string guild in server.Data.All("SELECT id FROM guild", row => row.GetString(0)))
            foreach (var member in server.Guilds.MembersOf(guild).Where(IsInvented))
                if (server.Raids.Last(guild) is { Hp: > 0 } raid && raid.Day < server.Clock.Day && ServerClock.DayOf(member.Joined) <= raid.Day
                    && !server.Raids.HasFought(raid, member.Player))
                {
                    var (health, damage) = Strength(member, raid);
                    server.Raids.Strike(raid, member.Player, health, damage);
                }
    }

    /// <summary>A real member does not fight alone. However strong his companions are, they need most of a fight: he has come to fight, too.</summary>
    private void Accompany(Raid raid)
    {
        if (server.Raids.Today(raid.Guild) is not { Hp: > 0 and var left })
            return;
        var companions = server.Guilds.MembersOf(raid.Guild)
            .Where(member => IsInvented(member) && !server.Raids.HasFought(raid, member.Player))
            .Take(MostCompanions).ToList();
        double zeal = Math.Min(1, left / LeftForReal / Math.Max(1, companions.Sum(member => Strength(member, raid).Damage)));
        foreach (var member in companions)
        {
            var (health, damage) = Strength(member, raid);
            Act(member.Player);
            server.Raids.Accompany(raid, member.Player, health, damage * zeal);
        }
    }

    private (uint Health, double Damage) Strength(Member member, Raid raid)
    {
        int number = server.Population.PlayerOf(member.Player)!.Value;
        double damage = server.Content.Raids.Value.DamageOf(server.Population.Person(number).MaxPower, raid.Level);
        // Nobody fights equally well every day.
        double form = server.Population.Drawn(number, Population.Topic.Raid, raid.Day, 1).Between(0.9, 1.1);
        return (server.Population.Details(number).MaxHealthPoint, damage * form);
    }
}
