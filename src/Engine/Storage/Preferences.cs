using System.Text;
using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// Small settings of the device by name. They live in memory; after a change, and when the game ends, they are written to the data folder,
/// twice: they hold the player's save. For the game's thread only.
/// </summary>
public static class Preferences
{
    private const string FileName = "preferences.json";
    private const string CopyName = FileName + ".copy";
    private const double SecondsBetweenWrites = 0.5;
    private const double SecondsToRetry = 3;

    private static readonly JsonSerializerSettings settings = new() { DateParseHandling = DateParseHandling.None, Formatting = Formatting.Indented };
    private static readonly Lock writing = new();
    private static Dictionary<string, object> values = [];
    private static bool hasChanged;
    private static double began;
    private static Task writer = Task.CompletedTask;
    private static int lastSnapshot;
    private static volatile int written;

    /// <summary>The last write has failed, as on a full disk: it is tried again until one succeeds.</summary>
    public static bool IsFailing => isFailing;

    private static volatile bool isFailing;

    public static int GetInt(string key, int fallback = 0) => values.GetValueOrDefault(key) is int value ? value : fallback;

    public static void SetInt(string key, int value) => Set(key, value);

    public static float GetFloat(string key, float fallback = 0) => values.GetValueOrDefault(key) is float value ? value : fallback;

    public static void SetFloat(string key, float value) => Set(key, value);

    public static string GetString(string key, string fallback = "") => values.GetValueOrDefault(key) as string ?? fallback;

    public static void SetString(string key, string value) => Set(key, value);

    public static bool Has(string key) => values.ContainsKey(key);

    public static void Delete(string key)
    {
        hasChanged |= values.Remove(key);
    }

    /// <summary>Writes what has changed now, and returns when it is on the disk.</summary>
    public static void Flush()
    {
        if (DataFiles.Folder is not null && (hasChanged || written != lastSnapshot))
            Write(TakeSnapshot(), lastSnapshot);
    }

    internal static void Load()
    {
        values = [];
        hasChanged = false;
        isFailing = false;
        began = double.NegativeInfinity;
        if (!Load(FileName))
            Load(CopyName);
    }

    /// <summary>False when there is no such file or nothing in it, or a damaged one, which is kept aside.</summary>
    private static bool Load(string name)
    {
        if (DataFiles.Read(name) is not { } content)
            return false;
        try
        {
            // What a crash of the machine leaves of a file is mostly zeros, and those pass for an empty one.
            if (content.AsSpan().Contains((byte)0))
                throw new JsonException("There are zeros in it.");
            foreach (var (key, value) in JsonConvert.DeserializeObject<Dictionary<string, object>>(Encoding.UTF8.GetString(content), settings) ?? [])
            {
                values[key] = value switch
                {
                    long number => (int)number,
                    double number => (float)number,
                    _ => value,
                };
            }
            return values.Count > 0;
        }
        catch (JsonException e)
        {
            Log.Error($"{name} is damaged and is kept as damaged-{name}: {e.Message}");
            DataFiles.Write("damaged-" + name, content);
            values = [];
            return false;
        }
    }

    internal static void RunDue()
    {
        if ((!hasChanged && !isFailing) || DataFiles.Folder is null || !writer.IsCompleted
            || Time.RealNow - began < (isFailing ? SecondsToRetry : SecondsBetweenWrites))
            return;
        began = Time.RealNow;
        WriteBeside(TakeSnapshot(), lastSnapshot);
    }

    private static void Set(string key, object value)
    {
        if (values.TryGetValue(key, out object? old) && old.Equals(value))
            return;
        values[key] = value;
        hasChanged = true;
    }

    private static Dictionary<string, object> TakeSnapshot()
    {
        hasChanged = false;
        lastSnapshot++;
        return new(values);
    }

    /// <summary>An operation of its own: what it captures is made on entry, and most frames write nothing.</summary>
    private static void WriteBeside(Dictionary<string, object> snapshot, int number) => writer = Task.Run(() => Write(snapshot, number));

    /// <summary>One that comes late never replaces a newer one.</summary>
    private static void Write(Dictionary<string, object> snapshot, int number)
    {
        lock (writing)
        {
            if (number < written)
                return;
            byte[] text = Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(snapshot, settings));
            isFailing = !DataFiles.Write(FileName, text) || !DataFiles.Write(CopyName, text);
            if (!isFailing)
                written = number;
        }
    }
}
