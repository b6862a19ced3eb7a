namespace Game;

/// <summary>The value of a stat, stored either as a plain number or obfuscated.</summary>
public interface IStatValue
{
    float Value { get; set; }
}

public sealed class StatFloatValue : IStatValue
{
    private float _value;

    public float Value
    {
        get => _value;
        set => _value = value;
    }
}

/// <summary>The value of a stat of the hero or a boss, which is obfuscated in memory.</summary>
public sealed class StatSecureFloatValue : IStatValue
{
    private SecureFloat _value;

    public float Value
    {
        get => _value;
        set => _value = value;
    }
}
