namespace Server;

/// <summary>The server cannot start; the message is for the person at the machine.</summary>
public class ServerStartException(string message) : Exception(message);

/// <summary>Another game, or another server, uses the folder.</summary>
public sealed class FolderInUseException(string message) : ServerStartException(message);

/// <summary>The folder with everything a server keeps, locked while it runs. Without a path everything stays in memory.</summary>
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
                + "Give this one a folder of its own with --data, or join the other's server with --server.");
        }
    }

    /// <summary>The system's own number for a file that somebody else has locked.</summary>
    private static bool IsHeldByAnother(IOException e) =>
        e.HResult == (OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : OperatingSystem.IsMacOS() ? 35 : 11);

    /// <summary>Null when nothing is kept on disk.</summary>
    public string? FileNamed(string name) => path is null ? null : Path.Combine(path, name);

    /// <summary>Reads a file that holds a secret, or makes it; only the own user can read it.</summary>
    public byte[] SecretFile(string name, Func<byte[], bool> isUsable, Func<byte[]> make)
    {
        string? file = FileNamed(name);
        if (file is not null && File.Exists(file))
        {
            byte[] kept = File.ReadAllBytes(file);
            if (isUsable(kept))
                return kept;
            File.Move(file, $"{file}.damaged", overwrite: true);
        }
        byte[] made = make();
        if (file is not null)
            AtomicFile.Write(file, made, secret: true);
        return made;
    }

    public void Dispose() => lockFile?.Dispose();
}

/// <summary>Writes a file wholly or not at all.</summary>
internal static class AtomicFile
{
    public static void Write(string path, ReadOnlySpan<byte> content, bool secret = false)
    {
        string beside = path + ".new";
        File.Delete(beside);
        var how = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (secret && !OperatingSystem.IsWindows())
            how.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(beside, how))
        {
            file.Write(content);
            file.Flush(flushToDisk: true);
        }
        File.Move(beside, path, overwrite: true);
    }
}
