namespace Engine;

/// <summary>A sound effect or a piece of music. Its samples are synthesized when they are first needed.</summary>
public sealed class AudioClip
{
    public const int Rate = 44100;

    private readonly Lazy<Recording>[] takes;
    private int last = -1;

    public AudioClip(string name, double length, Func<float[]> make, bool isStereo = false)
        : this(name, length, 1, _ => new([.. make().Select(ToSample)]), isStereo)
    {
    }

    /// <param name="takes">Number of variants.</param>
    internal AudioClip(string name, double length, int takes, Func<int, Recording> make, bool isStereo = false)
    {
        Name = name;
        Length = length;
        IsStereo = isStereo;
        this.takes = [.. Enumerable.Range(0, Math.Max(1, takes)).Select(take => new Lazy<Recording>(() => make(take)))];
    }

    public string Name { get; }

    /// <summary>Length in seconds.</summary>
    public double Length { get; }

    /// <summary>Whether the samples alternate between the left and the right channel. Otherwise there is only one channel.</summary>
    public bool IsStereo { get; }

    /// <summary>How many decibels other sounds are lowered during the first half of the clip. Sounds that lower others themselves aren't affected.</summary>
    public float Clears { get; init; }

    public int Takes => takes.Length;

    /// <summary>Returns the samples of a variant. The first call synthesizes them, so don't call this on the game's thread.</summary>
    public ReadOnlySpan<short> Take(int number) => takes[number].Value.ReadAll();

    public override string ToString() => Name;

    internal static short ToSample(float value) => (short)(Math.Clamp(value, -1, 1) * short.MaxValue);

    /// <summary>Synthesizes the first variant without reading it. Music stays on disk, because it is never needed as a whole.</summary>
    internal void MakeFirst() => _ = takes[0].Value;

    internal void MakeAll()
    {
        foreach (var take in takes)
            _ = take.Value;
    }

    /// <summary>
    /// Returns a random variant that has already been synthesized, if possible not the same one twice in a row. If there is none, synthesizes the first
    /// variant.
    /// </summary>
    internal Recording Pick()
    {
        int first = Random.Shared.Next(takes.Length);
        for (int i = 0; i < takes.Length; i++)
        {
            int take = (first + i) % takes.Length;
            if (take != last && takes[take].IsValueCreated)
                return takes[last = take].Value;
        }
        return takes[last = Math.Max(0, last)].Value;
    }
}
