namespace Game;

/// <summary>A text that is obfuscated in memory. Null and empty texts stay as they are.</summary>
public struct SecureString : IEquatable<SecureString>, IComparable<SecureString>
{
    private string? _obfuscatedValue;
    private int _key;

    public SecureString(string? value) => Value = value;

    public string? Value
    {
        readonly get => Mask(_obfuscatedValue, _key);
        set
        {
            _key = SecureKeyProvider.GenerateKey();
            _obfuscatedValue = Mask(value, _key);
        }
    }

    public static implicit operator SecureString(string? value) => new(value);

    public static implicit operator string?(SecureString masked) => masked.Value;

    public readonly bool Equals(SecureString other) => Value == other.Value;

    public override readonly bool Equals(object? obj) => obj is SecureString other && Equals(other);

    public override readonly int GetHashCode() => Value?.GetHashCode() ?? 0;

    public override readonly string? ToString() => Value;

    public readonly int CompareTo(SecureString other) => string.CompareOrdinal(Value, other.Value);

    /// <summary>Obfuscates a text, or restores an obfuscated one.</summary>
    private static string? Mask(string? text, int key) =>
        string.IsNullOrEmpty(text) ? text : string.Create(text.Length, (text, key), static (units, source) =>
        {
            for (int i = 0; i < units.Length; i++)
                units[i] = (char)(source.text[i] ^ source.key);
        });
}
