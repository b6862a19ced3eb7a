using System.Text.Json;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json;

namespace Server;

/// <summary>Public summary of a player.</summary>
internal sealed record Person(
    string Id, string Name, uint Level, uint Avatar, uint Power, uint MaxPower, int? Prestige, DateTime LastLogin, bool IsDisabled);

/// <summary>
/// The public profiles of all players, both real and simulated. The profile of a real player is read from every save that arrives, because
/// the server has no other source for it.
/// </summary>
internal sealed class Profiles(GameServer server)
{
    /// <summary>Maximum power of a hero. Higher values in a save are clamped.</summary>
    public const uint MaxPower = 10_000_000;

    private const uint MaxLevel = 9_999;
    private const int MaxEquippedItems = 20;
    internal const int MaxFound = 30;
    private const string Columns =
        "profile.player, profile.name, profile.level, profile.avatar, profile.power, profile.max_power, profile.prestige, account.last_login, account.disabled";

    /// <summary>Creates a profile for a player who has none, even if they have no save.</summary>
    public void Ensure(string player)
    {
        if (server.Data.First("SELECT 1 FROM profile WHERE player = $1", row => true, player))
            return;
        using var save = JsonDocument.Parse(server.Saves.Text(player) ?? "{}");
        Update(player, save.RootElement);
    }

    /// <summary>Creates or replaces a player's profile with the values in their save.</summary>
    public void Update(string player, JsonElement save)
    {
        var details = Read(new SavePart(save), $"Player{player[^Math.Min(5, player.Length)..]}");
        server.Data.Run(
            """
            INSERT OR REPLACE INTO profile (player, name, folded, level, avatar, power, max_power, prestige, details)
            VALUES ($1, $2, $3, $4, $5, $6, $7, $8, $9)
            """,
            player,
            details.Name,
            PlayerText.Folded(details.Name),
            details.CharLevel,
            details.AvatarIndex,
            details.AttackPower,
            details.MaxAttackPower,
            details.PrestigeLevel,
            JsonConvert.SerializeObject(details));
    }

    public Person? Find(string id) => server.Population.PlayerOf(id) is { } number
        ? server.Population.Person(number)
        : server.Data.First($"SELECT {Columns} FROM profile JOIN account USING (player) WHERE player = $1", Read, id);

    public string NameOf(string id) => Find(id)?.Name ?? "Player";

    public bool IsOnline(string id) =>
        server.Population.PlayerOf(id) is { } number ? server.Population.IsOnline(number) : server.Sessions.IsPresent(id);

    /// <summary>Returns a player's full public profile, or null if there is no such player.</summary>
    public PlayerInspectData? Details(string id)
    {
        if (Find(id) is not { } person)
            return null;
        var details = server.Population.PlayerOf(id) is { } number
            ? server.Population.Details(number)
            : JsonConvert.DeserializeObject<PlayerInspectData>(
                server.Data.First("SELECT details FROM profile WHERE player = $1", row => row.GetString(0), id)!)!;
        details.CharLevel = person.Level;
        details.PrestigeLevel = person.Prestige;
        details.LastLoginDate = person.LastLogin;
        details.AccountDisabled = person.IsDisabled;
        details.IsOnline = IsOnline(id);
        details.Guild = server.Guilds.MemberOf(id) is { } member ? server.Guilds.Summary(server.Guilds.Find(member.Guild)!) : null;
        return details;
    }

    /// <summary>Returns players whose name contains the text, ignoring case.</summary>
    public List<Person> Search(string text, bool withoutGuild)
    {
        string folded = PlayerText.Folded(text.Trim());
        var found = server.Data.All(
            $"""
            SELECT {Columns} FROM profile JOIN account USING (player)
            WHERE instr(folded, $1) AND NOT ($2 AND EXISTS (SELECT 1 FROM member WHERE member.player = profile.player))
            ORDER BY length(folded), max_power DESC LIMIT {MaxFound}
            """,
            Read,
            folded,
            withoutGuild);
        for (int number = 1; number <= server.Population.Count && found.Count < MaxFound; number++)
            if (server.Population.Person(number) is var person
                && person.Name.Contains(folded, StringComparison.OrdinalIgnoreCase)
                && !(withoutGuild && server.Guilds.MemberOf(person.Id) is not null))
                found.Add(person);
        return found;
    }

    /// <summary>Returns the highest known power of a player. The leaderboard can be ahead of the save.</summary>
    public long PowerOf(string player) => Math.Max(
        Find(player)?.MaxPower ?? 0,
        server.Data.First(
            "SELECT score FROM score WHERE board = $1 AND period = 0 AND id = $2", row => row.GetInt64(0), (int)LeaderboardId.PlayerHeroPower, player));

    public PublicPlayerDataSmall Summary(Person person) =>
        Summary(person, server.Guilds.MemberOf(person.Id) is { } member ? (server.Guilds.Find(member.Guild)!, member) : null);

