using System.Collections.Concurrent;
using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>
/// Pictures of things for the interface, <c>model:KEY</c> wherever an icon can stand. Each is painted from its model on another core when it
/// is wanted first, and kept on disk until a model changes.
/// </summary>
public static class ModelPictures
{
    public const string Prefix = "model:";

    /// <summary>Pixels of a side.</summary>
    public const int Size = ModelPainter.Pixels;

    /// <summary>They leave room for the game and for what it loads.</summary>
    private static readonly TaskFactory painters =
        new(new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount / 3)).ConcurrentScheduler);

    /// <summary>The pixels go when memory is wanted; then they come back from disk.</summary>
    private static readonly ConcurrentDictionary<string, WeakReference<byte[]>> known = [];

    /// <summary>Held until somebody takes them: between two slow frames they would be gone again, and painted for ever.</summary>
    private static readonly ConcurrentDictionary<string, byte[]> fresh = [];

    private static readonly ConcurrentDictionary<string, bool> running = [];
    private static Dictionary<string, PicturePose>? poses;
    private static readonly Lazy<byte[]> state = new(FindState);

    /// <summary>Rows from the top, four bytes a pixel; null until it is painted. A thing without a model has an empty one.</summary>
    public static byte[]? Get(string key)
    {
        if (fresh.TryRemove(key, out var pixels) || known.TryGetValue(key, out var kept) && kept.TryGetTarget(out pixels))
            return pixels;
        // Records are read on the game's thread only.
        var pose = FindPoses();
        // Noted before it begins: it may be done before this thread goes on, and what stayed noted would never be painted again.
        if (running.TryAdd(key, true))
            painters.StartNew(() => Make(key, pose));
        return null;
    }

    /// <summary>Whether something can be painted for the key: a model, or a pose that puts several together.</summary>
    public static bool Exists(string key) => Models.Exists(key) || FindPoses().ContainsKey(key);

    private static Dictionary<string, PicturePose> FindPoses() => poses ??= Data.All<PicturePose>().ToDictionary(p => p.Key);

    private static byte[] Paint(string key, Dictionary<string, PicturePose> poses)
    {
        var pose = poses.GetValueOrDefault(key);
        if (pose is null && Models.Get(key) is { Pose.Length: > 0 } model && !poses.TryGetValue(model.Pose, out pose))
            Log.Error($"{key}.xml: there is no pose `{model.Pose}` in content/data/poses.{Nearest.Hint(model.Pose, poses.Keys)}");
        return ModelPainter.Picture((pose ?? new()).Place(key)) ?? new byte[Size * Size * 4];
    }

    private static void Make(string key, Dictionary<string, PicturePose> poses)
    {
        try
        {
            string file = $"pictures/{key}";
            var pixels = Unpack(DataFiles.Read(file));
            if (pixels is null)
                DataFiles.Write(file, Pack(pixels = Paint(key, poses)));
            known[key] = new(fresh[key] = pixels);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            known[key] = new(fresh[key] = new byte[Size * Size * 4]);
        }
        finally
        {
            running.TryRemove(key, out _);
        }
    }

    private static byte[] Pack(byte[] pixels)
    {
        using var packed = new MemoryStream();
        packed.Write(state.Value);
        using (var packer = new DeflateStream(packed, CompressionLevel.Fastest))
            packer.Write(pixels);
        return packed.ToArray();
    }

    private static byte[]? Unpack(byte[]? file)
    {
        if (file is null || !file.AsSpan().StartsWith(state.Value))
            return null;
        try
        {
            var pixels = new byte[Size * Size * 4];
            using var unpacker = new DeflateStream(new MemoryStream(file, state.Value.Length, file.Length - state.Value.Length), CompressionMode.Decompress);
            unpacker.ReadExactly(pixels);
            return pixels;
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException)
        {
            return null;
        }
    }

    /// <summary>Changes with every model, pose and painter.</summary>
    private static byte[] FindState()
    {
        var text = new StringBuilder(typeof(ModelPictures).Module.ModuleVersionId.ToString());
        foreach (string file in ContentFiles.List("models", ".xml").Concat(ContentFiles.List("data/poses", ".json")))
        {
            var info = new FileInfo(ContentFiles.PathOf(file));
            text.Append(file).Append(info.Length).Append(info.LastWriteTimeUtc.Ticks);
        }
        return System.Security.Cryptography.SHA256.HashData(MemoryMarshal.AsBytes(text.ToString().AsSpan()));
    }
}
