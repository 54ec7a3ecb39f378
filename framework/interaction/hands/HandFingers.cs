namespace QuillfenVR;

/// <summary>Lets the hand's model do what the hand does: rest, reach, close into a fist, or around what it holds. Its sleeve leads to the player's elbow.</summary>
/// <remarks>A thing is held where it was taken, which can be a little way off: then the model goes there, and the hand itself stays.</remarks>
public class HandFingers : Component
{
    // A thing that was taken settles first: until it lies still, the fingers look for it again and again.
    private const float SecondsToSettle = 0.5f, SecondsBetweenLooks = 0.08f;
    private const float ReachSpeed = 1.2f, TurnSpeed = 500f, FarthestReach = 0.15f;

    private const float MostWristBend = 70f;

    private static readonly Vector3 Palm = new(0f, -0.022f, 0.025f);

    /// <summary>Of the right arm, as seen from the eyes of a player who looks straight ahead.</summary>
    private static readonly Vector3 Elbow = new(0.27f, -0.55f, 0f);

    [Authored] private InteractionHandController hand;
    [Authored] private HandPose pose;

    private Transform forearm, eyes;
    private GrabbableItem held;
    private float heldFrom, nextLook;
    private Vector3 reach;
    private Vector3 grip; // how the model holds a thing, in that thing's space
    private Quaternion gripTurn;

    protected override void OnEnabled()
    {
        hand.HandController.OnHandednessChange += ApplyHandedness;
        ApplyHandedness(hand.HandController.Handedness);
    }

    protected override void OnDisabled() => hand.HandController.OnHandednessChange -= ApplyHandedness;

    protected override void OnFrame()
    {
        if (!ReferenceEquals(held, hand.CurrGrabbedItem))
        {
            held = hand.CurrGrabbedItem;
            heldFrom = nextLook = Time.Now;
        }
        if (held == null) Rest();
        else if (Time.Now >= nextLook && Time.Now <= heldFrom + SecondsToSettle)
        {
            nextLook = Time.Now + SecondsBetweenLooks;
            CloseAround(held.PhysicsItem.AllColliders);
        }
        if (held == null || held is PickupableItem) MoveModel();
    }

    protected override void OnStarted()
    {
        forearm = pose.Transform.Find("forearm");
        if (GetAbove<MasterHMDAndInputController>() is { } rig) eyes = rig.CameraTransform;
    }

    private void MoveModel()
    {
        pose.Transform.LocalPosition = Vector3.MoveTowards(pose.Transform.LocalPosition, reach, ReachSpeed * Time.Delta);
        pose.Transform.LocalRotation = Quaternion.RotateTowards(pose.Transform.LocalRotation, Quaternion.Identity, TurnSpeed * Time.Delta);
    }

    /// <summary>What only turns or slides in its place can't always follow the hand: the fingers stay on it.</summary>
    private void StayOnHeld()
    {
        var before = reach;
        reach = pose.Transform.Parent.ToLocalPoint(held.Transform.ToWorldPoint(grip));
        pose.Transform.LocalPosition = Vector3.MoveTowards(pose.Transform.LocalPosition + reach - before, reach, ReachSpeed * Time.Delta);
        pose.Transform.Rotation = held.Transform.Rotation * gripTurn;
    }

    protected override void OnLateFrame()
    {
        if (held != null && held is not PickupableItem) StayOnHeld();
        if (forearm == null || eyes == null) return;

        var heading = Quaternion.LookRotation(new Vector3(eyes.Forward.x, 0f, eyes.Forward.z));
        float side = hand.HandController.Handedness == Handedness.Left ? -1f : 1f;
        var way = eyes.Position + (heading * new Vector3(Elbow.x * side, Elbow.y, Elbow.z)) - forearm.Position;
        var straight = Quaternion.LookRotation(-pose.Transform.Forward, pose.Transform.Up);
        forearm.Rotation = Quaternion.RotateTowards(straight, Quaternion.LookRotation(way, pose.Transform.Up), MostWristBend);
    }

    private void Rest()
    {
        reach = Vector3.Zero;
        pose.Target = hand.IsGrabInputButton() ? FingerCurls.Fist
            : hand.IsCurrClosestGrabbleItem ? FingerCurls.Lerp(FingerCurls.Open, FingerCurls.Grip, 0.4f)
            : FingerCurls.Open;
    }

    private void CloseAround(List<Collider> things)
    {
        var model = pose.Transform;
        var shown = model.LocalPosition;
        model.LocalPosition = Vector3.Zero;
        var palm = model.ToWorldPoint(Palm);
        var way = Vector3.One * FarthestReach;
        foreach (var thing in things)
        {
            if (thing.IsTrigger || !thing.IsActive) continue;

            var there = thing.ClosestPoint(palm) - palm;
            if (there.LengthSquared < way.LengthSquared) way = there;
        }
        reach = way.Length < FarthestReach ? model.Parent.ToLocalVector(way) : Vector3.Zero;
        grip = held.Transform.ToLocalPoint(model.Parent.ToWorldPoint(reach));
        gripTurn = held.Transform.Rotation.Inverse * model.Rotation;
        model.LocalPosition = reach;
        pose.Target = pose.Around(things);
        model.LocalPosition = shown;
    }

    /// <summary>The model is a left hand: the right one is its mirror image.</summary>
    private void ApplyHandedness(Handedness handedness) =>
        pose.Transform.LocalScale = new Vector3(handedness == Handedness.Right ? -1f : 1f, 1f, 1f);
}
