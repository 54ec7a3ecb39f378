using QuillfenVR.Teleportation;

/// <summary>A needle that knows where north is. In one place it is sure of nothing.</summary>
public class CompassPointer : Component
{
    /// <summary>The part of the way to where it swings next that it goes each 90th of a second.</summary>
    private const float Swing = 0.4f, Steps = 90f;

    [Authored] private TeleportZoneData spinZoneData;

    protected override void OnFrame()
    {
        if (spinZoneData != null && TeleportManager.Instance.CurrentZoneData == spinZoneData)
        {
            float share = 1f - MathF.Pow(1f - Swing, Time.Delta * Steps);
            Transform.LocalRotation = Quaternion.Euler(Vector3.Lerp(Transform.LocalRotation.EulerAngles, new(0f, SharedRandom.Range(0, 360), 0f), share));
            return;
        }
        Transform.Rotation = Quaternion.Euler(0f, 1f, 0f);
        Transform.LocalRotation = Quaternion.Euler(0f, Transform.LocalRotation.EulerAngles.y, 0f);
    }
}
