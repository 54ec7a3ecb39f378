namespace QuillfenVR;

/// <summary>A picture on its way from the graphics card.</summary>
public interface IAsyncGPUReadbackRequest
{
    bool IsDone { get; }
    bool HasError { get; }
    int ErrorCode { get; }
    string ErrorMessage { get; }
    int Width { get; }
    int Height { get; }
    int Depth { get; }
    int LayerCount { get; }

    /// <summary>Bytes.</summary>
    int LayerDataSize { get; }

    /// <summary>The pixels, once; they are the caller's from then on.</summary>
    byte[] GetData();

    /// <summary>Holds the frame up until the picture is here.</summary>
    void WaitForCompletion();
}
