using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>As long as it is there, the game stands still and is seen from one spot, as a weak device draws it: to measure one picture in peace.</summary>
public class PSVRGPUProfiling : Component
{
    // For each view: from where one looks, where the camera hangs, and the place that is open.
    [Authored] private Transform[] viewTransforms = [], cameraToolViewTransforms = [];
    [Authored] private TeleportZoneData[] viewTeleportZoneDatas = [];
    [Authored] private int viewIndex;

    /// <summary>Draws a picture of its own; may be left out.</summary>
    [Authored] private SceneObject cameraTool;
    [Authored] private bool enableCameraTool;

    /// <summary>Removes it. Brains can't: they stand still, too.</summary>
    [Authored] private InputAction end;

    private readonly LensRequest<float> standstill = new(nameof(PSVRGPUProfiling), 0f);
    private PerformanceLevel levelBefore;

    protected override void OnEnabled()
    {
        end.Enable();
        QuillfenVRStorage.Instance.TimeScaleLens.AddRequest(standstill);
        TeleportManager.Instance.Teleport(viewTeleportZoneDatas[viewIndex], instant: true);
        Rig.ScreenFader.Enabled = false;
        levelBefore = FenPlatformManager.GetPerformanceLevel();
        FenPlatformManager.SetOverridePerformanceLevel(true, PerformanceLevel.BelowAverage);
        if (cameraTool == null) return;

        cameraTool.SetActive(enableCameraTool);
        if (!enableCameraTool) return;

        cameraTool.Transform.SetParent(cameraToolViewTransforms[viewIndex]);
        cameraTool.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }

    protected override void OnFrame()
    {
        if (end.WentDown) Destroy(SceneObject);
    }

    protected override void OnDisabled()
    {
        QuillfenVRStorage.Instance?.TimeScaleLens.RemoveRequest(standstill);
        FenPlatformManager.SetOverridePerformanceLevel(true, levelBefore);
        if (Rig.Alive is { } rig) rig.ScreenFader.Enabled = true;
    }

    /// <summary>The head may do what it likes.</summary>
    protected override void OnLateFrame() => Rig.CameraTransform.SetPose(viewTransforms[viewIndex].Position, viewTransforms[viewIndex].Rotation);
}
