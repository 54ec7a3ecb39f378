namespace QuillfenVR.HandTracking;

/// <summary>How far a hand is closed.</summary>
public class GrabInputState
{
    /// <summary>1 is open, 0 is closed.</summary>
    public float GrabPercentage = 1f;

    /// <summary>How far each finger is curled: 0 is straight.</summary>
    public float[] FingerCurlPercentage { get; } = new float[(int)HandFinger.Max];
}
