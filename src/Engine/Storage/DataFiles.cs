using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// What the game keeps on this machine, as whole files. Until <see cref="Open"/> names a folder everything stays in memory, which suits
/// tests and the viewer.
/// </summary>
public static class DataFiles
{
    private static readonly ConcurrentDictionary<string, byte[]> inMemory = new();

    public static string? Folder { get; private set; }

    /// <summary>Keeps files and <see cref="Preferences"/> in a folder from now on. Two running games need two folders.</summary>
    public static void Open(string folder)
    {
        Directory.CreateDirectory(folder);
        Folder = folder;
        Preferences.Load();
    }

    /// <summary>Back to memory: for tests.</summary>
    internal static void Close()
    {
        Folder = null;
        Preferences.Load();
    }

    /// <summary>Null when there is no such file or it cannot be read.</summary>
    public static byte[]? Read(string name)
    {
        if (Folder is null)
            return inMemory.GetValueOrDefault(name);
        try
        {
            return File.Exists(PathOf(name)) ? File.ReadAllBytes(PathOf(name)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{name} cannot be read: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Writes beside the old file and then replaces it, so that a cut leaves the old one whole. False with a log line when it fails.
    /// </summary>
    public static bool Write(string name, byte[] content)
    {
        if (Folder is null)
        {
            inMemory[name] = content;
            return true;
        }
        string path = PathOf(name), beside = path + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            using (var file = File.Create(beside))
            {
                file.Write(content);
                file.Flush(flushToDisk: true);
            }
            File.Move(beside, path, overwrite: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{name} cannot be written: {e.Message}");
            return false;
        }
    }

    private static string PathOf(string name)
    {
        // Ends with one separator, however the player has written the folder.
        string root = Path.GetFullPath(Folder! + Path.DirectorySeparatorChar), path = Path.GetFullPath(Path.Combine(root, name));
        // Names may carry ids that came from outside.
        return path.StartsWith(root, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"\"{name}\" lies outside the game's folder.");
    }
}
