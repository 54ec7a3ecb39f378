using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// Where the hands go.
public partial class DesktopPlayer
{
    private const float KneeHeight = 0.45f, MostKneeling = 1.3f; // metres; hosts make room for who comes closer
    private const float Reach = 0.8f, MostLean = 0.6f, Stretch = 0.1f, DeepLean = 0.2f;
    private const float NearestHold = 0.22f, UsualHold = 0.55f, WheelStep = 0.05f;
    private const float PalmOverSurface = 0.055f, FingersBeforeSurface = 0.085f, ItemOverSurface = 0.012f, GripOverHandle = 0.015f;
    private const float CalmHand = 0.8f, LoadedHand = 0.55f, LandingHand = 1.6f; // metres a second
    private const float Arrived = 0.02f, Landed = 0.01f, RightBefore = 0.1f, HighestRoof = 0.35f; // metres
    private const float Upright = 3f; // degrees
    private const float OnTheWay = 1.2f; // half pictures a second
    private const float ThumbUp = 62f, ElbowDown = -35f, ElbowOut = 50f; // degrees
    private const float TipUp = 0.12f, LowestRod = 35f; // for each metre of a rod; degrees
    private const float LiftPerDegree = 0.002f, AsGoodAsTurned = 25f; // what turns does so in the air
    private const float LiftPerPointer = 0.03f, MostLift = 0.06f;
    private const float LargeItem = 0.32f, SmallItem = 0.2f, MostlyUp = 0.7f, LongestStep = 0.06f, HighestStep = 0.12f, LargestHand = 0.2f;
    private const float ForBothHands = 0.35f; // kilograms of something large; a hat needs only one
    private const float WayOff = 0.15f, MovedOnPurpose = 0.3f, DrawnOnPurpose = 2f; // metres; half pictures a second; degrees, however slowly
    private const float FarthestSight = 2.5f;

    private const float BroughtFrom = 5f; // degrees

    /// <summary>Where a camera waits for the hand that takes its photo, and a bottle for the one that pulls its cork.</summary>
    private static readonly Vector3 HeldOutToOther = new(0.4f, -0.24f, 0.55f);

    private const float PointedAtOther = 15f; // degrees

