using System.Text.Json;
using Microsoft.Data.Sqlite;
using static Server.Refusal;

namespace Server;

internal sealed record GuildRules
{
    public ContributionOffer[] Offers { get; init; } = [];

    public BountyPool[] Bounties { get; init; } = [];

    /// <summary>Number of enemies per member for bounties that ask for a single kind of enemy.</summary>
    public uint SingleKindTarget { get; init; }

    public EnemyType[] BountyEnemies { get; init; } = [];

    public RegionId[] BountyRegions { get; init; } = [];
}

internal sealed record ContributionOffer(CurrencyType Currency, uint Cost, uint MemberLimit, uint GuildLimit, uint Bonds, uint Xp);

internal sealed record BountyPool(uint Reward, Dictionary<BountyQuestType, uint> Targets);

/// <summary>Handles contributions, boosts and daily bounties, which all advance the guild.</summary>
internal sealed class GuildEconomy
{
    private const int MaxCountedMembers = 10;
    private const int DaysKept = 7;
    private const int MaxBoostDays = 366;
    private const uint MaxKillsPerReport = 2_000;
    private const uint MaxCountPerReport = 1_000;
    private const uint MaxGemsPerReport = 10_000_000;

    private readonly GameServer server;

    public GuildEconomy(GameServer server)
    {
        this.server = server;
        var requests = server.Requests;
        requests.Add(PacketType.ViewGuildContributions, ErrorPacketCode.FailedToHandlePacketError, ViewContributions);
        requests.Add(PacketType.ViewGuildDailyContributionsMembers, ErrorPacketCode.FailedToHandlePacketError, ViewMembersContributions);
        requests.Add(PacketType.SendGuildContribution, ErrorPacketCode.SendGuildContributionError, request =>
        {
            var member = server.GuildRequests.MemberOf(request);
            Contribute(member, request.Read<SendGuildContributionData>().ContributionCurrency, request);
        });
        requests.Add(PacketType.AddGuildBoost, ErrorPacketCode.AddGuildBoostError, Boost);
        requests.Add(PacketType.ViewGuildBounties, ErrorPacketCode.FailedToHandlePacketError, request =>
            request.Answer(PacketType.GuildBounties, new GuildBountiesData
            {
                BountyPeriod = server.Clock.Day,
                Bounties = [.. BountiesOf(server.GuildRequests.MemberOf(request).Guild).Select(bounty => bounty.Record)],
            }));

        CountOn(PacketType.EnemiesKilled, CountKills);
        CountOn(PacketType.ProfessionsPerformed, (guild, request) => Count(
            guild,
            BountyQuestType.PerformProfession,
            request.Read<ProfessionsPerformedData>().Professions
                .Select(profession => (profession.Value, (Func<GuildBountyQuestData, bool>)(bounty => Fits(bounty.ProfessionType, profession.Key)))),
            MaxCountPerReport));
        CountOn(PacketType.OpenWorldTreasureChest, (guild, request) =>
        {
            var region = request.Read<OpenWorldTreasureChestData>().RegionId;
            Count(guild, BountyQuestType.OpenWorldChests, [(1, bounty => Fits(bounty.RegionId, region))], 1);
        });
        CountOne(PacketType.BossKilled, BountyQuestType.DefeatBosses);
        CountOne(PacketType.LabyrinthCompleted, BountyQuestType.CompleteLabyrinth);
        CountOne(PacketType.ItemRefined, BountyQuestType.RefineItem);
        CountOne(PacketType.ItemForged, BountyQuestType.ForgeItem);
        CountMany(PacketType.EternalRiftsCompleted, BountyQuestType.CompleteEternalRift, request => request.Read<EternalRiftsCompletedData>().Amount);
        CountMany(PacketType.HeroicRiftsCompleted, BountyQuestType.CompleteHeroicRift, request => request.Read<HeroicRiftsCompletedData>().Amount);
        CountMany(PacketType.ItemsUpgraded, BountyQuestType.ItemUpgrade, request => request.Read<ItemsUpgradedData>().Amount);
        CountMany(PacketType.ItemsSalvaged, BountyQuestType.ItemSalvage, request => request.Read<ItemsSalvagedData>().Amount);
        CountMany(PacketType.SpendGems, BountyQuestType.SpendGems, request => request.Read<SpendGemsData>().Amount, MaxGemsPerReport);
        server.Calendar.DayBegins += () =>
        {
            foreach (string table in new[] { "contribution", "bounty" })
                server.Data.Run($"DELETE FROM {table} WHERE day < $1 - {DaysKept}", server.Clock.CertainDay);
        };
    }

    private GuildRules Rules => server.Content.Guilds.Value;

