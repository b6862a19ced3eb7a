using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>What there is to hear of a clip: samples in memory, or music on disk.</summary>
internal sealed class Recording(short[] samples)
{
    private readonly SafeFileHandle? file;

    /// <param name="count">Samples, left and right by turns.</param>
    public Recording(SafeFileHandle file, int count)
        : this([]) => (this.file, Count) = (file, count);

    public int Count { get; } = samples.Length;

    /// <summary>Empty for what lies on disk.</summary>
    public short[] Samples => samples;

    /// <summary>For one who plays it from the disk; none when all of it lies in memory.</summary>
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
                throw new EndOfStreamException("kept music has become shorter");
    }
}

/// <summary>Plays music from the disk: only the seconds around what sounds now lie in memory.</summary>
internal sealed class MusicReader
{
    /// <summary>Frames that are read at once: pairs of samples.</summary>
    private const int Block = AudioClip.Rate;

    private readonly Recording recording;
    private readonly int frames;

    /// <summary>The second that sounds now, and the one that is read meanwhile. They take turns, since music plays for hours.</summary>
    private (int Number, short[] Samples) here;
    private Task<(int Number, short[] Samples)> next;
    private short[] window = [];

    /// <summary>Waits for the beginning: not for the sound device's thread.</summary>
    public MusicReader(Recording recording)
    {
        (this.recording, frames) = (recording, recording.Count / 2);
        here = Read(0, new short[Block * 2]);
        next = Fetch(1, new short[Block * 2]);
    }

    /// <summary>Frames from one on; at the end it goes round. Nothing while the disk is too slow.</summary>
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
            Log.Warning($"Kept music cannot be read: {e.Message}");
            target.Clear();
        }
        return (block, into);
    }
}
