namespace Server;

/// <summary>Names the assembly's own files.</summary>
public static class ServerFiles
{
    public const string Database = "world.db";
}
