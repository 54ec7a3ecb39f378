using QuillfenVR;

/// <summary>Turns upright towards the player while they are near.</summary>
public class TurnToPlayer : Component
{
    [Authored] private float range = 3f;
    [Authored] private float degreesPerSecond = 120f;

    private Quaternion restRotation;

    protected override void OnCreated() => restRotation = Transform.Rotation;

    protected override void OnFrame()
    {
        var way = QuillfenVRStorage.Instance.MasterHMDAndInputController.HMDCamera.Transform.Position - Transform.Position;
        way.y = 0f;
        bool isNear = way.Length < range && way.Length > 0.05f;
        var wanted = isNear ? Quaternion.LookRotation(way, Vector3.Up) : restRotation;

        // Slower towards the end, as somebody who means to stop there.
        float left = Quaternion.Angle(Transform.Rotation, wanted);
        if (left > 0.5f) Transform.Rotation = Quaternion.RotateTowards(Transform.Rotation, wanted, MathF.Min(degreesPerSecond, left * 4f) * Time.Delta);
    }
}
