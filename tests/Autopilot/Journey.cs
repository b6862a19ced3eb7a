using System.Text;
using System.Text.Json;

namespace Autopilot;

/// <summary>How long each quest took, and what happened on the way. It is kept beside the save.</summary>
internal sealed class Journey
{
    public sealed record Leg
    {
        public int Quest { get; init; }

        public int Level { get; init; }

        /// <summary>Of play, from the quest before to this one's reward.</summary>
        public double Minutes { get; init; }

        /// <summary>Of them, a run in the rift while the next quest asked for a higher level.</summary>
        public double Rift { get; init; }

        /// <summary>Of them, on the hunt for what still lacked to that level.</summary>
        public double Hunting { get; init; }

        public int Deaths { get; init; }

        /// <summary>The hero's own damage of one blow.</summary>
        public double Blow { get; init; }

        /// <summary>Of his health, before a blow meets his armour, which counts as well.</summary>
        public string Toughness { get; init; } = "";

        /// <summary>
        /// The average fight with a common pack of the open world, and one with strong enemies in it; in brackets the hardest blow of such an enemy.
        /// </summary>
        public string Common { get; init; } = "";

        public string Strong { get; init; } = "";

        /// <summary>What he owned when the reward was paid.</summary>
        public Dictionary<string, long> Purse { get; init; } = [];

        /// <summary>Who has killed him, and what had to be done without him.</summary>
        public string Notes { get; init; } = "";
    }

    public DateTimeOffset Now { get; set; } = new(2026, 3, 2, 8, 0, 0, TimeSpan.Zero);

    public List<Leg> Legs { get; set; } = [];

    /// <summary>Megabytes, at each reward of this run.</summary>
    public List<int> Memory { get; set; } = [];

    public Dictionary<string, int> Errors { get; set; } = [];

    internal string Folder { get; private set; } = "";

    private static string FileIn(string folder) => Path.Combine(folder, "journey.json");

    public static Journey Load(string folder)
    {
        Directory.CreateDirectory(folder);
        var journey = File.Exists(FileIn(folder)) ? JsonSerializer.Deserialize<Journey>(File.ReadAllText(FileIn(folder)))! : new();
        journey.Folder = folder;
        return journey;
    }

    public void Save() => File.WriteAllText(FileIn(Folder), JsonSerializer.Serialize(this));

    public void Err(string text)
    {
        string line = text.Split('\n')[0];
        if (Errors.TryAdd(line, 0))
            Console.Error.WriteLine(text);
        Errors[line]++;
    }

    public void Add(Leg leg)
    {
        Legs.Add(leg);
        // What is left of a world has to be asked twice to go.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Memory.Add((int)(GC.GetTotalMemory(forceFullCollection: true) >> 20));
        Console.WriteLine($"{Row(leg)} {Memory[^1]} MB");
    }

    public string Describe()
    {
        var text = new StringBuilder("\n| Quest | Level | Minutes | Rift | Hunting | Deaths | Blow | Health, armour | Common fight | Strong fight | Gold | "
            + "Remarks |\n| --- | --- | --- | --- | --- | --- | --- | --- | --- | --- | --- | --- |\n");
        foreach (var leg in Legs)
            text.AppendLine(Row(leg));
        text.AppendLine($"\n{Legs.Sum(static leg => leg.Minutes) / 60:N1} hours, {Legs.Sum(static leg => leg.Hunting) / 60:N1} of them on the hunt, "
            + $"{Legs.Sum(static leg => leg.Deaths)} deaths; memory {string.Join(' ', Memory)} MB");
        foreach (var (error, count) in Errors)
            text.AppendLine($"{count} x {error}");
        return text.ToString();
    }

    private static string Row(Leg leg) => $"| {leg.Quest} | {leg.Level} | {leg.Minutes:N1} | {leg.Rift:N1} | {leg.Hunting:N1} | {leg.Deaths} | {leg.Blow:N0} "
        + $"| {leg.Toughness} | {leg.Common} | {leg.Strong} | {leg.Purse.GetValueOrDefault("Gold"):N0} | {leg.Notes} |";
}
