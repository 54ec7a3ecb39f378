using System.Runtime.InteropServices;

namespace Tidewick.App;

/// <summary>Has the system hand out memory in pieces of 2 MB: each first touch of a piece costs a visit to it.</summary>
internal static partial class LargePages
{
    private const int Size = 2 << 20, UseLargePages = 14;

    /// <summary>For the objects that are made next. A system that knows no such pages goes on as before.</summary>
    public static unsafe void AskFor(long bytes)
    {
        fixed (byte* next = new byte[1])
            _ = Advise(((nint)next + Size) & ~(nint)(Size - 1), (nint)bytes, UseLargePages);
    }

    [LibraryImport("libc", EntryPoint = "madvise")]
    private static partial int Advise(nint start, nint length, int use);
}
