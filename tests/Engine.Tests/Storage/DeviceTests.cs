using System.Numerics;

namespace Engine.Tests.Storage;

public class DeviceTests
{
    [Theory]
    [InlineData("https://example.org/a b", true)]
    [InlineData("http://example.org", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("calc.exe", false)]
    [InlineData(null, false)]
    public void Only_web_addresses_are_opened(string? address, bool expected) => Assert.Equal(expected, Device.OpenAddress(address));

    [Fact]
    public void Records_survive_conversion_to_JSON_and_back()
    {
        var record = new Sample { when = DayOfWeek.Friday };
        record.ranks[DayOfWeek.Tuesday] = true;
        record.ranks[DayOfWeek.Monday] = false;
        const string text =
            """{"when":5,"volume":0.1,"at":{"x":1.5,"y":0.0,"z":-2.0},"name":null,"ranks":{"_serializedList":[{"Key":2,"Value":true},{"Key":1,"Value":false}]}}""";
        Assert.Equal(text, Json.Write(record));
        var back = Json.Read<Sample>("""{"unknown":1,"when":5,"ranks":{"_serializedList":[{"Key":2,"Value":true},{"Key":1,"Value":false}]}}""")!;
        Assert.Equal(text, Json.Write(back));
        Assert.Throws<Newtonsoft.Json.JsonSerializationException>(() => Json.Read<Sample>("""{"ranks":{"_serializedList":[{"Value":true}]}}"""));
    }

    private sealed class Sample
    {
        public DayOfWeek when;
        public float volume = 0.1f;
        public Vector3 at = new(1.5f, 0, -2);
        public string? name = null;
        public OrderedDictionary<DayOfWeek, bool> ranks = [];
        public Event changed = new();
    }
}
