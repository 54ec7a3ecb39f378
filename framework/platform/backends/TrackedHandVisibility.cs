namespace QuillfenVR;

/// <summary>Whether a bare hand is to be seen. It neither flickers when the cameras lose it for a moment, nor appears for one.</summary>
internal struct TrackedHandVisibility
{
    // Seconds of game time.
    private const float HandTrackingLowQualityThreshold = 0.85f, HandTrackingVisibileDelaySeconds = 0.25f, HandTrackingInvisibileDelaySeconds = 0.1f;

    private float lastGood, lastNotGood;
    private bool isVisible;

    public bool Update(HandTrackingController hand)
    {
        bool isHigh = hand.IsHighQualityHandTracking;
        if (isHigh || (hand.IsTracking && hand.GetLowQualityTrackingSustainedTime() < HandTrackingLowQualityThreshold))
        {
            lastGood = Time.Now;
            isVisible |= isHigh || lastGood - lastNotGood > HandTrackingVisibileDelaySeconds;
        }
        else
        {
            lastNotGood = Time.Now;
            isVisible &= lastNotGood - lastGood <= HandTrackingInvisibileDelaySeconds;
        }
        return isVisible;
    }
}
