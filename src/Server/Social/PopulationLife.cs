namespace Server;

/// <summary>
/// Lets simulated players act around real ones: they chat, join guilds, contribute and fight in raids. They act once a minute while a real
/// player is connected, and also react to events such as chat messages and the end of the day.
/// </summary>
internal sealed class PopulationLife
{
    /// <summary>Hours after the start of a raid within which the simulated members fight.</summary>
    private const double RaidHours = 1;

    private const int MaxCompanions = 3;

    /// <summary>Health that the boss must keep for a real member and their companions, as a fraction of the damage that the companions deal.</summary>
    private const double ShareLeftForRealMember = 0.75;

    private const int MaxContributions = 25;
    private const int MaxOpenApplications = 5;
    private const int HoursPerApplication = 6;

    /// <summary>Level at which the game unlocks guilds.</summary>
    private const uint LevelForGuilds = 50;

    private static readonly TimeSpan interval = TimeSpan.FromMinutes(1);

    private readonly GameServer server;
    private readonly Dictionary<string, bool> shownOnline = [];
    private readonly Dictionary<string, DateTime> nextLine = [];

    /// <summary>Guilds that don't reply to the next message of a real player, because they reply only to every second one.</summary>
    private readonly HashSet<string> withoutReply = [];

    public PopulationLife(GameServer server)
    {
        this.server = server;
        server.GuildRequests.Applied += (guild, player) => RunSoon(20, 90, () => AnswerApplication(guild, player));
        server.Chat.Spoken += (guild, sender) =>
        {
            if (Guilds.IsReal(sender) && !withoutReply.Remove(guild) && withoutReply.Add(guild))
                Speak(guild, Lines.Replies);
        };
        server.Guilds.Joined += (guild, player) => Speak(guild, Lines.Greetings, except: player);
        server.Guilds.LevelReached += guild => Speak(guild, Lines.LevelUps);
        server.Raids.Won += raid => Speak(raid.Guild, Lines.Victories);
        server.Raids.Joined += raid => RunSoon(1, 5, () => Accompany(raid));
        server.Calendar.DayBegins += EndRaids;
        server.Queue.Later(interval, ActEveryMinute);
    }

    private ChatLines Lines => server.Content.Population.Value.Chat;

    private DateTime Now => server.Clock.UtcNow;

    private void ActEveryMinute()
    {
        server.Queue.Later(interval, ActEveryMinute);
        if (server.Sessions.Players.Count == 0)
            return;
        Try(AnswerInvitations);
        Try(() =>
        {
            foreach (var (guild, player) in server.Data.All(
                "SELECT guild, player FROM application WHERE sent < $1", row => (row.GetString(0), row.GetString(1)), Now.AddSeconds(-90).Stored()))
                AnswerApplication(guild, player);
        });
        foreach (string player in server.Sessions.Players.ToList())
            if (server.Guilds.MemberOf(player) is null)
                Try(() => InviteOnce(player));
        foreach (string guild in server.Sessions.Players.Select(server.Guilds.MemberOf).OfType<Member>().Select(member => member.Guild).Distinct().ToList())
            SimulateGuild(guild);
    }

    private void SimulateGuild(string guild)
    {
        var members = server.Guilds.MembersOf(guild);
        var simulated = members.FindAll(IsSimulated);
        Try(() => ShowPresence(guild, simulated));
        foreach (var member in simulated)
            Try(() => Contribute(member));
        if (members.Find(member => member.IsMaster) is { } master)
            Try(() => StartRaidOrSendApplication(master, members));
        Try(() => Fight(guild, members));
        if (!nextLine.TryGetValue(guild, out var due) || due <= Now)
        {
            nextLine[guild] = Now.AddMinutes(Random.Shared.Next(30, 91));
            if (due != default)
                Speak(guild, Lines.Lines);
        }
    }

    /// <summary>
    /// Returns whether the member is a simulated player who exists at the current time. After the clock was set back, the newest ones don't
    /// exist yet.
    /// </summary>
    private bool IsSimulated(Member member) => server.Population.PlayerOf(member.Player) is not null;

