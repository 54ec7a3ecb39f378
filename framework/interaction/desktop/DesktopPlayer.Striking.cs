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

    /// <summary>What is struck stays what was meant when the key went down; but who moves the pointer meanwhile strikes what is there, too.</summary>
    private void Mark(ref RayHit hit)
    {
        hit = OntoTop(hit);
        if (controls.use.IsDown && (!isStriking || Vector2.Distance(pointer, struckAt) > StrikesOn))
        {
            if (!isStriking) (comesDown, strokeEnds) = (false, Time.RealNow + LongestWayThere);
            (isStriking, struck, struckAt) = (true, hit, pointer);
        }
        isStriking &= controls.use.IsDown || Time.RealNow < strokeEnds;
        if (isStriking) hit = struck;
    }

    /// <summary>However short the key is pressed, the tip goes all the way down, once it is right over its mark. It goes no deeper before the next stroke, whatever breaks.</summary>
    private bool ComesDown(in RayHit hit, Vector3 off, Vector3 tip)
    {
        if (isStriking && !comesDown && Vector3.ProjectOnPlane(tip - hit.Point, off).Length < RightOver) (comesDown, strokeEnds) = (true, Time.RealNow + ShortestPress);
        return isStriking && comesDown;
    }

    /// <summary>Where the tip waits: straight off what it is to strike, or in a hole where the way out is free.</summary>
    private Vector3 FindWayOff(in RayHit hit, Vector3 into) =>
        FindSurface(hit.Point + (hit.Normal * OverStruck), hit.Normal, out _, StrikeFrom) ? -into : hit.Normal;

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
