using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Lets animations of a zone that the player is not in rest, on devices that need it.</summary>
public class ToggleAnimationBasedOnCurrentZone : CurrentZoneToggle
{
    [Authored] private ClipPlayer animationToToggle;
    [Authored] private Animator animatorToToggle;
    [Authored] private bool onlyOnLowPerformance = true;

    /// <summary>Its zones are monitored, too.</summary>
    [Authored] private BotLowPerfCullingData botCullingZoneData;

    /// <summary>There exactly while the animations run.</summary>
    [Authored] private List<SceneObject> objectsToBeActiveWhenInZone = [];

    private bool hasBeenInZone;

    protected override void OnCreated()
    {
        if (botCullingZoneData != null) TeleportZonesToMonitor.AddRange(botCullingZoneData.Zones);
    }

    protected override void OnEnabled()
    {
        if (onlyOnLowPerformance && !FenPlatformManager.IsPerformanceLevelBelowStandard) Destroy(this);
        else base.OnEnabled();
    }

    // The monitored zones are those from which nobody sees it.
    protected override void Apply(bool isIn)
    {
        hasBeenInZone |= isIn;
        if (!hasBeenInZone) return;

        if (animationToToggle) animationToToggle.Enabled = !isIn;
        if (animatorToToggle) animatorToToggle.Enabled = !isIn;
        objectsToBeActiveWhenInZone.SetActive(!isIn);
    }
}

/// <summary>Hides a part of an item while it hangs somewhere out of the player's sight.</summary>
public class ToggleAttachedObjectBasedOnCurrentZone : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private AttachRelationData attachRelation;
    [Authored] private List<TeleportZoneData> teleportZonesToMonitor = [];
    [Authored] private List<Renderer> renderersToBeDisabledWhenInZone = [];
    [Authored] private List<SceneObject> objectsToBeInactiveWhenInZone = [];
    [Authored] private bool onlyOnLowPerformancePlatforms = true;

    private bool isHidden;

    protected override void OnEnabled()
    {
        if (onlyOnLowPerformancePlatforms && !FenPlatformManager.IsPerformanceLevelBelowStandard)
        {
            Destroy(this);
            return;
        }
        if (!attachItem) attachItem = Get<AttachItem>();
        if (attachItem)
        {
            attachItem.OnAttached += AttachmentChanged;
            attachItem.OnDetached += AttachmentChanged;
        }
        TeleportManager.Instance.OnTeleport += Teleport;
        Review(TeleportManager.Instance.CurrentZoneData);
    }

    protected override void OnDisabled()
    {
        if (attachItem is not null)
        {
            attachItem.OnAttached -= AttachmentChanged;
            attachItem.OnDetached -= AttachmentChanged;
        }
        TeleportManager.Instance?.OnTeleport -= Teleport;
    }

    private void AttachmentChanged(AttachItem item, Attachment attachment) => Review(TeleportManager.Instance.CurrentZoneData);

    private void Teleport(TeleportZone to, TeleportZone from)
    {
        if (to) Review(to.TeleportZoneData);
    }

    private void Review(TeleportZoneData zone)
    {
        bool hidden = teleportZonesToMonitor.Contains(zone) && attachItem && attachItem.HasParent && attachItem.ParentAttachment.RelationData == attachRelation;
        if (hidden == isHidden) return;

        isHidden = hidden;
        renderersToBeDisabledWhenInZone.SetEnabled(!hidden, this);
        objectsToBeInactiveWhenInZone.SetActive(!hidden, this);
    }
}

/// <summary>Is there only while the player is in one zone.</summary>
public class ToggleGameObjectsIfInZone : Component
{
    [Authored] private TeleportZoneData zoneData;

    // It has to hear of the way back while it is switched off.
    protected override void OnStarted()
    {
        TeleportManager.Instance?.OnTeleport += Teleport;
    }

    protected override void OnDestroyed() => TeleportManager.Instance?.OnTeleport -= Teleport;

    private void Teleport(TeleportZone to, TeleportZone from) => SceneObject.SetActive(to && to.TeleportZoneData == zoneData);
}

