using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Samples that are needed for a moment, beside the collected memory: that would keep room for the hundreds of megabytes which a piece of music takes
/// while it is made.
/// </summary>
internal sealed unsafe class SampleBuffer : IDisposable
{
    private float* first;

    /// <summary>Silence.</summary>
    public SampleBuffer(int count)
    {
        first = (float*)NativeMemory.AllocZeroed((nuint)count, sizeof(float));
        Length = count;
    }

    ~SampleBuffer() => Free();

    public int Length { get; private set; }

    public Span<float> Samples => new(first, Length);

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    private void Free()
    {
        NativeMemory.Free(first);
        first = null;
        Length = 0;
    }
}
