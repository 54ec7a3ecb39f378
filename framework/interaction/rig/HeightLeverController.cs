using System.Collections;

namespace QuillfenVR;

/// <summary>A lever between two heights of the player. At its upper end they are as tall as in life.</summary>
public class HeightLeverController : Component
{
    private const float SettlingTime = 0.1f;

    [Authored] private float modifiedHeightScalar = 1.25f;
    [Authored] private GrabbableHinge heightHinge;

    protected override void OnEnabled() => Start(ShowHeight());

    protected override void OnDisabled()
    {
        heightHinge.OnUpperLocked -= HeightSlider_UpperLocked;
        heightHinge.OnLowerLocked -= HeightSlider_LowerLocked;
    }

    /// <summary>Listens only afterwards: the lever follows the player's height first.</summary>
    private IEnumerator ShowHeight()
    {
        yield return Wait.Seconds(SettlingTime);

        heightHinge.Unlock(applyForce: true);
        if (Rig.IsScaled) heightHinge.LockLower(suppressSounds: true);
        else heightHinge.LockUpper(suppressSounds: true);
        heightHinge.OnUpperLocked += HeightSlider_UpperLocked;
        heightHinge.OnLowerLocked += HeightSlider_LowerLocked;
    }

    private void HeightSlider_UpperLocked(GrabbableHinge hinge, bool isInitial)
    {
        if (!isInitial) Start(SetHeightScalar(1f));
    }

    private void HeightSlider_LowerLocked(GrabbableHinge hinge, bool isInitial)
    {
        if (!isInitial) Start(SetHeightScalar(modifiedHeightScalar));
    }

    /// <summary>A hand that still held the lever would drag it along as the player grows.</summary>
    private IEnumerator SetHeightScalar(float scalar)
    {
        while (heightHinge.IsHeld) yield return null;

        QuillfenVRStorage.Instance.SetPlayspaceScalar(scalar);
        Rig.ApplyUniformScaling(scalar); // hands keep their size
    }
}
