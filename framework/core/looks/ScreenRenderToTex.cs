namespace QuillfenVR;

/// <summary>Takes pictures of a group of things for a little screen. They stand deep below it,
/// where nobody else sees them, and look ahead into the camera.</summary>
public class ScreenRenderToTex : Component
{
    private const float Depth = 100f, Near = 0.01f, Far = 20f;

    [Authored] private RenderTarget renderTexture;

    /// <summary>What is below it at the start is in the picture.</summary>
    [Authored] private Transform parentObjectOfObjectsToRender;

    /// <summary>Vertical, in degrees.</summary>
    [Authored] private float renderFOV = 110f;
    [Authored] private float renderAspect = 0.9f;

    /// <summary>Metres from the group to the camera.</summary>
    [Authored] private float renderDistance = 0.0733f;
    [Authored] private Color background = Color.Black;

    /// <summary>So many pictures of the display pass between two of these.</summary>
    [Authored] private int framesToSkipBeforeRendering;

    private readonly CommandList picture = new("ScreenRenderToTex");
    private int frameNumber;

    protected override void OnStarted()
    {
        var group = parentObjectOfObjectsToRender;
        group.SetPose(Transform.Position + (Vector3.Down * Depth), Quaternion.Identity);
        var eye = Matrix4x4.PositionRotationScale(group.Position + (Vector3.Forward * renderDistance), Quaternion.Euler(0f, 180f, 0f), Vector3.One);
        picture.SetTarget(renderTexture);
        picture.SetView(eye.Inverse, Projections.Perspective(renderFOV, renderAspect, Near, Far));
        picture.ClearTarget(depth: true, color: true, background);
        foreach (var thing in group.SceneObject.AllBelow<Renderer>()) picture.Draw(thing);
    }

    protected override void OnFrame()
    {
        if (Time.FramesLeft > 1) return;

        if (frameNumber == 0) PerformRenderToTexture();
        frameNumber = (frameNumber + 1) % (framesToSkipBeforeRendering + 1);
    }

    public void PerformRenderToTexture() => picture.Run();
}
