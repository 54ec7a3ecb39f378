/*
 * Presents the engine's readback as an IAsyncGPUReadbackRequest: state, size, waiting and pixels
 * come from it, the rest are fixed answers.
 */
namespace QuillfenVR;

internal sealed class AsyncGPUReadbackRequestWrapper(ReadBack readbackRequest) : IAsyncGPUReadbackRequest
{
    public bool done => readbackRequest.IsDone;
    public bool hasError => readbackRequest.HasFailed;
    public int width => readbackRequest.Width;
    public int height => readbackRequest.Height;

    // The card doesn't tell why, and pictures are flat.
    public int errorCode => -1;
    public string errorMessage => "Unknown";
    public int depth => 1;
    public int layerCount => 1;
    /// <summary>
    /// Four bytes a pixel: 4 by 2 pixels make 32.
    /// </summary>
    public int layerDataSize => width * height * 4;

    public void WaitForCompletion() => readbackRequest.Wait();

    public byte[] GetData() => readbackRequest.TakeBytes();
}
