/*
 * Turns the authored groups into a lookup from each point to those it excludes, then lets child
 * events drive it. Attaching deactivates the scene objects of the excluded points; detaching
 * reactivates those that no other point still blocks. The lookup must be filled before enabling,
 * which subscribes to the points found in it.
 */
namespace QuillfenVR;

/// <summary>Points that exclude each other: while one of a group holds a child, the others are switched off.</summary>
public class AttachPointMutex : Component
{
    public class MutexGroup
    {
        public AttachPoint[] AttachPoints = new AttachPoint[2];
    }

    [Authored] private MutexGroup[] mutexGroups = [];

    // For each point those that it switches off; always both ways.
    private readonly Dictionary<AttachPoint, List<AttachPoint>> inhibitionLookup = [];

    protected override void OnCreated()
    {
        // Pairs each point with those after it: three points give 0-1, 0-2 and 1-2, a single one
        // gives nothing.
        foreach (var group in mutexGroups)
            for (int i = 0; i < group.AttachPoints.Length; i++)
                for (int k = i + 1; k < group.AttachPoints.Length; k++) AddMutexPair(group.AttachPoints[i], group.AttachPoints[k]);
    }

    protected override void OnEnabled()
    {
        foreach (var point in inhibitionLookup.Keys)
        {
            // A child that hung here before the subscription raises no event now, so its effect is
            // applied by hand; the handler ignores the attachment, hence null.
            if (point.IsParent) AttachPoint_OnChildAttached(point, null);
            point.OnChildAttached += AttachPoint_OnChildAttached;
            point.OnChildDetached += AttachPoint_OnChildDetached;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var point in inhibitionLookup.Keys)
        {
            point.OnChildAttached -= AttachPoint_OnChildAttached;
            point.OnChildDetached -= AttachPoint_OnChildDetached;
        }
    }

    public void AddMutexPair(AttachPoint p1, AttachPoint p2)
    {
        if (p1 == null || p2 == null)
        {
            Log.Error("null or missing AttachPoint specified in AttachPointMutex.", this);
            return;
        }
        TryAddToLookup(p1, p2);
        TryAddToLookup(p2, p1);
    }

    public void TryAddToLookup(AttachPoint key, AttachPoint val)
    {
        if (!inhibitionLookup.TryGetValue(key, out var inhibited)) inhibitionLookup[key] = inhibited = [];
        // Two groups may share a pair; it is listed once.
        if (!inhibited.Contains(val)) inhibited.Add(val);
    }

    private void AttachPoint_OnChildAttached(AttachPoint thisPoint, Attachment attachment)
    {
        foreach (var other in inhibitionLookup[thisPoint]) other.SceneObject.SetActive(false);
    }

    private void AttachPoint_OnChildDetached(AttachPoint thisPoint, Attachment attachment)
    {
        // With pairs A-B and B-C, B stays off when A loses its child while C still holds one.
        foreach (var other in inhibitionLookup[thisPoint])
            if (!inhibitionLookup[other].Exists(static p => p.IsParent)) other.SceneObject.SetActive(true);
    }
}
