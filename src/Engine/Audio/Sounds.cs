using System.Collections.Concurrent;
using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// Provides the sound effects and the music from the recipes in <c>content/sounds</c>. Each is synthesized only once. Music is removed from memory when it is
/// released.
/// </summary>
public static class Sounds
{
    /// <summary>Maximum length of a sound effect in seconds. Longer clips are music.</summary>
    private const double MaxEffectSeconds = 12;
    private static readonly ConcurrentDictionary<string, AudioClip> clips = new();
    private static readonly JsonSerializer serializer = JsonSerializer.Create(new()
    {
        MissingMemberHandling = MissingMemberHandling.Error,
        Converters = { new CurveConverter() },
    });
    private static Dictionary<string, string>? files;

    /// <summary>Keys of all sound effects and pieces of music.</summary>
    public static IReadOnlyCollection<string> Keys => Files.Keys;

    private static Dictionary<string, string> Files =>
        files ??= ContentFiles.List("sounds", ".json").ToDictionary(file => Path.GetFileNameWithoutExtension(file));

    /// <summary>Returns the clip with the given key. If there is none or its recipe is invalid, logs an error and returns null.</summary>
    public static AudioClip? Get(string key)
    {
        if (clips.TryGetValue(key, out var cachedClip))
            return cachedClip;
        if (!Files.TryGetValue(key, out string? file))
        {
            Log.Error($"There is no sound \"{key}\".{Nearest.Hint(key, Files.Keys)}");
            return null;
        }
        return ContentFiles.ReadText(file) is { } text && Read(key, text, file) is { } clip ? clips.GetOrAdd(key, clip) : null;
    }

    /// <summary>Loads a clip. If there is a sound device, also synthesizes it in the background. Releasing the handle removes music from memory.</summary>
    public static Loading<AudioClip> Load(string key)
    {
        var loading = new Loading<AudioClip>();
        loading.OnRelease(() =>
        {
            // Only remove music. Sound effects are small, and they would be late after a change of scenes if they had to be synthesized again.
            if (clips.TryGetValue(key, out var cachedClip) && cachedClip.Length > MaxEffectSeconds)
                clips.TryRemove(key, out _);
        });
        Loader.Enqueue(() =>
        {
            var clip = Get(key);
            if (clip is null || !Audio.HasDevice)
            {
                loading.Complete(clip);
                return;
            }
            Task.Run(clip.MakeFirst).ContinueWith(task =>
            {
                MainThread.Post(() =>
                {
                    if (task.Exception is { } failure)
                        Log.Exception(failure.GetBaseException(), key);
                    loading.Complete(task.IsFaulted ? null : clip);
                });
                if (!task.IsFaulted)
                    clip.MakeAll();
            }, TaskScheduler.Default);
        });
        return loading;
    }

    /// <summary>Creates a clip from the text of a recipe. If the recipe is invalid, logs an error and returns null.</summary>
    public static AudioClip? Read(string key, string json, string file)
    {
        try
        {
            return Parse<SoundRecipe>(json).ToClip(key, json);
        }
        catch (Exception e) when (e is JsonException or FormatException)
        {
            Log.Error($"{file}: {e.Message}");
            return null;
        }
    }

    /// <exception cref="JsonException">The text is invalid.</exception>
    internal static T Parse<T>(string json)
    {
        using var reader = new JsonTextReader(new StringReader(json));
        return serializer.Deserialize<T>(reader) ?? throw new JsonSerializationException("The file is empty.");
    }

    private sealed class CurveConverter : JsonConverter<Curve>
    {
        public override bool CanWrite => false;

        public override Curve ReadJson(JsonReader reader, Type type, Curve? existing, bool hasExisting, JsonSerializer json)
        {
            var curve = Curve.Parse(Convert.ToString(reader.Value, System.Globalization.CultureInfo.InvariantCulture) ?? "");
            return new([.. curve.Points]) { IsStraight = true };
        }

        public override void WriteJson(JsonWriter writer, Curve? value, JsonSerializer json) => throw new NotSupportedException();
    }
}
