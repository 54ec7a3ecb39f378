using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Tidewick.Engine;

/// <summary>There is no usable graphics here.</summary>
public sealed class NoGraphicsException(string message) : Exception(message);

/// <summary>The window and its connection to the graphics card.</summary>
/// <remarks>All calls belong on the thread that opened it.</remarks>
public sealed unsafe class GraphicsDevice : IDisposable
{
    private const int MostScratch = 1 << 22;

    /// <summary>Where the card's calls are found; whoever wants to know of each can put something before them.</summary>
    internal static Func<string, nint> FindCall { get; set; } = static name => SDL_GL_GetProcAddress(name);

    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly bool isHidden;
    private readonly ConcurrentQueue<OnCard> unused = new();
    private byte[] scratch = new byte[1 << 16];
    private Surface? screen;
    private int samples = 1;
    private float scale = 1;

    private GraphicsDevice(SDL_Window* window, SDL_GLContextState* context, bool isHidden)
    {
        this.window = window;
        this.context = context;
        this.isHidden = isHidden;
        Gl = GL.GetApi(static name => FindCall(name));
        State = new CardState(Gl);
        CanSkipObjects = Gl.GetInteger(GLEnum.MajorVersion) * 10 + Gl.GetInteger(GLEnum.MinorVersion) >= 42;
        Canvas = new Canvas(this);
        RendererName = Gl.GetStringS(StringName.Renderer);
        string[] software = ["llvmpipe", "softpipe", "swiftshader", "software", "basic render", "gdi generic"];
        IsSoftware = Array.Exists(software, s => RendererName.Contains(s, StringComparison.OrdinalIgnoreCase));
        int w, h;
        SDL_GetWindowSizeInPixels(window, &w, &h);
        (Width, Height) = (w, h);
    }

    /// <summary>The SDL window, for events, title and full screen.</summary>
    public nint Window => (nint)window;

    /// <summary>The picture's size in pixels.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>What draws, as it names itself.</summary>
    public string RendererName { get; }

    /// <summary>There is no graphics card: the processor draws, and everything must be lean.</summary>
    public bool IsSoftware { get; }

    /// <summary>Waits for the display when a picture is shown.</summary>
    public bool IsSynced
    {
        set => SDL_GL_SetSwapInterval(value ? 1 : 0);
    }

    internal GL Gl { get; }
    internal Canvas Canvas { get; }
    internal CardState State { get; }

    /// <summary>A draw can begin at any object of a buffer; elsewhere the buffer is described anew for each.</summary>
    internal bool CanSkipObjects { get; }

    /// <summary>What the card has drawn so far, shadows included.</summary>
    internal DrawnAmount Drawn { get; set; }

    /// <summary>Meshes are counted as drawn, but the card needn't draw anything: who measures doesn't look.</summary>
    internal bool OnlyCounts { get; set; }

    /// <summary>Stands in for textures that aren't there.</summary>
    internal Texture White { get; } = MakeWhite();

    /// <summary>More than 1 smooths the edges in the window's picture.</summary>
    internal int Samples
    {
        get => samples;
        set
        {
            if (samples == value) return;

            samples = value;
            ForgetScreen();
        }
    }

    /// <summary>How large the picture is drawn before it fills the window.</summary>
    internal float Scale
    {
        get => scale;
        set
        {
            if (scale == value) return;

            scale = value;
            ForgetScreen();
        }
    }

    /// <summary>No window is shown.</summary>
    public bool IsHidden => isHidden;

    /// <summary>Where cameras without a target draw, before it is shown in the window.</summary>
    internal Surface Screen => screen ??= new Surface(this, (int)(Width * scale), (int)(Height * scale), TextureFormat.Rgba8, 24, samples);

