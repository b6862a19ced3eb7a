using System.Globalization;

namespace Game;

/// <summary>A 64-bit integer that is obfuscated in memory. Each assignment uses a new key.</summary>
public struct SecureLong : IEquatable<SecureLong>, IComparable<SecureLong>
{
    private long _obfuscatedValue;
    private long _key;

    public SecureLong(long value) => Value = value;

    public long Value
    {
        readonly get => _obfuscatedValue == 0 ? 0 : _obfuscatedValue ^ _key;
        set
        {
            // An obfuscated value of 0 always stands for 0. Other values must therefore differ from their key.
            do
                _key = SecureKeyProvider.GenerateLongKey();
            while (_key == value && value != 0);
            _obfuscatedValue = value == 0 ? 0 : value ^ _key;
        }
    }

    public static implicit operator SecureLong(long value) => new(value);

    public static implicit operator long(SecureLong masked) => masked.Value;

    public readonly bool Equals(SecureLong other) => Value == other.Value;

    public override readonly bool Equals(object? obj) => obj is SecureLong other && Equals(other);

    public override readonly int GetHashCode() => Value.GetHashCode();

    public override readonly string ToString() => Value.ToString(CultureInfo.InvariantCulture);

    public readonly int CompareTo(SecureLong other) => Value.CompareTo(other.Value);
}
