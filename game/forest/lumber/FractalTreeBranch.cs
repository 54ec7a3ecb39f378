using QuillfenVR;

/// <summary>A branch, from whose tip two others grow.</summary>
public class FractalTreeBranch : Component
{
    [Authored] private Transform startTransform, endTransform;

    public Transform StartTransform => startTransform;
    public Transform EndTransform => endTransform;
    public bool HasBranched { get; private set; }

    public void SetHasBranched(bool hasBranched) => HasBranched = hasBranched;

    /// <summary>One more branch at the tip, so much smaller than this one and turned by so many degrees.</summary>
    /// <param name="direction">Left or right; the angle says it, too.</param>
    public FractalTreeBranch Branch(int direction, float angle, float scale, FractalTreeBranch template)
    {
        var branch = SpawnUtils.SpawnFromTemplate(template, endTransform.Position, endTransform.Rotation * Quaternion.AngleAxis(angle, Vector3.Right), endTransform);
        branch.Transform.LocalScale *= scale;
        return branch;
    }
}
