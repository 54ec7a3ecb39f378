namespace QuillfenVR;

/// <summary>A picture on its way from the graphics card.</summary>
public interface IAsyncGPUReadbackRequest
{
    bool done { get; }
    bool hasError { get; }
    int errorCode { get; }
    string errorMessage { get; }
    int width { get; }
    int height { get; }
    int depth { get; }
    int layerCount { get; }

    /// <summary>Bytes.</summary>
    int layerDataSize { get; }

    /// <summary>The pixels, once; they are the caller's from then on.</summary>
    byte[] GetData();

    /// <summary>Holds the frame up until the picture is here.</summary>
    void WaitForCompletion();
}
