using System.Xml;
using System.Xml.Linq;

namespace Engine;

public static partial class Scene
{
    /// <summary>The key of the scene that was loaded last.</summary>
    public static string ActiveKey { get; private set; } = "";

    /// <summary>All objects that do not survive are gone; the next scene has not begun yet.</summary>
    public static event Action<string>? Unloaded;

    /// <summary>All is there that belongs to a place, and a loading screen still covers it: the time for what would make the picture stumble.</summary>
    public static event Action? Covered;

    /// <summary>For the loading screen, before it opens.</summary>
    public static void TellCovered() => Covered?.Invoke();

    /// <summary>
    /// Replaces the running scene. Its objects are made at the beginning of a later frame, before the awaiter goes on.
    /// False when there is no such scene; the old one then stays.
    /// </summary>
    public static Task<bool> Load(string key)
    {
        var loading = new TaskCompletionSource<bool>();
        Loader.Enqueue(() => loading.SetResult(LoadNow(key)));
        return loading.Task;
    }

    /// <summary>Adds a scene's objects to what runs already.</summary>
    public static bool AddNow(string key) => Read(key) is { } roots && Begin(roots);

    internal static bool LoadNow(string key)
    {
        if (Read(key) is not { } roots)
            return false;
        string before = ActiveKey;
        Clear();
        Unloaded?.Invoke(before);
        ActiveKey = key;
        Time.SceneLoadedAt = Time.Now;
        return Begin(roots);
    }

    private static bool Begin(List<SceneObject> roots)
    {
        ReadModelsAhead(roots);
        // All objects stand before the first hook runs.
        RootList.AddRange(roots);
        foreach (var root in roots)
            Physics.Admit(root);
        foreach (var root in roots)
            root.BecomeLive();
        return true;
    }

    /// <summary>Other cores read the scene's models while its first hooks run.</summary>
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

    /// <summary>Builds a scene's objects without letting them live; what is wrong with it is in the log.</summary>
    public static bool Check(string key) => Read(key) is not null;

    public static bool Exists(string key) => File.Exists(ContentFiles.PathOf($"scenes/{key}.xml"));

    /// <summary>The keys of all scenes.</summary>
    public static IEnumerable<string> Keys => ContentFiles.List("scenes", ".xml").Select(f => Path.GetFileNameWithoutExtension(f));
}
