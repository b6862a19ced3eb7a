using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

/// <summary>Languages that a guild can choose.</summary>
[JsonConverter(typeof(StringEnumConverter))]
public enum IngameLanguage
{
    Arabic = 0,
    Armenian = 1,
    Bulgarian = 2,
    Chinese = 3,
    Danish = 4,
    Dutch = 5,
    English = 6,
    Finnish = 7,
    French = 8,
    German = 9,
    Greek = 10,
    Hindi = 11,
    Indonesian = 12,
    Italian = 13,
    Japanese = 14,
    Korean = 15,
    Norwegian = 16,
    Persian = 17,
    Polish = 18,
    Portuguese = 19,
    Romanian = 20,
    Russian = 21,
    Spanish = 22,
    Swedish = 23,
    Thai = 24,
    Turkish = 25,
    Ukrainian = 26,
    Urdu = 27,
    Vietnamese = 28,
}
