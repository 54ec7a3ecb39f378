/*
 * Steers the bird and chooses its next place. FlyTowards moves it part of the way to a point and
 * turns it by GetFlightRotation, which carries the bank angle in Lean from call to call.
 * GetNextNode remembers the present place in previousNode and returns the next, which the caller
 * has to store in targetNode.
 */
using QuillfenVR;

public partial class Bird
{
    private const float LeansAt = 7f;

    private float Lean;

    public static Vector3 GetPointOnCircle(float radius, float fraction, Vector3 origin)
    {
        var (sin, cos) = MathF.SinCos(2f * MathF.PI * fraction);
        return origin + new Vector3(radius * cos, 0f, radius * sin);
    }

    /// <summary>The heading towards a point, banked into the turn.</summary>
    public Quaternion GetFlightRotation(Vector3 target)
    {
        var way = target - Transform.Position;
        // The sign tells on which side the point lies. The large factor makes a small offset
        // enough for a full bank: in level flight, 0.01 m aside gives 50 degrees, the default
        // limit.
        float wanted = Math.Clamp(Vector3.Dot(way, Vector3.Cross(Transform.Forward, Vector3.Up)) * 5000f, -MaxLean, MaxLean);
        Lean = Maths.Lerp(Lean, wanted, Maths.SmoothStep(0f, 1f, LeansAt * Time.Delta));
        if (way.LengthSquared < 1e-10f) return Transform.Rotation;

        var banked = Quaternion.LookRotation(way, Quaternion.AngleAxis(Lean, Transform.Forward) * Vector3.Up);
        return Quaternion.Slerp(Transform.Rotation, banked, 1.5f * LeansAt * Time.Delta);
    }

    /// <summary>Another place than the present one, if there is any.</summary>
    public BirdLocationNode GetNextNode()
    {
        previousNode = targetNode;
        if (targetNode == null) targetNode = flyToPositions[0];
        int count = flyToPositions.Length;
        // If all places are the present one, the loop below would never end.
        if (Array.TrueForAll(flyToPositions, n => n == targetNode)) return targetNode;

        // Stores the index at each try, so that Loop and PingPong step past repeats of the present
        // place.
        do previousNodeIndex = ChooseIndex(count);
        while (flyToPositions[previousNodeIndex] == targetNode);
        return flyToPositions[previousNodeIndex];
    }

    private int ChooseIndex(int count)
    {
        switch (nextNodeDecisionType)
        {
            case NextNodeDecisionType.Loop:
                return (previousNodeIndex + 1) % count;
            case NextNodeDecisionType.PingPong:
                // Turns round at either end: of three places, index 2 is followed by 1, 0 and 1
                // again.
                if (!MathUtils.IsIndexInRange(flyToPositions, previousNodeIndex + step)) step = -step;
                return previousNodeIndex + step;
            default:
                return SharedRandom.Range(0, count);
        }
    }

    private void FlyTowards(Vector3 point)
    {
        var rotation = GetFlightRotation(point);
        Transform.SetPose(Vector3.Slerp(Transform.Position, point, Follows * Time.Delta), rotation);
    }
}
