namespace QuillfenVR;

/// <summary>The sleeve that the player's own eyes see.</summary>
public class Sleeve : ThinsOut
{
    private static readonly PropertyName Sheer = new("_Sheer");

    private const float Covering = 0.08f, StillCovering = 0.13f; // metres from its middle

    // Along its middle, beyond what stays when it is thin.
    private static readonly Vector3 NearWrist = new(0f, -0.015f, -0.24f), NearElbow = new(0f, -0.06f, -0.75f);

    private float sheerness;

    /// <summary>How far the hand has thinned out: then the cloth does so from the wrist on.</summary>
    public float Sheerness
    {
        set
        {
            if (sheerness == value) return;

            sheerness = value;
            look.Material.SetFloat(Sheer, value);
        }
    }

    public Vector3 Elbow => Transform.ToWorldPoint(NearElbow);

    /// <summary>Whether it lies across a line of sight.</summary>
    public bool Covers(Ray sight)
    {
        Vector3 wrist = Transform.ToWorldPoint(NearWrist) - sight.origin, arm = Elbow - sight.origin - wrist;
        Vector3 start = Vector3.ProjectOnPlane(wrist, sight.direction), along = Vector3.ProjectOnPlane(arm, sight.direction);
        float share = Math.Clamp(-Vector3.Dot(start, along) / MathF.Max(along.LengthSquared, 0.0001f), 0f, 1f);
        return Vector3.Dot(wrist + (arm * share), sight.direction) > 0f && (start + (along * share)).Length < (IsThin ? StillCovering : Covering);
    }

    /// <summary>Who looks back, while the hand stays ahead, would see where it ends.</summary>
    protected override bool IsOutOfPlace => Rig.HMDCamera.Transform.ToLocalPoint(Transform.Position).z < 0f;
}
