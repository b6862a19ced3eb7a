namespace Engine;

/// <summary>
/// The id of delayed calls and tweens: a number above 0 or a text. Ids are global over all owners;
/// a number and a text never meet. 0, negative numbers and "" are no id.
/// </summary>
public readonly record struct CallId
{
    private readonly int number;
    private readonly string? text;

    private CallId(int number, string? text) => (this.number, this.text) = (number, text);

    public bool IsNone => number == 0 && text is null;

    public static implicit operator CallId(int number) => number > 0 ? new(number, null) : default;

    public static implicit operator CallId(string? text) => string.IsNullOrEmpty(text) ? default : new(0, text);

    public override string ToString() => text ?? (number == 0 ? "" : $"#{number}");
}
