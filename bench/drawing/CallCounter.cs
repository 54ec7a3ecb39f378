using System.Runtime.InteropServices;

namespace Tidewick.Bench;

/// <summary>Counts calls of the graphics card: each goes through a few bytes of code that add one and jump on.</summary>
internal static unsafe partial class CallCounter
{
    private const int BytesACall = 32, MostCalls = 4096;

    private static readonly long* Count = (long*)NativeMemory.AllocZeroed(sizeof(long));
    private static byte* next;

    public static bool IsPossible => OperatingSystem.IsLinux() && RuntimeInformation.ProcessArchitecture == Architecture.X64;

    public static long Calls => *Count;

    /// <summary>Counts from the next device on that is opened.</summary>
    public static void Begin()
    {
        const int readWriteRun = 7, privateAnonymous = 0x22;
        next = (byte*)MapMemory(0, BytesACall * MostCalls, readWriteRun, privateAnonymous, -1, 0);
        var find = GraphicsDevice.FindCall;
        GraphicsDevice.FindCall = name => find(name) is var call && call != 0 ? Wrap(call) : 0;
    }

    private static nint Wrap(nint call)
    {
        byte* code = next;
        next += BytesACall;
        // mov rax, Count; inc qword [rax]; mov rax, call; jmp rax. No call passes anything in rax but the number of vector registers, which none here needs.
        (code[0], code[1], *(nint*)(code + 2)) = (0x48, 0xB8, (nint)Count);
        (code[10], code[11], code[12]) = (0x48, 0xFF, 0x00);
        (code[13], code[14], *(nint*)(code + 15)) = (0x48, 0xB8, call);
        (code[23], code[24]) = (0xFF, 0xE0);
        return (nint)code;
    }

    [LibraryImport("libc", EntryPoint = "mmap")]
    private static partial nint MapMemory(nint address, nint length, int protection, int flags, int file, nint offset);
}
