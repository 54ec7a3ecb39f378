using QuillfenVR;

/// <summary>Films the player, and turns and widens its view until both hands are in it. Between its frames, the picture before fades.</summary>
[Order(Wake = 1)] // after its screen
public class TestMonitor : Component
{
    private static readonly PropertyName PreviousTexture = new("_PreviousTex"), PreviousBlend = new("_PreviousBlend");

    [Authored] private Camera monitorCamera;
    [Authored] private MeshRenderer monitorRenderer;
    [Authored] private Material monitorMaterial;

    /// <summary>Frames left out between two pictures.</summary>
    [Authored] private int frameSkip;
    [Authored] private bool frameInterpolationEnabled = true;

    /// <summary>The share of a change that it keeps back each time.</summary>
    [Authored] private float cameraSmoothing = 0.8f;

    /// <summary>Metres that the head has to move to count.</summary>
    [Authored] private float movementDetectionThreshold = 0.1f;

    // Degrees.
    [Authored] private float handAngleBuffer = 3f, minHorizontalFOV = 30f;

    private readonly RenderTarget[] textures = new RenderTarget[2];
    private readonly Vector3[] positionHistory = new Vector3[10];
    private Vector3 detectedPosition, targetPosition;
    private float targetFOV = 60f;
    private int currentTexture, positionHistoryIndex;

    protected override void OnCreated()
    {
        var size = monitorCamera.Target;
        for (int i = 0; i < textures.Length; i++) textures[i] = new RenderTarget(size.Width, size.Height) { Name = $"{Name}-{i}" };
        monitorRenderer.SharedMaterial = monitorMaterial = new Material(monitorMaterial);
        monitorCamera.SceneObject.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        foreach (var texture in textures) Destroy(texture);
    }

    protected override void OnLateFrame()
    {
        int age = Time.FrameCount % (frameSkip + 1);
        if (age == 0) Film();
        monitorMaterial.SetFloat(PreviousBlend, frameInterpolationEnabled && frameSkip > 0 ? 1f - ((float)age / frameSkip) : 0f);
    }

    private void Film()
    {
        float share = Maths.Clamp01(1f - cameraSmoothing);
        var (eye, screen) = (monitorCamera.Transform, monitorRenderer.Transform.Position);
        targetPosition = MathUtils.SetY(Vector3.Lerp(targetPosition, DetectPosition(), share), screen.y);
        float wanted = MathF.Max(minHorizontalFOV, Framing.ViewOfHands(eye.Position, targetPosition, monitorCamera.Aspect, handAngleBuffer));
        monitorCamera.FieldOfView = targetFOV = Maths.Lerp(targetFOV, wanted, share);
        eye.LookAt(targetPosition);

        monitorMaterial.SetTexture(PreviousTexture, textures[currentTexture]);
        currentTexture = 1 - currentTexture;
        monitorMaterial.MainTexture = monitorCamera.Target = textures[currentTexture];
        monitorCamera.Render();
    }

    /// <summary>Where the head was a moment ago, unless it hardly moves.</summary>
    private Vector3 DetectPosition()
    {
        positionHistory[positionHistoryIndex] = Rig.CameraTransform.Position;
        positionHistoryIndex = (positionHistoryIndex + 1) % positionHistory.Length;
        var oldest = positionHistory[positionHistoryIndex];
        return Vector3.Distance(oldest, detectedPosition) > movementDetectionThreshold ? detectedPosition = oldest : detectedPosition;
    }
}
