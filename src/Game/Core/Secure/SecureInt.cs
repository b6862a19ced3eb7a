using System.Globalization;

namespace Game;

/// <summary>A whole number that is never plain in memory: masked with a key drawn at every assignment.</summary>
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
            // A masked word of 0 stands for the value 0, so no other value may meet its own key.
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
