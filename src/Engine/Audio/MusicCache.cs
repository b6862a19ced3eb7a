using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Music that was made once, kept on disk so that it is there at once the next time. It is played from there.</summary>
public static class MusicCache
{
    /// <summary>Where it lies; null keeps nothing.</summary>
    public static string? Folder { get; set; }

    /// <param name="recipe">With another recipe, other instruments or another engine it is made anew.</param>
    /// <param name="count">Samples that it has.</param>
    /// <param name="make">Piece by piece.</param>
    internal static Recording Get(string name, string recipe, int count, Func<IEnumerable<short[]>> make)
    {
        if (Folder is not { } folder)
            return InMemory();
        string file = Path.Combine(folder, $"{name}.{Print(recipe)}.pcm");
        try
        {
            if (Open(file, count) is { } kept)
                return kept;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Kept music cannot be read: {e.Message}");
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
            Log.Warning($"Music cannot be kept: {e.Message}");
            return InMemory();
        }

        Recording InMemory() => new([.. make().SelectMany(piece => piece)]);
    }

    /// <summary>Null where there is none, or a damaged one.</summary>
    private static Recording? Open(string file, int count)
    {
        if (!File.Exists(file))
            return null;
        // Another game may make it anew meanwhile.
        var handle = File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete);
        if (RandomAccess.GetLength(handle) == count * (long)sizeof(short))
            return new(handle, count);
        handle.Dispose();
        return null;
    }

    private static string Print(string recipe)
    {
        var all = new StringBuilder(recipe).Append(typeof(MusicCache).Module.ModuleVersionId);
        foreach (string instrument in ContentFiles.List("instruments", ".json"))
            all.Append(ContentFiles.ReadText(instrument));
        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(all.ToString())))[..16];
    }
}
