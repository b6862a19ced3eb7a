using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// A temporary buffer for samples outside the managed heap. Synthesizing music takes hundreds of megabytes, which the garbage collector would otherwise keep
/// reserved.
/// </summary>
internal sealed unsafe class SampleBuffer : IDisposable
{
    private float* first;

    /// <summary>Creates a silent buffer.</summary>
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
