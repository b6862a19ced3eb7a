using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Music that was made once, kept on disk so that it is there at once the next time.</summary>
public static class MusicCache
{
    /// <summary>Where it lies; null keeps nothing.</summary>
    public static string? Folder { get; set; }

    /// <param name="recipe">With another recipe, other instruments or another engine it is made anew.</param>
    /// <param name="count">Samples that it has.</param>
    internal static short[] Get(string name, string recipe, int count, Func<short[]> make)
    {
        if (Folder is not { } folder)
            return make();
        string file = Path.Combine(folder, $"{name}.{Print(recipe)}.pcm");
        try
        {
            if (File.Exists(file))
            {
                using var stream = File.OpenRead(file);
                if (stream.Length == count * sizeof(short))
                {
                    short[] kept = new short[count];
                    stream.ReadExactly(MemoryMarshal.AsBytes(kept.AsSpan()));
                    return kept;
                }
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Kept music cannot be read: {e.Message}");
        }
        short[] made = make();
        try
        {
            Directory.CreateDirectory(folder);
            string unfinished = $"{file}.{Guid.NewGuid():N}";
            using (var stream = File.Create(unfinished))
                stream.Write(MemoryMarshal.AsBytes(made.AsSpan()));
            foreach (string older in Directory.GetFiles(folder, $"{name}.*.pcm"))
                File.Delete(older);
            File.Move(unfinished, file, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Music cannot be kept: {e.Message}");
        }
        return made;
    }

    private static string Print(string recipe)
    {
        var all = new StringBuilder(recipe).Append(typeof(MusicCache).Module.ModuleVersionId);
        foreach (string instrument in ContentFiles.List("instruments", ".json"))
            all.Append(ContentFiles.ReadText(instrument));
        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(all.ToString())))[..16];
    }
}
