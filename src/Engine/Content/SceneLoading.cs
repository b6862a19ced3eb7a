using System.Xml;
using System.Xml.Linq;

namespace Engine;

public static partial class Scene
{
    /// <summary>Key of the scene that was loaded last.</summary>
    public static string ActiveKey { get; private set; } = "";

    /// <summary>Raised when the old scene's objects have been destroyed and before the next scene is created. Argument: the key of the old scene.</summary>
    public static Event<string> Unloaded = new();

    /// <summary>
    /// Raised when everything has been loaded but the loading screen still covers it. Use it for work that would cause stuttering during play.
    /// </summary>
    public static Event Covered = new();

    /// <summary>Raises <see cref="Covered"/>. The loading screen calls this just before it disappears.</summary>
    public static void TellCovered() => Covered.Raise();

    /// <summary>
    /// Replaces the running scene at the start of a later frame. When the task completes, the new objects have been created.
    /// If the scene can't be read, the result is false and the old scene stays.
    /// </summary>
    public static Task<bool> Load(string key)
    {
        var loading = new TaskCompletionSource<bool>();
        Loader.Enqueue(() => loading.SetResult(LoadNow(key)));
        return loading.Task;
    }

    /// <summary>Immediately adds the objects of a scene to the running scene. Returns false if the scene can't be read.</summary>
    public static bool AddNow(string key) => Read(key) is { } roots && Begin(roots);

    internal static bool LoadNow(string key)
    {
        if (Read(key) is not { } roots)
            return false;
        string before = ActiveKey;
        Clear();
        Unloaded.Raise(before);
        ActiveKey = key;
        Time.SceneLoadedAt = Time.Now;
        return Begin(roots);
    }

    private static bool Begin(List<SceneObject> roots)
    {
        ReadModelsAhead(roots);
        // Add all objects before the first hook runs, so that hooks can find them.
        RootList.AddRange(roots);
        foreach (var root in roots)
            Physics.Admit(root);
        foreach (var root in roots)
            root.BecomeLive();
        return true;
    }

    /// <summary>Reads the scene's models on other threads while the first hooks run.</summary>
    private static void ReadModelsAhead(List<SceneObject> roots)
    {
        var models = new HashSet<string>();
        foreach (var root in roots)
        {
            foreach (var skeleton in root.GetAllInChildren<Skeleton>(includeInactive: false))
                models.Add(skeleton.ModelKey);
            foreach (var renderer in root.GetAllInChildren<MeshRenderer>(includeInactive: false))
                models.Add(renderer.Model);
        }
        models.Remove("");
        foreach (string model in models)
            Models.ReadAhead(model);
    }

    private static List<SceneObject>? Read(string key)
    {
        string file = $"scenes/{key}.xml";
        if (!Exists(key))
        {
            Log.Error($"There is no scene \"{key}\".{Nearest.Hint(key, Keys)}");
            return null;
        }
        try
        {
            var root = XDocument.Parse(ContentFiles.ReadText(file) ?? "", LoadOptions.SetLineInfo).Root!;
            return new TemplateBuilder(file).BuildScene(root);
        }
        catch (XmlException e)
        {
            Log.Error($"{file}:{e.LineNumber}: {e.Message}");
            return null;
        }
    }

    /// <summary>Builds the objects of a scene without running them, to log all mistakes in it. Returns whether the scene could be read.</summary>
    public static bool Check(string key) => Read(key) is not null;

    public static bool Exists(string key) => File.Exists(ContentFiles.PathOf($"scenes/{key}.xml"));

    /// <summary>Keys of all scenes.</summary>
    public static IEnumerable<string> Keys => ContentFiles.List("scenes", ".xml").Select(f => Path.GetFileNameWithoutExtension(f));
}