    /// <summary>Adds progress to today's bounties of one kind.</summary>
    /// <param name="done">Amounts, each with a condition that says which bounties it counts for.</param>
    /// <param name="max">Maximum progress that this call adds to a bounty.</param>
    public void Count(string guild, BountyQuestType kind, IEnumerable<(uint Amount, Func<GuildBountyQuestData, bool> Fits)> done, uint max)
    {
        var completed = new List<GuildBountyQuestData>();
        foreach (var (number, bounty) in BountiesOf(guild))
        {
            if (bounty.QuestType != kind || bounty.IsCompleted)
                continue;
            long added = Math.Min(max, done.Where(part => part.Fits(bounty)).Sum(part => (long)part.Amount));
            if (added == 0)
                continue;
            bounty.QuestProgress = (uint)Math.Min(bounty.QuestTarget, bounty.QuestProgress + added);
            server.Data.Run(
                "UPDATE bounty SET progress = $4 WHERE guild = $1 AND day = $2 AND number = $3", guild, server.Clock.Day, number, bounty.QuestProgress);
            if (bounty.QuestProgress < bounty.QuestTarget)
                continue;
            bounty.IsCompleted = true;
            completed.Add(bounty);
        }
        if (completed.Count == 0)
            return;
        server.Guilds.Tell(guild, PacketType.GuildBountiesCompleted, new GuildBountiesCompletedData { CompletedQuests = completed });
        foreach (var bounty in completed)
        {
            server.Guilds.Log(guild, "A guild bounty was completed.");
            server.Guilds.Grow(guild, server.Guilds.Boosted(server.Guilds.Find(guild)!, bounty.QuestReward));
        }
    }

    /// <summary>Makes a contribution for a real or simulated member.</summary>
    /// <param name="request">The member's request, or null if nobody is waiting for an answer.</param>
    public void Contribute(Member member, CurrencyType currency, Request? request = null)
    {
        var offer = Rules.Offers.FirstOrDefault(offer => offer.Currency == currency) ?? throw new Refusal("The guild doesn't accept this contribution.");
        uint day = server.Clock.Day;
        uint givenByPlayer = GivenBy(member.Player, currency);
        uint givenToGuild = GivenTo(member.Guild, currency);
        Require(givenByPlayer < offer.MemberLimit, "You've reached your daily limit for this contribution.");
        Require(givenToGuild < offer.GuildLimit, "The guild has reached its daily limit for this contribution.");

        server.Data.Run(
            """
            INSERT INTO contribution (guild, day, player, currency, count) VALUES ($1, $2, $3, $4, 1)
            ON CONFLICT (player, day, guild, currency) DO UPDATE SET count = count + 1
            """,
            member.Guild,
            day,
            member.Player,
            (int)currency);
        uint xp = server.Guilds.Boosted(server.Guilds.Find(member.Guild)!, offer.Xp);
        server.Data.Run("UPDATE member SET contributed = contributed + $2 WHERE player = $1", member.Player, xp);
        request?.Answer(PacketType.GuildContributionSuccess, new GuildContributionSuccessData
        {
            ContributionPeriod = day,
            ContributionCurrency = currency,
            ContributionCost = offer.Cost,
            PlayerContributionCount = givenByPlayer + 1,
            GuildContributionCount = givenToGuild + 1,
            GuildBondsReward = offer.Bonds,
        });
        server.Guilds.Tell(member.Guild, PacketType.GuildContributionUpdate, new GuildContributionUpdateData
        {
            PlayerId = member.Player,
            ContributionPeriod = day,
            ContributionCurrency = currency,
            GuildContributionCount = givenToGuild + 1,
            GuildContributedXp = xp,
        });
        server.Guilds.Grow(member.Guild, xp);
        Count(member.Guild, BountyQuestType.GuildContribution, [(1, _ => true)], 1);
    }

    /// <summary>Returns how many times a player has contributed a currency today, to any guild. If the currency is null, counts all of them.</summary>
    public uint GivenBy(string player, CurrencyType? currency = null) => server.Data.First(
        "SELECT coalesce(sum(count), 0) FROM contribution WHERE player = $1 AND day = $2 AND ($3 IS NULL OR currency = $3)",
        row => row.Count(0),
        player,
        server.Clock.Day,
        (int?)currency);

    /// <summary>Returns how many times the guild's members have contributed a currency today.</summary>
    public uint GivenTo(string guild, CurrencyType currency) => server.Data.First(
        "SELECT coalesce(sum(count), 0) FROM contribution WHERE guild = $1 AND day = $2 AND currency = $3",
        row => row.Count(0),
        guild,
        server.Clock.Day,
        (int)currency);