    /// <summary>Opens a window, or with <paramref name="isHidden"/> only what is needed to draw pictures: that works without a display too.</summary>
    /// <exception cref="NoGraphicsException">Nothing here can draw; the message says so to a player.</exception>
    public static GraphicsDevice Open(int width, int height, string title, bool isHidden = false)
    {
        if (isHidden && SDL_WasInit(SDL_InitFlags.SDL_INIT_VIDEO) == 0)
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_DEFAULT);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
            if (!isHidden || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) throw Fault("no display was found");
        }

        // These count for windows made later, not for one that is there.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);

        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            | (isHidden ? SDL_WindowFlags.SDL_WINDOW_HIDDEN : SDL_WindowFlags.SDL_WINDOW_RESIZABLE);
        var window = SDL_CreateWindow(title, width, height, flags);
        if (window is null) throw Fault("no window could be opened");

        var context = SDL_GL_CreateContext(window);
        if (context is null)
        {
            var fault = Fault("it offers no OpenGL 3.3");
            SDL_DestroyWindow(window);
            throw fault;
        }
        return new GraphicsDevice(window, context, isHidden);

        static NoGraphicsException Fault(string what)
        {
            var fault = new NoGraphicsException($"This computer can't draw the game: {what} ({SDL_GetError()}). A newer graphics driver may help.");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            return fault;
        }
    }

    /// <summary>Call it when the window's size in pixels has changed.</summary>
    public void Resize(int width, int height)
    {
        if ((width, height) == (Width, Height) || width <= 0 || height <= 0) return;

        (Width, Height) = (width, height);
        ForgetScreen();
    }

    /// <summary>Shows the finished picture in the window.</summary>
    public void Present()
    {
        if (!isHidden)
        {
            CopyToWindow(Width, Height);
            SDL_GL_SwapWindow(window);
        }
        FreeUnused();
    }

    /// <summary>Makes the way from a picture into the window ready, without showing one: a processor that draws compiles code for it.</summary>
    internal void RehearsePresent()
    {
        if (!isHidden) CopyToWindow(1, 1);
    }

    /// <summary>The picture drawn last; waits until it is finished.</summary>
    public Texture ReadPicture()
    {
        var picture = new Texture(Screen.Width, Screen.Height, hasMipmaps: false);
        Screen.Read(picture.Bytes);
        // The window shows no alpha, so neither does its picture.
        for (int i = 3; i < picture.Bytes.Length; i += 4) picture.Bytes[i] = 255;
        return picture;
    }

    public void SavePng(string path) => File.WriteAllBytes(path, ReadPicture().ToPng());

    public void Dispose()
    {
        ForgetScreen();
        FreeUnused();
        Gl.Dispose();
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>Room to put data together on its way to the card; the next call takes it again.</summary>
    internal Span<T> Scratch<T>(int count) where T : unmanaged
    {
        int bytes = count * sizeof(T);
        if (bytes > MostScratch) return new T[count]; // a large picture comes once
        if (scratch.Length < bytes) scratch = new byte[Math.Max(bytes, scratch.Length * 2)];
        return MemoryMarshal.Cast<byte, T>(scratch.AsSpan(0, bytes));
    }

    /// <summary>Frees something at the end of a frame; may be called on any thread.</summary>
    internal void FreeLater(OnCard thing) => unused.Enqueue(thing);

    private void CopyToWindow(int width, int height)
    {
        Screen.Resolve();
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Screen.Resolved);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        Gl.BlitFramebuffer(0, 0, Screen.Width, Screen.Height, 0, 0, width, height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);
    }

    private static Texture MakeWhite()
    {
        var white = new Texture(1, 1, hasMipmaps: false);
        white.Bytes.Fill(255);
        return white;
    }

    private void FreeUnused()
    {
        while (unused.TryDequeue(out var thing)) thing.Free();
    }

    private void ForgetScreen()
    {
        screen?.Dispose();
        screen = null;
    }
}

/// <summary>Something that takes up room on the graphics card, until it is disposed of or nobody refers to it any more.</summary>
internal abstract class OnCard(GraphicsDevice device) : IDisposable
{
    public GraphicsDevice Device { get; } = device;
    protected GL Gl => Device.Gl;

    ~OnCard() => Device.FreeLater(this);

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        Device.FreeLater(this);
    }

    /// <summary>Gives the room back; runs once, on the card's own thread.</summary>
    public abstract void Free();
}
