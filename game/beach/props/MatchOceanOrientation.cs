using QuillfenVR;
using QuillfenVR.Environment;

/// <summary>Rides the sea: as high as the water, and tilted like it, with its own heading.</summary>
public class MatchOceanOrientation : Component
{
    /// <summary>What is moved: the object in each frame, or its body in each step of physics.</summary>
    public enum Mode { Transform, Rigidbody }

    // Around the place, evenly: the corners of the triangle that says how the water slopes.
    private static readonly Vector3 Ahead = new(0f, 0f, 1f), Right = new Vector3(0.666f, 0f, -1f).Normalized, Left = new Vector3(-0.666f, 0f, -1f).Normalized;

    [Authored] private PatchOcean patchOcean;
    [Authored] private Mode mode;
    [Authored] private Body rb;

    /// <summary>Metres.</summary>
    [Authored] private float sampleDist = 1f;

    private float originalEulerY;

    protected override void OnCreated() => originalEulerY = Transform.Rotation.EulerAngles.y;

    protected override void OnFrame()
    {
        if (mode != Mode.Transform || patchOcean == null) return;

        var (position, rotation) = PoseAt(Transform.Position);
        Transform.SetPose(position, rotation);
    }

    protected override void OnPhysicsStep()
    {
        if (mode != Mode.Rigidbody || patchOcean == null) return;

        var (position, rotation) = PoseAt(rb.Position);
        if (rb.IsKinematic) rb.MoveTo(position, rotation);
        else rb.SetPose(position, rotation);
    }

    private (Vector3 Position, Quaternion Rotation) PoseAt(Vector3 place)
    {
        var (ahead, right, left) = (OnWater(place + (Ahead * sampleDist)), OnWater(place + (Right * sampleDist)), OnWater(place + (Left * sampleDist)));
        var up = Vector3.Cross(ahead - left, right - left);
        return (OnWater(place), Quaternion.FromTo(Vector3.Up, up) * Quaternion.Euler(0f, originalEulerY, 0f));
    }

    private Vector3 OnWater(Vector3 place) => MathUtils.SetY(place, patchOcean.SampleWorldspaceOceanHeight(place));
}
