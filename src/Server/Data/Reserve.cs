namespace Server;

/// <summary>Room on the disk that the world keeps for itself: when the disk is full, the player still plays and saves.</summary>
/// <param name="freeSpace">Bytes left on the disk, for tests.</param>
internal sealed class Reserve(string file, ServerLog log, Func<long>? freeSpace = null)
{
    private const int Size = 8 << 20;

    /// <summary>With less than this the room is given up.</summary>
    private const int Least = 1 << 20;

    private bool isKept;

    public void Keep()
    {
        try
        {
            isKept = File.Exists(file);
            if (isKept || Free() < 3L * Size)
                return;
            File.WriteAllBytes(file, new byte[Size]);
            isKept = true;
        }
        catch (IOException e)
        {
            log.Write($"No room could be kept: {e.Message}");
        }
    }

    /// <summary>Before every change.</summary>
    public void GiveUpIfNeeded()
    {
        if (!isKept || Free() >= Least)
            return;
        File.Delete(file);
        isKept = false;
        log.Write("The disk is full. The game goes on with the room that it has kept; please free some space soon.");
    }

    /// <summary>Nothing more can be written beside a file.</summary>
    public static bool IsDiskFull(string file) => FreeBeside(file) < Least;

    private long Free() => freeSpace?.Invoke() ?? FreeBeside(file);

    private static long FreeBeside(string file) =>
        new DriveInfo(OperatingSystem.IsWindows() ? Path.GetPathRoot(file)! : Path.GetDirectoryName(file)!).AvailableFreeSpace;
}
