using System.Globalization;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>The computer that the game runs on, as far as it can be found out.</summary>
public static partial class Machine
{
    private static string? processor;
    private static GraphicsCard? card;

    /// <summary>The processor's name.</summary>
    public static string Processor => processor ??= FindProcessor();
    public static int MemoryMegabytes { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / 1000000);

    /// <summary>The first graphics card; all zero where it can't be told.</summary>
    public static GraphicsCard Graphics
    {
        get => card ??= FindGraphics();
        internal set => card = value;
    }

    /// <summary>Hands what libraries have freed back to the system, where those would keep it for later. Takes some milliseconds, on any thread.</summary>
    public static unsafe void ReclaimMemory()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libc.so.6", out nint library)) return;

        if (NativeLibrary.TryGetExport(library, "malloc_trim", out nint trim)) _ = ((delegate* unmanaged<nint, int>)trim)(0);
    }

    /// <summary>Asks the system for a little of all that other threads will soon want of it: memory, and a file's text.</summary>
    /// <remarks>While a library is being opened, and a graphics driver takes long for that, functions that were never called before can't be found.</remarks>
    public static unsafe void GetGoing()
    {
        NativeMemory.Free(NativeMemory.Alloc(1));
        NativeMemory.AlignedFree(NativeMemory.AlignedAlloc(1, 64));
        _ = Folders.Cache;
        var some = new FileInfo(typeof(Machine).Assembly.Location);
        if (!some.Exists || some.Length == 0) return;

        using var file = File.OpenHandle(some.FullName);
        _ = RandomAccess.Read(file, stackalloc byte[1], 0);
    }

    private static string FindProcessor()
    {
        const string info = "/proc/cpuinfo", name = "model name";
        if (OperatingSystem.IsLinux()
            && File.Exists(info)
            && File.ReadLines(info).FirstOrDefault(l => l.StartsWith(name, StringComparison.Ordinal)) is { } line)
        {
            return line[(line.IndexOf(':') + 1)..].Trim();
        }

        return Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER") ?? RuntimeInformation.ProcessArchitecture.ToString();
    }

    private static GraphicsCard FindGraphics()
    {
        try
        {
            return OperatingSystem.IsWindows() ? AskWindows() : OperatingSystem.IsLinux() ? AskLinux() : default;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or FormatException)
        {
            Log.Info($"The graphics card doesn't say what it is: {fault.Message}");
            return default;
        }
    }

    private static GraphicsCard AskLinux()
    {
        const string cards = "/sys/class/drm";
        if (!Directory.Exists(cards)) return default;

        foreach (string folder in Directory.GetDirectories(cards, "card*").Order(StringComparer.Ordinal))
        {
            string device = Path.Combine(folder, "device");
            if (File.Exists(Path.Combine(device, "vendor"))) return new GraphicsCard(Read("vendor"), Read("device"));

            int Read(string what) => int.Parse(File.ReadAllText(Path.Combine(device, what)).Trim()[2..], NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        }
        return default;
    }

    private static unsafe GraphicsCard AskWindows()
    {
        const int isPrimary = 4;
        var display = new Display { Size = sizeof(Display) };
        for (uint i = 0; EnumDisplayDevices(null, i, ref display, 0); i++)
        {
            // PCI\VEN_10DE&DEV_1C82&SUBSYS...
            string id = new(display.Id);
            if ((display.State & isPrimary) != 0
                && id.Length >= 21
                && id.StartsWith(@"PCI\VEN_", StringComparison.Ordinal))
            {
                return new GraphicsCard(Number(id, 8), Number(id, 17));
            }
        }
        return default;

        static int Number(string id, int at) => int.Parse(id.AsSpan(at, 4), NumberStyles.HexNumber, CultureInfo.InvariantCulture);
    }

    [LibraryImport("user32", EntryPoint = "EnumDisplayDevicesW", StringMarshalling = StringMarshalling.Utf16)]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool EnumDisplayDevices(string? device, uint number, ref Display display, uint flags);

    private unsafe struct Display
    {
        public int Size;
        public fixed char Device[32];
        public fixed char Name[128];
        public int State;
        public fixed char Id[128];
        public fixed char Key[128];
    }
}

/// <summary>Who made a graphics card, and which of theirs it is, by the numbers that cards carry.</summary>
public readonly record struct GraphicsCard(int Vendor, int Device);
