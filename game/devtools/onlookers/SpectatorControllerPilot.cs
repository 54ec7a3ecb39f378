/*
 * Holds two components worked by input actions: one flies its object by hand, the other throws
 * copies of a prefab. TogglePiloting hands the object over between the pilot and SmoothFollow,
 * which is enabled just when OnFrame doesn't steer. Both components enable their actions in
 * OnCreated and read them in OnFrame, and they share no state.
 */
using QuillfenVR;

/// <summary>Flies a thing freely, through walls, too. Let go, it follows whom it followed before.</summary>
public class SpectatorControllerPilot : Component
{
    [Authored] private InputAction togglePiloting, leftHorizontal, leftVertical, rightHorizontal, rightVertical, heightDown, heightUp;

    /// <summary>Metres a second, degrees a second.</summary>
    [Authored] private float moveSpeed = 5f, turnSpeed = 15f;

    /// <summary>On only while somebody flies it.</summary>
    [Authored] private Component[] pilotSupportBehaviours = [];

    private SmoothFollow smoothFollow;
    private Vector3 rotation;
    private bool isPiloting;

    protected override void OnCreated()
    {
        foreach (var action in (InputAction[])[togglePiloting, leftHorizontal, leftVertical, rightHorizontal, rightVertical, heightDown, heightUp]) action.Enable();
    }

    protected override void OnEnabled()
    {
        smoothFollow = Get<SmoothFollow>();
        TogglePiloting(false);
    }

    public void TogglePiloting(bool enable)
    {
        isPiloting = enable;
        foreach (var behaviour in pilotSupportBehaviours) behaviour.Enabled = enable;
        // Taken afresh at each take-over, as the object may have turned while following; with the
        // old angles the first frame would snap it back.
        if (enable) rotation = Transform.Rotation.EulerAngles;
        smoothFollow.Enabled = !enable;
    }

    protected override void OnFrame()
    {
        if (togglePiloting.WentUp) TogglePiloting(!isPiloting);
        if (!isPiloting) return;

        // The two heights are added, so heightDown lowers the object only with a negative value,
        // and -1 and 1 together cancel out.
        var way = new Vector3(leftHorizontal.Value, heightDown.Value + heightUp.Value, leftVertical.Value);
        Transform.Position += Transform.Rotation * way * (moveSpeed * Time.Delta);
        // Summed up here and not read back from the Transform, because one and the same turn can
        // come back as different Euler angles.
        rotation += new Vector3(rightVertical.Value, rightHorizontal.Value, 0f) * (turnSpeed * Time.Delta);
        Transform.Rotation = Quaternion.Euler(rotation);
    }
}

/// <summary>Throws things at the press of a key.</summary>
public class SpectatorControllerLauncher : Component
{
    [Authored] private InputAction launch;
    [Authored] private Transform launchPoint;
    [Authored] private SceneObject launchablePrefab;

    /// <summary>Newton seconds.</summary>
    [Authored] private float launchStrength = 0.55f;

    protected override void OnCreated() => launch.Enable();

    protected override void OnFrame()
    {
        if (!launch.WentUp || launchablePrefab == null) return;

        var thing = launchablePrefab.Copy(launchPoint.Position, Quaternion.Identity);
        // The push is divided by the mass: at 0.55, a body of half a kilogram at rest leaves with
        // 1.1 metres a second.
        if (thing.Get<Body>().Alive is { } body) body.AddForce(launchPoint.Forward * launchStrength, ForceKind.Impulse);
    }
}
