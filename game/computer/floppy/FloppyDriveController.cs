using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Computer;

/// <summary>Pulls in the disk that is pushed into its slot, and gives it back at the press of a button. It also stands alone, in machines.</summary>
public partial class FloppyDriveController : ComputerHardwareComponent
{
    // Set in the template.
    [Authored] private float acceptDuration = 0.5f, ejectDuration = 0.25f;

    /// <summary>Metres by which an ejected disk sticks out, along the slot's z axis.</summary>
    [Authored] private float ejectedDiskProtrusion = 0.07f;

    /// <summary>The only disks that it keeps; when empty, it keeps all.</summary>
    [Authored] private FloppyDiskData[] diskDataWhitelist = [];
    [Authored] private PushableButton ejectButton;
    [Authored] private AttachPoint diskAttachPoint;
    [Authored] private Transform errorPoint;
    [Authored] private OneShotEffect errorEffectPrefab;
    [Authored] private Transform audioPoint;
    [Authored] private SoundClip acceptClip, ejectClip, errorClip;
    [Authored] private SceneObject initialDiskPrefab;

    private Vector3 protrudingDiskAttachPointPos, retractedDiskAttachPointPos;
    private bool isForceAttachingDisk, shouldAcceptForceAttachedDisk, isMoving;

    public event Action<FloppyDriveController, FloppyDiskController> OnDiskInserted;
    public event Action<FloppyDriveController, FloppyDiskController> OnDiskEjected;

    /// <summary>The disk inside, or none. One that only sticks in the slot doesn't count.</summary>
    public FloppyDiskController CurrentDisk { get; private set; }

    /// <summary>True for a disk that only sticks in the slot, too.</summary>
    public bool HasDisk => diskAttachPoint.HasChildren;
    public FloppyDiskData CurrentDiskData => CurrentDisk == null ? null : CurrentDisk.DiskData;

    protected override void OnCreated()
    {
        if (audioPoint == null) audioPoint = Transform;
        if (statusLightRenderer != null) statusLightOffMat = statusLightRenderer.SharedMaterial;
        var slot = diskAttachPoint.Transform;
        retractedDiskAttachPointPos = slot.LocalPosition;
        protrudingDiskAttachPointPos = retractedDiskAttachPointPos + (slot.LocalRotation * Vector3.Forward * ejectedDiskProtrusion);
        slot.LocalPosition = protrudingDiskAttachPointPos;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (ejectButton != null) ejectButton.OnButtonPushed += EjectButtonPushed;
        diskAttachPoint.OnChildAttached += SomethingAttached;
    }

    protected override void OnDisabled()
    {
        StopWritingToDisk();
        if (ejectButton != null) ejectButton.OnButtonPushed -= EjectButtonPushed;
        diskAttachPoint.OnChildAttached -= SomethingAttached;
        base.OnDisabled();
    }

    protected override void OnStarted()
    {
        if (CurrentDisk == null) HoldButton(pushed: true);
        if (initialDiskPrefab != null) ForceAttachDisk(SpawnUtils.SpawnFromTemplate<FloppyDiskController>(initialDiskPrefab), accept: true);
    }

    private void EjectButtonPushed(PushableButton button) => EjectDisk();

    /// <summary>Puts a disk into the slot. Unless it is to be accepted, it only sticks there, and the player can take it.</summary>
    public void ForceAttachDisk(FloppyDiskController disk, bool accept)
    {
        if (disk == null) return;

        (isForceAttachingDisk, shouldAcceptForceAttachedDisk) = (true, accept);
        disk.AttachItem.ForceAttachTo(diskAttachPoint, playEffects: true, mute: false);
        isForceAttachingDisk = false;
    }

    /// <summary>The next disk pushes out one that only sticks in the slot, and none that is inside.</summary>
    private void MakeRoomForNext(bool hasRoom) => diskAttachPoint.MaxChildCount = hasRoom ? 2 : 1;

