/*
 * Holds a gate that is Closed, Broken or Open. OnStarted sets the state from two goals; later
 * Break turns a closed gate into a broken one and ejects its disk, and inserting a disk that isn't
 * broken opens it. The state decides whether the teleport link between the two zones is enabled,
 * which disk is put in the drive and whether brokenPfx plays. BreakDown and Open change the state
 * at once and leave the last step to a finally block, after their wait.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A barrier across a trail, run by a disk. Brains break it; who brings the disk back repaired may pass.</summary>
public class BrainControlledModule_HikingGate : BrainControlledModule
{
    public enum GateState { Closed, Broken, Open }

    private const float SecondsUntilEjected = 2f, SecondsToOpen = 2f, OpenAngle = 90f;

    [Authored] private Transform barPivot;
    [Authored] private ParticleSystem brokenPfx;
    [Authored] private WorldItem worldItem;
    [Authored] private FloppyDriveController floppyDrive;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip breakClip, errorClip, openClip;

    /// <summary>From the first one sees the second through the gate.</summary>
    [Authored] private TeleportZoneData sourceZoneData, targetZoneData;
    [Authored] private GoalData breakGoal, repairGoal;
    [Authored] private SceneObject brokenSoftwareDiskPrefab, patchedSoftwareDiskPrefab;

    private GateState gateState;
    private TeleportZone targetZone;

    private static TeleportManager Ways => TeleportManager.Instance;
    private bool IsPlayerAtGate => Ways.CurrentZoneData == sourceZoneData;

    public GateState State => gateState;

    protected override void OnEnabled()
    {
        targetZone = Ways.GetZoneByData(targetZoneData);
        if (targetZone) targetZone.OnFocusStarted += TargetZone_OnFocusStarted;
        Ways.OnTeleport += TeleportManager_OnTeleport;
        floppyDrive.OnDiskInserted += FloppyDrive_OnDiskInserted;
        ShowDamage(); // whoever comes from afar may have arrived before it woke
    }

    protected override void OnStarted()
    {
        var goals = GoalManager.Instance;
        // Outside the normal game both goals are completed before they are read, so the gate
        // begins open.
        if (!ProgressionManager.IsNormalGame)
        {
            goals.CompleteGoal(breakGoal);
            goals.CompleteGoal(repairGoal);
        }
        // The repair is asked for first: an opened gate has both goals completed, and the other
        // order would make it broken again.
        InitGate(goals.IsGoalCompleted(repairGoal) ? GateState.Open : goals.IsGoalCompleted(breakGoal) ? GateState.Broken : GateState.Closed);
        if (gateState == GateState.Broken) Start(ReplaceDisk());
    }

    /// <summary>Only a saved game begins broken, and it clears the slot when somebody has taken the disk: they may have lost it.</summary>
    private IEnumerator ReplaceDisk()
    {
        var drive = floppyDrive.Get<AttachItem>();
        while (!drive.IsRestored) yield return null;
        // The state is checked again because the gate may have been opened during the wait. A new
        // disk comes only when the slot is empty and no other copy turns up, so there won't be
        // two.
        if (gateState == GateState.Broken && !floppyDrive.HasDisk && !IsDiskElsewhere()) PutDiskIn();
    }

    private bool IsDiskElsewhere()
    {
        // Disks are compared by their DiskData, so one that lies inactive somewhere in the loaded
        // scenes counts too.
        var software = SpawnUtils.GetComponentOnBaseTemplate<FloppyDiskPrefabIniter>(brokenSoftwareDiskPrefab).DiskData;
        return Array.Exists(World.Current.Scenes.FindAll<FloppyDiskController>(includeInactive: true), d => d.DiskData == software)
            || PlacesToCome.Have(brokenSoftwareDiskPrefab.Template);
    }

    // Who leaves in the middle of something finds it done on return.
    protected override void OnDisabled()
    {
        floppyDrive.OnDiskInserted -= FloppyDrive_OnDiskInserted;
        if (Ways)
        {
            Ways.OnTeleport -= TeleportManager_OnTeleport;
            if (targetZone) targetZone.OnFocusStarted -= TargetZone_OnFocusStarted;
        }
    }

    /// <summary>Sets it up, without any movement.</summary>
    public void InitGate(GateState state)
    {
        // The state comes first, since ShowDamage and PutDiskIn both read it.
        gateState = state;
        Ways.SetEnabledStateOfLink(sourceZoneData, targetZoneData, state == GateState.Open);
        ShowDamage();
        barPivot.LocalRotation = Quaternion.AngleAxis(state == GateState.Open ? OpenAngle : 0f, Vector3.Forward);
        PutDiskIn();
    }

    private void PutDiskIn()
    {
        var disk = SpawnUtils.SpawnFromTemplate<FloppyDiskController>(
            gateState == GateState.Open ? patchedSoftwareDiskPrefab : brokenSoftwareDiskPrefab, parent: this.GetTransientSceneRoot());
        disk.Name = brokenSoftwareDiskPrefab.Name; // mended on another day, it is still the same one
        floppyDrive.ForceAttachDisk(disk, accept: gateState != GateState.Broken);
    }

    private void ShowDamage()
    {
        // This runs at every teleport, so an effect that already plays is left alone rather than
        // started again.
        if (gateState != GateState.Broken || !IsPlayerAtGate) brokenPfx.Stop();
        else if (!brokenPfx.IsPlaying) brokenPfx.Play();
    }

    // ---- it breaks ----
    public void Break(BrainEffectInstance effect)
    {
        // The effect is completed in any case and at once: a brain waits neither for the ejection
        // nor for a gate that is already broken or open.
        if (gateState == GateState.Closed) Start(BreakDown());
        Complete(effect);
    }

    private IEnumerator BreakDown()
    {
        // Set before the wait, so that a second Break finds the gate no longer closed and does
        // nothing.
        gateState = GateState.Broken;
        try
        {
            GoalManager.Instance.CompleteGoal(breakGoal);
            Play(breakClip);
            ShowDamage();
            yield return Wait.Seconds(SecondsUntilEjected);
        }
        finally
        {
            if (floppyDrive) floppyDrive.EjectDisk();
        }
    }

    // ---- it is repaired ----
    private void FloppyDrive_OnDiskInserted(FloppyDriveController drive, FloppyDiskController disk)
    {
        // A broken disk in a broken gate is refused and thrown out; in a closed gate it simply
        // stays. Any other disk opens a gate that isn't open yet.
        bool isBroken = disk.RepairState == FloppyDiskController.DiskRepairState.Broken;
        if (isBroken && gateState == GateState.Broken)
        {
            Play(errorClip);
            drive.EjectDisk();
        }
        // Whoever took the disk out before the gate broke down has it mended all the same.
        else if (!isBroken && gateState != GateState.Open) Start(Open());
    }

    private IEnumerator Open()
    {
        // Set at once, so that another disk inserted while the bar moves doesn't start a second
        // opening.
        gateState = GateState.Open;
        try
        {
            // The gate can open straight from Closed, without BreakDown, so the first goal is
            // completed here as well.
            GoalManager.Instance.CompleteGoal(breakGoal);
            GoalManager.Instance.CompleteGoal(repairGoal);
            Play(openClip);
            ShowDamage();
            // The angle follows the eased progress: where the curve gives 0.5, the bar stands at
            // 45 degrees.
            yield return Wait.Over(SecondsToOpen, progress => barPivot.LocalRotation = Quaternion.AngleAxis(OpenAngle * CommonCurves.Ease.Evaluate(progress), Vector3.Forward));
        }
        finally
        {
            // The bar gets its exact end angle, and only then does the link open, so nobody passes
            // while it is still rising.
            if (barPivot) barPivot.LocalRotation = Quaternion.AngleAxis(OpenAngle, Vector3.Forward);
            if (Ways) Ways.SetEnabledStateOfLink(sourceZoneData, targetZoneData, true);
        }
    }

    private void Play(SoundClip clip)
    {
        if (clip != null) audioSource.Play(clip);
    }

    // ---- the player ----
    private void TargetZone_OnFocusStarted(TeleportZone zone, bool linkIsEnabled)
    {
        // Reported only when the player looks at the target zone while the highlighted link is not
        // active, as when the gate still bars the way.
        if (!Ways.IsCurrentlyHighlightedLinkActive) worldItem.Report(WorldEvents.INTERRUPTED);
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from) => ShowDamage();
}
