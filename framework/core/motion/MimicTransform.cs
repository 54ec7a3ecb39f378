namespace QuillfenVR;

/// <summary>Stands to its root as another object stands to its own, or as that one's mirror image.</summary>
public class MimicTransform : Component
{
    // Without a root the world is meant.
    [Authored] private Transform source;
    [Authored] private Transform sourceRoot;
    [Authored] private Transform mimicRoot;
    [Authored] private bool mirrorZ;

    public void SetSource(Transform newSource) => source = newSource;
    public void SetRoots(Transform ofSource, Transform ofMimic) => (sourceRoot, mimicRoot) = (ofSource, ofMimic);

    public static void Mimic(Transform source, Transform sourceRoot, Transform mimic, Transform mimicRoot, bool mirrorZ)
    {
        if (source == null || mimic == null) return;

        var (position, rotation, _) = GetMimic(source, sourceRoot, mimicRoot, mirrorZ);
        mimic.SetPose(position, rotation);
    }

    /// <summary>The pose in the world, and how much larger things are there.</summary>
    public static (Vector3 Position, Quaternion Rotation, float Scale) GetMimic(Transform source, Transform sourceRoot, Transform mimicRoot, bool mirrorZ)
    {
        var pose = source == null ? Matrix4x4.Identity : source.ToWorld;
        if (sourceRoot != null) pose = sourceRoot.ToWorld.Inverse * pose;
        if (mirrorZ) pose = Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new Vector3(1f, 1f, -1f)) * pose;
        if (mimicRoot != null) pose = mimicRoot.ToWorld * pose;

        float scale = Scale(mimicRoot) / Scale(sourceRoot);
        return (pose.Position, Quaternion.LookRotation(pose.Vector(Vector3.Forward), pose.Vector(Vector3.Up)), float.IsFinite(scale) ? scale : 1f);

        static float Scale(Transform root) => root == null ? 1f : root.LocalScale.x;
    }

    protected override void OnLateFrame() => Mimic(source, sourceRoot, Transform, mimicRoot, mirrorZ);
}
