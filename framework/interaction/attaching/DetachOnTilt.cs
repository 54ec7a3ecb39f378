using System.Collections;

namespace QuillfenVR;

/// <summary>Lets what hangs on a point fall off when it is tipped: a turned plate loses its food.</summary>
public class DetachOnTilt : Component
{
    /// <summary>Degrees between the point's forward axis and straight up.</summary>
    [Authored] private float maxTilt = 45f;

    /// <summary>Off, they fall one after the other, the last first.</summary>
    [Authored] private bool detachAllChildrenAtOnce = true;
    [Authored] private AttachPoint attachPoint;

    private readonly Wait untilNextLook = Wait.Seconds(0.1f);
    private Routine detecting;

    protected override void OnEnabled()
    {
        if (attachPoint.IsParent) BeginDetecting();
        attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached += AttachPoint_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        StopDetecting();
        attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
    }

    private void AttachPoint_OnChildAttached(AttachPoint thisPoint, Attachment attachment) => BeginDetecting();

    private void AttachPoint_OnChildDetached(AttachPoint thisPoint, Attachment attachment)
    {
        if (!thisPoint.IsAttached) StopDetecting();
    }

    private void BeginDetecting() => detecting ??= Start(DetectTiltAsync());

    private void StopDetecting()
    {
        Stop(detecting);
        detecting = null;
    }

    private IEnumerator DetectTiltAsync()
    {
        while (true)
        {
            yield return untilNextLook;

            if (attachPoint.IsRefilling || GetAbove<IPacksThings>() is not null || Vector3.Angle(Vector3.Up, attachPoint.Transform.Forward) <= maxTilt) continue;

            for (int left = detachAllChildrenAtOnce ? attachPoint.NumChildren : 1; left > 0 && attachPoint.IsParent; left--)
                attachPoint.LastAttachedPoint.ForceDetachFromParent(playEffects: true, mute: false);
        }
    }
}
