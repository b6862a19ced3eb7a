namespace Engine;

/// <summary>A sound or track. Its samples are made when somebody wants to hear them; without a sound device nobody does.</summary>
public sealed class AudioClip
{
    public const int Rate = 44100;

    private readonly Lazy<Recording>[] takes;
    private int last = -1;

    public AudioClip(string name, double length, Func<float[]> make, bool isStereo = false)
        : this(name, length, 1, _ => new([.. make().Select(ToSample)]), isStereo)
    {
    }

    /// <param name="takes">So many times it is made a little differently.</param>
    internal AudioClip(string name, double length, int takes, Func<int, Recording> make, bool isStereo = false)
    {
        (Name, Length, IsStereo) = (name, length, isStereo);
        this.takes = [.. Enumerable.Range(0, Math.Max(1, takes)).Select(take => new Lazy<Recording>(() => make(take)))];
    }

    public string Name { get; }

    /// <summary>Seconds.</summary>
    public double Length { get; }

    /// <summary>Left and right by turns.</summary>
    public bool IsStereo { get; }

    /// <summary>Decibels by which other sounds are lowered while it begins.</summary>
    public float Clears { get; init; }

    public int Takes => takes.Length;

    /// <summary>The first call synthesises it: not for the game's thread.</summary>
    public ReadOnlySpan<short> Take(int number) => takes[number].Value.ReadAll();

    public override string ToString() => Name;

    internal static short ToSample(float value) => (short)(Math.Clamp(value, -1, 1) * short.MaxValue);

    /// <summary>Music stays on the disk: nobody needs all of it at once.</summary>
    internal void MakeFirst() => _ = takes[0].Value;

    internal void MakeAll()
    {
        foreach (var take in takes)
            _ = take.Value;
    }

    /// <summary>Any take that is ready, but not the one heard last.</summary>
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
