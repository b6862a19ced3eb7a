using System.Collections.Concurrent;

namespace Server;

/// <summary>Thrown when the server can't start. The message is meant for the person at the computer.</summary>
public class ServerStartException(string message) : Exception(message);

/// <summary>Thrown when another game or server is using the data folder.</summary>
public sealed class FolderInUseException(string message) : ServerStartException(message);

/// <summary>Folder for everything that the server stores, locked while it runs. Without a path, everything stays in memory.</summary>
internal sealed class DataFolder : IDisposable
{
    private readonly string? path;
    private readonly FileStream? lockFile;

    public DataFolder(string? path)
    {
        this.path = path;
        if (path is null)
            return;
        if (OperatingSystem.IsWindows())
            Directory.CreateDirectory(path);
        else
            Directory.CreateDirectory(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        try
        {
            lockFile = new FileStream(Path.Combine(path, "server.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (IsHeldByAnother(e))
        {
            throw new FolderInUseException(
                $"The data folder {path} is in use by another copy of the game. "
                + "Use --data to choose another folder, or --server to join the other game.");
        }
    }

    /// <summary>Returns whether the operating system reports that another process has locked the file.</summary>
    private static bool IsHeldByAnother(IOException e) =>
        e.HResult == (OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : OperatingSystem.IsMacOS() ? 35 : 11);

    /// <summary>Returns the path of a file in the folder, or null if nothing is stored on disk.</summary>
    public string? FileNamed(string name) => path is null ? null : Path.Combine(path, name);

    /// <summary>Returns the content of a secret file, which only the current user can read. Creates the file if it is missing or unusable.</summary>
    public byte[] SecretFile(string name, Func<byte[], bool> isUsable, Func<byte[]> create)
    {
        string? file = FileNamed(name);
        if (file is not null && File.Exists(file))
        {
            byte[] bytes = File.ReadAllBytes(file);
            if (isUsable(bytes))
                return bytes;
            File.Move(file, $"{file}.damaged", overwrite: true);
        }
        byte[] created = create();
        if (file is not null)
            AtomicFile.Write(file, created, secret: true);
        return created;
    }

    public void Dispose() => lockFile?.Dispose();
}

/// <summary>Writes a file completely or not at all.</summary>
internal static class AtomicFile
{
    private const int MaxAttempts = 30;
    private static readonly TimeSpan attemptDelay = TimeSpan.FromSeconds(0.1);

    /// <summary>Paths of files that stayed blocked during all attempts. The next writes don't wait. Otherwise the game would freeze again and again.</summary>
    private static readonly ConcurrentDictionary<string, bool> blocked = new();

    public static void Write(string path, ReadOnlySpan<byte> content, bool secret = false)
    {
        string temporaryFile = path + ".new";
        File.Delete(temporaryFile);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (secret && !OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(temporaryFile, options))
        {
            file.Write(content);
            file.Flush(flushToDisk: true);
        }
        Replace(path, temporaryFile);
    }

    /// <summary>Replaces a file with one that has just been written. On Windows, this has to wait while a virus scanner or backup reads one of them.</summary>
    public static void Replace(string path, string newFile)
    {
        for (int attempt = blocked.ContainsKey(path) ? MaxAttempts : 1; ; attempt++)
            try
            {
                File.Move(newFile, path, overwrite: true);
                blocked.TryRemove(path, out _);
                return;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                if (attempt == MaxAttempts)
                {
                    blocked[path] = true;
                    throw;
                }
                Thread.Sleep(attemptDelay);
            }
    }
}
