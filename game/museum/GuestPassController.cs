using QuillfenVR;

/// <summary>The ribbon of a guest pass: up while the pass is in use.</summary>
public class GuestPassController : Component
{
    private const float Seconds = 0.5f;

    [Authored] private GrabbableHinge bookmarkHinge;

    public void OpenPassport() => bookmarkHinge.TweenToNormalizedAxisValue(1f, Seconds);
    public void ClosePassport() => bookmarkHinge.TweenToNormalizedAxisValue(0f, Seconds);
}
