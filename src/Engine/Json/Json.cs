using System.Collections;
using System.Numerics;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Engine;

/// <summary>
/// Reads and writes plain records as JSON, for settings and other small data on the device.
/// Public fields are written in their order, enums as numbers, ordered dictionaries as {"_serializedList": [{"Key", "Value"}]} and vectors as {x, y, z}.
/// Unknown members are ignored, and missing ones keep the value from the constructor. Saves and packets use other rules.
/// </summary>
public static class Json
{
    private static readonly JsonSerializerSettings settings = new()
    {
        ReferenceLoopHandling = ReferenceLoopHandling.Ignore,
        ContractResolver = new WithoutEvents(),
        Converters = { new ListedMapConverter(), new VectorConverter() },
    };

    public static string Write(object? value, bool indented = false) =>
        JsonConvert.SerializeObject(value, indented ? Formatting.Indented : Formatting.None, settings);

    /// <summary>Returns the record, or null if the text is empty or "null".</summary>
    /// <exception cref="JsonException">The text isn't a valid record of this type.</exception>
    public static T? Read<T>(string text)
    {
        try
        {
            return JsonConvert.DeserializeObject<T>(text, settings);
        }
        catch (Exception e) when (e is FormatException or OverflowException or InvalidCastException or ArgumentException or NullReferenceException
            or InvalidOperationException)
        {
            throw new JsonSerializationException(e.Message, e);
        }
    }

    /// <summary>Leaves out events.</summary>
    public sealed class WithoutEvents : DefaultContractResolver
    {
        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
        {
            var property = base.CreateProperty(member, memberSerialization);
            property.Ignored |= property.PropertyType!.IsDefined(typeof(NotAuthoredAttribute));
            return property;
        }
    }

    /// <summary>Writes a dictionary as a list of its entries, with enum keys as numbers.</summary>
    private sealed class ListedMapConverter : JsonConverter
    {
        private const string List = "_serializedList";

        public override bool CanConvert(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(OrderedDictionary<,>);

        public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
        {
            if (reader.TokenType == JsonToken.Null)
                return null;
            var map = (IDictionary)Activator.CreateInstance(type)!;
            var types = type.GetGenericArguments();
            foreach (var entry in JObject.Load(reader)[List] ?? new JArray())
                map[entry["Key"]!.ToObject(types[0], serializer)!] = entry["Value"]!.ToObject(types[1], serializer);
            return map;
        }

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
        {
            writer.WriteStartObject();
            writer.WritePropertyName(List);
            writer.WriteStartArray();
            foreach (DictionaryEntry entry in (IDictionary)value!)
                serializer.Serialize(writer, new { entry.Key, entry.Value });
            writer.WriteEndArray();
            writer.WriteEndObject();
        }
    }

    private sealed class VectorConverter : JsonConverter
    {
        public override bool CanConvert(Type type) =>
            type == typeof(Vector2) || type == typeof(Vector3) || type == typeof(Vector3?) || type == typeof(Vector2?);

        public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
        {
            if (reader.TokenType == JsonToken.Null)
                return null;
            var source = JObject.Load(reader);
            float Part(string name) => (float?)source[name] ?? 0;
            return type == typeof(Vector2) || type == typeof(Vector2?) ? new Vector2(Part("x"), Part("y")) : new Vector3(Part("x"), Part("y"), Part("z"));
        }

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
        {
            var (x, y, z) = value is Vector3 v ? (v.X, v.Y, v.Z) : (((Vector2)value!).X, ((Vector2)value).Y, (float?)null);
            writer.WriteStartObject();
            writer.WritePropertyName("x");
            writer.WriteValue(x);
            writer.WritePropertyName("y");
            writer.WriteValue(y);
            if (z is { } depth)
            {
                writer.WritePropertyName("z");
                writer.WriteValue(depth);
            }
            writer.WriteEndObject();
        }
    }
}
