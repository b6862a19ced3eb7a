using System.Globalization;

namespace Server;

internal sealed record PopulationRules
{
    public string[] NameStarts { get; init; } = [];

    public string[] NameEnds { get; init; } = [];

    /// <summary>Typical values of a player by prestige tier, starting with the first.</summary>
    public LadderStep[] Ladder { get; init; } = [];

    public GearSet[] Gear { get; init; } = [];

    /// <summary>Item ids by weapon type, best item last.</summary>
    public Dictionary<LeaderboardSpec, uint[]> Weapons { get; init; } = [];

    public SimulatedGuild[] Guilds { get; init; } = [];

    public ChatLines Chat { get; init; } = new();
}

internal sealed record LadderStep(double Level, double Kills, double Chests, double Power, double Rift, double HeroicRift, double Labyrinths, double Tower);

internal sealed record GearSet(int FromTier, ItemRank Grade, uint UpgradeLevel, uint[] Items);

internal sealed record SimulatedGuild(string Name, string Tag, string Description, IngameLanguage Language);

internal sealed record ChatLines
{
    public string[] Greetings { get; init; } = [];

    public string[] Replies { get; init; } = [];

    public string[] Lines { get; init; } = [];

    public string[] LevelUps { get; init; } = [];

    public string[] Victories { get; init; } = [];
}

/// <summary>
/// The simulated players and guilds. They aren't stored, but computed from the world's seed, a number and the time, so there is nothing to
/// catch up on after a restart or a month's break. Whatever affects real players is stored like everything else.
/// </summary>
internal sealed class Population
{
    private const string SeedSetting = "population_seed";
    private const string FoundedSetting = "founded";
    private const int InitialCount = 360;
    private const int MaxCount = 600;
    private const int DaysPerNewcomer = 2;
    private const int MinGuildSize = 8;
    private const int MaxGuildSize = 16;
    private const int OfficersPerGuild = 2;
    private const int MaxMinimumPower = 20_000;

    /// <summary>Power of a hero who has just started.</summary>
    private const int MinPower = 10;

    /// <summary>How long a simulated player stays online after a visible action.</summary>
    private static readonly TimeSpan onlineTimeAfterAction = TimeSpan.FromMinutes(10);

    private readonly GameServer server;
    private readonly long seed;
    private readonly DateTime founded;

    /// <summary>Cached players and guilds. Cleared when a new minute begins.</summary>
    private readonly Dictionary<(Type Kind, int Number), object> computed = [];
    private long computedIn;

    /// <summary>Time of the last visible action, by player number.</summary>
    private readonly Dictionary<int, DateTime> lastActions = [];

    /// <summary>Player numbers by guild, most advanced player first.</summary>
    private readonly int[][] guilds = [];
    private readonly Dictionary<int, int> guildOf = [];

    /// <param name="isOn">Whether there are simulated players.</param>
    public Population(GameServer server, bool isOn)
    {
        this.server = server;
        IsOn = isOn;
        seed = Setting(SeedSetting, () => Random.Shared.NextInt64());
        founded = DateTime.UnixEpoch.AddMilliseconds(Setting(FoundedSetting, () => server.Clock.UtcNow.Stored()));
        if (isOn)
            guilds = CreateGuilds();
    }

    public bool IsOn { get; }

    public int Count => IsOn ? Math.Min(MaxCount, InitialCount + (int)Math.Max(0, (server.Clock.UtcNow - founded).TotalDays / DaysPerNewcomer)) : 0;

    public int GuildCount => guilds.Length;

    private PopulationRules Rules => server.Content.Population.Value;

    public static string PlayerId(int number) => $"n{number:0000}";

    public static string GuildId(int number) => $"g{number:00}";

    /// <summary>
    /// Returns whether the id belongs to a simulated player. Also recognizes them while they are switched off, because some may still be
    /// members of real guilds.
    /// </summary>
    public static bool IsSimulated(string player) => NumberOf(player, 'n', int.MaxValue) is not null;

    /// <summary>Returns the number of the simulated player with this id, or null if there is none.</summary>
    public int? PlayerOf(string id) => NumberOf(id, 'n', Count) is { } number && PlayerId(number) == id ? number : null;

    /// <summary>Returns the number of the simulated guild with this id, or null if there is none.</summary>
    public int? GuildNumberOf(string id) => NumberOf(id, 'g', GuildCount) is { } number && GuildId(number) == id ? number : null;

    public Person Person(int number) => Computed(number, Describe);

