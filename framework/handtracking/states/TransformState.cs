namespace QuillfenVR.HandTracking;

/// <summary>Where a hand is, or was when it was last seen.</summary>
public sealed class TransformState
{
    public HandBonePose Pose { get; set; } = HandBonePose.Default;
    public bool IsPositionLost { get; private set; }
    public Vector3 TrackingLossPosition { get; private set; }

    public void See() => IsPositionLost = false;

    /// <summary>Counts once for each time that it vanishes.</summary>
    public void Lose(Vector3 at)
    {
        if (!IsPositionLost) (IsPositionLost, TrackingLossPosition) = (true, at);
    }
}
