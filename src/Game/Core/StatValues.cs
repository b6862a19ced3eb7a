namespace Game;

/// <summary>One stored stat.</summary>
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

/// <summary>A stat of the hero or a boss, masked in memory.</summary>
public sealed class StatSecureFloatValue : IStatValue
{
    private SecureFloat _value;

    public float Value
    {
        get => _value;
        set => _value = value;
    }
}