    private static readonly int Touchable = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "IgnoreHands", "Water");

    /// <summary>A hat passes through a statue's head, but who points there means it.</summary>
    private static readonly int Seen = Touchable | LayerSettings.Mask("Head");

    /// <summary>What is thrown hits hosts, too, through whom hands go.</summary>
    private static readonly int Hosts = LayerSettings.Mask("IgnoreHands"), Hittable = Touchable | Hosts;

    private static readonly int Water = LayerSettings.Mask("Water");

    /// <summary>What hands go through.</summary>
    private static readonly int HandleOnly = LayerSettings.Number("HandleOnly") ?? 0;

    private readonly RayHit[] hits = new RayHit[64];
    private readonly Collider[] aroundPointer = new Collider[32];
    private float holdDistance = UsualHold;
    private bool looksThrough; // a camera, at its screen
    private bool hidesHand; // which would lie before what the player looks at
    private Vector3 wayWhenUsed;
    private bool isBrought; // from where it was taken or used

    private Vector3 Shoulder(DesktopHand hand) => Eyes + (Heading * new Vector3(0.17f * hand.SideSign, -0.24f, 0f));

    /// <summary>The player bends towards what is a little too far away, or too low.</summary>
    private Vector3 Eyes => HeadPosition + posture.Lean;

    private void MoveHands(float seconds)
    {
        var wheel = Input.Mouse.Wheel.y + ((controls.farther.Value - controls.nearer.Value) * seconds * 12f);
        holdDistance = Math.Clamp(holdDistance + (wheel * WheelStep), NearestHold, Reach);

        WaitForCalm();
        if (controls.grab.WentDown) isRelieved = false;
        var aim = puttingDown.Lead(pointing.See());
        if (Hand.Held == null && aim.Touches && IsButton(aim.Hit.Body)) pointing.StayOn(aim.Hit.Point);
        if (!ReferenceEquals(heldBefore, Hand.Held)) Take(Hand, aim);
        aim = goingOn.Lead(aim);
        hanging.KeepFromFalling();
        Guide(Hand, aim);
        view.Watched = null;
        if (Hand.Held == null && controls.teleport.IsDown) KeepLow(Hand, aim, Quaternion.LookRotation(Sight(view.Pointer), Vector3.Up), seconds);
        else if (Hand.Held == null) reaching.Lead(Hand, aim, seconds);
        else if (levers.IsHeld) levers.Pull(Hand, aim);
        else if (climbing.Pull(Hand, aim, seconds)) { }
        else if (IsTethered(Hand.Held)) levers.Sweep(Hand, aim, seconds);
        else if ((IsReading || Hand.Held == waiting) && (controls.grab.IsDown || Hand.KeepsHold)) WaitAside(Hand, seconds);
        else
        {
            var before = Hand.Position;
            if (!carrying.IsOnHolder && puttingDown.Goal is null && !atFace.Key.IsDown) TakeAlong(Hand, seconds); // it has to come off its stand first, goes back to one that is out of view, or goes onto the head with the hand behind that
            atFace.Read(Hand.Held);
            carrying.Lead(Hand, aim, seconds);
            KeepClear(Hand, before, seconds);
            LeadRound(Hand, before, seconds);
            WaitFor(Hand);
        }
        levers.Watch();
        climbing.Watch();
        reaching.SelectFarItem(aim);
        RestOrHelp(OtherHand, seconds);
        // The hand is as large as three of the options beside each other.
        if (StandsStill && (Hand.Held == null || IsTethered(Hand.Held)))
        {
            hidesHand = true;
            pointing.NeedDot();
        }
        pointing.ShowDot();
    }

    /// <summary>The direction in which the player sees a spot of the picture.</summary>
    private Vector3 Sight(Vector2 spot) => (HeadRotation * new Vector3(spot.x * SlopeOfView, spot.y * SlopeOfView, 1f)).Normalized;

    /// <summary>Tells the hand what the player means.</summary>
    private void Guide(DesktopHand hand, in Aim aim)
    {
        var (_, way, touches, hit) = aim;
        var guide = hand.Guide;
        guide.Wanted = WornFor(way) is { } worn ? worn.FirstAttachedItem.GrabbableItem : touches && ItemAt(hit)?.GrabbedInstead is { Enabled: true } item ? item : null;
        guide.Presses = touches && guide.Wanted == null && IsButton(hit.Body);
        guide.IsPressing = buttons.IsPressing;
        if (!guide.IsPressing || controls.grab.IsDown || controls.grab.WentDown || goingOn.ReachedFor) guide.Pointed = touches ? hit.Body : null;
        // A fist knocks; an open hand on a table only rests there.
        guide.IsSoft = (touches && (IsFurniture(hit) ? !controls.grab.IsDown && !reaching.FeelsTouch(hit.Point) : IsLoose(hit.Body) || IsFixedUntilTaken(hit) || IsOnLooseThing(hit))) || (!(touches && IsButton(hit.Body)) && (IsBesidePutDown(hand) || IsBesideButton(hand)));
        guide.IsStriking = false;
        guide.IsDrawing = puttingDown.Goal is null && IWorksAtTip.IsBrush(hand.Held);
        guide.Throw = throwing.FindThrow(hand, aim);
        guide.Mark = hand.Held != null && (controls.use.IsDown || controls.use.WentUp) && hand.Held.Get<ICastsFar>() is not null ? throwing.FindFarMark(LineOfSight) : null;
        bool isUsed = hand.Held == null || controls.use.IsDown || atFace.Key.IsDown;
        if (isUsed) (wayWhenUsed, isBrought) = (way, false);
        if (hand.Held != null && atFace.Key.IsDown && !hand.Held.TryGet(out AutoOrientPickupable _)) taken.NoteAtFace(); // cameras stay where they are let go
        // Who has taken or drunk something, and leaves the mouse where it is, means nobody.
        isBrought |= Vector3.Angle(way, wayWhenUsed) > BroughtFrom;
        var host = greeting.FindHostBefore(aim);
        bool isMeant = greeting.MeansHost(aim, host);
        guide.Offer = isUsed || !isBrought || host is null ? null : (host.Transform, isMeant, greeting.IsPassing);
    }

    /// <summary>On its way back to the pointer the hand would push off its place what it has just put there.</summary>
    private bool IsBesidePutDown(DesktopHand hand) =>
        !controls.grab.IsDown && hand.Held == null && putDown && putDown.PhysicsItem is { } left && Vector3.Distance(hand.Position, MiddleOf(left)) < left.LocalBounds.extents.Length + LargestHand;

    /// <summary>On its way elsewhere the hand would push it.</summary>
    private bool IsBesideButton(DesktopHand hand)
    {
        if (controls.grab.IsDown || hand.Held != null) return false;

        int count = Physics.OverlapSphere(rig.Origin.ToWorldPoint(hand.Position), LargestHand, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if (IsButton(aroundPointer[i].Body)) return true;
        return false;
    }

    /// <summary>What a hand grabs through what it points at. Some things, as waffles, have grips of their own around their solid parts.</summary>
    private static GrabbableItem ItemAt(in RayHit hit) => ItemOn(hit.Collider);

    private static GrabbableItem ItemOn(Collider collider)
    {
        var item = collider.TryGet(out InteractableColliderPointer pointer) ? pointer.GrabbableItem : collider.Body?.Get<PickupableItem>();
        return item ? item : null;
    }

    /// <summary>The hand has to close right around a handle, and around what it takes from the side.</summary>
    private static bool LeadsToHandle(in RayHit hit) => ItemAt(hit) is { } item
        && (IsTethered(item) || hit.Normal.y < MostlyUp);

    /// <summary>What can't come along: a wheel, a cord, a thing on a rail.</summary>
    private static bool IsTethered(GrabbableItem held) =>
        held is not PickupableItem or PositionalGrabbableController || (held.Get<BodyLink>() is { } link && !Trails(link.ConnectedBody, held));

    /// <summary>As the ball on a paddle's string. A rope hangs somewhere.</summary>
    private static bool Trails(Body other, GrabbableItem held) => other is { IsKinematic: false } && !(other.Mass > held.Rigidbody?.Mass) && other.GetAbove<Rope>() is null;

    private static bool IsLoose(Body body) => body is { IsKinematic: false } && !IsButton(body);

    /// <summary>As a slice on its pile, which doesn't move before somebody takes it.</summary>
    private static bool IsFixedUntilTaken(in RayHit hit) => !IsButton(hit.Body) && ItemAt(hit) is { } item && !IsTethered(item);

    /// <summary>Also what comes and goes as a whole, as a kitchen with its tray.</summary>
    private static bool IsFurniture(in RayHit hit) => hit.Body is null || (hit.Body.IsKinematic && !IsButton(hit.Body) && ItemAt(hit) == null);

    /// <summary>Something to take, loose or on a pile or a stand, and no furniture.</summary>
    private static bool IsThing(in RayHit hit) => IsLoose(hit.Body) || (hit.Collider.GetAbove<PickupableItem>() is { } item && !IsTethered(item));

    /// <summary>A lever or a dial of something that a hand would push over.</summary>
    private static bool IsOnLooseThing(in RayHit hit) => !IsButton(hit.Body) && ItemAt(hit) is { } handle && IsTethered(handle) && handle.Transform.Parent is { } parent && IsLoose(parent.GetAbove<Body>());

    private static bool IsButton(Body body) => body is not null && body.TryGet<PushableButton>(out _);

    /// <summary>The first thing that the pointer meets, in the play space. Hands, and what they hold, carry along and wear, are looked through; with a full hand also what a host gives back, for whom the next thing may be.</summary>
    private bool FindSurface(Vector3 eye, Vector3 way, out RayHit nearest, float farthest = FarthestSight, int layers = 0)
    {
        var origin = rig.Origin;
        int count = Physics.RaycastAll(origin.ToWorldPoint(eye), origin.ToWorldDirection(way), hits, farthest, layers == 0 ? Touchable : layers);
        nearest = default;
        float distance = float.PositiveInfinity;
        for (int i = 0; i < count; i++)
        {
            if (hits[i].Distance >= distance || IsHeld(hits[i].Collider) || LiesOnHeld(hits[i].Body) || (Hand.Held != null && hits[i].Body?.Get<PickupableItem>() is { IsOffered: true })) continue;

            nearest = hits[i];
            distance = nearest.Distance;
        }
        if (float.IsPositiveInfinity(distance)) return false;

        nearest.Point = origin.ToLocalPoint(nearest.Point);
        nearest.Normal = origin.ToLocalDirection(nearest.Normal);
        return true;
    }

    private bool LiesOnHeld(Body body) => IsLoose(body) && Hand.Held is PickupableItem held && held && held.PhysicsItem != null && IsInHeld(body, held);

    private bool IsHeld(Collider collider)
    {
        if ((!WantsToSeeWrist && collider.GetAbove<HandFollower>() is not null) || collider.GetAbove<HeadFollower>() is not null || IsWorn(collider) || collider.GetAbove<HandTool>() is { CurrentUser: not null }) return true;

        return Hand.Held is { } item && item && (item.PhysicsItem.AllColliders.Contains(collider) || collider.Transform.IsBelow(item.Transform) || (collider.Body is { } body && body == item.Rigidbody));
    }

    private GrabbableItem heldBefore, putDown;
    private bool isRelieved; // the button is still down for something that is over

    private bool IsPressing => controls.grab.IsDown && !isRelieved;

    private void Take(DesktopHand hand, in Aim aim)
    {
        putDown = hand.Held == null ? heldBefore : null;
        heldBefore = hand.Held;
        isRelieved = hand.Held == null && controls.grab.IsDown && goingOn.Next == null;
        goingOn.Begin();
        if (isRelieved) reaching.Lower();
        carrying.Begin();
        bringsToHead = false;
        taken.Note(hand, aim);
        hanging.Take(hand.Held);
        levers.Take(hand, aim);
        if (hand.Held == null)
        {
            throwing.NoteRelease();
            return;
        }

        if (hand.Held is PickupableItem { PhysicsItem: { } } thing) Start(DrawOut(thing));
        lastClick = float.NegativeInfinity; // it has done its work: what lets go by itself isn't taken again
        // The hand goes to the grip of a camera: drawn to the hand, it would sweep its neighbours away.
        hand.Place(hand.Position - rig.Origin.ToLocalDirection(hand.Interaction.DrawOfGrip), hand.Rotation);
        climbing.Take(hand, aim);
    }

    /// <summary>Of an open hand.</summary>
    private Vector3 FingersTowards(Vector3 way) => (Heading * Vector3.Forward * 0.75f) + (way * 0.6f);

    private Vector3 MiddleOf(PhysicsItem thing) => rig.Origin.ToLocalPoint(thing.Middle);

    /// <summary>What has its own place in the hand, as a camera, is aimed; the rest stays as it was taken.</summary>
    private Quaternion TurnOf(DesktopHand hand, Vector3 ahead) =>
        hand.Held.TryGet(out AutoOrientPickupable _) ? Quaternion.LookRotation(ahead, Vector3.Up) * hand.Turn : hand.Carrying(Heading);

    /// <summary>In the hand's own space.</summary>
    private static Vector3 GrabPoint(DesktopHand hand) =>
        hand.Interaction.HandController.TrackedTransform.ToLocalPoint(hand.Interaction.GetGrabPointPos());

    private static Vector3 MiddleInHand(DesktopHand hand) => MiddleInHand(hand, hand.Held.PhysicsItem);

    /// <summary>Of a held thing, or of what lies on it.</summary>
    private static Vector3 MiddleInHand(DesktopHand hand, PhysicsItem item) =>
        hand.Interaction.FindInGrip(hand.Held.Transform.ToLocalPoint(item.Middle));

    /// <summary>How far a held thing reaches beyond the hand against a direction.</summary>
    private static float ExtentBelow(DesktopHand hand, Vector3 up) => -LowestAlong(hand, hand.Rotation.Inverse * up);

    /// <summary>The held thing's lowest point in the hand, along an axis of it that points up. The hand itself is at 0.</summary>
    private static float LowestAlong(DesktopHand hand, Vector3 upInHand)
    {
        var item = hand.Held.PhysicsItem;
        var bounds = item.LocalBounds;
        if (item.AllColliders is [SphereCollider]) return MathF.Min(0f, Vector3.Dot(MiddleInHand(hand), upInHand) - (bounds.extents.x * item.Transform.WorldScale.x));

        float lowest = 0f;
        for (int i = 0; i < 8; i++) lowest = MathF.Min(lowest, Vector3.Dot(hand.Interaction.FindInGrip(bounds.Corner(i)), upInHand));
        return lowest;
    }

    private const float BelowView = 44f; // degrees from its middle

    /// <summary>From 0 to 1, or bends over something.</summary>
    private float LooksDown => Maths.Clamp01(MathF.Max((view.Pitch - View.UsualPitch) / 20f, posture.Lean.Length / DeepLean));

    /// <summary>What can be taken off, turned or pressed on a thing is there for the other hand: a photo at once, the rest for who points there and at nothing else.</summary>
    private bool IsHeldOut(DesktopHand hand)
    {
        if (HasPhoto(hand.Held)) return true;
        if (hand == Hand || hand.Held is not PickupableItem held) return false;

        var meant = Hand.Held != null ? Hand.Held : Hand.Guide.Wanted; // also a cork that is not out yet
        bool isMeant = meant != null ? meant.Transform.IsBelow(held.Transform) : !Hand.Guide.Presses && Vector3.Angle(Sight(view.Pointer), HeadRotation * hand.OnItsSide(HeldOutToOther)) < PointedAtOther;
        return isMeant && (held.GetBelow<PushableButton>() is not null || Array.Exists(held.AllBelow<GrabbableItem>(), part => part != held && part.Enabled));
    }

    private void WaitAside(DesktopHand hand, float seconds)
    {
        var before = hand.Position;
        TakeAlong(hand, seconds);
        var place = IsHeldOut(hand) ? Eyes + (HeadRotation * hand.OnItsSide(HeldOutToOther)) : HeadPosition + (Heading * Vector3.Lerp(new(0.42f * hand.SideSign, -0.42f, 0.43f), new(0.52f * hand.SideSign, -0.58f, 0.1f), LooksDown));
        hand.Follow(AcrossThenDown(hand, place), TurnOf(hand, Heading * Vector3.Forward), seconds, CalmHand);
        KeepClear(hand, before, seconds);
        LeadRound(hand, before, seconds);
        WaitFor(hand);
    }

    /// <summary>The other hand waits in a corner of the view with what it holds, joins in on a large thing, and otherwise hangs at the player's side.</summary>
    private void RestOrHelp(DesktopHand hand, float seconds)
    {
        if (shooting.Draw(hand, seconds) || instruments.Strum(hand, seconds)) return;
        if (hand.Held == null && !MultiSceneController.Instance.IsChangingScene) hand.KeepsHold = false; // what it holds may be on its way there
        if (hand.KeepsHold && hand.Held != null)
        {
            if (hand.StaysInPlace || HoldRod(hand, seconds)) return;

            WaitAside(hand, seconds);
            return;
        }
        // On its way it must not press what stands before the player, least of all the button that ends the game.
        (hand.Guide.IsSoft, hand.Guide.Presses) = (true, false);
        if (LiftWrist(hand, default, seconds)) return;

        if (Hand.Held is PickupableItem { Rigidbody.Mass: >= ForBothHands } item && item && item.PhysicsItem != null && item.PhysicsItem.LocalBounds.Size.Length * item.Transform.WorldScale.x > LargeItem * 1.7f && !IsStick(item.PhysicsItem.LocalBounds.Size))
        {
            hand.Guide.Presses = true;
            var middle = rig.Origin.ToLocalPoint(item.PhysicsItem.Middle);
            hand.Follow(middle + middle - Hand.Position, Quaternion.LookRotation(Heading * Vector3.Forward, Vector3.Up) * Quaternion.Euler(0f, 0f, -80f * hand.SideSign), seconds);
            return;
        }
        // Out of the way of who bends over something or looks down at it: beside the hip, or behind it if that is in view.
        float ahead = MathF.Min(0.04f, 0.62f / MathF.Tan((view.Pitch + BelowView) * Maths.ToRadians));
        var rest = Vector3.Lerp(hand.Rest, new Vector3(0.34f * hand.SideSign, -0.62f, ahead), LooksDown);
        hand.Follow(Eyes + (Heading * rest), Heading * Quaternion.Euler(25f, -10f * hand.SideSign, -30f * hand.SideSign), seconds);
    }
}
