using System.Runtime.InteropServices;

namespace Tidewick.App;

/// <summary>Has the system hand out memory in pieces of 2 MB: each first touch of a piece costs a visit to it.</summary>
internal static partial class LargePages
{
    private const int Size = 2 << 20, Before = 16 << 20, LargeObject = 1 << 20, FirstLargePlace = 31 << 20, UseLargePages = 14;

    /// <summary>For the objects that are made next. A system that knows no such pages goes on as before.</summary>
    public static void AskFor(long bytes)
    {
        AskAround(new byte[1], bytes);
        // Large objects, such as the corners of a mesh, begin in a place that grows by less than such a page at a time.
        // With that one taken, though never touched, they lie in what was made ready for all of them.
        _ = GC.AllocateUninitializedArray<byte>(FirstLargePlace);
        AskAround(GC.AllocateUninitializedArray<byte>(LargeObject), bytes);
    }

    private static unsafe void AskAround(byte[] thing, long bytes)
    {
        fixed (byte* place = thing) _ = Advise(((nint)place & ~(nint)(Size - 1)) - Before, (nint)bytes + Before, UseLargePages);
    }

    [LibraryImport("libc", EntryPoint = "madvise")]
    private static partial int Advise(nint start, nint length, int use);
}
