using System.Reflection;

namespace Desktop.Tests;

/// <summary>Tests the separate program that runs the server.</summary>
public class HostTests
{
    [Theory]
    [InlineData("", 2)]
    [InlineData("world", 1)]
    public void Unusable_folder_is_reported_instead_of_crashing(string name, int exitCode)
    {
        // A file can't contain a folder, not even for an administrator.
        string file = Path.GetTempFileName();
        string[] args = ["--listen", "127.0.0.1:0", "--data", name.Length > 0 ? Path.Combine(file, name) : ""];

        Assert.Equal(exitCode, Assembly.Load("Server.Host").EntryPoint!.Invoke(null, [args]));

        File.Delete(file);
    }
}
