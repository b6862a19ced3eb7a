using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Protocol;

/// <summary>
/// Base class of all records in packets. Member names are written in snake case, and null values are included. Enums are written by name if
/// they have a converter or are dictionary keys, otherwise by number. Dates are in UTC.
/// </summary>
[JsonObject(NamingStrategyType = typeof(SnakeCaseNamingStrategy))]
public abstract class PacketRecord;
