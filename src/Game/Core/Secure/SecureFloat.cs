namespace Game;

/// <summary>A number that is obfuscated in memory. Each assignment multiplies it by a new random factor.</summary>
public struct SecureFloat : IEquatable<SecureFloat>, IComparable<SecureFloat>
{
    private const float Tolerance = 0.0001f;
    private const int MaxAttempts = 16;

    private float _obfuscatedValue;
    private float _key;

    public SecureFloat(float value) => Value = value;

    public float Value
    {
        readonly get => _key == 0 ? 0 : _obfuscatedValue / _key;
        set
        {
            // Most factors restore exactly the same value. The others are replaced, so that values neither drift nor overflow.
            for (int attempt = 0; attempt < MaxAttempts; attempt++)
            {
                _key = GenerateKey();
                _obfuscatedValue = value * _key;
                if (Value.Equals(value))
                    return;
            }
            _key = 1;
            _obfuscatedValue = value;
        }
    }

    public static implicit operator SecureFloat(float value) => new(value);

    public static implicit operator float(SecureFloat masked) => masked.Value;

    public readonly bool Equals(SecureFloat other) => MathF.Abs(Value - other.Value) < Tolerance;

    public override readonly bool Equals(object? obj) => obj is SecureFloat other && Equals(other);

    public override readonly int GetHashCode() => Value.GetHashCode();

    public override readonly string ToString() => Value.ToString();

    public readonly int CompareTo(SecureFloat other) => Value.CompareTo(other.Value);

    private static float GenerateKey() => (float)(Random.Shared.NextDouble() * 9 + 1);
}
