namespace QuillfenVR;

internal sealed class AsyncGPUReadbackRequestWrapper(ReadBack readbackRequest) : IAsyncGPUReadbackRequest
{
    public bool IsDone => readbackRequest.IsDone;
    public bool HasError => readbackRequest.HasFailed;
    public int Width => readbackRequest.Width;
    public int Height => readbackRequest.Height;

    public byte[] GetData() => readbackRequest.TakeBytes();
}
