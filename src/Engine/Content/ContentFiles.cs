namespace Engine;

/// <summary>Reads files of the content folder by their relative paths.</summary>
public static class ContentFiles
{
    private static readonly List<string> others = [];
    private static string? folder;

    /// <summary>The content folder: next to the program or, for tests and during development, in the nearest parent folder that has one.</summary>
    public static string Folder
    {
        get => folder ??= Locate();
        set => folder = value;
    }

    /// <summary>Adds another content folder, for content that isn't part of the game itself.</summary>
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
            Log.Error($"The content file {relative} can't be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Returns the relative paths of all files with an ending (".json") in a folder and its subfolders, sorted by name.</summary>
    public static IEnumerable<string> List(string relativeFolder, string ending) =>
        others.Prepend(Folder).SelectMany(root => ListIn(root, relativeFolder, ending)).Order(StringComparer.Ordinal);

    private static IEnumerable<string> ListIn(string root, string relativeFolder, string ending) =>
        Path.Combine(root, relativeFolder) is var path && Directory.Exists(path)
            ? Directory.EnumerateFiles(path, "*" + ending, SearchOption.AllDirectories).Select(file => Path.GetRelativePath(root, file).Replace('\\', '/'))
            : [];

    private static string Locate()
    {
        // Look for the scenes folder, because a server's own content folder next to the program only contains the server's files.
        for (var here = new DirectoryInfo(AppContext.BaseDirectory); here is not null; here = here.Parent)
            if (Directory.Exists(Path.Combine(here.FullName, "content", "scenes")))
                return Path.Combine(here.FullName, "content");
        return Path.Combine(AppContext.BaseDirectory, "content");
    }
}
