/*
 * Turns the revolutions of a crank into movement of a platform on a slider, and reports when the
 * platform locks or unlocks at an end. A handle put on the attach point is passed to the crank,
 * whose turns then reach AddSlideRatio as shares of the way. The lift stores no state of its own:
 * State is read from the slider's locks whenever it is asked for.
 */
using QuillfenVR;

/// <summary>A platform that a crank raises, once somebody has put its handle on.</summary>
public class ShipCrankLiftController : Component
{
    public enum CrankLiftState { InTransit, Lowered, Raised }

    /// <summary>A share of the platform's way.</summary>
    [Authored] private float platformProgressPerCrankRevolution = 0.1f;
    [Authored] private GrabbableSlider platformSlider;
    [Authored] private AttachPoint crankHandleAttachPoint;
    [Authored] private CrankController crank;

    /// <summary>It reached an end, or left it.</summary>
    public event Action<ShipCrankLiftController> OnStateChanged = delegate { };

    /// <summary>
    /// A soft lock counts as much as a full one. Without a lock the lift is in transit, however
    /// near to an end it may be.
    /// </summary>
    public CrankLiftState State => platformSlider.IsLowerLocked || platformSlider.IsLowerSoftLocked ? CrankLiftState.Lowered
        : platformSlider.IsUpperLocked || platformSlider.IsUpperSoftLocked ? CrankLiftState.Raised
        : CrankLiftState.InTransit;

    protected override void OnEnabled()
    {
        crankHandleAttachPoint.OnChildAttached += HandlePutOn;
        crank.OnTurned += Crank_OnTurned;
        platformSlider.OnUpperLocked += Platform_OnLocked;
        platformSlider.OnLowerLocked += Platform_OnLocked;
        platformSlider.OnUpperUnlocked += Platform_OnUnlocked;
        platformSlider.OnLowerUnlocked += Platform_OnUnlocked;
        if (crankHandleAttachPoint.FirstAttachedItem is { } handle) CrankController.PutOn(crank.Grabbable, handle); // put back while this slept
    }

    protected override void OnDisabled()
    {
        crankHandleAttachPoint.OnChildAttached -= HandlePutOn;
        crank.OnTurned -= Crank_OnTurned;
        platformSlider.OnUpperLocked -= Platform_OnLocked;
        platformSlider.OnLowerLocked -= Platform_OnLocked;
        platformSlider.OnUpperUnlocked -= Platform_OnUnlocked;
        platformSlider.OnLowerUnlocked -= Platform_OnUnlocked;
    }

    public void AddSlideRatio(float fraction)
    {
        // From 0.95, another 0.1 gives 1 and not 1.05. A negative fraction lowers the platform,
        // down to 0 at the least.
        float value = Maths.Clamp01(platformSlider.NormalizedAxisValue + fraction);
        // Cranking on against an end changes nothing, so the slider is left alone.
        if (value != platformSlider.NormalizedAxisValue) platformSlider.SetNormalizedAxisValue(value);
    }

    /// <summary>At once, for who restores a scene.</summary>
    public void ForceSetState(CrankLiftState state)
    {
        if (state == State) return;

        // The slider may still be locked at the other end, so it is released before it is locked
        // anew or put halfway.
        platformSlider.Unlock(applyForce: true);
        if (state == CrankLiftState.Raised) platformSlider.LockUpper();
        else if (state == CrankLiftState.Lowered) platformSlider.LockLower();
        else platformSlider.SetNormalizedAxisValue(0.5f);
    }

    private void HandlePutOn(AttachPoint point, Attachment attachment) => CrankController.PutOn(crank.Grabbable, attachment.ChildItem);
    /// <summary>
    /// At 0.1 a revolution, half a turn adds 0.05, and ten turns make the whole way.
    /// </summary>
    private void Crank_OnTurned(CrankController turned, float revolutions) => AddSlideRatio(revolutions * platformProgressPerCrankRevolution);
    private void Platform_OnLocked(GrabbableSlider platform, bool isInitial) => OnStateChanged(this);
    private void Platform_OnUnlocked(GrabbableSlider platform) => OnStateChanged(this);
}
