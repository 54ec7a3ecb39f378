using System.Collections;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Slides a fixture until its end point is as high as the player's head, for as long as the player stands in front of it.</summary>
public class MatchHeadHeight : Component
{
    private const float LeastLength = 0.00001f;

    [Authored] private Transform pivot;

    /// <summary>What is to meet the head. It moves with the pivot.</summary>
    [Authored] private Transform endPoint;

    /// <summary>A handle that goes along, if there is one.</summary>
    [Authored] private GrabbableSlider slider;
    [Authored] private Vector3 pivotFullyRetractedLocalPos, pivotFullyExtendedLocalPos;

    /// <summary>How fast it follows, per second.</summary>
    [Authored] private float snappiness = 5f;
    [Authored] private float headHeightOffset;

    /// <summary>Where the player stands in front of it.</summary>
    [Authored] private TeleportZoneData teleportZoneData;

    private Vector3 pivotExtensionVector, endPointOffset;
    private Routine matchHeightCoroutine;

    protected override void OnCreated()
    {
        pivotExtensionVector = pivotFullyExtendedLocalPos - pivotFullyRetractedLocalPos;
        endPointOffset = pivot.Parent.ToLocalVector(endPoint.Position - pivot.Position);
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        Follow(TeleportManager.Instance.CurrentZoneData == teleportZoneData);
    }

    protected override void OnDisabled()
    {
        Follow(false);
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from) => Follow(to.TeleportZoneData == teleportZoneData);

    private void Follow(bool isPlayerHere)
    {
        if (isPlayerHere == matchHeightCoroutine is { IsRunning: true }) return;

        if (isPlayerHere) matchHeightCoroutine = Start(MatchHeightAsync());
        else Stop(matchHeightCoroutine);
    }

    private IEnumerator MatchHeightAsync()
    {
        var zone = TeleportManager.Instance.CurrentZone;
        while (zone != null)
        {
            Match(zone.Transform, Time.Delta * snappiness);
            yield return null;
        }
    }

    public void MatchHeightImmediate()
    {
        if (TeleportManager.Instance.CurrentZone is var zone && zone != null) Match(zone.Transform, 1f);
    }

    /// <summary>In the space of the zone, whose floor may be tilted or moving.</summary>
    private void Match(Transform zone, float share)
    {
        float headHeight = zone.ToLocalPoint(Rig.Head.Transform.Position).y + headHeightOffset;
        float start = zone.ToLocalPoint(pivot.Parent.ToWorldPoint(pivotFullyRetractedLocalPos + endPointOffset)).y;
        float length = pivotExtensionVector.Length;
        float rise = zone.ToLocalVector(pivot.Parent.ToWorldVector(pivotExtensionVector)).Normalized.y;
        float t = length > LeastLength && MathF.Abs(rise) > LeastLength ? Maths.Clamp01((headHeight - start) / rise / length) : 0f;
        var target = Vector3.Lerp(pivotFullyRetractedLocalPos, pivotFullyExtendedLocalPos, t);
        pivot.LocalPosition = Vector3.Lerp(pivot.LocalPosition, target, share);
        if (slider != null) slider.SetNormalizedAxisValue(t);
    }
}
