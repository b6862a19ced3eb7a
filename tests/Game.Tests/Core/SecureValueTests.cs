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
    public void Values_can_be_read_back_with_any_random_key()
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
    public void Unassigned_values_have_the_default_of_their_type()
    {
        var record = new Record();
        Assert.Equal(0, record.count.Value);
        Assert.Equal(0, record.amount.Value);
        Assert.Equal(0, record.xp.Value);
        Assert.False(record.locked.Value);
        Assert.Null(record.code.Value);
        Assert.Equal(Coin.None, record.coin.Value);
    }

    [Fact]
    public void Equal_values_with_different_keys_are_equal()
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
    public void Secure_values_calculate_and_compare_like_normal_ones()
    {
        var record = new Record { coin = Coin.Gem, code = "a" };
        record.count += 3;
        record.count++;
        record.xp *= 2;
        Assert.True(record.count == 4 && record.coin == Coin.Gem && record.code == "a" && !record.locked);
    }

    [Fact]
    public void Json_contains_plain_values()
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
    public void Other_json_values_are_converted_to_integers(string json, int expected)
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
    public void Other_json_values_are_converted_to_booleans(string json, bool expected) => Assert.Equal(expected, Read<SecureBool>(json).Value);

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
    public void Values_that_cannot_be_converted_cause_an_exception(string json) => Assert.ThrowsAny<JsonException>(() => Read<Record>(json));

    [Fact]
    public void Unknown_dictionary_keys_are_skipped_with_a_warning()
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
    public void Unknown_enum_value_falls_back_to_the_first_member()
    {
        Log.Clear();
        var converter = new SafeEnumConverter<Coin>();
        Assert.Equal(Coin.None, JsonConvert.DeserializeObject<Coin>("\"Shell\"", converter));
        Assert.Equal(Coin.Gem, JsonConvert.DeserializeObject<Coin>("\"Gem\"", converter));
        Assert.Equal("[SafeEnumConverter<Coin>] Ignored unknown enum value: Shell", Assert.Single(Log.Entries).Text);
    }
}
