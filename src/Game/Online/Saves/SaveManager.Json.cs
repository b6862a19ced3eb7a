using System.Numerics;
using Newtonsoft.Json;

namespace Game;

public partial class SaveManager
{
    /// <summary>JSON settings for saves and packets.</summary>
    public static readonly JsonSerializerSettings jsonSettings = new()
    {
        ReferenceLoopHandling = ReferenceLoopHandling.Ignore,
        ContractResolver = new Json.WithoutEvents(),
        Converters =
        {
            new Vector3Converter(),
            new SecureIntConverter(),
            new SecureFloatConverter(),
            new SecureBoolConverter(),
            new SecureStringConverter(),
            new SecureLongConverter(),
            new SecureEnumConverter<ItemRefinementQuality>(),
            new SecureEnumConverter<ItemRank>(),
            new SecureEnumConverter<ItemGreaterType>(),
            new SecureEnumConverter<ItemDropType>(),
            new SecureEnumConverter<CurrencyType>(),
        },
    };

    /// <summary>Converts vectors to objects with the keys x, y and z.</summary>
    public sealed class Vector3Converter : JsonConverter<Vector3>
    {
        public override Vector3 ReadJson(JsonReader reader, Type objectType, Vector3 existingValue, bool hasExistingValue, JsonSerializer serializer)
        {
            var source = Newtonsoft.Json.Linq.JObject.Load(reader);
            return new Vector3(Part("x"), Part("y"), Part("z"));

            float Part(string key) => (float?)source[key] ?? 0;
        }

        public override void WriteJson(JsonWriter writer, Vector3 value, JsonSerializer serializer)
        {
            writer.WriteStartObject();
            writer.WritePropertyName("x");
            writer.WriteValue(value.X);
            writer.WritePropertyName("y");
            writer.WriteValue(value.Y);
            writer.WritePropertyName("z");
            writer.WriteValue(value.Z);
            writer.WriteEndObject();
        }
    }
}
