namespace QuillfenVR;

/// <summary>Knows which colliders were in its trigger at the last physics step, also when one of them went without saying so.</summary>
public class OnStayTriggerRecorder : Component
{
    [Authored] private bool ignoreTriggers = true;

    /// <summary>Counts only what physics moves.</summary>
    [Authored] private bool ignoreIsKinematicOrNonRigidbodies;

    // Two lists in step: each collider, and whether the last step has reported it.
    private readonly List<Collider> collidersWithinTrigger = [];
    private readonly List<bool> wasColliderOnStay = [];
    private bool wasFixedUpdate;

    /// <summary>The recorder's own list: read it, don't keep it.</summary>
    public List<Collider> GetCollidersWithinTrigger()
    {
        if (wasFixedUpdate) DropTheOthers();
        return collidersWithinTrigger;
    }

    protected override void OnPhysicsStep()
    {
        for (int i = 0; i < wasColliderOnStay.Count; i++) wasColliderOnStay[i] = false;
        wasFixedUpdate = true;
    }

    protected override void OnTriggerStayed(Collider other)
    {
        if (ignoreTriggers && other.IsTrigger) return;
        if (ignoreIsKinematicOrNonRigidbodies && other.Body is not { IsKinematic: false }) return;

        int place = collidersWithinTrigger.IndexOf(other);
        if (place >= 0)
        {
            wasColliderOnStay[place] = true;
            return;
        }
        collidersWithinTrigger.Add(other);
        wasColliderOnStay.Add(true);
    }

    protected override void OnFrame()
    {
        if (wasFixedUpdate) DropTheOthers();
    }

    private void DropTheOthers()
    {
        for (int i = collidersWithinTrigger.Count - 1; i >= 0; i--)
        {
            if (collidersWithinTrigger[i] != null && wasColliderOnStay[i]) continue;

            collidersWithinTrigger.RemoveAt(i);
            wasColliderOnStay.RemoveAt(i);
        }
        wasFixedUpdate = false;
    }
}
