/*
 * Times an unbroken state: Set may come every frame, as only a turn from false to true restarts
 * the clock.
 */
namespace QuillfenVR.HandTracking;

/// <summary>How long something has been so.</summary>
public struct Since
{
    private float from;

    public bool IsSo { get; private set; }
    public readonly float Seconds => IsSo ? Time.Now - from : 0f;

    public void Set(bool isSo)
    {
        if (isSo && !IsSo) from = Time.Now;
        IsSo = isSo;
    }
}
