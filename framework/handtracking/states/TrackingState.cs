namespace QuillfenVR.HandTracking;

/// <summary>How well a hand is seen.</summary>
public class TrackingState
{
    public Since Tracking, ValidPose, HighQuality, LowQuality;

    /// <summary>Since the player laid the controller down.</summary>
    public bool HandEverTrackedHighQuality;
    public float LastTrackingTime;
}
