namespace Engine;

/// <summary>A sound or track. Its samples are made when somebody wants to hear them; without a sound device nobody does.</summary>
public sealed class AudioClip
{
    public const int Rate = 44100;

    private readonly Lazy<float[]> samples;

    public AudioClip(string name, double length, Func<float[]> make, bool isStereo = false)
    {
        (Name, Length, IsStereo) = (name, length, isStereo);
        samples = new(make);
    }

    public string Name { get; }

    /// <summary>Seconds.</summary>
    public double Length { get; }

    /// <summary>Left and right by turns.</summary>
    public bool IsStereo { get; }

    /// <summary>−1..1. The first call synthesises them: not for the game's thread.</summary>
    public float[] Samples => samples.Value;

    public override string ToString() => Name;
}
