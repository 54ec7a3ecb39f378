using QuillfenVR.Brain;

/// <summary>A screen that shows a camera's picture when a brain says so, and else the house's sign.</summary>
public class BrainControlledModule_Jumbotron : BrainControlledModule
{
    [Authored] private Renderer screenRenderer;

    /// <summary>What a camera draws into.</summary>
    [Authored] private Texture cameraRenderTexture;
    [Authored] private Texture logoTexture;

    private Material screenMaterial;

    private Material Screen => screenMaterial ??= screenRenderer.Material;

    protected override void OnStarted() => ShowLogo();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (screenMaterial != null) Destroy(screenMaterial);
    }

    public void ShowLogo() => Screen.MainTexture = logoTexture;
    public void ShowCameraFeed() => Screen.MainTexture = cameraRenderTexture;

    public void ShowLogo(BrainEffectInstance effect)
    {
        ShowLogo();
        Complete(effect);
    }

    public void ShowCameraFeed(BrainEffectInstance effect)
    {
        ShowCameraFeed();
        Complete(effect);
    }
}
