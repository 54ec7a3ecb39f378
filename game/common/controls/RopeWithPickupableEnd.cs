using QuillfenVR;

/// <summary>A rope that a hand can pull by its end. The tighter it is drawn, the stiffer it gets;
/// before it tears, the hand loses it. Left alone, it stands still.</summary>
public class RopeWithPickupableEnd : Component
{
    private enum StretchLevel { High, Mid, Low }

    /// <summary>Shares of the rope's length from which on it is drawn tight.</summary>
    private const float HighStretch = 0.955f, MidStretch = 0.94f;
    private const float SecondsUntilFrozen = 2f, SecondsUntilReset = 1f;

    /// <summary>Carries the rope, whose links are its children.</summary>
    [Authored] private Transform nodeContainer;

    /// <summary>Carries the rope's free end. On demand the last link goes over to it, and along with it.</summary>
    [Authored] private Transform handle;
    [Authored] private bool attachLastNodeToHandle;
    [Authored] private PickupableItem pickupableRopeEnd;
    [Authored] private bool freezeRopeWhenNotHeld = true;

    // Of the links. The lowest level is as the rope was made.
    [Authored] private float highLinkJointMaxForceValue, highLinkJointSpringValue, highMass;
    [Authored] private float midLinkJointMaxForceValue, midLinkJointSpringValue, midMass;

    /// <summary>The share of the length at which the hand loses it.</summary>
    [Authored] private float percentageOfLengthHandBreak = 0.99f;

    private Rope rope;
    private (float MaxForce, float Spring, float Mass) low;
    private float timeSinceRelease, highStretchLevelDuration;
    private bool isHeld, isFrozen;
    private StretchLevel stretchLevel = StretchLevel.Low;

    protected override void OnStarted()
    {
        rope = nodeContainer.Get<Rope>();
        if (attachLastNodeToHandle && nodeContainer.ChildCount > 1) nodeContainer.Children[^1].SetParent(handle);
        low = (rope.JointMaxForce, rope.JointSpring, rope.LinkMass);
    }

    protected override void OnFrame()
    {
        ReviewHold();
        if (isFrozen) return;

        float stretch = CurrentLength() / (rope.Segments[0].Length + rope.Extension);
        if (stretch > percentageOfLengthHandBreak && pickupableRopeEnd.IsCurrInHand)
            pickupableRopeEnd.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
        SetLevel(stretch > HighStretch ? StretchLevel.High : stretch > MidStretch ? StretchLevel.Mid : StretchLevel.Low);
        if (stretchLevel == StretchLevel.High) Calm();
        else highStretchLevelDuration = 0f;
    }

    private void ReviewHold()
    {
        if (pickupableRopeEnd.IsCurrInHand)
        {
            isHeld = true;
            if (isFrozen) Freeze(false);
            return;
        }
        if (isHeld) (isHeld, timeSinceRelease) = (false, 0f);
        if (!freezeRopeWhenNotHeld || isFrozen) return;

        timeSinceRelease += Time.Delta;
        if (timeSinceRelease < SecondsUntilFrozen) return;

        Freeze(true);
        Log.Info("Froze rope!", this);
    }

    private void Freeze(bool freeze)
    {
        isFrozen = freeze;
        foreach (var segment in rope.Segments)
            foreach (var joint in segment.Joints.AsSpan(1)) // the first holds on to what carries the rope
            {
                if (!joint || joint.ConnectedBody is not { } link) continue;

                if (!link.IsKinematic) link.Halt();
                link.IsKinematic = freeze;
            }
    }

    /// <summary>From the first link to the last.</summary>
    private float CurrentLength()
    {
        float length = 0f;
        var joints = rope.Segments[0].Joints;
        for (int i = 1; i < joints.Length - 1; i++)
            length += Vector3.Distance(joints[i - 1].Transform.Position, joints[i].Transform.Position);
        return length;
    }

    private void SetLevel(StretchLevel level)
    {
        if (level == stretchLevel) return;

        stretchLevel = level;
        (rope.JointMaxForce, rope.JointSpring, rope.LinkMass) = level switch
        {
            StretchLevel.High => (highLinkJointMaxForceValue, highLinkJointSpringValue, highMass),
            StretchLevel.Mid => (midLinkJointMaxForceValue, midLinkJointSpringValue, midMass),
            _ => low,
        };
        foreach (var joint in rope.Segments[0].Joints)
        {
            if (!joint) continue;

            joint.AngularXDrive = joint.AngularYZDrive = new(rope.JointSpring, rope.JointDamper, rope.JointMaxForce);
            if (joint != rope.Segments[0].Joints[^1]) joint.Get<Body>().Mass = rope.LinkMass;
        }
    }

    /// <summary>Drawn tight, the links would tremble. If that lasts, the rope is laid anew.</summary>
    private void Calm()
    {
        foreach (var segment in rope.Segments)
            foreach (var joint in segment.Joints)
                if (joint && joint.ConnectedBody is { IsKinematic: false } link) link.Sleep();

        highStretchLevelDuration += Time.Delta;
        if (highStretchLevelDuration < SecondsUntilReset) return;

        highStretchLevelDuration = 0f;
        Log.Warning("Rope Reset", this);
        rope.Rebuild();
    }
}
