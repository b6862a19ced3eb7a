namespace Server.Tests;

public sealed class DiskReserveTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("reserve").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Reserved_disk_space_is_released_when_disk_is_full()
    {
        long free = 1 << 30;
        var log = new List<string>();
        string file = Path.Combine(folder, "room");
        var reserve = new DiskReserve(file, new ServerLog(log.Add), () => free);
        reserve.Create();
        reserve.GiveUpIfNeeded();
        Assert.True(new FileInfo(file).Length > 1 << 20);

        free = 4096;
        reserve.GiveUpIfNeeded();
        Assert.False(File.Exists(file));
        Assert.Single(log);

        new DiskReserve(file, new ServerLog(log.Add), () => free).Create();
        Assert.False(File.Exists(file));
    }
}
