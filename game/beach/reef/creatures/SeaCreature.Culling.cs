/*
 * Creates a culling group on weak hardware only, and keeps it at the creature's desired position.
 * Each physics step asks RefreshVisibility after the swimming is worked out, and moves the physics
 * body only if it returns true. Without a group it returns true.
 */
using QuillfenVR;

// On weak hardware, one that nobody sees isn't drawn, and its body rests: it only knows where it would be.
public partial class SeaCreature
{
    private SceneObject body, cullingRoot;
    private Transform alwaysSyncTransform;
    private MultiCameraCullingGroup cullingGroup;
    private bool lastCullingVisibility = true;

    protected override void OnEnabled()
    {
        // body comes from Setup, so that must run before this, or the creature goes without
        // culling.
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard || !CustomCullingManager.Instance || body == null) return;

        float radius = 1f;
        cullingRoot = body;
        if (body.TryGet(out SeaCreatureBody look))
            (radius, cullingRoot, alwaysSyncTransform) = (look.CullingSphereRadius, look.CullingRoot, look.AlwaysRemainSyncedTransform);
        cullingGroup = CustomCullingManager.Instance.CreateCullingGroup(radius);
        cullingGroup.SetWorldPosition(desiredPosition);
    }

    protected override void OnDisabled()
    {
        if (cullingGroup is null) return;

        CustomCullingManager.Instance?.ReleaseCullingGroup(cullingGroup);
        cullingGroup = null;
    }

    /// <returns>Whether its body has to be where it is.</returns>
    private bool RefreshVisibility()
    {
        if (cullingGroup is null) return true;

        bool isVisible = cullingGroup.IsVisible;
        if (isVisible != lastCullingVisibility)
        {
            cullingRoot.SetActive(isVisible);
            // Undoes the offset that the line below gave it while the body stayed behind.
            if (isVisible && alwaysSyncTransform != null) alwaysSyncTransform.LocalPosition = Vector3.Zero;
            lastCullingVisibility = isVisible;
        }
        // The body isn't moved while hidden, so this one transform is set to the desired pose at
        // each step.
        if (!isVisible && alwaysSyncTransform != null) alwaysSyncTransform.SetPose(desiredPosition, desiredRotation);
        return isVisible;
    }
}
