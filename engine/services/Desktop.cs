using System.ComponentModel;
using System.Diagnostics;

namespace Tidewick.Engine;

/// <summary>The system around the game: hands pages, files and pictures to its other programs.</summary>
public static class Desktop
{
    /// <summary>Starts a program; null where nobody is there to see it.</summary>
    public static Action<ProcessStartInfo>? Starter { get; set; } = static start => Process.Start(start)?.Dispose();

    /// <summary>Shows a page of the web in the player's browser. Nothing but a page: other addresses could start anything.</summary>
    public static bool OpenPage(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var page)
        && (page.Scheme == Uri.UriSchemeHttps || page.Scheme == Uri.UriSchemeHttp)
        && Start(new(page.AbsoluteUri) { UseShellExecute = true });

    /// <summary>Shows where a file lies.</summary>
    public static bool ShowFile(string file) => Start(OperatingSystem.IsWindows()
        ? new ProcessStartInfo("explorer.exe", ["/select,", file])
        : new ProcessStartInfo(Path.GetDirectoryName(file)!) { UseShellExecute = true });

    /// <summary>Has the system ask how to print a picture. Where it can't, it shows the picture, and prints from there.</summary>
    public static bool Print(string file) => Start(new(file) { UseShellExecute = true, Verb = OperatingSystem.IsWindows() ? "Print" : "" });

    private static bool Start(ProcessStartInfo start)
    {
        try
        {
            Starter?.Invoke(start);
            return Starter is not null;
        }
        catch (Exception fault) when (fault is Win32Exception or FileNotFoundException or PlatformNotSupportedException)
        {
            Log.Warning($"The system can't open this: {fault.Message}");
            return false;
        }
    }
}
