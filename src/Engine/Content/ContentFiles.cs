namespace Engine;

/// <summary>The folder with everything authored, read as text by relative path.</summary>
public static class ContentFiles
{
    private static readonly List<string> others = [];
    private static string? folder;

    /// <summary>Beside the program, or the nearest "content" folder above it (tests and the developer's checkout).</summary>
    public static string Folder
    {
        get => folder ??= Locate();
        set => folder = value;
    }

    /// <summary>A folder with more of the same kind, which the game itself does without.</summary>
    public static void Add(string other)
    {
        if (!others.Contains(other))
            others.Add(other);
    }

    public static string PathOf(string relative)
    {
        string own = Path.Combine(Folder, relative);
        return others.Count == 0 || File.Exists(own) ? own : others.Select(other => Path.Combine(other, relative)).FirstOrDefault(File.Exists) ?? own;
    }

    public static string? ReadText(string relative)
    {
        try
        {
            return File.ReadAllText(PathOf(relative));
        }
        catch (IOException e)
        {
            Log.Error($"Content file {relative} cannot be read: {e.Message}");
            return null;
        }
    }

    /// <summary>All files below a folder with an ending (".json"), in the order of their names, as relative paths.</summary>
    public static IEnumerable<string> List(string relativeFolder, string ending) =>
        others.Prepend(Folder).SelectMany(root => ListIn(root, relativeFolder, ending)).Order(StringComparer.Ordinal);

    private static IEnumerable<string> ListIn(string root, string relativeFolder, string ending) =>
        Path.Combine(root, relativeFolder) is var path && Directory.Exists(path)
            ? Directory.EnumerateFiles(path, "*" + ending, SearchOption.AllDirectories).Select(file => Path.GetRelativePath(root, file).Replace('\\', '/'))
            : [];

    private static string Locate()
    {
        // A server beside the program brings only its own part.
        for (var here = new DirectoryInfo(AppContext.BaseDirectory); here is not null; here = here.Parent)
            if (Directory.Exists(Path.Combine(here.FullName, "content", "scenes")))
                return Path.Combine(here.FullName, "content");
        return Path.Combine(AppContext.BaseDirectory, "content");
    }
}
