namespace Engine;

/// <summary>The folder with everything authored, read as text by relative path.</summary>
public static class ContentFiles
{
    private static string? folder;

    /// <summary>Beside the program, or the nearest "content" folder above it (tests and the developer's checkout).</summary>
    public static string Folder
    {
        get => folder ??= Locate();
        set => folder = value;
    }

    public static string PathOf(string relative) => Path.Combine(Folder, relative);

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
    public static IEnumerable<string> List(string relativeFolder, string ending)
    {
        string path = PathOf(relativeFolder);
        return Directory.Exists(path)
            ? Directory.EnumerateFiles(path, "*" + ending, SearchOption.AllDirectories)
                .Select(file => Path.GetRelativePath(Folder, file).Replace('\\', '/'))
                .Order(StringComparer.Ordinal)
            : [];
    }

    private static string Locate()
    {
        // A server beside the program brings only its own part.
        for (var here = new DirectoryInfo(AppContext.BaseDirectory); here is not null; here = here.Parent)
            if (Directory.Exists(Path.Combine(here.FullName, "content", "scenes")))
                return Path.Combine(here.FullName, "content");
        return Path.Combine(AppContext.BaseDirectory, "content");
    }
}
