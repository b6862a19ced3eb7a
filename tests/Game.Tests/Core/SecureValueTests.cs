using Newtonsoft.Json;

namespace Game.Tests;

public class SecureValueTests
{
    private enum Coin
    {
        None = 0,
        Gold = 1,
        Gem = 5,
    }

    private sealed class Record
    {
        public SecureInt count;
        public SecureLong amount;
        public SecureFloat xp;
        public SecureBool locked;
        public SecureString code;
        public SecureEnum<Coin> coin;
        public OrderedDictionary<Coin, SecureLong> purse = [];
    }

    private static readonly JsonSerializerSettings settings = new()
    {
        Converters =
        {
            new SecureIntConverter(), new SecureFloatConverter(), new SecureBoolConverter(), new SecureStringConverter(),
            new SecureLongConverter(), new SecureEnumConverter<Coin>(), new SafeEnumKeyDictionaryConverter<Coin, SecureLong>(),
        },
    };

    private static T Read<T>(string json) => JsonConvert.DeserializeObject<T>(json, settings)!;

    [Fact]
    public void Every_value_reads_back_whatever_key_was_drawn()
    {
        for (int i = 0; i < 1000; i++)
        {
            foreach (int value in (int[])[0, 1, -1, 7, int.MinValue, int.MaxValue])
                Assert.Equal(value, new SecureInt(value).Value);
            foreach (long value in (long[])[0, -1, 5_000_000_000, long.MinValue, long.MaxValue])
                Assert.Equal(value, new SecureLong(value).Value);
            foreach (float value in (float[])[0, 0.1f, -1234.56f, 16_777_215, float.MaxValue, float.Epsilon, float.NegativeInfinity, float.NaN])
                Assert.Equal(value, new SecureFloat(value).Value);
            foreach (string? value in (string?[])[null, "", "Zed", "Żółw 剣 \0\uD83D"])
                Assert.Equal(value, new SecureString(value).Value);
            Assert.True(new SecureBool(true).Value);
            Assert.False(new SecureBool(false).Value);
            Assert.Equal((Coin)77, new SecureEnum<Coin>((Coin)77).Value);
        }
    }

    [Fact]
    public void Values_never_assigned_read_as_nothing()
    {
        var fresh = new Record();
        Assert.Equal(0, fresh.count.Value);
        Assert.Equal(0, fresh.amount.Value);
        Assert.Equal(0, fresh.xp.Value);
        Assert.False(fresh.locked.Value);
        Assert.Null(fresh.code.Value);
        Assert.Equal(Coin.None, fresh.coin.Value);
    }

    [Fact]
    public void Equal_values_are_equal_under_different_keys()
    {
        Assert.Equal(new SecureInt(5), new SecureInt(5));
        Assert.Equal(new SecureInt(5).GetHashCode(), new SecureInt(5).GetHashCode());
        Assert.Equal(new SecureString("a"), new SecureString("a"));
        Assert.Equal(new SecureFloat(1), new SecureFloat(1.00005f));
        Assert.NotEqual(new SecureFloat(1), new SecureFloat(1.0002f));
        Assert.False(new SecureInt(5).Equals((object)5));
        Assert.True(new SecureLong(-3).CompareTo(2) < 0);
        Assert.True(new SecureString("B").CompareTo("a") < 0);
    }

    [Fact]
    public void Masked_values_calculate_and_compare_like_plain_ones()
    {
        var record = new Record { coin = Coin.Gem, code = "a" };
        record.count += 3;
        record.count++;
        record.xp *= 2;
        Assert.True(record.count == 4 && record.coin == Coin.Gem && record.code == "a" && !record.locked);
    }

    [Fact]
    public void Json_carries_plain_values_both_ways()
    {
        var record = new Record
        {
            count = -3,
            amount = 5_000_000_000,
            xp = 2.5f,
            locked = true,
            code = "é\"",
            coin = Coin.Gem,
            purse = { [Coin.Gold] = 1500, [(Coin)9] = 2 },
        };
        string json = JsonConvert.SerializeObject(record, settings);
        Assert.Equal(
            """{"count":-3,"amount":5000000000,"xp":2.5,"locked":true,"code":"é\"","coin":"Gem","purse":{"Gold":1500,"9":2}}""", json);
        Assert.Equal(json, JsonConvert.SerializeObject(Read<Record>(json), settings));
        Assert.Equal("null", JsonConvert.SerializeObject(default(SecureString), settings));
        Assert.Null(Read<SecureString>("null").Value);
    }

    [Theory]
    [InlineData("2.5", 2)]
    [InlineData("3.5", 4)]
    [InlineData("\"12\"", 12)]
    [InlineData("null", 0)]
    public void Other_tokens_become_whole_numbers(string json, int expected)
    {
        Assert.Equal(expected, Read<SecureInt>(json).Value);
        Assert.Equal(expected, Read<SecureLong>(json).Value);
    }

    [Theory]
    [InlineData("\"TRUE\"", true)]
    [InlineData("\"false\"", false)]
    [InlineData("-2", true)]
    [InlineData("0", false)]
    [InlineData("null", false)]
    public void Other_tokens_become_truth_values(string json, bool expected) => Assert.Equal(expected, Read<SecureBool>(json).Value);

    [Theory]
    [InlineData("""{"count":2147483648}""")]
    [InlineData("""{"amount":9223372036854775808}""")]
    [InlineData("""{"count":"many"}""")]
    [InlineData("""{"count":{"Value":1}}""")]
    [InlineData("""{"locked":"yes"}""")]
    [InlineData("""{"coin":"gem"}""")]
    [InlineData("""{"coin":"Gold,Gem"}""")]
    [InlineData("""{"coin":null}""")]
    [InlineData("""{"purse":null}""")]
    public void What_cannot_be_converted_fails_the_read(string json) => Assert.ThrowsAny<JsonException>(() => Read<Record>(json));

    [Fact]
    public void Unknown_keys_of_a_map_are_skipped_with_a_warning()
    {
        Log.Clear();
        var purse = Read<Record>("""{"purse":{"1":10,"gold":4,"Shell":5,"Gem":3}}""").purse;

        Assert.Equal([Coin.Gold, Coin.Gem], purse.Keys);
        Assert.Equal([10L, 3L], purse.Values.Select(v => v.Value));
        Assert.Equal(
            [(LogLevel.Warning, "[SaveManager] Ignored unknown enum key: gold"), (LogLevel.Warning, "[SaveManager] Ignored unknown enum key: Shell")],
            Log.Entries);
    }

    [Fact]
    public void A_tolerant_value_falls_back_to_the_first_member()
    {
        Log.Clear();
        var tolerant = new SafeEnumConverter<Coin>();
        Assert.Equal(Coin.None, JsonConvert.DeserializeObject<Coin>("\"Shell\"", tolerant));
        Assert.Equal(Coin.Gem, JsonConvert.DeserializeObject<Coin>("\"Gem\"", tolerant));
        Assert.Equal("[SafeEnumConverter<Coin>] Ignored unknown enum value: Shell", Assert.Single(Log.Entries).Text);
    }
}
