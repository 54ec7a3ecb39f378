namespace Tidewick.Engine;

/// <summary>How far each finger is closed: 0 is stretched, 1 lies in the fist.</summary>
public readonly record struct FingerCurls(float Thumb, float Index, float Middle, float Ring, float Pinky)
{
    /// <summary>A hand at rest.</summary>
    public static FingerCurls Open => new(0.1f, 0.15f, 0.17f, 0.19f, 0.21f);
    public static FingerCurls Flat => default;
    public static FingerCurls Fist => new(1, 1, 1, 1, 1);

    /// <summary>Around a mug or a rail.</summary>
    public static FingerCurls Grip => new(0.35f, 0.5f, 0.52f, 0.54f, 0.56f);

    /// <summary>Thumb and index meet.</summary>
    public static FingerCurls Pinch => new(0.5f, 0.42f, 0.3f, 0.25f, 0.2f);
    public static FingerCurls Point => new(0.8f, 0, 1, 1, 1);

    public float this[int finger] => finger switch { 0 => Thumb, 1 => Index, 2 => Middle, 3 => Ring, _ => Pinky };

    public static FingerCurls Lerp(FingerCurls a, FingerCurls b, float t) => new(
        Maths.Lerp(a.Thumb, b.Thumb, t), Maths.Lerp(a.Index, b.Index, t), Maths.Lerp(a.Middle, b.Middle, t),
        Maths.Lerp(a.Ring, b.Ring, t), Maths.Lerp(a.Pinky, b.Pinky, t));
}
