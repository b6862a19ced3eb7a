using System.Text;
using System.Text.Json;

namespace Autopilot;

/// <summary>Records how long each quest takes and what happens during it. Stored next to the save.</summary>
internal sealed class Journey
{
    public sealed record Leg
    {
        public int Quest { get; init; }

        public int Level { get; init; }

        /// <summary>Minutes of play from the reward of the previous quest to that of this one.</summary>
        public double Minutes { get; init; }

        /// <summary>How many of these minutes the hero spent in the rift, because the quest required a higher level.</summary>
        public double Rift { get; init; }

        /// <summary>How many of these minutes the hero hunted enemies for the same reason.</summary>
        public double Hunting { get; init; }

        public int Deaths { get; init; }

        /// <summary>The hero's damage per hit.</summary>
        public double Blow { get; init; }

        /// <summary>The hero's maximum health and his armor.</summary>
        public string Toughness { get; init; } = "";

        /// <summary>
        /// The average fight against normal enemies in the open world: how many were killed, how long it took, and how much of the hero's health it cost. In
        /// parentheses: how much the worst hit cost.
        /// </summary>
        public string Common { get; init; } = "";

        /// <summary>Like <see cref="Common"/>, for fights that include elite enemies.</summary>
        public string Strong { get; init; } = "";

        /// <summary>The hero's currencies after the quest.</summary>
        public Dictionary<string, long> Purse { get; init; } = [];

        /// <summary>Results of boss fights, what killed the hero, where he was lost, and tasks that the autopilot had to skip.</summary>
        public string Notes { get; init; } = "";

        /// <summary>Whether the hero was lost or the autopilot had to skip a task. A player may have the same problem.</summary>
        public bool HasProblem { get; init; }
    }

    /// <summary>Server time at which the next session starts.</summary>
    public DateTimeOffset Now { get; set; } = new(2026, 3, 2, 8, 0, 0, TimeSpan.Zero);

    public List<Leg> Legs { get; set; } = [];

    /// <summary>Memory use in megabytes after each quest.</summary>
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

    public void AddError(string text)
    {
        string line = text.Split('\n')[0];
        if (Errors.TryAdd(line, 0))
            Console.Error.WriteLine(text);
        Errors[line]++;
    }

    public void Add(Leg leg)
    {
        Legs.Add(leg);
        // Objects with finalizers are only freed by the second collection.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Memory.Add((int)(GC.GetTotalMemory(forceFullCollection: true) >> 20));
        Console.WriteLine($"{Row(leg)} {Memory[^1]} MB");
    }

    /// <summary>Returns whether the hero has completed a quest without ever being lost or skipping a task.</summary>
    public bool IsSuccess(int quest) => Legs.Exists(leg => leg.Quest == quest) && !Legs.Exists(static leg => leg.HasProblem);

    public string Describe()
    {
        var text = new StringBuilder("\n| Quest | Level | Minutes | Rift | Hunting | Deaths | Damage | Health, armor | Common fight | Strong fight | Gold | "
            + "Remarks |\n| --- | --- | --- | --- | --- | --- | --- | --- | --- | --- | --- | --- |\n");
        foreach (var leg in Legs)
            text.AppendLine(Row(leg));
        text.AppendLine($"\n{Legs.Sum(static leg => leg.Minutes) / 60:N1} hours, {Legs.Sum(static leg => leg.Hunting) / 60:N1} of them hunting, "
            + $"{Legs.Sum(static leg => leg.Deaths)} deaths; memory {string.Join(' ', Memory)} MB");
        foreach (var (error, count) in Errors)
            text.AppendLine($"{count} x {error}");
        return text.ToString();
    }

    private static string Row(Leg leg) => $"| {leg.Quest} | {leg.Level} | {leg.Minutes:N1} | {leg.Rift:N1} | {leg.Hunting:N1} | {leg.Deaths} | {leg.Blow:N0} "
        + $"| {leg.Toughness} | {leg.Common} | {leg.Strong} | {leg.Purse.GetValueOrDefault("Gold"):N0} | {leg.Notes} |";
}
