namespace Tidewick.Engine;

/// <summary>The joints of a hand as a camera would see them, made from how far each finger is
/// bent: for scripts, tests and recordings without a camera.</summary>
/// <remarks>Every joint looks along its bone to the fingertip, and up out of the back of the hand.</remarks>
public static class BareHand
{
    /// <summary>Where the wrist is, seen from the palm.</summary>
    public static readonly Vector3 Wrist = new(0, 0, -0.07f);

    private const int PalmJoint = 0, WristJoint = 1, FirstFinger = 2;

    /// <summary>Of a left hand, from the wrist: the root of each finger, how it points away from the others, and its bones from there on.</summary>
    private static readonly (Vector3 Root, float Away, float[] Bones, float[] Bends)[] Fingers =
    [
        (new(0.026f, -0.012f, 0.022f), 46, [0.042f, 0.032f, 0.024f], [18, 30, 62]),
        (new(0.012f, 0, 0.02f), 4, [0.078f, 0.045f, 0.028f, 0.024f], [0, 82, 100, 62]),
        (new(0.002f, 0, 0.02f), 0, [0.078f, 0.049f, 0.031f, 0.025f], [0, 84, 102, 62]),
        (new(-0.008f, 0, 0.02f), -5, [0.072f, 0.046f, 0.029f, 0.025f], [0, 84, 102, 62]),
        (new(-0.018f, -0.002f, 0.02f), -11, [0.066f, 0.036f, 0.022f, 0.022f], [0, 84, 100, 62]),
    ];

    /// <summary>Fills in all joints of a hand whose palm is at a place.</summary>
    public static void Form(Span<HandJoint> joints, Vector3 palm, Quaternion rotation, bool isLeft, FingerCurls curls)
    {
        var wrist = palm + (rotation * Wrist);
        joints[PalmJoint] = Joint(palm, rotation);
        joints[WristJoint] = Joint(wrist, rotation);
        float side = isLeft ? 1 : -1;
        int next = FirstFinger;
        for (int finger = 0; finger < Fingers.Length; finger++)
        {
            var (root, away, bones, bends) = Fingers[finger];
            var at = wrist + (rotation * new Vector3(root.x * side, root.y, root.z));
            // The thumb lies on its side: it bends across the palm.
            var turn = rotation * Quaternion.Euler(finger == 0 ? 22 : 0, away * side, finger == 0 ? -70 * side : 0);
            for (int bone = 0; bone < bones.Length; bone++)
            {
                turn *= Quaternion.Euler(bends[bone] * Math.Clamp(curls[finger], 0, 1), 0, 0);
                joints[next++] = Joint(at, turn);
                at += turn * new Vector3(0, 0, bones[bone]);
            }
            joints[next++] = Joint(at, turn);
        }
    }

    private static HandJoint Joint(Vector3 position, Quaternion rotation) =>
        new() { Position = position, Rotation = rotation, Radius = 0.009f, IsValid = true };
}