    private Person Describe(int number)
    {
        double place = PlaceOf(number, server.Clock.UtcNow);
        uint power = (uint)PowerAt(place);
        return new Person(
            PlayerId(number),
            NameOf(number),
            (uint)Math.Max(1, At(place, step => step.Level)),
            (uint)Drawn(number, Topic.Looks).Next(10),
            power,
            power,
            (int)place - 1,
            LastLogin(number),
            IsDisabled: false);
    }

    public PlayerInspectData Details(int number)
    {
        double place = PlaceOf(number, server.Clock.UtcNow);
        var person = Person(number);
        uint health = 100 + person.Level * 20 + person.Power / 10;
        uint tower = (uint)At(place, step => step.Tower);
        uint kills = (uint)At(place, step => step.Kills);
        var looks = Drawn(number, Topic.Looks);
        uint fromGuild = server.Guilds.MemberOf(person.Id) is { } member
            ? Math.Min(server.Guilds.Find(member.Guild)!.Level * Server.Guild.PowerPerLevel, person.Power / 2)
            : 0;
        uint ownPower = person.Power - fromGuild;
        return new PlayerInspectData
        {
            Name = person.Name,
            AvatarIndex = person.Avatar,
            AttackPower = person.Power,
            MaxAttackPower = person.Power,
            HealthPoint = health,
            MaxHealthPoint = health,
            GuildPower = fromGuild,
            ItemPower = ownPower * 45 / 100,
            MasteryPower = ownPower * 15 / 100,
            PathOfAscensionPower = ownPower * 10 / 100,
            BuildingPower = ownPower * 8 / 100,
            MountPower = ownPower * 8 / 100,
            JewelGlobalsPower = ownPower * 8 / 100,
            ProfessionPower = ownPower * 6 / 100,
            EquippedItems = GearOf(number, (int)place),
            AccountCreationDate = Began(number),
            TotalTimeSpentPlayingAsSeconds = (long)(AgeOf(number, server.Clock.UtcNow) * 5400),
            WorldTreasureChestsOpenCount = (uint)At(place, step => step.Chests),
            EnemiesKilledCount = kills,
            BossesDefeatedCount = kills / 200,
            HighestEternalRiftLevel = (uint)(RiftFactor(number) * At(place, step => step.Rift)),
            HighestHeroicRiftLevel = (uint)(RiftFactor(number) * At(place, step => step.HeroicRift)),
            LabyrinthsCompleted = (uint)At(place, step => step.Labyrinths),
            HighestTowerLevel = (int)tower - 1,
            HighestProvingGroundsWave = 2 * tower,
            HighestProvingGroundsWaveHeroic = 2 * tower,
            AltarsActivated = (uint)place,
            JewelsCarved = (uint)(place * 5),
            Outfit = new Outfit
            {
                bodyType = (BodyType)looks.Next(2),
                hairId = looks.Next(15),
                hairColorIndex = looks.Next(12),
                eyeColorIndex = looks.Next(4),
                skinColorIndex = looks.Next(4),
                initialCustomizationDone = true,
            },
        };
    }

    /// <summary>Returns a player's weapon type, which determines the weapon leaderboard that they appear on.</summary>
    public LeaderboardSpec WeaponOf(int number) => Drawn(number, Topic.Weapon).Pick(Enum.GetValues<LeaderboardSpec>());

    /// <summary>Returns a player's score on a main leaderboard, or 0 if there is none.</summary>
    /// <param name="isWeekly">Whether to return the score for the week that contains <paramref name="at"/>. This score only grows during the week.</param>
    public long ScoreOf(int number, LeaderboardId board, bool isWeekly, DateTime at)
    {
        double place = PlaceOf(number, at);
        double best = board switch
        {
            LeaderboardId.PlayerEternalRiftLevel => RiftFactor(number) * At(place, step => step.Rift),
            LeaderboardId.PlayerHeroicEternalRiftLevel => RiftFactor(number) * At(place, step => step.HeroicRift),
            LeaderboardId.PlayerHeroPower => PowerAt(place),
            LeaderboardId.PlayerBossTowerScore => 100 * Math.Floor(At(place, step => step.Tower)) - Drawn(number, Topic.TowerScore).Next(61),
            LeaderboardId.PlayerHeroicProvingGroundsScore => 2 * Math.Floor(At(place, step => step.Tower)),
            _ => 0,
        };
        if (!isWeekly)
            return (long)Math.Max(0, best);

        uint week = ServerClock.WeekOf(at);
        double days = (at - ServerClock.StartOfWeek(week)).TotalDays;
        var draw = Drawn(number, Topic.Week, week);
        // Players start at different times. Otherwise the leaderboards would be full as soon as the week begins.
        if (draw.Sample() >= 0.55 || days < draw.Between(0, 3))
            return 0;
        double effort = Drawn(number, Topic.Week, week, (long)board + 1).Between(0.85, 1);
        double grown = Math.Min(1, days / 6);
        return (long)Math.Max(0, best * effort * (0.6 + 0.4 * grown));
    }

