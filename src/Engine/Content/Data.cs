using System.Collections;
using System.Numerics;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Engine;

/// <summary>
/// A record of game data, read from a JSON file in <c>content/data/FOLDER</c>. The file's name is the key.
/// Don't change records at run time, because a key always returns the same instance.
/// </summary>
public abstract class DataAsset
{
    [JsonIgnore]
    public string Key { get; internal set; } = "";

    /// <summary>Position among the records of the folder. Records with the same value are sorted by file name.</summary>
    public int order;

    /// <summary>Determines the order of the records of a type. By default, this is <see cref="order"/>.</summary>
    protected virtual int Rank => order;

    internal int ListRank => Rank;

    /// <summary>Called when all records of the type have been read.</summary>
    protected internal virtual void Loaded() { }

    public override string ToString() => $"{GetType().Name} {Key}";
}

/// <summary>Sets the folder for a type of records. By default, it is the type's name in lower case.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DataFolderAttribute(string folder) : Attribute
{
    public string Folder => folder;
}

/// <summary>Provides the records in the content folder.</summary>
public static class Data
{
    private static readonly Dictionary<Type, IDictionary> recordsByType = [];

    private static readonly JsonSerializer serializer = JsonSerializer.Create(new JsonSerializerSettings
    {
        MissingMemberHandling = MissingMemberHandling.Error,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        Converters = { new AuthoredValueConverter() },
        Error = static (_, fault) => hint ??= HintFor(fault.CurrentObject, fault.ErrorContext.Member as string),
    });

    /// <summary>Suggested correction for a misspelled name in the file being read. Null or empty if there is none.</summary>
    private static string? hint;

    /// <summary>Returns the record with a key. If there is none, logs an error and returns null.</summary>
    public static T? Get<T>(string key) where T : DataAsset
    {
        var store = Store<T>();
        if (store.TryGetValue(key, out var found))
            return found;
        Log.Error($"There is no {typeof(T).Name} \"{key}\".{Nearest.Hint(key, store.Keys)}");
        return null;
    }

    public static T? Find<T>(string key) where T : DataAsset => Store<T>().GetValueOrDefault(key);

    /// <summary>Returns all records of a type, sorted.</summary>
    public static IReadOnlyCollection<T> All<T>() where T : DataAsset => Store<T>().Values;

    /// <summary>Returns the record of a type that has only one. If there is none, logs an error and returns an empty record.</summary>
    public static T Single<T>() where T : DataAsset, new()
    {
        foreach (var only in Store<T>().Values)
            return only;
        Log.Error($"There is no {typeof(T).Name} in content/data/{FolderOf(typeof(T))}.");
        var empty = new T();
        Store<T>()[""] = empty;
        return empty;
    }

    /// <summary>Returns whether all files of a type could be read.</summary>
    public static bool IsIntact<T>() where T : DataAsset => Store<T>().Count == ContentFiles.List("data/" + FolderOf(typeof(T)), ".json").Count();

    /// <summary>The file that is being read, for error messages. Reading it can cause other files to be read.</summary>
    private static string currentFile = "";

    public static void Reload() => recordsByType.Clear();

    /// <summary>Reads a record from text, for tests and tools. If the text isn't valid, logs an error and returns null.</summary>
    public static T? Read<T>(string json, string file) where T : DataAsset => (T?)Read(typeof(T), json, file);

    private static OrderedDictionary<string, T> Store<T>() where T : DataAsset
    {
        if (recordsByType.TryGetValue(typeof(T), out var cachedRecords))
            return (OrderedDictionary<string, T>)cachedRecords;
        var store = new OrderedDictionary<string, T>();
        recordsByType[typeof(T)] = store;
        var records = new List<T>();
        foreach (var file in ContentFiles.List("data/" + FolderOf(typeof(T)), ".json"))
            if (ContentFiles.ReadText(file) is { } text && Read<T>(text, file) is { } record)
                records.Add(record);
        records = [.. records.OrderBy(r => r.ListRank)];
        foreach (var record in records)
            if (!store.TryAdd(record.Key, record))
                Log.Error($"Two records of type {typeof(T).Name} have the key \"{record.Key}\". Rename a file in content/data/{FolderOf(typeof(T))}.");
        foreach (var record in records)
            record.Loaded();
        return store;
    }

