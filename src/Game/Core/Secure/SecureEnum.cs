using System.Runtime.CompilerServices;

namespace Game;

/// <summary>An enum value that is obfuscated in memory. It doesn't have to be a defined member.</summary>
public struct SecureEnum<T> : IEquatable<SecureEnum<T>>, IComparable<SecureEnum<T>> where T : struct, Enum
{
    private int _obfuscatedValue;
    private int _key;

    public SecureEnum(T value) => Value = value;

    public T Value
    {
        readonly get => Unsafe.BitCast<int, T>(Number);
        set
        {
            _key = SecureKeyProvider.GenerateKey();
            _obfuscatedValue = Unsafe.BitCast<T, int>(value) ^ _key;
        }
    }

    private readonly int Number => _obfuscatedValue ^ _key;

    public static implicit operator SecureEnum<T>(T value) => new(value);

    public static implicit operator T(SecureEnum<T> masked) => masked.Value;

    public readonly bool Equals(SecureEnum<T> other) => Number == other.Number;

    public override readonly bool Equals(object? obj) => obj is SecureEnum<T> other && Equals(other);

    public override readonly int GetHashCode() => Number;

    public override readonly string ToString() => Value.ToString();

    public readonly int CompareTo(SecureEnum<T> other) => Number.CompareTo(other.Number);
}
