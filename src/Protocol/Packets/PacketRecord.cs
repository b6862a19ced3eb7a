using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Protocol;

/// <summary>
/// A record that a packet carries. Its keys are the member names in snake case, and all members are written, those without a value as
/// null. Enumerations travel by name, except for the few members without the converter, and as map keys always. Dates are in UTC.
/// </summary>
[JsonObject(NamingStrategyType = typeof(SnakeCaseNamingStrategy))]
public abstract class PacketRecord;
