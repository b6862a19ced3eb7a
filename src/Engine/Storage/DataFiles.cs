using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Files that the game stores on the device. They are read and written as a whole.
/// Until <see cref="Open"/> sets a folder, they are only kept in memory, for tests and the viewer.
/// </summary>
public static class DataFiles
{
    /// <summary>Number of attempts to replace a file, and the milliseconds between them.</summary>
    private const int MaxAttempts = 10, AttemptDelay = 100;

    private static readonly ConcurrentDictionary<string, byte[]> inMemory = new();

    /// <summary>Paths of files that stayed blocked during all attempts. The next writes don't wait. Otherwise the game would freeze each time it saves.</summary>
    private static readonly ConcurrentDictionary<string, bool> blocked = new();

    public static string? Folder { get; private set; }

    /// <summary>Stores files and <see cref="Preferences"/> in a folder from now on. Two games that run at the same time need different folders.</summary>
    public static void Open(string folder)
    {
        Directory.CreateDirectory(folder);
        Folder = folder;
        Preferences.Load();
    }

    /// <summary>Keeps files in memory again, and starts without any. For tests.</summary>
    internal static void Close()
    {
        Folder = null;
        inMemory.Clear();
        Preferences.Load();
    }

    /// <summary>Returns the content of a file, or null if it doesn't exist or can't be read.</summary>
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
            Log.Error($"The file {name} can't be read: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Writes a new file and then replaces the old one with it, so that the old one stays intact if writing is interrupted.
    /// If writing fails, logs an error and returns false.
    /// </summary>
    public static bool Write(string name, byte[] content)
    {
        if (Folder is null)
        {
            inMemory[name] = content;
            return true;
        }
        string path = PathOf(name), newPath = path + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            using (var file = File.Create(newPath))
            {
                file.Write(content);
                file.Flush(flushToDisk: true);
            }
            // On Windows, this fails while a virus scanner or backup reads one of the files.
            for (int attempt = blocked.ContainsKey(path) ? MaxAttempts : 1; ; attempt++)
                try
                {
                    File.Move(newPath, path, overwrite: true);
                    blocked.TryRemove(path, out _);
                    return true;
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    if (attempt == MaxAttempts)
                    {
                        blocked[path] = true;
                        throw;
                    }
                    Thread.Sleep(AttemptDelay);
                }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The file {name} can't be written: {e.Message}");
            return false;
        }
    }

    private static string PathOf(string name)
    {
        // Make sure that the path ends with exactly one separator, regardless of how the player entered it.
        string root = Path.GetFullPath(Folder! + Path.DirectorySeparatorChar), path = Path.GetFullPath(Path.Combine(root, name));
        // Names can contain ids from outside, so reject paths that lead out of the folder.
        return path.StartsWith(root, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"\"{name}\" is outside the game's data folder.");
    }
}
