/*
 * Holds two independent parts: a property item that hands out its authored lens settings, and a
 * component that shows a black mesh while something is attached. LensCap listens only while
 * enabled, so what is attached or detached in between leaves the mesh as it was.
 */
using QuillfenVR;

/// <summary>A glass that goes onto the camera and changes what it sees.</summary>
public class CameraLens : PropertyItem
{
    /// <summary>
    /// Numbered by order, from LensCap = 0 to Photobomb = 8; an insertion shifts the values behind
    /// it.
    /// </summary>
    public enum LensType { LensCap, Fisheye, Telephoto, Fancy, ThreeSixty, Gif, Kaleidoscope, OldTimey, Photobomb }

    [Authored] private LensType lens;
    [Authored] private Vector3 lensOffset;
    /// <summary>
    /// Not checked here: both fields of view are handed out even when this is false.
    /// </summary>
    [Authored] private bool altersFOV;
    [Authored] private float forwardFacingFOV = 60f, selfieCameraFOV = 60f;

    public LensType Lens => lens;
    public Vector3 LensOffset => lensOffset;
    public bool AltersFOV => altersFOV;
    public float ForwardFacingFOV => forwardFacingFOV;
    public float SelfieCameraFOV => selfieCameraFOV;
}

/// <summary>Makes a lens black while its cap is on.</summary>
public class LensCap : Component
{
    [Authored] private AttachPoint attach;
    [Authored] private MeshRenderer blackoutMesh;

    protected override void OnEnabled()
    {
        attach.OnAttached += Cover;
        attach.OnDetached += Uncover;
    }

    protected override void OnDisabled()
    {
        attach.OnAttached -= Cover;
        attach.OnDetached -= Uncover;
    }

    private void Cover(AttachPoint point, Attachment attachment) => blackoutMesh.Enabled = true;
    private void Uncover(AttachPoint point, Attachment attachment) => blackoutMesh.Enabled = false;
}
