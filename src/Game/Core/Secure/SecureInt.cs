using System.Globalization;

namespace Game;

/// <summary>An integer that is obfuscated in memory. Each assignment uses a new key.</summary>
public struct SecureInt : IEquatable<SecureInt>, IComparable<SecureInt>
{
    private int _obfuscatedValue;
    private int _key;

    public SecureInt(int value) => Value = value;

    public int Value
    {
        readonly get => _obfuscatedValue == 0 ? 0 : _obfuscatedValue ^ _key;
        set
        {
            // An obfuscated value of 0 always stands for 0. Other values must therefore differ from their key.
            do
                _key = SecureKeyProvider.GenerateKey();
            while (_key == value && value != 0);
            _obfuscatedValue = value == 0 ? 0 : value ^ _key;
        }
    }

    public static implicit operator SecureInt(int value) => new(value);

    public static implicit operator int(SecureInt masked) => masked.Value;

    public readonly bool Equals(SecureInt other) => Value == other.Value;

    public override readonly bool Equals(object? obj) => obj is SecureInt other && Equals(other);

    public override readonly int GetHashCode() => Value.GetHashCode();

    public override readonly string ToString() => Value.ToString(CultureInfo.InvariantCulture);

    public readonly int CompareTo(SecureInt other) => Value.CompareTo(other.Value);
}
