namespace Tidewick.Engine;

/// <summary>A picture on its way from the graphics card. It arrives in a later frame, on the main thread.</summary>
public sealed class ReadBack
{
    private byte[] bytes = [];

    public bool IsDone { get; private set; }

    /// <summary>It will not come: the texture is gone, or there is nothing that draws.</summary>
    public bool HasFailed { get; private set; }
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Red, green, blue, alpha, a byte each, rows from the bottom up. Valid during the call and until <see cref="Release"/>.</summary>
    public ReadOnlySpan<byte> Bytes => bytes;

    /// <summary>Asks for a texture's pixels; the call comes in one of the next frames, also when it fails.</summary>
    public static ReadBack Request(Texture texture, Action<ReadBack>? whenDone = null) => new();

    public void Release() => bytes = [];
}
