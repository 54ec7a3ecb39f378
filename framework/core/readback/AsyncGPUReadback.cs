namespace QuillfenVR;

/// <summary>Fetches pictures from the graphics card without making the frame wait for them.</summary>
public static class AsyncGPUReadback
{
    /// <summary>The call comes in a later frame, also when it fails. Pixels are red, green, blue, alpha, a byte each, rows from the bottom up.</summary>
    public static IAsyncGPUReadbackRequest Request(Texture source, Action<IAsyncGPUReadbackRequest> callback = null)
    {
        AsyncGPUReadbackRequestWrapper request = null;
        return request = new(ReadBack.Request(source, _ => callback?.Invoke(request)));
    }

    /// <summary>The first picture of a size costs the driver more than the next ones: let it be one that nobody waits for.</summary>
    public static void Prewarm(int textureWidth, int textureHeight)
    {
        var picture = new RenderTarget(textureWidth, textureHeight) { Name = "AsyncGPUReadbackPrewarm" };
        Request(picture, _ => EngineObject.Destroy(picture));
    }
}
