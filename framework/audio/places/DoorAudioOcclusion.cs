/*
 * Lowers the cutoff and volume of a door's sounds while it is shut and the player isn't inside.
 * The hinge's lock events and changes of the player's status both lead to SetShut, which keeps the
 * door's state in isShut and picks muffled or open for the whole array. Only the end of the hinge
 * named by lockState counts. OnStarted takes the first state from InitialLock, after OnCreated has
 * made the filters.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR.Audio;

/// <summary>Muffles what sounds behind a door while it is shut.</summary>
public class DoorAudioOcclusion : Component
{
    /// <summary>The end of the hinge at which the door is shut.</summary>
    public enum LockState { UpperLock, LowerLock }

    /// <summary>
    /// A cutoff above human hearing, which in effect turns the filter off.
    /// </summary>
    private const float Open = 22000f;

    [Authored] private GrabbableHinge grabbableHinge;
    [Authored] private AudioSourceHelper[] doorQuillfenAudioSourceArray = [];
    [Authored] private float lowPassCutOffFrequency = 3000f;
    [Authored] private float volumeAfterCutOff = 0.4f;
    [Authored] private LockState lockState;

    /// <summary>Knows whether the player is behind the door, too, where nothing is muffled. None where nobody fits in.</summary>
    [Authored] private UniqueObjectData indoorOutdoorUniqueData;

    private LowPassFilter[] lowPassFilterArray = [];
    private TeleportationAudioOcclusionStatus indoorStatus;
    /// <summary>
    /// Kept because a change of the player's status needs the door's state, which that event
    /// doesn't carry.
    /// </summary>
    private bool isShut;

    protected override void OnCreated() =>
        lowPassFilterArray = Array.ConvertAll(doorQuillfenAudioSourceArray, static s => s.Get<LowPassFilter>() ?? s.Add<LowPassFilter>());

    protected override void OnStarted()
    {
        var shut = lockState == LockState.LowerLock
            ? LimitedIndirectGrabbableController.LockingPosition.Lower
            : LimitedIndirectGrabbableController.LockingPosition.Upper;
        if (indoorOutdoorUniqueData != null)
        {
            indoorStatus = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportationAudioOcclusionStatus>(indoorOutdoorUniqueData);
            // Stays attached until OnDestroyed, while the hinge's events are dropped in
            // OnDisabled.
            indoorStatus.OnIndoorStatusChange += IndoorStatusChanged;
        }
        // A hinge that starts at the other end, or at neither, counts as open.
        SetShut(grabbableHinge.InitialLock == shut);
    }

    protected override void OnEnabled()
    {
        grabbableHinge.OnLowerLocked += LowerLock;
        grabbableHinge.OnLowerUnlocked += LowerUnlock;
        grabbableHinge.OnUpperLocked += UpperLock;
        grabbableHinge.OnUpperUnlocked += UpperUnlock;
    }

    protected override void OnDisabled()
    {
        grabbableHinge.OnLowerLocked -= LowerLock;
        grabbableHinge.OnLowerUnlocked -= LowerUnlock;
        grabbableHinge.OnUpperLocked -= UpperLock;
        grabbableHinge.OnUpperUnlocked -= UpperUnlock;
    }

    protected override void OnDestroyed()
    {
        if (indoorStatus != null) indoorStatus.OnIndoorStatusChange -= IndoorStatusChanged;
    }

    /// <summary>
    /// Leaves isShut alone, so the next hinge or status event decides anew.
    /// </summary>
    public void OccludeAllAudioSources() => SetAll(lowPassCutOffFrequency, volumeAfterCutOff);
    public void UnOccludeAllAudioSources() => SetAll(Open, 1f);

    /// <summary>
    /// Passes the old state again; SetShut reads the player's side from indoorStatus itself.
    /// </summary>
    private void IndoorStatusChanged(bool isIndoor) => SetShut(isShut);

    private void SetShut(bool shut)
    {
        isShut = shut;
        // Shut with the player outside, or with no status, gives 3000 Hz and volume 0.4 by
        // default. Shut with the player inside, or open, gives 22000 Hz and 1.
        if (isShut && !(indoorStatus != null && indoorStatus.IsIndoor)) OccludeAllAudioSources();
        else UnOccludeAllAudioSources();
    }

    private void SetAll(float cutoff, float volumeScale)
    {
        foreach (var filter in lowPassFilterArray) filter.Cutoff = cutoff;
        // Writes the helper's VolumeScale itself and not a lens request, so it replaces the value
        // that was there.
        foreach (var source in doorQuillfenAudioSourceArray) source.VolumeScale = volumeScale;
    }

    private void LowerLock(GrabbableHinge hinge, bool isInitial)
    {
        if (lockState == LockState.LowerLock) SetShut(true);
    }

    private void LowerUnlock(GrabbableHinge hinge)
    {
        // The door counts as open from the moment the lock lets go, however small the gap.
        if (lockState == LockState.LowerLock) SetShut(false);
    }

    private void UpperLock(GrabbableHinge hinge, bool isInitial)
    {
        // With LowerLock chosen, reaching the upper end changes nothing: the door has counted as
        // open since it left the lower one.
        if (lockState == LockState.UpperLock) SetShut(true);
    }

    private void UpperUnlock(GrabbableHinge hinge)
    {
        if (lockState == LockState.UpperLock) SetShut(false);
    }
}
