namespace QuillfenVR;

// Mallets, picks and axes wait over what the pointer is on, and come down when they are used.
public partial class DesktopPlayer
{
    private static readonly float[] strikeSlants = [1.3f, 0.7f, 0.2f, -0.7f];

    private const float OverStruck = 0.012f, RightOver = 0.015f, LongestWayThere = 0.5f, StrikesOn = 0.05f; // metres, seconds, half pictures

    private RayHit struck;
    private Vector2 struckAt;
    private float strokeEnds;
    private bool isStriking, comesDown;

    /// <summary>
    /// However short the key is pressed, the tip goes all the way down onto what was meant. It goes no deeper before the next stroke, whatever breaks;
    /// but who moves the pointer meanwhile strikes what is there, too.
    /// </summary>
    private bool Strike(ref RayHit hit, Vector3 tip)
    {
        hit = OntoTop(hit);
        if (controls.use.IsDown && (!isStriking || Vector2.Distance(pointer, struckAt) > StrikesOn))
        {
            if (!isStriking) (comesDown, strokeEnds) = (false, Time.RealNow + LongestWayThere);
            (isStriking, struck, struckAt) = (true, hit, pointer);
        }
        isStriking &= controls.use.IsDown || Time.RealNow < strokeEnds;
        if (!isStriking) return false;

        hit = struck;
        if (!comesDown && Vector3.ProjectOnPlane(tip - hit.Point, hit.Normal).Length < RightOver) (comesDown, strokeEnds) = (true, Time.RealNow + ShortestPress);
        return comesDown;
    }

    /// <summary>From beside, where the hand hides nothing, unless something stands there; then ever steeper, and from the other side.</summary>
    private Vector3 FindWayToStrike(in RayHit hit, Vector3 aside, float length)
    {
        var from = hit.Point + (hit.Normal * OverStruck);
        foreach (float slant in strikeSlants)
        {
            var into = ((aside * slant) - hit.Normal).Normalized;
            if (!FindSurface(from, -into, out _, length)) return into;
        }
        return ((aside * strikeSlants[0]) - hit.Normal).Normalized;
    }
}
