namespace Game;

/// <summary>A bool that is obfuscated in memory.</summary>
public struct SecureBool : IEquatable<SecureBool>, IComparable<SecureBool>
{
    private int _obfuscatedValue;
    private int _key;

    public SecureBool(bool value) => Value = value;

    public bool Value
    {
        readonly get => _obfuscatedValue != _key;
        set
        {
            _key = SecureKeyProvider.GenerateKey();
            _obfuscatedValue = (value ? 1 : 0) ^ _key;
        }
    }

    public static implicit operator SecureBool(bool value) => new(value);

    public static implicit operator bool(SecureBool masked) => masked.Value;

    public readonly bool Equals(SecureBool other) => Value == other.Value;

    public override readonly bool Equals(object? obj) => obj is SecureBool other && Equals(other);

    public override readonly int GetHashCode() => Value.GetHashCode();

    public override readonly string ToString() => Value.ToString();

    public readonly int CompareTo(SecureBool other) => Value.CompareTo(other.Value);
}
