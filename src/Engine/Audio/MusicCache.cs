using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Stores synthesized music on disk, so that it is available immediately the next time. The music is played from there.</summary>
public static class MusicCache
{
    /// <summary>Folder for the music, or null to keep it in memory.</summary>
    public static string? Folder { get; set; }

    /// <summary>Returns a piece of music. Synthesizes it if it isn't stored yet.</summary>
    /// <param name="recipe">Text that describes the music. The music is synthesized again if this text, an instrument or the engine has changed.</param>
    /// <param name="count">Total number of samples in both channels.</param>
    /// <param name="make">Synthesizes the samples in several pieces.</param>
    internal static Recording Get(string name, string recipe, int count, Func<IEnumerable<short[]>> make)
    {
        if (Folder is not { } folder)
            return InMemory();
        string file = Path.Combine(folder, $"{name}.{HashOf(recipe)}.pcm");
        try
        {
            if (Open(file, count) is { } recording)
                return recording;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Cached music can't be read: {e.Message}");
        }
        try
        {
            Directory.CreateDirectory(folder);
            string unfinished = $"{file}.{Guid.NewGuid():N}";
            using (var stream = File.Create(unfinished))
                foreach (short[] piece in make())
                    stream.Write(MemoryMarshal.AsBytes(piece.AsSpan()));
            foreach (string older in Directory.GetFiles(folder, $"{name}.*.pcm"))
                File.Delete(older);
            File.Move(unfinished, file, overwrite: true);
            return Open(file, count) ?? InMemory();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Music can't be cached: {e.Message}");
            return InMemory();
        }

        Recording InMemory() => new([.. make().SelectMany(piece => piece)]);
    }

    /// <summary>Returns the stored music, or null if there is none or its file is damaged.</summary>
    private static Recording? Open(string file, int count)
    {
        if (!File.Exists(file))
            return null;
        // Another instance of the game may replace the file in the meantime.
        var handle = File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete);
        if (RandomAccess.GetLength(handle) == count * (long)sizeof(short))
            return new(handle, count);
        handle.Dispose();
        return null;
    }

    private static string HashOf(string recipe)
    {
        var all = new StringBuilder(recipe).Append(typeof(MusicCache).Module.ModuleVersionId);
        foreach (string instrument in ContentFiles.List("instruments", ".json"))
            all.Append(ContentFiles.ReadText(instrument));
        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(all.ToString())))[..16];
    }
}
