namespace QuillfenVR;

/// <summary>Lets the hand's model do what the hand does: rest, reach, close into a fist, or
/// around what it holds. Its sleeve leads to the player's elbow.</summary>
/// <remarks>A thing is held where it was taken, which can be a little way off: then the model goes there, and the hand itself stays.</remarks>
public class HandFingers : Component
{
    // Some things turn into another pose once they are taken: then the fingers look for them anew.
    private const float SecondsToSettle = 0.4f, SettledWithin = 0.04f, SettledWithinDegrees = 15f;
    private const float SecondsToReach = 0.12f;
    private const float MostGrowth = 1.15f; // until they do so for its size

    private const float MostWristBend = 70f, MostElbowSpread = 0.4f;
    private const float LowHand = -0.3f, HighHand = -0.05f; // metres, from the eyes
    private const float BendOfHighWrist = 25f;
    private const float BesideElbow = 0.2f, AheadOfElbow = 0.4f; // metres
    private const float ElbowAlongWithHand = 0.65f; // or the arm would lie across the whole view

    private const float HandsBreadth = 0.09f, WellAbove = 0.13f; // metres of air below a little thing: too few for a hand, and enough again

    [Authored] private InteractionHandController hand;
    [Authored] private FingerCurl pose;

    private Transform forearm, eyes;
    private GrabbableItem held;
    private float settledAt;
    private Vector3 heldAt; // in the hand's space, when it was taken
    private Quaternion heldTurn;
    private float heldSize;
    private EdibleItem food; // the held thing, if it can be eaten
    private int bites;
    private readonly List<Collider> solids = [];
    private readonly RayHit[] below = new RayHit[8];
    private bool isLow; // the hand is right above a table

    // How the model holds a thing, in that thing's space.
    private Vector3 grip;
    private Quaternion gripTurn;

