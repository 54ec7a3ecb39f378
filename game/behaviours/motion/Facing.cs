using QuillfenVR;

/// <summary>Always shows the player its face, or its back.</summary>
public class LookAtPlayer : Component
{
    [Authored] private bool flipZ;

    protected override void OnLateFrame()
    {
        if (QuillfenVRStorage.Instance is not { MasterHMDAndInputController: { } rig } || !rig) return;

        Transform.LookAt(rig.CameraTransform.Position);
        if (flipZ) Transform.Rotate(new Vector3(0f, 180f, 0f));
    }
}

/// <summary>Always shows its face to whoever sees it on the screen.</summary>
public class FaceCamera : Component
{
    protected override void OnFrame()
    {
        if (Camera.Main is { } camera) Transform.LookAt(camera.Transform.Position);
    }
}

/// <summary>Looks one way, however it was put there.</summary>
public class MakeObjectFaceWorldDirection : Component
{
    [Authored] private Vector3 faceDirection;

    /// <summary>Goes on facing there when it is turned later.</summary>
    [Authored] private bool continuous;

    protected override void OnEnabled() => Face();

    protected override void OnFrame()
    {
        if (continuous) Face();
    }

    private void Face()
    {
        if (faceDirection.Length > 1e-5f) Transform.Forward = faceDirection.Normalized;
    }
}
