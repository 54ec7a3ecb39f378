namespace QuillfenVR;

/// <summary>Stands where the player stands, and turns as they do: what hangs on it is before them wherever they look.</summary>
public class StandsWithPlayer : Component
{
    [Authored] private Transform eyes;

    // The line between the ears is level also for who looks at their feet.
    protected override void OnLateFrame() => Transform.SetLocalPose(
        MathUtils.SetY(eyes.LocalPosition, 0f), Quaternion.LookRotation(Vector3.Cross(eyes.LocalRotation * Vector3.Right, Vector3.Up), Vector3.Up));
}
