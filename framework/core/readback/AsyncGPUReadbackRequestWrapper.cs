namespace QuillfenVR;

internal sealed class AsyncGPUReadbackRequestWrapper(ReadBack readbackRequest) : IAsyncGPUReadbackRequest
{
    public bool IsDone => readbackRequest.IsDone;
    public bool HasError => readbackRequest.HasFailed;
    public int Width => readbackRequest.Width;
    public int Height => readbackRequest.Height;

    // The card doesn't tell why, and pictures are flat.
    public int ErrorCode => -1;
    public string ErrorMessage => "Unknown";
    public int Depth => 1;
    public int LayerCount => 1;
    public int LayerDataSize => Width * Height * 4;

    public void WaitForCompletion() => readbackRequest.Wait();

    public byte[] GetData() => readbackRequest.TakeBytes();
}