    /// <summary>Returns whether a player is online. Between 15% and 35% of all simulated players are; the peak is in the evening.</summary>
    public bool IsOnline(int number) => IsOnline(number, server.Clock.UtcNow) || LastAct(number) > server.Clock.UtcNow - onlineTimeAfterAction;

    /// <summary>Records a visible action of a simulated player, who then counts as online at that time.</summary>
    public void Act(int number, DateTime at)
    {
        if (lastActions.GetValueOrDefault(number) >= at)
            return;
        lastActions[number] = at;
        computed.Remove((typeof(Person), number));
    }

    /// <summary>Returns a simulated guild as it is without real members.</summary>
    public Guild Guild(int number) => Computed(number, DescribeGuild);

    private Guild DescribeGuild(int number)
    {
        var rules = Rules.Guilds[number - 1];
        var members = guilds[number - 1];
        double place = members.Average(member => PlaceOf(member, server.Clock.UtcNow));
        long[] powers = [.. members.Select(member => (long)PowerAt(PlaceOf(member, server.Clock.UtcNow)))];
        var draw = new Draw(seed, (long)Topic.Guild, number);
        return new Guild
        {
            Id = GuildId(number),
            Name = rules.Name,
            Tag = rules.Tag,
            Description = rules.Description,
            Language = rules.Language,
            Icon = (uint)draw.Next(24),
            Emblem = (uint)draw.Next(24),
            MinimumPower = (uint)(Math.Min(MaxMinimumPower, powers.Average()) * Math.Max(0, draw.Between(-0.5, 1)) / 500) * 500,
            Created = founded.AddDays(-draw.Next(400)),
            Level = (uint)Math.Clamp(place * 2.5, 1, GuildProgressData.MaxLevel),
            HighestRaid = server.Content.Raids.Value.HighestWon(powers),
        };
    }

    public List<Member> MembersOf(int guild) =>
        [.. guilds[guild - 1].Select((player, place) => MemberAt(guild, player, place))];

    /// <summary>Returns a player's membership in a simulated guild, or null if there is none. Once the guild is stored, use the database instead.</summary>
    public Member? MemberOf(int player) =>
        guildOf.TryGetValue(player, out int guild) ? MemberAt(guild, player, Array.IndexOf(guilds[guild - 1], player)) : null;

    /// <summary>Returns a random number generator that gives the same results each time for the same player, topic and values.</summary>
    public Draw Drawn(int number, Topic topic, params ReadOnlySpan<long> values) => new(seed, [(long)topic, number, .. values]);

    private static int? NumberOf(string id, char kind, int max) =>
        id.Length is > 1 and < 8 && id[0] == kind
        && int.TryParse(id.AsSpan(1), NumberStyles.None, CultureInfo.InvariantCulture, out int number)
        && number >= 1 && number <= max
            ? number
            : null;

    private long Setting(string name, Func<long> first)
    {
        server.Data.Run("INSERT OR IGNORE INTO setting (name, value) VALUES ($1, $2)", name, first().ToString(CultureInfo.InvariantCulture));
        return long.Parse(server.Data.First("SELECT value FROM setting WHERE name = $1", row => row.GetString(0), name)!, CultureInfo.InvariantCulture);
    }

    private T Computed<T>(int number, Func<int, T> compute) where T : class
    {
        long minute = server.Clock.UtcNow.Ticks / TimeSpan.TicksPerMinute;
        if (minute != computedIn)
            computed.Clear();
        computedIn = minute;
        if (computed.TryGetValue((typeof(T), number), out object? value))
            return (T)value;
        var fresh = compute(number);
        computed[(typeof(T), number)] = fresh;
        return fresh;
    }

    private int[][] CreateGuilds()
    {
        var draw = new Draw(seed, (long)Topic.Guild);
        int[] order = [.. Enumerable.Range(1, InitialCount).OrderBy(_ => draw.Sample())];
        var gathered = new int[Rules.Guilds.Length][];
        int start = 0;
        for (int guild = 0; guild < gathered.Length; guild++)
        {
            int size = Math.Min(MinGuildSize + draw.Next(MaxGuildSize - MinGuildSize + 1), order.Length - start);
            gathered[guild] = [.. order.AsSpan(start, size).ToArray().OrderByDescending(player => PlaceOf(player, founded))];
            start += size;
            foreach (int player in gathered[guild])
                guildOf[player] = guild + 1;
        }
        return gathered;
    }

