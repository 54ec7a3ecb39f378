using System.Runtime.InteropServices;

namespace Tidewick.App;

/// <summary>Where no graphics card draws, the drawing library does so in ordinary memory, some 100 MB of it, and each page that is touched
/// for the first time holds up the thread that draws. Another core touches them ahead, while the window opens.</summary>
internal static unsafe partial class DrawingMemory
{
    private const int Bytes = 128 << 20, Block = 1000000, Page = 4096;

    /// <summary>The C library's option for how much it keeps that nobody uses, and what that is by default.</summary>
    private const int Spare = -2, UsualSpare = 128 << 10;

    /// <summary>Call it on the thread that will draw: others may take theirs from elsewhere.</summary>
    public static void GetReady()
    {
        if (!IsNeeded) return;

        _ = Set(Spare, Bytes);
        var blocks = new nint[Bytes / Block];
        for (int i = 0; i < blocks.Length; i++) blocks[i] = (nint)NativeMemory.Alloc(Block);
        // A thread of its own: those that tasks share have enough to do just then.
        var thread = new Thread(() =>
        {
            foreach (nint block in blocks)
            {
                for (int at = 0; at < Block; at += Page) ((byte*)block)[at] = 0;
                NativeMemory.Free((void*)block);
            }
        });
        thread.IsBackground = true;
        thread.Start();
    }

    /// <summary>Call it when there is a picture.</summary>
    public static void Settle()
    {
        if (IsNeeded) _ = Set(Spare, UsualSpare);
    }

    private static bool IsNeeded => OperatingSystem.IsLinux() && Machine.Graphics == default && NativeLibrary.TryLoad("libc.so.6", out _);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int Set(int option, int value);
}
