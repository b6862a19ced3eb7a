namespace Server;

/// <summary>A file that reserves disk space. When the disk is full it is deleted, so that the player can still play and save.</summary>
/// <param name="freeSpace">Returns the number of free bytes, for tests. Null to ask the disk.</param>
internal sealed class DiskReserve(string file, ServerLog log, Func<long>? freeSpace = null)
{
    private const int Size = 8 << 20;

    /// <summary>Number of free bytes below which the disk counts as full.</summary>
    private const int MinFreeBytes = 1 << 20;

    private bool isReserved;

    /// <summary>Reserves the space if it isn't reserved yet, unless the disk is nearly full.</summary>
    public void Create()
    {
        try
        {
            isReserved = File.Exists(file);
            if (isReserved || Free() < 3L * Size)
                return;
            File.WriteAllBytes(file, new byte[Size]);
            isReserved = true;
        }
        catch (IOException e)
        {
            log.Write($"No disk space could be reserved: {e.Message}");
        }
    }

    /// <summary>Deletes the reserve if the disk is full. Call this before every change.</summary>
    public void GiveUpIfNeeded()
    {
        if (!isReserved || Free() >= MinFreeBytes)
            return;
        File.Delete(file);
        isReserved = false;
        log.Write("The disk is full. The game continues with its reserved space; please free some space soon.");
    }

    /// <summary>Returns whether the disk that contains a file is full.</summary>
    public static bool IsDiskFull(string file) => FreeBeside(file) < MinFreeBytes;

    private long Free() => freeSpace?.Invoke() ?? FreeBeside(file);

    private static long FreeBeside(string file) =>
        new DriveInfo(OperatingSystem.IsWindows() ? Path.GetPathRoot(file)! : Path.GetDirectoryName(file)!).AvailableFreeSpace;
}
