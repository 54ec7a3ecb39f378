namespace QuillfenVR;

/// <summary>A picture on its way from the graphics card.</summary>
public interface IAsyncGPUReadbackRequest
{
    bool IsDone { get; }
    bool HasError { get; }
    int Width { get; }
    int Height { get; }

    /// <summary>The pixels, once; they are the caller's from then on.</summary>
    byte[] GetData();
}