/// <summary>Shows some things to who is near, and others to who is far away.</summary>
public class ToggleObjectBasedOnDistance : Component
{
    private const float Here = 8f; // metres

    /// <summary>The frame in which one of them was switched last: many at once would make it a long one.</summary>
    private static readonly PerWorld<int> LastSwitch = new();

    [Authored] private SceneObject[] objectsWithinDistance = [], objectsBeyondDistance = [];

    /// <summary>Metres between the player's zone and this object.</summary>
    [Authored] private float distance = 8f;
    [Authored] private bool lowPerformancePlatformsOnly;

    private bool? isInZone;

    protected override void OnEnabled()
    {
        if (lowPerformancePlatformsOnly && !FenPlatformManager.IsPerformanceLevelBelowStandard)
        {
            Destroy(this);
            return;
        }
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnTeleport += Teleport;
        Teleport(TeleportManager.Instance.CurrentZone, null);
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleport;

    private void Teleport(TeleportZone to, TeleportZone from)
    {
        if (!to || !IsActive) return; // its place may have fallen asleep just before

        // On the way in, the player still stands in another scene, whose places may have the same coordinates.
        float away = to.SceneObject.Scene == SceneObject.Scene ? Vector3.Distance(to.Position, Transform.Position) : float.PositiveInfinity;
        StopRoutines();
        if (away < distance != isInZone) Start(Switch(away < distance, atOnce: away < Here || isInZone is null));
    }

    private IEnumerator Switch(bool isNear, bool atOnce)
    {
        while (!atOnce)
        {
            yield return null;
            atOnce = LastSwitch.Value != Time.FrameCount;
        }
        LastSwitch.Value = Time.FrameCount;
        isInZone = null; // half switched, until all are
        if (isNear && TeleportManager.Instance.IsArriving)
            foreach (var thing in objectsWithinDistance)
                if (thing) yield return thing.Awaken();
        objectsWithinDistance.SetActive(isNear);
        objectsBeyondDistance.SetActive(!isNear);
        isInZone = isNear;
    }
}

/// <summary>A buoy that floats for who is near, and only seems to for who is far away.</summary>
public class ToggleBuoyPartsOnTeleport : Component
{
    [Authored] private TeleportZoneData zoneData;
    [Authored] private SceneObject[] activeGOsInZone = [];
    [Authored] private Collider[] enableCollidersInZone = [];
    [Authored] private SceneObject[] activeGOsNotInZone = [];
    [Authored] private Collider[] enableCollidersNotInZone = [];
    [Authored] private Body[] enableRBsInZone = [];

    /// <summary>Weak devices get the one instead of the other, for good.</summary>
    [Authored] private SceneObject rootObjectToDisableForLowPerf, rootObjectToEnableForLowPerf;

    protected override void OnEnabled()
    {
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard) TeleportManager.Instance.OnTeleport += Teleport;
        Start(SetUp());
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleport;

    private System.Collections.IEnumerator SetUp()
    {
        yield return null; // its parts wake first

        if (FenPlatformManager.IsPerformanceLevelBelowStandard) Simplify();
        else Apply(TeleportManager.Instance.CurrentZoneData);
    }

    private void Simplify()
    {
        activeGOsInZone.SetActive(false);
        foreach (var collider in enableCollidersInZone) collider.SceneObject.SetActive(false);
        rootObjectToDisableForLowPerf.SetActive(false);
        rootObjectToEnableForLowPerf.SetActive(true);
    }

    private void Teleport(TeleportZone to, TeleportZone from) => Apply(to.TeleportZoneData);

    private void Apply(TeleportZoneData zone)
    {
        bool isIn = zone == zoneData;
        foreach (var body in enableRBsInZone) body.IsKinematic = !isIn;
        activeGOsInZone.SetActive(isIn);
        foreach (var collider in enableCollidersInZone) collider.Enabled = isIn;
        activeGOsNotInZone.SetActive(!isIn);
        foreach (var collider in enableCollidersNotInZone) collider.Enabled = !isIn;
    }
}
