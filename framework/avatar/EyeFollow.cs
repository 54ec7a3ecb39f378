namespace QuillfenVR;

/// <summary>An eye that is painted on a surface: its pupil is where the line from behind it to what it looks at comes out.</summary>
public class EyeFollow : Component
{
    private const float FarthestSurface = 10f;

    [Authored] private Renderer eyeRenderer;
    [Authored] private Transform Target, EyeTargeter;

    /// <summary>Only the eyes' surfaces.</summary>
    [Authored] private int layerMask = 1;

    /// <summary>How much of its picture an eye shows: the more, the smaller the pupil.</summary>
    [Authored] public float EyeScale = 1f;

    private MeshCollider surface;

    protected override void OnStarted()
    {
        surface = eyeRenderer.GetBelow<MeshCollider>();
        if (surface.Mesh == null) surface.Mesh = ((MeshRenderer)eyeRenderer).Mesh;
        eyeRenderer.Material.MainTexture.Wrap = TextureWrap.Clamp; // there is one pupil
    }

    protected override void OnFrame()
    {
        var way = (Target.Position - EyeTargeter.Position).Normalized;
        if (!Physics.Raycast(EyeTargeter.Position, way, out var hit, FarthestSurface, layerMask) || hit.Collider != surface) return;

        var middle = (Vector2.One * 0.5f) - (hit.Uv * EyeScale);
        eyeRenderer.Material.SetVector(PropertyName.MainTextureArea, new Vector4(EyeScale, EyeScale, middle.x, middle.y));
    }
}
