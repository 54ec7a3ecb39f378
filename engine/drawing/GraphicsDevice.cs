namespace Tidewick.Engine;

/// <summary>The window and its connection to the graphics card.</summary>
public sealed class GraphicsDevice : IDisposable
{
    /// <summary>The window as SDL knows it, for events, title and full screen.</summary>
    public nint Window { get; private set; }

    /// <summary>The size of the picture in pixels. Set by <see cref="Resize"/>.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>What draws, as it names itself.</summary>
    public string RendererName { get; private set; } = "";

    /// <summary>No graphics card: the processor draws, and everything must be lean.</summary>
    public bool IsSoftware { get; private set; }

    /// <summary>Opens a window, or with <paramref name="isHidden"/> only what is needed to draw pictures.</summary>
    /// <exception cref="NoGraphicsException">Nothing here can draw; the message tells a player what to do.</exception>
    public static GraphicsDevice Open(int width, int height, string title, bool isHidden = false) => throw new NoGraphicsException("Not ready yet");

    /// <summary>Call it when the window's size in pixels has changed.</summary>
    public void Resize(int width, int height) => (Width, Height) = (width, height);

    /// <summary>Shows the finished picture.</summary>
    public void Present() { }

    /// <summary>The picture drawn last, before or after <see cref="Present"/>.</summary>
    public Texture ReadPicture() => new(Width, Height);

    public void SavePng(string path) => File.WriteAllBytes(path, ReadPicture().ToPng());

    public void Dispose() { }
}

/// <summary>There is no usable graphics here.</summary>
public sealed class NoGraphicsException(string message) : Exception(message);
