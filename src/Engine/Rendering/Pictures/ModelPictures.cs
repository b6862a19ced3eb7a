using System.Collections.Concurrent;
using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>
/// Provides images of models for the user interface. <c>model:KEY</c> can be used wherever an icon can. Each image is painted in the background when it is
/// first needed, and stored on disk until a model changes.
/// </summary>
public static class ModelPictures
{
    public const string Prefix = "model:";

    /// <summary>Width and height of the images in pixels.</summary>
    public const int Size = ModelPainter.Pixels;

    /// <summary>Paints the images on only a third of the processor's cores. The others remain free for the game and for loading.</summary>
    private static readonly TaskFactory painters =
        new(new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount / 3)).ConcurrentScheduler);

    /// <summary>Images in memory. They can be removed at any time to free memory, and are then read from disk again when needed.</summary>
    private static readonly ConcurrentDictionary<string, WeakReference<byte[]>> cache = [];

    /// <summary>
    /// Images that haven't been used yet. Without this reference, an image could be removed from memory before its first use, and would be loaded again and
    /// again.
    /// </summary>
    private static readonly ConcurrentDictionary<string, byte[]> unused = [];

    private static readonly ConcurrentDictionary<string, bool> running = [];
    private static Dictionary<string, PicturePose>? poses;
    private static readonly Lazy<byte[]> hash = new(ComputeHash);

    /// <summary>
    /// Returns the image with four bytes per pixel, top row first, or null until it has been painted. If the key has no model, the image is empty.
    /// </summary>
    public static byte[]? Get(string key)
    {
        if (unused.TryRemove(key, out var pixels) || cache.TryGetValue(key, out var reference) && reference.TryGetTarget(out pixels))
            return pixels;
        // Data assets may only be read on the game's thread.
        var pose = FindPoses();
        // Add the key before the task starts. If the task ended first, the key would never be removed, and the image could never be painted again.
        if (running.TryAdd(key, true))
            painters.StartNew(() => Make(key, pose));
        return null;
    }

    /// <summary>Returns whether an image can be painted for a key: from a model, or from a pose that combines several.</summary>
    public static bool Exists(string key) => Models.Exists(key) || FindPoses().ContainsKey(key);

    private static Dictionary<string, PicturePose> FindPoses() => poses ??= Data.All<PicturePose>().ToDictionary(p => p.Key);

    private static byte[] Paint(string key, Dictionary<string, PicturePose> poses)
    {
        var pose = poses.GetValueOrDefault(key);
        if (pose is null && Models.Get(key) is { Pose.Length: > 0 } model && !poses.TryGetValue(model.Pose, out pose))
            Log.Error($"{key}.xml: There is no pose `{model.Pose}` in content/data/poses.{Nearest.Hint(model.Pose, poses.Keys)}");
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
            cache[key] = new(unused[key] = pixels);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            cache[key] = new(unused[key] = new byte[Size * Size * 4]);
        }
        finally
        {
            running.TryRemove(key, out _);
        }
    }

    private static byte[] Pack(byte[] pixels)
    {
        using var packed = new MemoryStream();
        packed.Write(hash.Value);
        using (var packer = new DeflateStream(packed, CompressionLevel.Fastest))
            packer.Write(pixels);
        return packed.ToArray();
    }

    private static byte[]? Unpack(byte[]? file)
    {
        if (file is null || !file.AsSpan().StartsWith(hash.Value))
            return null;
        try
        {
            var pixels = new byte[Size * Size * 4];
            using var unpacker = new DeflateStream(new MemoryStream(file, hash.Value.Length, file.Length - hash.Value.Length), CompressionMode.Decompress);
            unpacker.ReadExactly(pixels);
            return pixels;
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException)
        {
            return null;
        }
    }

    /// <summary>Returns a hash that changes with every model, every pose and the code that paints them.</summary>
    private static byte[] ComputeHash()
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
