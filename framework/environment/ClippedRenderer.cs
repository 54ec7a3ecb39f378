namespace QuillfenVR;

/// <summary>Hides what of a renderer lies on one side of a plane that moves. Its material has the shader
/// <c>Clipped</c>, or another that knows <c>vCustomClippingPlane</c>.</summary>
public class ClippedRenderer : Component
{
    public enum ClipSide { Behind, InFront }

    private static readonly PropertyName clippingPlaneParamId = "vCustomClippingPlane";

    [Authored] private Renderer targetRenderer;

    /// <summary>Stands on the plane and looks along its normal.</summary>
    [Authored] private Transform clippingPlaneAnchor;
    [Authored] private ClipSide clippedSide;

    protected override void OnLateFrame()
    {
        if (clippingPlaneAnchor == null) return;

        var normal = clippingPlaneAnchor.Forward;
        var plane = new Vector4(normal.x, normal.y, normal.z, Vector3.Dot(clippingPlaneAnchor.Position, normal));
        targetRenderer.Material.SetVector(clippingPlaneParamId, clippedSide == ClipSide.InFront ? plane * -1f : plane);
    }

    protected override void OnDisabled()
    {
        if (targetRenderer != null) targetRenderer.Material.SetVector(clippingPlaneParamId, default);
    }
}