    private void SomethingAttached(AttachPoint slot, Attachment attachment)
    {
        if ((isForceAttachingDisk && !shouldAcceptForceAttachedDisk) || attachment.ChildItem.IsRestoredLoose) return;

        if (attachment.ChildItem.WorldItem.GetPropertyItem<FloppyDiskController>() is not { } disk)
        {
            Log.Error("Something was attached to the floppy drive that wasn't a floppy disk. This shouldn't happen.", this);
            return;
        }
        bool isValid = diskDataWhitelist.Length == 0 || diskDataWhitelist.Contains(disk.DiskData);
        if (!isForceAttachingDisk) Start(Accept(disk, isValid));
        else if (isValid)
        {
            disk.GrabbableItem.Enabled = false;
            diskAttachPoint.Transform.LocalPosition = retractedDiskAttachPointPos;
            Keep(disk);
        }
    }

    private void Keep(FloppyDiskController disk)
    {
        ReleaseButton();
        MakeRoomForNext(false);
        CurrentDisk = disk;
        OnDiskInserted?.Invoke(this, disk);
    }

    private IEnumerator Accept(FloppyDiskController disk, bool isValid)
    {
        bool isIn = false;
        try
        {
            isMoving = true;
            MakeRoomForNext(false);
            HoldButton(pushed: false);
            disk.GrabbableItem.Enabled = false;
            PlaySound(acceptClip);
            yield return Wait.Over(acceptDuration, way =>
                diskAttachPoint.Transform.LocalPosition = Vector3.Lerp(protrudingDiskAttachPointPos, retractedDiskAttachPointPos, way));
            isIn = true;
        }
        finally
        {
            isMoving = false;
            if (!isIn) GiveBack(disk);
        }
        if (isValid)
        {
            Keep(disk);
            yield break;
        }
        if (errorEffectPrefab != null) OneShotEffectManager.Instance.PlayEffect(errorEffectPrefab, errorPoint.Position, errorPoint.Rotation);
        PlaySound(errorClip);
        CurrentDisk = disk;
        yield return Eject(disk);
    }

    /// <summary>Nothing happens without a disk, while one is on its way in or out, or while the drive is off.</summary>
    public void EjectDisk()
    {
        if (CurrentDisk != null && !isMoving && IsActive) Start(Eject(CurrentDisk));
    }

    private IEnumerator Eject(FloppyDiskController disk)
    {
        try
        {
            isMoving = true;
            StopWritingToDisk();
            HoldButton(pushed: true); // at once
            PlaySound(ejectClip);
            yield return Wait.Over(ejectDuration, way => diskAttachPoint.Transform.LocalPosition =
                Vector3.LerpUnclamped(retractedDiskAttachPointPos, protrudingDiskAttachPointPos, CommonCurves.Overshoot.Evaluate(way)));
        }
        finally
        {
            isMoving = false;
            GiveBack(disk);
        }
        OnDiskEjected?.Invoke(this, disk);
    }

    /// <summary>It sticks out, and can be taken: also when the drive is switched off halfway.</summary>
    private void GiveBack(FloppyDiskController disk)
    {
        HoldButton(pushed: true);
        CurrentDisk = null;
        if (diskAttachPoint)
        {
            diskAttachPoint.Transform.LocalPosition = protrudingDiskAttachPointPos;
            MakeRoomForNext(true);
        }
        if (!disk) return;

        disk.GrabbableItem.Enabled = true;
        disk.GrabbableItem.StateChanged(); // the slot is saved with it
    }

    // The button is out while there is something to eject.
    private void HoldButton(bool pushed)
    {
        if (ejectButton == null) return;

        ejectButton.Unlock();
        if (pushed) ejectButton.LockLower();
        else ejectButton.LockUpper();
    }

    private void ReleaseButton()
    {
        if (ejectButton != null) ejectButton.Unlock();
    }

    private void PlaySound(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance.Play(clip, audioPoint.Position);
    }
}
