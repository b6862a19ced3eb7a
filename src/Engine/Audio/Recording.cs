using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>The samples of a clip, in memory or, for music, on disk.</summary>
internal sealed class Recording(short[] samples)
{
    private readonly SafeFileHandle? file;

    /// <param name="count">Total number of samples in both channels.</param>
    public Recording(SafeFileHandle file, int count)
        : this([]) => (this.file, Count) = (file, count);

    public int Count { get; } = samples.Length;

    /// <summary>The samples in memory. Empty if they are on disk.</summary>
    public short[] Samples => samples;

    /// <summary>Returns a reader to play the music from disk, or null if the samples are in memory.</summary>
    public MusicReader? Open() => file is null ? null : new(this);

    public short[] ReadAll() => file is null ? samples : Read(0, Count);

    public short[] Read(int first, int number)
    {
        short[] read = new short[Math.Min(number, Count - first)];
        Read(first, read);
        return read;
    }

    public void Read(int first, Span<short> target)
    {
        var bytes = MemoryMarshal.AsBytes(target);
        for (int at = 0, more; at < bytes.Length; at += more)
            if ((more = RandomAccess.Read(file!, bytes[at..], first * (long)sizeof(short) + at)) == 0)
                throw new EndOfStreamException("The file is shorter than before.");
    }
}

/// <summary>Reads music from disk while it is played. Only the current second and the next one are in memory.</summary>
internal sealed class MusicReader
{
    /// <summary>Number of frames that are read at once. A frame has a sample for each channel.</summary>
    private const int Block = AudioClip.Rate;

    private readonly Recording recording;
    private readonly int frames;

    /// <summary>
    /// The current second of the music, and the next one, which is read in the background. Their buffers are reused, because music plays for hours.
    /// </summary>
    private (int Number, short[] Samples) here;
    private Task<(int Number, short[] Samples)> next;
    private short[] window = [];

    /// <summary>Waits until the start of the music has been read, so don't call this on the sound device's thread.</summary>
    public MusicReader(Recording recording)
    {
        this.recording = recording;
        frames = recording.Count / 2;
        here = Read(0, new short[Block * 2]);
        next = Fetch(1, new short[Block * 2]);
    }

    /// <summary>
    /// Returns frames, starting at the given position. After the end of the music, continues at its start. Returns nothing if the disk is too slow.
    /// </summary>
    public ReadOnlySpan<short> Read(int first, int number)
    {
        if (window.Length < number * 2)
            window = new short[number * 2];
        for (int i = 0; i < number;)
        {
            int at = (first + i) % frames, block = at / Block;
            if (here.Number != block)
            {
                if (!next.IsCompleted)
                    return [];
                var spare = here.Samples;
                here = next.Result;
                next = Fetch(here.Number == block ? block + 1 : block, spare);
                continue;
            }
            int skipped = at - block * Block, many = Math.Min(number - i, FramesOf(block) - skipped);
            here.Samples.AsSpan(skipped * 2, many * 2).CopyTo(window.AsSpan(i * 2));
            i += many;
        }
        return window.AsSpan(0, number * 2);
    }

    private int FramesOf(int block) => Math.Min(Block, frames - block * Block);

    private Task<(int, short[])> Fetch(int block, short[] into) => Task.Run(() => Read(block * Block < frames ? block : 0, into));

    private (int, short[]) Read(int block, short[] into)
    {
        var target = into.AsSpan(0, FramesOf(block) * 2);
        try
        {
            recording.Read(block * Block * 2, target);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Cached music can't be read: {e.Message}");
            target.Clear();
        }
        return (block, into);
    }
}
