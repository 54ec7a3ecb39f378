namespace QuillfenVR;

/// <summary>The sleeve that the player's own eyes see. It thins out while it would lie across what the player looks at.</summary>
public class Sleeve : Component
{
    private const float SecondsToThin = 0.25f;
    private const float Covering = 0.08f, StillCovering = 0.13f; // metres from its middle

    // Along its middle, beyond what stays when it is thin.
    private static readonly Vector3 NearWrist = new(0f, -0.015f, -0.24f), NearElbow = new(0f, -0.06f, -0.75f);

    private static readonly PropertyName Thin = new("_Thin");

    [Authored] private Renderer cloth;
    [Authored] private Shader thinShader;

    private Shader wholeShader;

    public bool IsThin { get; set; }

    /// <summary>From 0, all of it there, to 1.</summary>
    public float Thinness { get; private set; }

    /// <summary>Whether it lies across a line of sight.</summary>
    public bool Covers(Ray sight)
    {
        Vector3 wrist = Transform.ToWorldPoint(NearWrist) - sight.origin, arm = Transform.ToWorldPoint(NearElbow) - sight.origin - wrist;
        Vector3 start = Vector3.ProjectOnPlane(wrist, sight.direction), along = Vector3.ProjectOnPlane(arm, sight.direction);
        float share = Math.Clamp(-Vector3.Dot(start, along) / MathF.Max(along.LengthSquared, 0.0001f), 0f, 1f);
        return Vector3.Dot(wrist + (arm * share), sight.direction) > 0f && (start + (along * share)).Length < (IsThin ? StillCovering : Covering);
    }

    /// <summary>Who looks back, while the hand stays ahead, would see where it ends.</summary>
    private bool EndsInView => Rig.HMDCamera.Transform.ToLocalPoint(Transform.Position).z < 0f;

    protected override void OnCreated() => wholeShader = cloth.SharedMaterial.Shader;

    protected override void OnLateFrame()
    {
        float wanted = IsThin || EndsInView ? 1f : 0f;
        if (Thinness == wanted) return;

        Thinness = Maths.MoveTowards(Thinness, wanted, Time.Delta / SecondsToThin);
        var material = cloth.Material;
        var shader = Thinness > 0f ? thinShader : wholeShader;
        if (material.Shader != shader) material.Shader = shader;
        material.SetFloat(Thin, Thinness);
    }
}
