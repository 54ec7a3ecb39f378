using System.Buffers;
using System.Runtime.InteropServices;

namespace Tidewick.Engine.Mixing;

/// <summary>Samples of a long sound, outside the memory that the runtime tidies: songs come and go by megabytes, and would leave holes there that no other one fits.</summary>
internal sealed unsafe class NativeSamples : MemoryManager<float>
{
    private readonly float* first;
    private readonly int count;

    public NativeSamples(int count)
    {
        this.count = count;
        first = (float*)NativeMemory.Alloc((nuint)count, sizeof(float));
        GC.AddMemoryPressure(Math.Max(1, Bytes));
    }

    /// <summary>Whoever plays them holds them. So nobody else need say when that ends.</summary>
#pragma warning disable CA2015 // A span doesn't hold them: who reads one keeps its clip alive until the end.
    ~NativeSamples() => Dispose(false);
#pragma warning restore CA2015

    private long Bytes => (long)count * sizeof(float);

    public override Span<float> GetSpan() => new(first, count);
    public override MemoryHandle Pin(int elementIndex = 0) => new(first + elementIndex, pinnable: this);
    public override void Unpin() { }

    protected override void Dispose(bool disposing)
    {
        NativeMemory.Free(first);
        GC.RemoveMemoryPressure(Math.Max(1, Bytes));
    }
}