    // The model's way from one hold to the next, in the hand's space.
    private Vector3 from;
    private Quaternion fromTurn;
    private float way = 1f;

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
            if (held != null) TakeHold();
            else SetOut();
        }
        ShowPoses();
        if (held == null) Rest();
        else if (AttachItem.IsItemAttachedToParent(held.WorldItem)) settledAt = Time.Now + SecondsToSettle; // it has yet to come off
        else if (food != null && food.NumberOfBitesTaken != bites) TakeHold(); // of what is left
        else if (IsLow() != isLow) TakeHold();
        else if (HeldSize > heldSize * MostGrowth || heldSize > HeldSize * MostGrowth) TakeHold(); // out of a bag, it becomes large again
        else if (Time.Now >= settledAt)
        {
            settledAt = float.PositiveInfinity;
            if (Vector3.Distance(heldAt, HeldAt) > SettledWithin || Quaternion.Angle(heldTurn, HeldTurn) > SettledWithinDegrees) TakeHold();
        }
    }

    protected override void OnStarted()
    {
        forearm = pose.Transform.Find("forearm");
        if (GetAbove<MasterHMDAndInputController>() is { } rig) eyes = rig.CameraTransform;
    }

    private float Side => hand.HandController.Handedness == Handedness.Right ? -1f : 1f;
    private Vector3 Elbow => eyes == null ? pose.Transform.Parent.ToWorldPoint(Vector3.Back) : GripFinder.Elbow(eyes.Position, eyes.Forward, Side);

    private Vector3 HeldAt => hand.Transform.ToLocalPoint(held.Transform.Position);
    private float HeldSize => held.Transform.WorldScale.Length;
    private Quaternion HeldTurn => hand.Transform.Rotation.Inverse * held.Transform.Rotation;

    private void TakeHold()
    {
        (heldAt, heldTurn, heldSize, settledAt) = (HeldAt, HeldTurn, HeldSize, Time.Now + SecondsToSettle);
        food = held.WorldItem == null ? null : held.WorldItem.GetPropertyItem<EdibleItem>();
        bites = food == null ? 0 : food.NumberOfBitesTaken;
        FindSolids(held.PhysicsItem);
        isLow = IsLow();
        CloseAround(solids);
        SetOut();
    }

    private bool IsShown => held.TryGet(out ShownInHand _);

    /// <summary>A hand would reach into what is below.</summary>
    private bool IsLow()
    {
        solids.RemoveAll(static s => !s); // bitten off, say
        if (GripFinder.FindLittle(solids, IsShown) is not { } little) return false;

        int count = Physics.RaycastAll(little.center, Vector3.Down, below, little.extents.y + (isLow ? WellAbove : HandsBreadth), Desktop.Measures.Touchable);
        for (int i = 0; i < count; i++)
            if (!solids.Contains(below[i].Collider) && !below[i].Collider.Transform.IsBelow(held.Transform)) return true;
        return false;
    }

    /// <summary>A sandwich is nothing but its slices, and nobody takes the covers off a book.</summary>
    private void FindSolids(PhysicsItem item)
    {
        solids.Clear();
        AddSolids(item);
        foreach (var child in item.PhysicsItemChildren)
            if (item.AllColliders.Count == 0 || child.PickupableItem == null) AddSolids(child);
    }

    private void AddSolids(PhysicsItem item)
    {
        foreach (var part in item.AllColliders)
            if (!part.IsTrigger && part.IsActive) solids.Add(part);
    }

    private void SetOut() => (from, fromTurn, way) = (pose.Transform.LocalPosition, pose.Transform.LocalRotation, 0f);

    /// <summary>To the hand, or to what it holds: a thing that is stopped by a table stops the fingers too.</summary>
    private void MoveModel()
    {
        var (position, rotation) = (Vector3.Zero, Quaternion.Identity);
        if (held != null)
        {
            position = pose.Transform.Parent.ToLocalPoint(held.Transform.ToWorldPoint(grip));
            rotation = pose.Transform.Parent.Rotation.Inverse * held.Transform.Rotation * gripTurn;
        }
        way = MathF.Min(way + (Time.Delta / SecondsToReach), 1f);
        pose.Transform.SetLocalPose(Vector3.Lerp(from, position, way), Quaternion.Slerp(fromTurn, rotation, way));
    }

    protected override void OnLateFrame()
    {
        MoveModel();
        if (forearm == null || eyes == null) return;

        // It bends, but doesn't twist. Who looks down spreads the elbows, and who holds something high has them below it, not before the eyes.
        float down = MathF.Max(0f, -eyes.Forward.y);
        var aside = eyes.Right * (-Side * MostElbowSpread * down * down);
        float height = Maths.InverseLerp(LowHand, HighHand, forearm.Position.y - eyes.Position.y);
        var ahead = Vector3.Project(forearm.Position - eyes.Position, MathUtils.SetY(eyes.Forward, 0f)) * height;
        var across = Vector3.Project(forearm.Position - Elbow, eyes.Right) * ElbowAlongWithHand;
        var straight = -pose.Transform.Forward;
        var toElbow = Elbow + aside + ahead + across - forearm.Position;
        // A hand at the hip moves the elbow back: towards where that usually is, the arm would stick up before the eyes.
        float bend = (MostWristBend + (BendOfHighWrist * height)) * Maths.InverseLerp(BesideElbow, AheadOfElbow, toElbow.Length);
        var bent = Vector3.RotateTowards(straight, toElbow.Normalized, bend);
        forearm.Rotation = Quaternion.FromTo(straight, bent) * Quaternion.LookRotation(straight, pose.Transform.Up);
    }

    private void Rest() => pose.Target = hand.HandController.CurrentHandForm is HumanHandFormController form ? form.Curls : FingerCurls.Open;

    /// <summary>What the player's fingers do, and what somebody shows with a free hand.</summary>
    private void ShowPoses()
    {
        if (hand.HandController.CurrentHandForm is not HumanHandFormController form) return;

        foreach (var finger in form.FingerEntries)
            if (finger.PressAnimClip != null) pose.Lay(finger.PressAnimClip, held == null ? finger.Weight : 0f);
        foreach (var entry in form.SpecificPoseEntries) pose.Lay(entry.PoseAnimClip, held == null ? entry.Weight : 0f);
    }

    private void CloseAround(List<Collider> things)
    {
        var model = pose.Transform;
        var (shown, shownTurn) = (model.LocalPosition, model.LocalRotation);
        var own = new GripFinder.Grip(model.Parent.Position, model.Parent.Rotation, Side, Elbow);
        var found = GripFinder.Find(own, things, IsShown, isLow, isFixed: held is not PickupableItem) ?? own;
        model.SetPose(found.Position, found.Rotation);
        pose.Target = pose.Around(things);
        grip = held.Transform.ToLocalPoint(found.Position);
        gripTurn = held.Transform.Rotation.Inverse * found.Rotation;
        model.SetLocalPose(shown, shownTurn);
    }

    /// <summary>The model is a left hand: the right one is its mirror image.</summary>
    private void ApplyHandedness(Handedness handedness) =>
        pose.Transform.LocalScale = new Vector3(handedness == Handedness.Right ? -1f : 1f, 1f, 1f);
}
