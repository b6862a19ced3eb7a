using System.Text.Json;
using Newtonsoft.Json;

namespace Server.Tests;

public class PacketTests
{
    private const string Key = "0123456789abcdefghijklmnopqrstuv";
    private const string Iv = "ABCDEFGHIJKLMNOP";

    [Fact]
    public void Encrypted_packet_has_same_text_in_all_versions()
    {
        const string frame = "3iRIjuLeEB8l5ngraqcNFWnAt2RWtNOymsc7B9xtAedCss/lfG8+Y7eI9bMW5k+Z";
        const string ping = """{"type":"GetServerTime","data":{"auto":true}}""";

        Assert.Equal(frame, PacketCipher.Encrypt(PacketJson.Write(PacketType.GetServerTime, new GetServerTimeData { Auto = true }), Key, Iv));
        Assert.Equal(ping, PacketCipher.Decrypt(frame, Key, Iv));
    }

    public static TheoryData<PacketType, PacketRecord?, string> Packets => new()
    {
        { PacketType.ViewGuildMenu, null, "null" },
        {
            PacketType.GuildChatMessage,
            new GuildChatMessageData { Items = [new ItemData { ItemId = 75, ItemGrade = ItemRank.RadiantEpic, RankRoll = 1.25f }] },
            """
            {"message":null,"items":[{"name":null,"item_id":75,"item_grade":"RadiantEpic","upgrade_level":0,"item_xp":null,
            "item_refinement_quality":"Poor","expiration_date":null,"rank_roll":1.25,"is_special":false,"is_test":false,
            "consumable_type":null,"item_cache_content":null,"jewels":null}]}
            """
        },
        {
            PacketType.EnemiesKilled,
            new EnemiesKilledData { Regions = { [RegionId.Other] = new() { EnemyKillCount = { [EnemyType.Wolf] = 3 } } } },
            """{"regions":{"Other":{"enemy_kill_count":{"Wolf":3}}}}"""
        },
        {
            PacketType.GuildBountiesCompleted,
            new GuildBountiesCompletedData { CompletedQuests = [new() { EnemyType = EnemyType.Wolf, RegionId = RegionId.Gloomwood }] },
            """
            {"completed_quests":[{"quest_type":"CompleteEternalRift","quest_id":"","is_completed":false,"quest_progress":0,
            "quest_target":0,"quest_reward":0,"enemy_type":22,"region_id":"Gloomwood","profession_type":null}]}
            """
        },
        {
            PacketType.GuildBoostSuccess,
            new GuildBoostSuccessData { GuildBoostEndDate = new(2026, 1, 31, 12, 0, 0, DateTimeKind.Utc), GuildBoostPeriod = GuildBoostPeriod.Monthly },
            """{"guild_boost_end_date":"2026-01-31T12:00:00Z","guild_boost_period":"Monthly"}"""
        },
        {
            PacketType.GuildRaidInfo,
            new GuildRaidInfoData { CurrentDailyPeriod = 9 },
            """{"raid_status":null,"highest_completed_raid_level":0,"current_daily_period":9}"""
        },
    };

    [Theory]
    [MemberData(nameof(Packets))]
    public void Packets_are_written_in_agreed_format(PacketType type, PacketRecord? record, string data) =>
        Assert.Equal($$"""{"type":"{{type}}","data":{{data.ReplaceLineEndings("")}}}""", PacketJson.Write(type, record));

    [Fact]
    public void Packets_are_read_with_names_or_numbers_and_unknown_fields()
    {
        foreach (string type in new[] { "68", "\"Error\"", "\"error\"" })
        {
            foreach (string code in new[] { "24", "\"SaveGameError\"" })
            {
                var packet = PacketJson.Read($$"""{"data":{"code":{{code}},"later":[1]},"type":{{type}}}""");
                Assert.Equal((PacketType.Error, ErrorPacketCode.SaveGameError), (packet.Type, packet.Record<ErrorData>().Code));
            }
        }

        var time = PacketJson.Read("""{"type":88,"data":{"server_time":"2026-01-01T10:00:00.5Z"}}""").Record<ServerTimeData>();
        Assert.Equal(new DateTime(2026, 1, 1, 10, 0, 0, 500, DateTimeKind.Utc), time.ServerTime);
        Assert.Equal(DateTimeKind.Utc, time.ServerTime.Kind);
    }

    [Fact]
    public void Invalid_packet_data_is_rejected()
    {
        var packet = PacketJson.Read("""{"type":"SpendGems","data":{"amount":-1}}""");

        Assert.Throws<JsonSerializationException>(packet.Record<SpendGemsData>);
        foreach (string data in new[] { """{"amount":-1}""", """{"amount":"much"}""", "[]", "null" })
            Assert.Null(PacketJson.TryRead<SpendGemsData>(JsonDocument.Parse(data).RootElement));
    }
}