    /// <summary>Returns the guild's bounties of the day. The first call of the day selects them at random.</summary>
    public List<(int Number, GuildBountyQuestData Record)> BountiesOf(string guild)
    {
        var bounties = ReadBounties(guild);
        if (bounties.Count > 0)
            return bounties;
        var rules = Rules;
        uint members = (uint)Math.Clamp(server.Guilds.MembersOf(guild).Count, 1, MaxCountedMembers);
        for (int number = 0; number < rules.Bounties.Length; number++)
            DrawBounty(guild, number, rules, members);
        return ReadBounties(guild);
    }

    private static bool Fits<T>(T? asked, T done) where T : struct => asked is null || asked.Value.Equals(done);

    private static T Pick<T>(IEnumerable<T> among) => Random.Shared.GetItems([.. among], 1)[0];

    private void DrawBounty(string guild, int number, GuildRules rules, uint members)
    {
        var (kind, target) = Pick(rules.Bounties[number].Targets);
        bool isSpecial = Random.Shared.Next(4) == 0;
        EnemyType? enemy = null;
        RegionId? region = null;
        if (isSpecial && kind == BountyQuestType.DefeatMonsters && Random.Shared.Next(2) == 0)
        {
            enemy = Pick(rules.BountyEnemies);
            target = rules.SingleKindTarget;
        }
        else if (isSpecial && kind is BountyQuestType.DefeatMonsters or BountyQuestType.OpenWorldChests)
            region = Pick(rules.BountyRegions);

        // Prospecting is left out because the game doesn't report it.
        ProfessionType? profession = kind == BountyQuestType.PerformProfession
            ? Pick([ProfessionType.Mining, ProfessionType.Logging, ProfessionType.Fishing])
            : null;
        server.Data.Run(
            "INSERT INTO bounty (guild, day, number, kind, target, reward, enemy, region, profession) VALUES ($1, $2, $3, $4, $5, $6, $7, $8, $9)",
            guild,
            server.Clock.Day,
            number,
            (int)kind,
            target * members,
            rules.Bounties[number].Reward,
            (int?)enemy,
            (int?)region,
            (int?)profession);
    }

    private List<(int Number, GuildBountyQuestData Record)> ReadBounties(string guild) => server.Data.All(
        "SELECT number, kind, progress, target, reward, enemy, region, profession FROM bounty WHERE guild = $1 AND day = $2 ORDER BY number",
        row => (row.GetInt32(0), Read(row)),
        guild,
        server.Clock.Day);

    private GuildBountyQuestData Read(SqliteDataReader row) => new()
    {
        QuestId = $"{server.Clock.Day}-{row.GetInt32(0)}",
        QuestType = (BountyQuestType)row.GetInt32(1),
        QuestProgress = row.Count(2),
        QuestTarget = row.Count(3),
        QuestReward = row.Count(4),
        IsCompleted = row.Count(2) >= row.Count(3),
        EnemyType = row.IsDBNull(5) ? null : (EnemyType)row.GetInt32(5),
        RegionId = row.IsDBNull(6) ? null : (RegionId)row.GetInt32(6),
        ProfessionType = row.IsDBNull(7) ? null : (ProfessionType)row.GetInt32(7),
    };

    private void CountOn(PacketType type, Action<string, Request> count) =>
        server.Requests.Add(type, ErrorPacketCode.FailedToHandlePacketError, request => count(server.GuildRequests.MemberOf(request).Guild, request));

    private void CountOne(PacketType type, BountyQuestType kind) => CountOn(type, (guild, _) => Count(guild, kind, [(1, _ => true)], 1));

    private void CountMany(PacketType type, BountyQuestType kind, Func<Request, uint> amount, uint max = MaxCountPerReport) =>
        CountOn(type, (guild, request) => Count(guild, kind, [(amount(request), _ => true)], max));

    private void CountKills(string guild, Request request)
    {
        var kills =
            from region in request.Read<EnemiesKilledData>().Regions
            from enemy in region.Value?.EnemyKillCount ?? []
            select (enemy.Value, (Func<GuildBountyQuestData, bool>)(bounty => Fits(bounty.RegionId, region.Key) && Fits(bounty.EnemyType, enemy.Key)));
        Count(guild, BountyQuestType.DefeatMonsters, [.. kills], MaxKillsPerReport);
    }

