namespace QuillfenVR.HandTracking;

/// <summary>How far a hand is closed.</summary>
public class GrabInputState
{
    /// <summary>1 is open, 0 is closed.</summary>
    public float GrabPercentage = 1f;

    /// <summary>Of each finger: 0 is straight, 1 is curled.</summary>
    public float[] FingerCurlPercentage { get; } = new float[(int)HandFinger.Max];
}
