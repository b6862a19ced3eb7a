using System.Text.Json;

namespace Server;

/// <summary>A part of a save. Missing or invalid values count as 0, false or empty, so no save is rejected because of them.</summary>
internal readonly struct SavePart(JsonElement element)
{
    public double Number => element.ValueKind == JsonValueKind.Number && element.TryGetDouble(out double number) && double.IsFinite(number) ? number : 0;

    public uint Count => (uint)Math.Clamp(Number, 0, uint.MaxValue);

    public bool IsTrue => element.ValueKind == JsonValueKind.True;

    public string Text => element.ValueKind == JsonValueKind.String ? element.GetString()! : "";

    public DateTime? Date => element.ValueKind == JsonValueKind.String && element.TryGetDateTime(out var date) ? date.ToUniversalTime() : null;

    public IEnumerable<SavePart> Items => element.ValueKind == JsonValueKind.Array ? element.EnumerateArray().Select(item => new SavePart(item)) : [];

    public SavePart this[string name] =>
        element.ValueKind == JsonValueKind.Object && element.TryGetProperty(name, out var part) ? new SavePart(part) : default;

    /// <summary>Returns the value if it is a whole number, otherwise <paramref name="otherwise"/>.</summary>
    public int Or(int otherwise) => element.ValueKind == JsonValueKind.Number && element.TryGetInt32(out int number) ? number : otherwise;

    public T Choice<T>() where T : struct, Enum => (T)Enum.ToObject(typeof(T), Or(0)) is var choice && Enum.IsDefined(choice) ? choice : default;

    public T Record<T>() where T : new() => PacketJson.TryRead<T>(element) ?? new T();
}
