namespace QuillfenVR.HandTracking.DebugData;

// The last seconds of one hand, as HandTrackingDebugger writes them. The field names are those in the file.

public sealed class HandSnapshots
{
    /// <summary>The oldest first.</summary>
    public HandSnapshot[] snapshots = [];
    public HandReleaseSnapshot releaseSnapshot = new() { releaseeName = "" };
}

public struct HandSnapshot
{
    public Vector3 headPosition;
    public Quaternion headRotation;

    /// <summary>How the hand was in the last physics step, and in the frame after it.</summary>
    public HandPose fixedUpdateHandPose, updateHandPose;
    public float deltaTime;
    public bool isTracking, isHighQualityTracking;

    /// <summary>Where the wrist was.</summary>
    public Vector3 position;
    public Quaternion rotation;
    public HandBoneSnapshot[] boneSnapshots;
    public HandBoneColliderSnapshot[] boneColliderSnapshots;
    public float grabPercentage;
    public bool released;
}

public struct HandBoneSnapshot
{
    public HandBoneId id;
    public Vector3 position;
    public Quaternion rotation;
    public int parentIndex;
}

public struct HandBoneColliderSnapshot
{
    public bool enabled;
    public Vector3 rigidbodyPosition;
    public Quaternion rigidbodyRotation;
    public Vector3 colliderCenter;
    public Quaternion colliderRotation;
    public float height, radius;
}

public struct HandReleaseSnapshot
{
    public string releaseeName;
    public Vector3 releaseVelocity, releaseAngularVelocity;
}
