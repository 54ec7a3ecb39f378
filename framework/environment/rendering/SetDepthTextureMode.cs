namespace QuillfenVR.Environment;

/// <summary>Lets what is blended into this camera's picture, such as water, know how far the things behind it lie.</summary>
public class SetDepthTextureMode : Component
{
    protected override void OnStarted() => Get<Camera>().HasDepthTexture = true;
}
