namespace Engine;

/// <summary>
/// Identifies delayed calls and tweens by a positive number, by a string, or by an owner and a name. Calls and tweens of different owners can share a number or
/// a string. Zero, negative numbers and empty strings mean that there is no id.
/// </summary>
public readonly record struct CallId
{
    private readonly int number;
    private readonly string? text;
    private readonly EngineObject? owner;

    public CallId(EngineObject owner, string name) => (this.owner, text) = (owner, name);

    private CallId(int number, string? text) => (this.number, this.text) = (number, text);

    public bool IsNone => number == 0 && text is null;

    public static implicit operator CallId(int number) => number > 0 ? new(number, text: null) : default;

    public static implicit operator CallId(string? text) => string.IsNullOrEmpty(text) ? default : new(0, text);

    public override string ToString() => text ?? (number == 0 ? "" : $"#{number}");
}
