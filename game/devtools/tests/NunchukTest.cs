/*
 * A spring joint sits on one stick and pulls the other; when just one of them is held, the joint
 * moves to that one. For saving, the poses of both are given relative to this transform, and while
 * a hand holds either, the poses from before the grab stand in. Loading turns them back into world
 * poses. The line between the sticks follows them in each late frame.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Two sticks on a short chain: whichever a hand holds swings the other. They are parts of the pair, so it remembers where they were put.</summary>
public class NunchukTest : ChangesUnnoticed
{
    [Authored] private GrabbableItem leftChuk, rightChuk;

    /// <summary>The length of the chain.</summary>
    [Authored] private float maxDistance = 0.2f;
    [Authored] private Line chainLine;

    private readonly Vector3[] chainPoints = new Vector3[2];
    private Stick[] savedSticks = [], lain = []; // how both lay before a hand took one

    [SaveAndLoadSupportedClass]
    public class Stick
    {
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;
    }

    [SaveAndLoad]
    public Stick[] Sticks
    {
        // A pose in mid-swing is not saved: as long as either stick is held, this gives what Taken
        // noted.
        get => Array.Exists(Both, static s => s.IsCurrInHand) ? lain : Describe();
        set => savedSticks = value ?? [];
    }

    /// <summary>
    /// Relative to the pair, so the sticks come back in place even if the pair itself stands
    /// elsewhere at loading.
    /// </summary>
    private Stick[] Describe() =>
        [.. Both.Select(s => new Stick { Position = Transform.ToLocalPoint(s.Transform.Position), Rotation = Transform.Rotation.Inverse * s.Transform.Rotation })];

    /// <summary>
    /// The order matters: saved poses are matched to sticks by position, left first.
    /// </summary>
    private GrabbableItem[] Both => [leftChuk, rightChuk];

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Zip stops at the shorter side, so with nothing saved both sticks stay where they are.
        foreach (var (stick, saved) in Both.Zip(savedSticks))
            stick.Rigidbody.SetPose(Transform.ToWorldPoint(saved.Position), Transform.Rotation * saved.Rotation);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var stick in Both)
        {
            stick.OnGrabbedWasNotSwappedBetweenHands += Taken;
            stick.OnGrabbed += HoldChanged;
            stick.OnReleased += HoldChanged;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var stick in Both)
        {
            stick.OnGrabbedWasNotSwappedBetweenHands -= Taken;
            stick.OnGrabbed -= HoldChanged;
            stick.OnReleased -= HoldChanged;
        }
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        Join(leftChuk, rightChuk);
    }

    protected override void OnLateFrame()
    {
        (chainPoints[0], chainPoints[1]) = (leftChuk.Transform.Position, rightChuk.Transform.Position);
        chainLine.IsInWorld = true;
        chainLine.Points = chainPoints;
    }

    private void Taken(GrabbableItem item, InteractionHandController hand)
    {
        // True for the first stick taken. When the second is grabbed too, both are held, and the
        // earlier note stays.
        if (leftChuk.IsCurrInHand != rightChuk.IsCurrInHand) lain = Describe();
    }

    private void HoldChanged(GrabbableItem item, InteractionHandController hand)
    {
        // With both or neither held, no stick leads, and the joint stays where it was.
        if (leftChuk.IsCurrInHand != rightChuk.IsCurrInHand) Join(leftChuk.IsCurrInHand ? leftChuk : rightChuk, leftChuk.IsCurrInHand ? rightChuk : leftChuk);
    }

    /// <summary>The chain belongs to the stick that leads.</summary>
    private void Join(GrabbableItem holder, GrabbableItem other)
    {
        // The other's joint goes first, so that the two never pull at each other with a chain
        // each. A holder that already has one keeps it.
        if (other.Get<SpringJoint>() is { } old) Destroy(old);
        if (holder.Get<SpringJoint>() || !holder.Rigidbody || !other.Rigidbody) return;

        holder.SceneObject.Add(
            new SpringJoint
            {
                ConnectedBody = other.Rigidbody,
                AutoConnectedAnchor = false,
                LetsCollide = true,
                MaxDistance = maxDistance,
                Spring = 900f,
                Damper = 6f,
            });
    }
}