    private void ViewContributions(Request request)
    {
        var member = server.GuildRequests.MemberOf(request);
        bool isBoosted = server.Guilds.Find(member.Guild)!.IsBoosted(server.Clock.UtcNow);
        request.Answer(PacketType.GuildContributions, new GuildContributionsData
        {
            ContributionPeriod = server.Clock.Day,
            Contributions =
            [
                .. Rules.Offers.Select(offer => new GuildContributionData
                {
                    ContributionCurrency = offer.Currency,
                    ContributionCost = offer.Cost,
                    PlayerLimit = offer.MemberLimit,
                    PlayerContributionCount = GivenBy(member.Player, offer.Currency),
                    GuildLimit = offer.GuildLimit,
                    GuildContributionCount = GivenTo(member.Guild, offer.Currency),
                    GuildBondsReward = offer.Bonds,
                    GuildXpReward = isBoosted ? 2 * offer.Xp : offer.Xp,
                }),
            ],
        });
    }

    private void ViewMembersContributions(Request request)
    {
        var guild = server.Guilds.Find(server.GuildRequests.MemberOf(request).Guild)!;
        var counts = server.Data.All(
            "SELECT player, currency, count FROM contribution WHERE guild = $1 AND day = $2",
            row => (Player: row.GetString(0), Currency: (CurrencyType)row.GetInt32(1), Count: row.Count(2)),
            guild.Id,
            server.Clock.Day).ToLookup(entry => entry.Player);
        request.Answer(PacketType.GuildDailyContributionsMembers, new GuildDailyContributionsMembersData
        {
            Members =
            [
                .. server.Guilds.MembersOf(guild.Id).Select(member => new DailyGuildMemberContributions
                {
                    PlayerId = member.Player,
                    Contributions = counts.Contains(member.Player)
                        ? counts[member.Player].ToDictionary(entry => entry.Currency, entry => new DailyGuildContribution { ContributionCount = entry.Count })
                        : null,
                }),
            ],
            Limits = Rules.Offers.ToDictionary(
                offer => offer.Currency,
                offer => new GuildDailyContributionLimits { PlayerLimit = offer.MemberLimit, GuildXpReward = server.Guilds.Boosted(guild, offer.Xp) }),
        });
    }

    private void Boost(Request request)
    {
        var period = request.Read<AddGuildBoostData>().GuildBoostPeriod;
        Require(Enum.IsDefined(period), "This boost doesn't exist.");
        string voucher = VoucherOf(request.Player, period);
        var now = server.Clock.UtcNow;
        if (server.Data.First("SELECT 1 FROM boost WHERE player = $1 AND voucher = $2", _ => true, request.Player, voucher))
        {
            // The voucher has already been used, so the first answer must have been lost. Send it again. The player may have left the
            // boosted guild in the meantime.
            var boosted = server.Guilds.MemberOf(request.Player) is { } still ? server.Guilds.Find(still.Guild) : null;
            request.Answer(PacketType.GuildBoostSuccess, new GuildBoostSuccessData { GuildBoostEndDate = boosted?.BoostEnd ?? now, GuildBoostPeriod = period });
            return;
        }
        var guild = server.Guilds.Find(server.GuildRequests.MemberOf(request).Guild)!;
        Require(voucher.Length > 0, "You don't have a voucher for this boost.");
        var end = (guild.IsBoosted(now) ? guild.BoostEnd!.Value : now).AddDays(period == GuildBoostPeriod.Monthly ? 30 : 7);
        Require(end < now.AddDays(MaxBoostDays), "The guild's boost can't be extended any further.");
        server.Guilds.Set(guild.Id, "boost_end", end.Stored());
        server.Data.Run("INSERT OR REPLACE INTO boost (player, period, voucher) VALUES ($1, $2, $3)", request.Player, (int)period, voucher);
        server.Guilds.Log(guild.Id, $"{server.Profiles.NameOf(request.Player)} boosted the guild.");
        request.Answer(PacketType.GuildBoostSuccess, new GuildBoostSuccessData { GuildBoostEndDate = end, GuildBoostPeriod = period });
        server.Guilds.Tell(
            guild.Id, PacketType.GuildBoosted, new GuildBoostedData { GuildBoostEndDate = end, GuildBoostPeriod = period, PlayerId = request.Player });
    }

    /// <summary>Returns the id of the voucher that the player is using according to their save, or an empty string if there is none.</summary>
    private string VoucherOf(string player, GuildBoostPeriod period)
    {
        int kind = period == GuildBoostPeriod.Weekly ? 1 : 2;
        using var save = JsonDocument.Parse(server.Saves.Text(player) ?? "{}");
        return new SavePart(save.RootElement)["playerProgressData"]["consumableInventoryData"].Items
            .Where(item => item["consumableType"].Or(-1) == (int)ConsumableItemType.ClanBoost && item["itemId"].Or(0) == kind)
            .Select(static item => item["useId"].Text)
            .FirstOrDefault(static use => use.Length > 0, "");
    }
}
