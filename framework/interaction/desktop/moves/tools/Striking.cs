using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Mallets, picks and axes wait over what the pointer is on, and come down when they are used.</summary>
internal sealed class Striking(DesktopPlayer player)
{
    private static readonly float[] Slants = [1.3f, 0.7f, 0.2f];

    private const float OverStruck = 0.012f, RightOver = 0.015f, LongestWayThere = 0.5f, StrikesOn = 0.05f; // metres, seconds, half pictures

    private const float BareTip = 0.08f, HandleWidth = 0.02f, BesideHole = 0.04f, OutOfSight = 0.12f; // metres

    private const float WaitsOver = 0.1f; // metres between the tip and its mark

    private const float BeforeMark = 0.9f; // from there on, the hand would hide it

    private readonly Collider[] aroundPointer = new Collider[32];

    private RayHit struck;
    private Vector2 struckAt;
    private float strokeEnds;
    private bool isStriking, comesDown;

    /// <summary>What is struck stays what was meant when the key went down; but who moves the pointer meanwhile strikes what is there, too.</summary>
    public void Mark(ref RayHit hit)
    {
        hit = player.Reaching.OntoTop(hit);
        if (player.Controls.use.IsDown && (!isStriking || Vector2.Distance(player.View.Pointer, struckAt) > StrikesOn))
        {
            if (!isStriking) (comesDown, strokeEnds) = (false, Time.RealNow + LongestWayThere);
            (isStriking, struck, struckAt) = (true, hit, player.View.Pointer);
        }
        isStriking &= player.Controls.use.IsDown || Time.RealNow < strokeEnds;
        if (isStriking) hit = struck;
    }

    /// <summary>However short the key is pressed, the tip goes all the way down, once it is right over its
    /// mark. It goes no deeper before the next stroke, whatever breaks.</summary>
    public bool ComesDown(in RayHit hit, Vector3 off, Vector3 tip)
    {
        if (isStriking
            && !comesDown
            && Vector3.ProjectOnPlane(tip - hit.Point, off).Length < RightOver)
        {
            (comesDown, strokeEnds) = (true, Time.RealNow + Buttons.ShortestPress);
        }
        return isStriking && comesDown;
    }

    /// <summary>From the mark to where the tip waits: straight off what it is to strike. Before a
    /// narrow hole it waits aside, where one still sees in.</summary>
    public Vector3 FindWayOff(in RayHit hit, Vector3 into, Vector3 aside, float length, Vector3 tip)
    {
        var from = hit.Point + (hit.Normal * OverStruck);
        if (Vector3.Dot(into, -hit.Normal) < BeforeMark
            && !player.FindSurface(from, hit.Normal, out _, WaitsOver)
            && HasRoomForHandle(from + (hit.Normal * WaitsOver), -into, length))
        {
            return hit.Normal * WaitsOver;
        }

        float over = WaitsOver;
        while (over < length && !IsFree(hit.Point - (into * over), hit.Point - (into * (over + BesideHole)), BesideHole)) over += BesideHole;
        return (into * -over) - (isStriking || IsAt(hit, tip) ? Vector3.Zero : aside * OutOfSight);
    }

    /// <summary>Who comes back from a mark goes straight off it first, or would strike it again on the way.</summary>
    public static bool IsAt(in RayHit hit, Vector3 tip) => Vector3.Distance(tip, hit.Point) < WaitsOver * 0.9f;

    /// <summary>From beside, where the hand hides nothing, unless something stands there; then ever
    /// steeper. Into a narrow hole it goes the way that the player looks.</summary>
    public Vector3 FindWayIn(in RayHit hit, Vector3 aside, Vector3 sight, float length)
    {
        var from = hit.Point + (hit.Normal * OverStruck);
        foreach (float slant in Slants)
        {
            var into = ((aside * slant) - hit.Normal).Normalized;
            if (!player.FindSurface(from, -into, out _, length) && HasRoomForHandle(from, -into, length)) return into;
        }
        return sight;
    }

    private bool HasRoomForHandle(Vector3 tip, Vector3 way, float length) => IsFree(tip + (way * BareTip), tip + (way * length), HandleWidth);

    private bool IsFree(Vector3 from, Vector3 to, float width)
    {
        int count = Physics.OverlapCapsule(player.Origin.ToWorldPoint(from), player.Origin.ToWorldPoint(to), width, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if (!player.IsHeld(aroundPointer[i])) return false;
        return true;
    }
}