    private Member MemberAt(int guild, int player, int place) => new(
        PlayerId(player),
        GuildId(guild),
        place == 0 ? PlayerGuildRank.Master : place <= OfficersPerGuild ? PlayerGuildRank.Officer : PlayerGuildRank.Member,
        founded.AddDays(-Drawn(player, Topic.Guild).Next(200)),
        (uint)(PlaceOf(player, server.Clock.UtcNow) * 400));

    private string NameOf(int number)
    {
        var rules = Rules;
        int place = (int)((number * 7919L + (seed & 0xFFFF)) % (rules.NameStarts.Length * rules.NameEnds.Length));
        return rules.NameStarts[place / rules.NameEnds.Length] + rules.NameEnds[place % rules.NameEnds.Length];
    }

    private DateTime Began(int number) => number <= InitialCount
        ? founded.AddDays(-Drawn(number, Topic.Progress).Between(0, 500))
        : founded.AddDays((number - InitialCount) * DaysPerNewcomer);

    private double AgeOf(int number, DateTime at) => Math.Max(0, (at - Began(number)).TotalDays);

    /// <summary>Returns how many prestige tiers a player has climbed: from 0 toward 20, more and more slowly.</summary>
    private double PlaceOf(int number, DateTime at)
    {
        double age = AgeOf(number, at);
        double half = 40 * Math.Pow(800 / 40, Drawn(number, Topic.Pace).Sample());
        return 20 * age / (age + half);
    }

    /// <summary>Returns a factor for a player's rift levels. Otherwise all players with the same progress would be at the same level.</summary>
    private double RiftFactor(int number) => Drawn(number, Topic.RiftFactor).Between(0.85, 1.15);

    private double PowerAt(double place) => Math.Max(MinPower, At(place, step => step.Power));

    private double At(double place, Func<LadderStep, double> figure)
    {
        var ladder = Rules.Ladder;
        int step = Math.Min((int)place, ladder.Length - 1);
        double from = step == 0 ? 0 : figure(ladder[step - 1]);
        return from + (figure(ladder[step]) - from) * (place - step);
    }

    private List<ItemData> GearOf(int number, int tier)
    {
        var rules = Rules;
        if (rules.Gear.LastOrDefault(set => set.FromTier <= tier) is not { } gear)
            return [];
        var weapons = rules.Weapons.GetValueOrDefault(WeaponOf(number), []);
        uint[] equipped = weapons.Length == 0 ? gear.Items : [weapons[tier >= 10 ? ^1 : 0], .. gear.Items];
        return
        [
            .. equipped.Select(item => new ItemData
            {
                ItemId = item,
                ItemGrade = gear.Grade,
                UpgradeLevel = gear.UpgradeLevel,
                ItemRefinementQuality = tier >= 10 ? ItemRefinementQuality.Superior : ItemRefinementQuality.Normal,
                RankRoll = 1,
            }),
        ];
    }

    private bool IsOnline(int number, DateTime at)
    {
        long halfHour = at.Stored() / (long)TimeSpan.FromMinutes(30).TotalMilliseconds;
        double evening = (1 + Math.Cos((at.TimeOfDay.TotalHours - 20) / 24 * Math.Tau)) / 2;
        return Drawn(number, Topic.Presence, halfHour).Sample() < 0.15 + 0.2 * evening;
    }

    private DateTime LastLogin(int number)
    {
        var at = server.Clock.UtcNow;
        at = at.AddTicks(-(at.Ticks % TimeSpan.FromMinutes(30).Ticks));
        for (int i = 0; i < 100 && !IsOnline(number, at); i++)
            at = at.AddMinutes(-30);
        return LastAct(number) is var act && act > at ? act : at;
    }

    /// <summary>Returns the time of a player's last visible action. Ignores actions that are in the future because the clock was set back.</summary>
    private DateTime LastAct(int number) => lastActions.GetValueOrDefault(number) is var act && act <= server.Clock.UtcNow ? act : default;

    /// <summary>Purposes of random numbers. Each of them has its own sequence.</summary>
    internal enum Topic
    {
        Looks,
        Weapon,
        Progress,
        Pace,
        RiftFactor,
        TowerScore,
        Week,
        Guild,
        Presence,
        Contribution,
        Raid,
        Reply,
    }
}
