using System.Text;
using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// Small settings stored on the device by name, including the player's save. Use them only on the game's thread.
/// They are kept in memory and written to the data folder after changes and when the game ends. A second copy is written in case the file gets damaged.
/// </summary>
public static class Preferences
{
    private const string FileName = "preferences.json";
    private const string CopyName = FileName + ".copy";
    private const double SecondsBetweenWrites = 0.5;
    private const double SecondsToRetry = 3;

    private static readonly JsonSerializerSettings settings = new() { DateParseHandling = DateParseHandling.None, Formatting = Formatting.Indented };
    private static readonly Lock writeLock = new();
    private static Dictionary<string, object> values = [];
    private static bool hasChanged;
    private static double lastWriteTime;
    private static Task writer = Task.CompletedTask;
    private static int lastSnapshot;
    private static volatile int lastWrittenSnapshot;

    /// <summary>Whether the last write has failed, for example because the disk is full. Writing is repeated until it succeeds.</summary>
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

    /// <summary>Writes all unsaved changes now and waits until they are on the disk.</summary>
    public static void Flush()
    {
        if (DataFiles.Folder is not null && (hasChanged || lastWrittenSnapshot != lastSnapshot))
            Write(TakeSnapshot(), lastSnapshot);
    }

    internal static void Load()
    {
        values = [];
        hasChanged = false;
        isFailing = false;
        lastWriteTime = double.NegativeInfinity;
        if (!Load(FileName))
            Load(CopyName);
    }

    /// <summary>Loads a file. Returns false if it is missing, empty or damaged. A damaged file is kept under another name.</summary>
    private static bool Load(string name)
    {
        if (DataFiles.Read(name) is not { } content)
            return false;
        try
        {
            // If the computer crashes, it can leave a file full of zeros, which would otherwise be read as an empty one.
            if (content.AsSpan().Contains((byte)0))
                throw new JsonException("It contains zeros.");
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
            Log.Error($"The file {name} is damaged and was copied to damaged-{name}: {e.Message}");
            DataFiles.Write("damaged-" + name, content);
            values = [];
            return false;
        }
    }

    internal static void RunDue()
    {
        if ((!hasChanged && !isFailing) || DataFiles.Folder is null || !writer.IsCompleted
            || Time.RealNow - lastWriteTime < (isFailing ? SecondsToRetry : SecondsBetweenWrites))
            return;
        lastWriteTime = Time.RealNow;
        WriteInBackground(TakeSnapshot(), lastSnapshot);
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

    /// <summary>Writes a snapshot on another thread. This is a separate method because its closure would otherwise be allocated every frame.</summary>
    private static void WriteInBackground(Dictionary<string, object> snapshot, int number) => writer = Task.Run(() => Write(snapshot, number));

    /// <summary>Writes a snapshot, unless a newer one has already been written.</summary>
    private static void Write(Dictionary<string, object> snapshot, int number)
    {
        lock (writeLock)
        {
            if (number < lastWrittenSnapshot)
                return;
            byte[] text = Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(snapshot, settings));
            isFailing = !DataFiles.Write(FileName, text) || !DataFiles.Write(CopyName, text);
            if (!isFailing)
                lastWrittenSnapshot = number;
        }
    }
}
