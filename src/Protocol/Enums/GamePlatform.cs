using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Protocol;

[JsonConverter(typeof(StringEnumConverter))]
public enum GamePlatform
{
    iOS = 0,
    Android = 1,
}