    /// <summary>
    /// Shows a simulated player as online at the time of an action. Otherwise players who seem to be offline would act. Does nothing for
    /// real players.
    /// </summary>
    private void Act(string player, DateTime? at = null)
    {
        if (server.Population.PlayerOf(player) is { } number)
            server.Population.Act(number, at ?? Now);
    }

    /// <summary>Runs an action in a separate transaction. If the rules forbid the action, nothing changes.</summary>
    private void Try(Action action)
    {
        try
        {
            server.Data.Transaction(action);
        }
        catch (Refusal)
        {
            // The rules apply to simulated players, too.
        }
    }

    private void RunSoon(int fromSeconds, int toSeconds, Action action) => server.Data.OnCommit(() =>
        server.Queue.Later(TimeSpan.FromSeconds(fromSeconds + Random.Shared.NextDouble() * (toSeconds - fromSeconds)), () => Try(action)));

    private void Speak(string guild, string[] lines, string? except = null) => RunSoon(5, 40, () =>
    {
        string[] speakers =
        [
            .. server.Guilds.MembersOf(guild).Select(member => member.Player)
                .Where(player => player != except && !Guilds.IsReal(player) && server.Profiles.IsOnline(player)),
        ];
        if (speakers.Length == 0 || !server.Guilds.IsStored(guild))
            return;
        var recentLines = server.Chat.Last(guild).Select(message => message.Message).OfType<string>().TakeLast(lines.Length / 2);
        string[] fresh = [.. lines.Except(recentLines)];
        if (fresh.Length > 0)
            server.Chat.Say(guild, Random.Shared.GetItems(speakers, 1)[0], Random.Shared.GetItems(fresh, 1)[0]);
    });

    /// <summary>Answers an application on behalf of a simulated master, who accepts everybody who can join.</summary>
    private void AnswerApplication(string id, string player)
    {
        bool isOpen = server.Data.First("SELECT 1 FROM application WHERE guild = $1 AND player = $2", _ => true, id, player);
        if (!isOpen || server.Guilds.Find(id) is not { } guild
            || server.Guilds.MembersOf(id).Find(member => member.IsMaster) is not { Player: var master } || Guilds.IsReal(master))
            return;
        if (server.GuildRequests.ObstacleToJoin(guild, player) is null)
        {
            Act(master);
            server.GuildRequests.Admit(id, player);
        }
        else
            server.Data.Run("DELETE FROM application WHERE guild = $1 AND player = $2", id, player);
    }

    private void AnswerInvitations()
    {
        var open = server.Data.All("SELECT guild, player, sent FROM invitation", row => (row.GetString(0), row.GetString(1), row.Date(2)));
        foreach (var (guild, player, sent) in open)
        {
            if (server.Population.PlayerOf(player) is not { } number)
                continue;
            var draw = server.Population.Drawn(number, Population.Topic.Reply, sent.Stored());
            bool isWilling = draw.Sample() < 0.7;
            if (isWilling && Now >= sent.AddMinutes(draw.Between(0.5, 5)) && server.GuildRequests.ObstacleToJoin(server.Guilds.Find(guild)!, player) is null)
            {
                Act(player);
                server.Guilds.Join(guild, player);
            }
            else if (Now >= sent.AddDays(1))
                server.Data.Run("DELETE FROM invitation WHERE guild = $1 AND player = $2", guild, player);
        }
    }

    /// <summary>Sends an invitation to an experienced player without a guild. Each player gets only one such invitation, ever.</summary>
    private void InviteOnce(string player)
    {
        string mark = $"invited {player}";
        if (server.Profiles.Find(player) is not { Level: >= LevelForGuilds }
            || server.Data.Run("INSERT OR IGNORE INTO setting (name, value) VALUES ($1, '')", mark) == 0)
            return;
        long power = server.Profiles.PowerOf(player);
        var guild = server.Guilds.All().Where(guild => !server.Guilds.IsStored(guild.Id) && guild.MinimumPower <= power).MaxBy(guild => guild.MinimumPower);
        if (guild is null)
            return;
        string master = server.Guilds.MembersOf(guild.Id)[0].Player;
        Act(master);
        server.GuildRequests.SendInvitation(guild, master, player);
    }

