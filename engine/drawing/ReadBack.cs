using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>A picture on its way from the graphics card. It arrives in a later frame, on the main thread.</summary>
public sealed class ReadBack
{
    private byte[] bytes;
    private readonly Action<ReadBack>? whenDone;
    private uint buffer;
    private nint fence;
    private bool isHere;

    private ReadBack(int width, int height, Action<ReadBack>? whenDone)
    {
        (Width, Height, this.whenDone) = (width, height, whenDone);
        bytes = new byte[width * height * 4];
    }

    public bool IsDone { get; private set; }

    /// <summary>It will not come, since nothing draws here.</summary>
    public bool HasFailed { get; private set; }
    public int Width { get; }
    public int Height { get; }

    /// <summary>Red, green, blue, alpha, a byte each, rows from the bottom up. Empty until it is done, and after <see cref="Release"/>.</summary>
    public ReadOnlySpan<byte> Bytes => IsDone ? bytes : [];

    /// <summary>Asks for a texture's pixels as they are now; the call comes in one of the next frames, also when it fails.</summary>
    public static unsafe ReadBack Request(Texture from, Action<ReadBack>? whenDone = null)
    {
        var request = new ReadBack(from.Width, from.Height, whenDone);
        if (from is not RenderTarget target)
        {
            request.isHere = from.Format == TextureFormat.Rgba8;
            if (request.isHere) from.Bytes.CopyTo(request.bytes);
        }
        else if (WorldDrawing.Current?.Device is { } device)
        {
            // The card copies into a buffer of its own when it gets there; nobody waits.
            var gl = device.Gl;
            var surface = target.SurfaceOn(device);
            surface.Resolve();
            request.buffer = gl.GenBuffer();
            gl.BindBuffer(BufferTargetARB.PixelPackBuffer, request.buffer);
            gl.BufferData(BufferTargetARB.PixelPackBuffer, (nuint)request.bytes.Length, null, BufferUsageARB.StreamRead);
            gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, surface.Resolved);
            gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
            gl.ReadPixels(0, 0, (uint)from.Width, (uint)from.Height, PixelFormat.Rgba, PixelType.UnsignedByte, null);
            gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
            request.fence = gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        }
        World.Current.OnNextFrame(request.Look);
        return request;
    }

    public void Release() => bytes = [];

    /// <summary>The pixels without a copy: they are the caller's from then on.</summary>
    public byte[] TakeBytes()
    {
        byte[] taken = IsDone ? bytes : [];
        Release();
        return taken;
    }

    /// <summary>Holds everything up until it is here.</summary>
    public void Wait()
    {
        while (!IsDone) Finish(nanoseconds: 1_000_000_000);
    }

    private void Look()
    {
        if (!IsDone && !Finish(nanoseconds: 0)) World.Current.OnNextFrame(Look);
    }

    /// <summary>False if the card isn't there yet.</summary>
    private bool Finish(ulong nanoseconds)
    {
        if (WorldDrawing.Current?.Device is not { } device || fence == 0)
        {
            HasFailed = !isHere;
        }
        else
        {
            var gl = device.Gl;
            if (gl.ClientWaitSync(fence, SyncObjectMask.Bit, nanoseconds) == GLEnum.TimeoutExpired) return false;

            gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffer);
            gl.GetBufferSubData<byte>(BufferTargetARB.PixelPackBuffer, 0, bytes);
            gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
            gl.DeleteBuffer(buffer);
            gl.DeleteSync(fence);
        }
        IsDone = true;
        whenDone?.Invoke(this);
        return true;
    }
}