    private static DataAsset? Read(Type type, string json, string file)
    {
        var outer = currentFile;
        currentFile = file;
        hint = null;
        try
        {
            using var reader = new JsonTextReader(new StringReader(json));
            var record = (DataAsset?)serializer.Deserialize(reader, type) ?? throw new JsonException("The file is empty.");
            record.Key = Path.GetFileNameWithoutExtension(file);
            return record;
        }
        catch (JsonException e)
        {
            Log.Error($"{file}: {e.Message}{hint}");
            return null;
        }
        finally
        {
            currentFile = outer;
        }
    }

    /// <summary>Returns a suggestion for a field or key that doesn't exist, or an empty string.</summary>
    private static string HintFor(object? owner, string? word) =>
        word is null || owner is null ? ""
        : serializer.ContractResolver.ResolveContract(owner.GetType()) switch
        {
            JsonObjectContract record when record.Properties.GetClosestMatchProperty(word) is null =>
                Nearest.Hint(word, record.Properties.Select(static p => p.PropertyName!)),
            JsonDictionaryContract { DictionaryKeyType: { IsEnum: true } keys } when !Enum.TryParse(keys, word, true, out _) =>
                Nearest.Hint(word, Enum.GetNames(keys)),
            _ => "",
        };

    private static string FolderOf(Type type) => type.GetCustomAttribute<DataFolderAttribute>()?.Folder ?? type.Name.ToLowerInvariant();

    internal static object? Find(Type type, string key) =>
        typeof(Data).GetMethod(nameof(Get))!.MakeGenericMethod(type).Invoke(null, [key]);

    /// <summary>Reads vectors, colors, layer masks and all other values that content writes as text. References to other records are written as keys.</summary>
    private sealed class AuthoredValueConverter : JsonConverter
    {
        public override bool CanWrite => false;

        public override bool CanConvert(Type type) =>
            type == typeof(Vector2) || type == typeof(Vector3) || type == typeof(Vector4) || type == typeof(Quaternion)
            || type == typeof(Color) || type == typeof(LayerMask) || type == typeof(TemplateReference) || typeof(SceneObject) == type
            || type.IsSubclassOf(typeof(DataAsset)) || (Nullable.GetUnderlyingType(type) ?? type).IsEnum || Authoring.IsWrittenAsText(type);

        public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer json)
        {
            if (reader.TokenType == JsonToken.Null)
                return null;
            if (reader.TokenType != JsonToken.String && type.IsSubclassOf(typeof(DataAsset)))
                return ReadRecord(reader, type, json);
            string text = reader.TokenType == JsonToken.StartArray
                ? string.Join(' ', JArray.Load(reader).Select(t => t.ToString(Formatting.None)))
                : Convert.ToString(reader.Value, System.Globalization.CultureInfo.InvariantCulture)!;
            try
            {
                object? value = type.IsSubclassOf(typeof(DataAsset)) ? Find(type, text)
                    : type == typeof(SceneObject) ? Templates.Get(text)
                    : Authoring.Parse(type, text);
                if (value is Sprite picture && Theme.Current.FaultOf(picture) is { } fault)
                    Log.Error($"{currentFile}:{(reader as IJsonLineInfo)?.LineNumber}: {fault}");
                return value;
            }
            catch (FormatException e)
            {
                throw new JsonSerializationException($"{reader.Path}: \"{text}\": {e.Message}");
            }
        }

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer json) => throw new NotSupportedException();

        private static object ReadRecord(JsonReader reader, Type type, JsonSerializer json)
        {
            object record = Activator.CreateInstance(type)!;
            json.Populate(reader, record);
            return record;
        }
    }
}

/// <summary>Refers to a template by its key and loads it when needed.</summary>
public readonly record struct TemplateReference(string Key)
{
    public bool IsValid => !string.IsNullOrEmpty(Key) && Templates.Exists(Key);

    public Loading<SceneObject> Load() => Loader.Template(Key);

    public static TemplateReference Parse(string key) => new(key);

    public override string ToString() => Key;
}
