namespace Server.Tests;

public sealed class ReserveTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("reserve").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Room_is_kept_while_there_is_plenty_and_given_up_when_the_disk_is_full()
    {
        long free = 1 << 30;
        var told = new List<string>();
        string file = Path.Combine(folder, "room");
        var reserve = new Reserve(file, new ServerLog(told.Add), () => free);
        reserve.Keep();
        reserve.GiveUpIfNeeded();
        Assert.True(new FileInfo(file).Length > 1 << 20);

        free = 4096;
        reserve.GiveUpIfNeeded();
        Assert.False(File.Exists(file));
        Assert.Single(told);

        new Reserve(file, new ServerLog(told.Add), () => free).Keep();
        Assert.False(File.Exists(file));
    }
}
