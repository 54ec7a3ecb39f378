/*
 * Funnels the lock and unlock events of many hinges and sliders into two callbacks. Add subscribes
 * to a part and remembers it, and Clear unsubscribes from all that are remembered, so an owner
 * adds when enabled and clears when disabled. The callbacks name neither part nor end, which
 * leaves the owner to look at its parts again. IsAt and LockAt are static helpers for that and do
 * not depend on what is watched.
 */
namespace QuillfenVR;

/// <summary>Hears of hinges and sliders that come to an end of their way, or leave it.</summary>
internal sealed class LockWatch(Action onLocked, Action onUnlocked)
{
    private readonly List<LimitedIndirectGrabbableController> watched = [];

    /// <summary>Each only once.</summary>
    public void Add(LimitedIndirectGrabbableController part)
    {
        // Several states of a MultiStateArtCombiner can share a part, and a second subscription
        // would call back twice for one event. Null comes from states that have only a hinge or
        // only a slider.
        if (part == null || watched.Contains(part)) return;

        watched.Add(part);
        if (part is GrabbableHinge hinge)
        {
            hinge.OnUpperLocked += Hinge_OnLocked;
            hinge.OnLowerLocked += Hinge_OnLocked;
            hinge.OnUpperUnlocked += Hinge_OnUnlocked;
            hinge.OnLowerUnlocked += Hinge_OnUnlocked;
        }
        if (part is GrabbableSlider slider)
        {
            slider.OnUpperLocked += Slider_OnLocked;
            slider.OnLowerLocked += Slider_OnLocked;
            slider.OnUpperUnlocked += Slider_OnUnlocked;
            slider.OnLowerUnlocked += Slider_OnUnlocked;
        }
    }

    /// <summary>
    /// Must undo Add event by event; a handler left on would keep calling an owner that is
    /// disabled.
    /// </summary>
    public void Clear()
    {
        foreach (var part in watched)
        {
            if (part is GrabbableHinge hinge)
            {
                hinge.OnUpperLocked -= Hinge_OnLocked;
                hinge.OnLowerLocked -= Hinge_OnLocked;
                hinge.OnUpperUnlocked -= Hinge_OnUnlocked;
                hinge.OnLowerUnlocked -= Hinge_OnUnlocked;
            }
            if (part is GrabbableSlider slider)
            {
                slider.OnUpperLocked -= Slider_OnLocked;
                slider.OnLowerLocked -= Slider_OnLocked;
                slider.OnUpperUnlocked -= Slider_OnUnlocked;
                slider.OnLowerUnlocked -= Slider_OnUnlocked;
            }
        }
        // If the list stayed filled, Add would take the parts for watched when the owner is
        // enabled again, and would not subscribe.
        watched.Clear();
    }

    /// <summary>Whether a part rests at an end. No part, or no end, is always so.</summary>
    public static bool IsAt(LimitedIndirectGrabbableController part, LimitedIndirectGrabbableController.LockingPosition end) => part == null || end switch
    {
        LimitedIndirectGrabbableController.LockingPosition.Upper => part.IsUpperLocked || part.IsUpperSoftLocked,
        LimitedIndirectGrabbableController.LockingPosition.Lower => part.IsLowerLocked || part.IsLowerSoftLocked,
        _ => true,
    };

    /// <summary>
    /// A position other than Upper or Lower leaves the part where it is.
    /// </summary>
    public static void LockAt(LimitedIndirectGrabbableController part, LimitedIndirectGrabbableController.LockingPosition end)
    {
        if (part == null) return;

        if (end == LimitedIndirectGrabbableController.LockingPosition.Upper) part.LockUpper();
        if (end == LimitedIndirectGrabbableController.LockingPosition.Lower) part.LockLower();
    }

    /// <summary>
    /// The isInitial flag is ignored here and for sliders, so a lock reported as initial calls back
    /// like any other.
    /// </summary>
    private void Hinge_OnLocked(GrabbableHinge hinge, bool isInitial) => onLocked();
    private void Hinge_OnUnlocked(GrabbableHinge hinge) => onUnlocked();
    private void Slider_OnLocked(GrabbableSlider slider, bool isInitial) => onLocked();
    private void Slider_OnUnlocked(GrabbableSlider slider) => onUnlocked();
}
