namespace Corvane.Paths;

/// <summary>Which of an object's axes runs along the path.</summary>
public enum AlignDirection { YForward, ZForward }

/// <summary>An object's place on a path.</summary>
public class PathAlignObject
{
    [Authored] public Transform transform;
    [Authored] public float alpha;

    /// <summary>Degrees about the path.</summary>
    [Authored] public float rotAngle;

    /// <summary>Metres away from the path, and to which side: degrees from its normal.</summary>
    [Authored] public float offset, offsetAngle;
    [Authored] public AlignDirection alignDirection;
}

/// <summary>Hangs things along a path, as lampions on a cord.</summary>
public class PathAligner : Component
{
    [Authored] private PathBase path;
    [Authored] private PathAlignObject[] pathAlignObjects = [];

    protected override void OnCreated()
    {
        if (!path) path = PathBase.Beside(this);
        AlignObjects();
    }

    public void AlignObjects()
    {
        if (!path) return;

        foreach (var aligned in pathAlignObjects)
            if (aligned.transform) Align(aligned);
    }

    private void Align(PathAlignObject aligned)
    {
        Vector3 way = path.GetDirection(aligned.alpha), normal = path.GetNormal(aligned.alpha);
        var offset = Quaternion.AngleAxis(aligned.offsetAngle, way) * normal * aligned.offset;
        var rotation = aligned.alignDirection == AlignDirection.YForward ? Quaternion.LookRotation(normal, way) : Quaternion.LookRotation(way, normal);
        aligned.transform.SetPose(path.GetPoint(aligned.alpha) + offset, Quaternion.AngleAxis(aligned.rotAngle, way) * rotation);
    }
}
