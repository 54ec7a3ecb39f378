namespace QuillfenVR.Environment;

/// <summary>The waves of the open sea. The <see cref="Sea"/> beside it draws them; who floats asks here how high they stand.</summary>
/// <remarks>Map space runs from 0 to 1 across the whole ocean, which reaches <c>gridQuadrantSize</c> local units to each side.</remarks>
public class PatchOcean : Component
{
    private static readonly PropertyName WaterParams = "_WaterParams", WorldToMapspace = "_WorldToMapspace";

    [Authored] private int gridQuadrantSize = 4;

    /// <summary>How many waves there are, as an angle across map space.</summary>
    [Authored] private float displacementUVScale = 123.42f;

    /// <summary>The water rises by up to half of it; 0 is a flat sea.</summary>
    [Authored] private float displacementMaxHeight = 0.15f;

    private Matrix4x4 worldToMapspace;

    public float DisplacementUVScale { get => displacementUVScale; set => displacementUVScale = value; }
    public float DisplacementMaxHeight { get => displacementMaxHeight; set => displacementMaxHeight = value; }

    protected override void OnCreated() => UpdateOceanMaterial();

    protected override void OnDisabled() => Shader.Globals.SetVector(WaterParams, default);
    protected override void OnEnabled() => UpdateOceanMaterial();

    /// <summary>Shows changed waves, or those of an ocean that was moved.</summary>
    public void UpdateOceanMaterial()
    {
        float size = 1f / (2f * gridQuadrantSize);
        worldToMapspace = Matrix4x4.PositionRotationScale(new Vector3(0.5f, 0f, 0.5f), Quaternion.Identity, new Vector3(size, 1f, size)) * Transform.ToWorld.Inverse;
        Shader.Globals.SetMatrix(WorldToMapspace, worldToMapspace);
        Shader.Globals.SetVector(WaterParams, new Vector4(Transform.Position.y, displacementMaxHeight / 2f, displacementUVScale, 0f));
    }

    public float SampleWorldspaceOceanHeight(Vector3 position) => Transform.Position.y + SampleLocalspaceOceanHeight(position);

    /// <summary>How far the water stands over the ocean's own height at a place in the world.</summary>
    public float SampleLocalspaceOceanHeight(Vector3 position)
    {
        if (displacementMaxHeight == 0f) return 0f;

        // The shader moves the waves by the same rule.
        var place = worldToMapspace.Point(position);
        float moved = Time.Now / 20f * 36.5f;
        float wave = (MathF.Sin((place.x * displacementUVScale) + moved) + MathF.Cos((place.z * displacementUVScale) + moved)) / 2f;
        return displacementMaxHeight * ((wave * 0.5f) + 0.5f) * 0.5f;
    }
}