    public PublicPlayerDataSmall Summary(Person person, (Guild Guild, Member Member)? membership) => new()
    {
        PlayerId = person.Id,
        PlayerName = person.Name,
        PlayerLevel = person.Level,
        PlayerAvatarIndex = person.Avatar,
        IsOnline = IsOnline(person.Id),
        LastLoginDate = person.LastLogin,
        AttackPower = person.Power,
        MaxAttackPower = person.MaxPower,
        AccountDisabled = person.IsDisabled,
        PrestigeLevel = person.Prestige,
        Guild = membership is not var (guild, member) ? null : new PlayerGuildData
        {
            GuildId = guild.Id,
            GuildName = guild.Name,
            GuildJoinDate = member.Joined,
            GuildContributedXp = member.Contributed,
            GuildRank = member.Rank,
        },
    };

    private static Person Read(SqliteDataReader row) => new(
        row.GetString(0),
        row.GetString(1),
        row.Count(2),
        row.Count(3),
        row.Count(4),
        row.Count(5),
        row.IsDBNull(6) ? null : row.GetInt32(6),
        row.DateOrNull(7) ?? DateTime.UnixEpoch,
        row.GetBoolean(8));

    private static uint Power(SavePart part) => Math.Min(part.Count, MaxPower);

    private static PlayerInspectData Read(SavePart save, string defaultName)
    {
        var (account, progress) = (save["playerAccountData"], save["playerProgressData"]);
        var statistics = progress["statistics"];
        string name = account["playerName"].Text;
        int prestige = progress["prestigeData"]["tier"].Or(-1);
        return new PlayerInspectData
        {
            Name = name.Length == 0 ? defaultName : PlayerText.Name(name),
            AvatarIndex = account["avatarIndex"].Count,
            Costume = account["outfitData"]["costume"].Choice<Costumes>(),
            Outfit = account["outfitData"].Record<Outfit>(),
            AccountCreationDate = account["accountCreationDate"].Date ?? DateTime.UnixEpoch,
            TotalTimeSpentPlayingAsSeconds = account["playerTimeSpentPlaying"].Count,
            AttackPower = Power(account["lastHeroPower"]),
            MaxAttackPower = Power(account["maxHeroPower"]),
            HealthPoint = account["lastHealthPoint"].Count,
            MaxHealthPoint = account["maxHealthPoint"].Count,
            BuildingPower = Power(account["totalBuildingPower"]),
            MountPower = Power(account["totalMountPower"]),
            ProfessionPower = Power(account["totalProfessionPower"]),
            MasteryPower = Power(account["totalMasteryPower"]),
            GuildPower = Power(account["totalClanPower"]),
            ItemPower = Power(account["totalItemPower"]),
            PathOfAscensionPower = Power(account["totalPathOfAscensionPower"]),
            JewelGlobalsPower = Power(account["totalJewelGlobalPower"]),
            CharLevel = Math.Min(progress["level"].Count, MaxLevel),
            PrestigeLevel = prestige < 0 ? null : prestige,
            EquippedItems =
            [
                .. progress["inventoryData"].Items
                    .Where(item => item["isEquipped"].IsTrue && !item["isTestItem"].IsTrue)
                    .Take(MaxEquippedItems)
                    .Select(EquippedItem),
            ],
            WorldTreasureChestsOpenCount = statistics["WorldTreasuresOpened"].Count,
            EnemiesKilledCount = statistics["EnemiesKilled"].Count,
            BossesDefeatedCount = statistics["BossesKilled"].Count,
            LabyrinthsCompleted = statistics["LabyrinthCompleted"].Count,
            AltarsActivated = statistics["AltarActivated"].Count,
            JewelsCarved = statistics["JewelCarvings"].Count,
            HighestEternalRiftLevel = progress["eternalRiftData"]["highestCompletedLevel"].Count,
            HighestHeroicRiftLevel = progress["eternalRiftData"]["highestCompletedLevel_Heroic"].Count,
            HighestTowerLevel = progress["bossTowerData"]["highestCompletedLevel"].Or(-1),
            HighestProvingGroundsWave = progress["provingGroundsData"]["highestWaveNormal"].Count,
            HighestProvingGroundsWaveHeroic = progress["provingGroundsData"]["highestWaveHeroic"].Count,
        };
    }

    private static ItemData EquippedItem(SavePart item) => new()
    {
        ItemId = item["itemId"].Count,
        ItemGrade = item["itemGrade"].Choice<ItemRank>(),
        ItemRefinementQuality = item["itemRefinementQuality"].Choice<ItemRefinementQuality>(),
        UpgradeLevel = item["upgradeLevel"].Count,
        ItemXp = item["itemXp"].Count,
        RankRoll = (float)Math.Clamp(item["rankValueProc"].Number, -100, 100),
        IsSpecial = item["isSpecialItem"].IsTrue,
        ExpirationDate = item["expirationDate"].Date,
        Jewels =
        [
            .. item["jewels"].Items.Take(MaxEquippedItems).Select(jewel => new JewelData
            {
                Rank = jewel["rank"].Choice<ItemRank>(),
                Family = jewel["family"].Choice<JewelFamily>(),
                Level = jewel["level"].Count,
                Star = jewel["star"].Count,
            }),
        ],
    };
}