    /// <summary>
    /// Tells the guild when simulated members come online or go offline. Only one of them per call, so that the notifications stay
    /// readable.
    /// </summary>
    private void ShowPresence(string guild, List<Member> simulated)
    {
        foreach (var member in simulated)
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

    /// <summary>
    /// Makes the contributions that are due for a simulated member. Each member has a daily amount, which is spread over the day. Every
    /// contribution also advances the bounties.
    /// </summary>
    private void Contribute(Member member)
    {
        int number = server.Population.PlayerOf(member.Player)!.Value;
        var draw = server.Population.Drawn(number, Population.Topic.Contribution, server.Clock.Day);
        var began = member.Joined > Now.Date ? member.Joined : Now.Date;
        var until = server.Population.IsOnline(number) ? Now : server.Population.Person(number).LastLogin;
        int due = (int)(draw.Next(MaxContributions + 1) * (until - began).TotalDays);
        var members = server.Guilds.MembersOf(member.Guild);
        uint realMembers = (uint)members.Count(other => Guilds.IsReal(other.Player));
        for (uint given = server.Economy.GivenBy(member.Player); given < due; given++)
        {
            var offers = server.Content.Guilds.Value.Offers;
            var offer = offers[given % offers.Length];
            // Leave room for the real members. Otherwise a large guild would reach its daily limits before they come online in the evening.
            if (server.Economy.GivenTo(member.Guild, offer.Currency) + realMembers * offer.MemberLimit >= offer.GuildLimit)
                continue;
            try
            {
                server.Economy.Contribute(member, offer.Currency);
            }
            catch (Refusal)
            {
                // A daily limit for this currency has been reached. Continue with the next one. There is nothing to undo.
                continue;
            }
            foreach (var (_, bounty) in server.Economy.BountiesOf(member.Guild))
                if (bounty.QuestType != BountyQuestType.GuildContribution && Share(bounty.QuestTarget, members.Count) is > 0 and var done)
                    server.Economy.Count(member.Guild, bounty.QuestType, [(done, _ => true)], done);
        }
    }

    /// <summary>
    /// Returns the progress that one contribution adds to a bounty. Fractions are rounded up or down at random, so that they are right on
    /// average.
    /// </summary>
    private static uint Share(uint target, int members) => (uint)((double)target / members / MaxContributions + Random.Shared.NextDouble());

    private void StartRaidOrSendApplication(Member master, List<Member> members)
    {
        if (!Guilds.IsReal(master.Player))
        {
            if (server.Raids.Today(master.Guild) is not null)
                return;
            Act(master.Player);
            server.Raids.Start(master, NextRaidLevel(master.Guild, members));
            return;
        }
        long slot = Now.Ticks / TimeSpan.FromHours(HoursPerApplication).Ticks;
        uint open = server.Data.First("SELECT count(*) FROM application WHERE guild = $1", row => row.Count(0), master.Guild);
        if (open >= MaxOpenApplications || members.Count >= server.Guilds.Find(master.Guild)!.MaxMembers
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
                && server.Profiles.Find(player) is { Level: >= LevelForGuilds }
                && !server.Data.First("SELECT 1 FROM application WHERE player = $1", _ => true, player));
        if (applicant is null)
            return;
        Act(applicant);
        server.GuildRequests.AddApplication(master.Guild, applicant);
    }

    /// <summary>
    /// Returns the level of the next raid: one above the guild's highest, or the highest again after a defeat. It is at most one level
    /// above what the members can win together, and never too high for the strongest real member.
    /// </summary>
    private uint NextRaidLevel(string guild, List<Member> members)
    {
        uint highest = server.Guilds.Find(guild)!.HighestRaid;
        bool hasLostLastRaid = server.Raids.Last(guild) is { Hp: > 0 } last && last.Level > highest;
        var rules = server.Content.Raids.Value;
        var heroes = members.FindAll(member => Guilds.IsReal(member.Player)).ConvertAll(member => OwnPower(member.Player));
        uint maxForGuild = rules.HighestWon(members.ConvertAll(member => server.Profiles.PowerOf(member.Player)), heroes.Sum(rules.DamageOfHero)) + 1;
        uint maxForHero = heroes.Max(rules.LevelFor);
        return Math.Clamp(Math.Min(hasLostLastRaid ? highest : highest + 1, Math.Min(maxForGuild, maxForHero)), 1, GuildRaidStatus.MaxLevel);
    }

    /// <summary>Returns the hero's power without the part that comes from the guild, which adds power but little strength.</summary>
    private double OwnPower(string player) => server.Profiles.Details(player) is { } hero ? Math.Max(0, (double)hero.AttackPower - hero.GuildPower) : 0;

    /// <summary>
    /// Lets the simulated members fight in today's raid, each once and at a different time. As long as a real member hasn't fought, they leave the boss enough
    /// health for that member and a few allies, who can defeat it together.
    /// </summary>
    private void Fight(string guild, List<Member> members)
    {
        if (server.Raids.Today(guild) is not { Hp: > 0 } raid || server.Raids.IsUnderWay(raid))
            return;
        // A simulated master starts the raid at midnight, even if nobody was online to see it.
        var startTime = Guilds.IsReal(members.Find(member => member.IsMaster)?.Player ?? "")
            ? server.Data.First("SELECT started FROM raid WHERE id = $1", row => row.Date(0), raid.Id)
            : Now.Date;
        var fresh = members.FindAll(member => !server.Raids.HasFought(raid, member.Player));
        bool isAwaited = fresh.Exists(member => Guilds.IsReal(member.Player));
        fresh.RemoveAll(member => !IsSimulated(member));
        int companions = isAwaited ? Math.Min(MaxCompanions, fresh.Count) : 0;
        double healthLeft = fresh.Take(companions).Sum(member => Strength(member, raid).Damage) * ShareLeftForRealMember;
        foreach (var member in fresh.Skip(companions))
        {
            int number = server.Population.PlayerOf(member.Player)!.Value;
            var fightTime = startTime.AddHours(server.Population.Drawn(number, Population.Topic.Raid, raid.Day).Between(0, RaidHours));
            if (fightTime > Now)
                continue;
            var (health, damage) = Strength(member, raid);
            damage = Math.Min(damage, server.Raids.Today(guild)!.Hp - healthLeft);
            if (damage <= 0)
                return;
            Act(member.Player, fightTime);
            server.Raids.Strike(raid, member.Player, health, damage);
        }
    }

    /// <summary>
    /// Simulates the fights of all simulated members who hadn't fought by midnight, so that a raid isn't lost because the real players went to bed.
    /// </summary>
    private void EndRaids()
    {
        foreach (string guild in server.Data.All("SELECT id FROM guild", row => row.GetString(0)))
            foreach (var member in server.Guilds.MembersOf(guild).Where(IsSimulated))
                if (server.Raids.Last(guild) is { Hp: > 0 } raid && raid.Day < server.Clock.Day && ServerClock.DayOf(member.Joined) <= raid.Day
                    && !server.Raids.HasFought(raid, member.Player))
                {
                    var (health, damage) = Strength(member, raid);
                    server.Raids.Strike(raid, member.Player, health, damage);
                }
    }

    /// <summary>
    /// Sends simulated members into the raid that a real member has joined. However strong they are, they need most of a fight to win, so
    /// that the real member can fight, too.
    /// </summary>
    private void Accompany(Raid raid)
    {
        if (server.Raids.Today(raid.Guild) is not { Hp: > 0 and var healthLeft })
            return;
        var companions = server.Guilds.MembersOf(raid.Guild)
            .Where(member => IsSimulated(member) && !server.Raids.HasFought(raid, member.Player))
            .Take(MaxCompanions).ToList();
        double damageFactor = Math.Min(1, healthLeft / ShareLeftForRealMember / Math.Max(1, companions.Sum(member => Strength(member, raid).Damage)));
        foreach (var member in companions)
        {
            var (health, damage) = Strength(member, raid);
            Act(member.Player);
            server.Raids.Accompany(raid, member.Player, health, damage * damageFactor);
        }
    }

    private (uint Health, double Damage) Strength(Member member, Raid raid)
    {
        int number = server.Population.PlayerOf(member.Player)!.Value;
        double damage = server.Content.Raids.Value.DamageOf(server.Population.Person(number).MaxPower, raid.Level);
        // Members don't fight equally well every day.
        double variation = server.Population.Drawn(number, Population.Topic.Raid, raid.Day, 1).Between(0.9, 1.1);
        return (server.Population.Details(number).MaxHealthPoint, damage * variation);
    }
}
