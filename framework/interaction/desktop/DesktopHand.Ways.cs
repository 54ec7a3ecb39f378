namespace QuillfenVR.Desktop;

// On its way to a place, a hand goes over what lies between, and not through it.
internal sealed partial class DesktopHand
{
    public Vector3 PastThings(Vector3 place) => PastThings(Position, place);
    public Vector3 UpThenAcross(Vector3 place) => UpThenAcross(Position, place);
    public Vector3 AcrossThenDown(Vector3 place) => AcrossThenDown(Position, place);

    public static Vector3 PastThings(Vector3 from, Vector3 to) => to.y > from.y ? UpThenAcross(from, to) : AcrossThenDown(from, to);
    private static Vector3 UpThenAcross(Vector3 from, Vector3 to) => MathUtils.SetY(Vector3.Lerp(from, to, 1.5f - ((to.y - from.y) / 0.02f)), to.y);

    private static Vector3 AcrossThenDown(Vector3 from, Vector3 to)
    {
        float still = Vector3.Distance(MathUtils.SetY(from, to.y), to);
        return to.y < from.y ? MathUtils.SetY(to, Maths.Lerp(from.y, to.y, 1.4f - (still / 0.05f))) : to;
    }
}
