using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A held vessel waits over what it could be poured into. It pours while "use" is down, and is drunk
/// from at the face: it leans just as far as it takes for the liquid to run.</summary>
internal sealed class Pouring(DesktopPlayer player)
{
    // Metres: what the lip and the foot keep above the other's rim, around the pointer the place where a glass is what was meant, and above that glass a funnel's.
    private const float LipOverRim = 0.1f, FootOverRim = 0.035f, MouthSearch = 0.13f, MostBeforeWall = 0.15f, FunnelSearch = 0.25f, OffLips = 0.1f, MostLower = 0.07f;

    // Degrees a second: until it runs, while it runs, and back.
    private const float LeanSpeed = 130f, LeanSpeedOfBottle = 280f, PourSpeed = 22f, UprightSpeed = 260f, MostLeaning = 160f, MostLeaningAtFace = 92f, LeavesLips = 45f;

    private const float LeastSpout = 0.03f, MostTurnToPour = 70f, ArmFromBeside = 40f; // metres from the middle, degrees

    private const float Beside = 0.3f; // metres: what stands so near is in the way to the lips

    // Metres up and down, and radians a second.
    private const float ShakingWay = 0.035f, ShakingPace = 19f;

    private static readonly Vector3 OverThroat = new(0f, 0.02f, 0.03f);

    /// <summary>From a glass to the right hand that is drunk from.</summary>
    private static readonly Vector3 BesideLips = new(0.8f, 0f, -0.6f);

    private readonly Collider[] aroundPointer = new Collider[32];
    private readonly RayHit[] aboveMouth = new RayHit[8];

    private float leaning;
    private bool isDrinking, isInPlace;
    private ParticleImpactZone mouthBelow;
    private (GrabbableItem Vessel, Vector3 Place) poured; // as long as the pointer stays there

    public bool IsLeaning => leaning > 0f;

    /// <summary>Something comes out.</summary>
    public bool Runs { get; private set; }

    /// <summary>A glass, a sink: what is poured now would get into something.</summary>
    public bool IsOverMouth { get; private set; }

    /// <summary>What is poured now would get onto something that says it is there for that.</summary>
    public bool IsMeant { get; private set; }

    /// <summary>A sink, or the grating under a tap, and not the next cup on the shelf.</summary>
    public bool IsOverDrain { get; private set; }

    /// <summary>Loose, below the held vessel. Bread with sauce is none.</summary>
    public PhysicsItem Glass { get; set; }

    /// <summary>The pointer is still on what the held vessel was poured onto.</summary>
    public bool IsWherePoured(in Aim aim) => poured.Vessel != null && poured.Vessel == player.Hand.Held && aim.Touches && Vector3.Distance(aim.Hit.Point, poured.Place) < MouthSearch;

    /// <summary>What the pointing hand holds could be poured onto what the other one does: the pointer is on no other glass.</summary>
    public bool CanPourOnto(GrabbableItem other) =>
        player.Hand.Held is PickupableItem { WorldItem: not null } held
        && held
        && new Vessel(held) is { IsOne: true } vessel
        && (IsLeaning || vessel.IsFilled)
        && !(IsOverMouth && mouthBelow && !mouthBelow.Transform.IsBelow(other.Transform));

    /// <summary>False when the held thing is to be carried like any other.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion upright, float seconds)
    {
        var vessel = new Vessel(hand.Held);
        Runs = vessel.Runs;
        if (!vessel.IsOne)
        {
            leaning = 0f;
            return false;
        }
        if (Runs && aim.Touches && !isDrinking) poured = (hand.Held, aim.Hit.Point);
        else if (!IsWherePoured(aim)) poured = default;
        bool isWanted = Lean(vessel, hand.Held, seconds, out bool isAllTheWay);
        var mouth = LookBelow(vessel, hand.Held, aim, isWanted);
        if (leaning == 0f && !IsOverMouth && !isWanted)
        {
            isInPlace = false;
            return false;
        }
        Hold(vessel, hand, mouth, aim, upright, seconds, shakes: isWanted && isAllTheWay && vessel.Bottle is { DoesRequireShake: true });
        return true;
    }

    /// <summary>Just as far as it takes. True while something is to come out.</summary>
    private bool Lean(in Vessel vessel, GrabbableItem held, float seconds, out bool isAllTheWay)
    {
        bool holdsThings = player.Controls.use.IsDown && player.Load.IsOn(held); // which come out as a drink does
        bool isWanted = !player.PuttingDown.IsOnItsWay
            && (player.Controls.use.IsDown || player.AtFace.Key.IsDown)
            && (leaning > 0f || vessel.IsFilled || holdsThings);
        isDrinking = isWanted ? player.AtFace.Key.IsDown : isDrinking && leaning > 0f;
        bool isBottle = vessel is { Open: null, Bottle.Enabled: true }; // without its cap it runs, but only upside down
        float most = vessel.Open is { FluidFullPercent: 0f } && !holdsThings ? leaning : isDrinking && !isBottle ? MostLeaningAtFace : MostLeaning;
        bool waits = !isInPlace || (Runs && vessel.Open == null && (vessel.HasSpout || isDrinking));
        float speed = !isWanted ? UprightSpeed
            : waits ? 0f
            : Runs ? PourSpeed
            : vessel.Open == null ? LeanSpeedOfBottle : LeanSpeed;
        leaning = Maths.MoveTowards(leaning, isWanted ? most : 0f, seconds * speed);
        isAllTheWay = leaning == most;
        return isWanted;
    }

    /// <summary>Finds what it would get into, if anything.</summary>
    private ParticleImpactZone LookBelow(in Vessel vessel, GrabbableItem held, in Aim aim, bool isWanted)
    {
        var (touches, hit) = (aim.Touches, aim.Hit);
        var mouth = touches ? FindMouth(hit.Point, held, isWanted) ?? (isWanted ? MouthOf(hit, vessel.Open) ?? MouthBefore(aim, held) : null) : null;
        if (mouth != null) mouth = FunnelOver(mouth, held) ?? mouth;
        IsOverMouth = mouth != null && (isWanted || ((IsOverMouth || mouth.Transform.IsBelow(hit.Transform)) && !HasSlotAt(hit, held)));
        mouthBelow = mouth;
        IsMeant = touches && FindMouth(hit.Point, held, isPoured: true)?.GetAbove<MeansPouring>() is not null;
        IsOverDrain = IsOverMouth && mouth.GetAbove<PickupableItem>() is null;
        return mouth;
    }

    /// <summary>With its lip over the mouth or at the player's own, turned to where the arm hides nothing.</summary>
    private void Hold(in Vessel vessel, DesktopHand hand, ParticleImpactZone mouth, in Aim aim, Quaternion upright, float seconds, bool shakes)
    {
        var side = SideToPour(hand);
        if (vessel.HasSpout && IsOverMouth && !isDrinking)
            side = WithRoomBeside(player.Origin.ToLocalPoint(mouth.Transform.Position), side, hand.Held.PhysicsItem.LocalBounds.Size.Length);
        if (vessel is { Open: null, HasSpout: false } && !IsAimed(hand.Held)) upright = StoodUp(hand, upright);
        if (vessel.HasSpout) upright = WithSpoutTo(side, hand, vessel.Spout, upright);
        else if (isDrinking) upright = WithHandBeside(hand, upright);
        var sideOfVessel = hand.Interaction.Transform.ToWorldDirection(upright.Inverse * side);
        var lip = hand.Interaction.FindInGrip(
            hand.Held.Transform.ToLocalPoint(vessel.Open != null ? vessel.Open.LipTowards(sideOfVessel) : vessel.Opening.Position));
        var rotation = Quaternion.AngleAxis(leaning, Vector3.Cross(Vector3.Up, side)) * upright;
        var fromHand = rotation * lip;
        var position = PlaceOfLip(hand, mouth, aim, fromHand.y - LowestPoint(hand, rotation)) - fromHand;

        player.HidesHand = leaning > 0f && !isDrinking && !vessel.HasSpout; // which holds a can well away from its stream
        player.Posture.LeanTowards(player.Shoulder(hand), aim.Touches && !isDrinking ? aim.Hit.Point : null);
        if (aim.Touches && !isDrinking && !vessel.HasSpout) position = BeforeWalls(hand, position, rotation); // a can waters the flowers that stand around
        if (leaning == 0f && !isDrinking) position.y += player.Obstacles.RiseOnTheWay(hand, position, position.y);
        isInPlace = Vector3.Distance(hand.Position, position) < 0.06f
            && (!vessel.HasSpout || Quaternion.Angle(hand.Rotation, rotation) < 8f); // or it would lean far too much
        if (shakes && isInPlace) position.y += ShakingWay * MathF.Sin(Time.Now * ShakingPace);
        Glass = IsOverMouth && !isDrinking && mouth.GetAbove<PhysicsItem>() is { } below && IsLoose(below.PrimaryRigidbody)
            && below.WorldItem.GetPropertyItem<FluidContainerController>() is not null ? below : null;
        hand.Follow(isDrinking ? OverThingsBeside(hand, position) : hand.PastThings(position), rotation, seconds, isDrinking ? 2f * CalmHand : CalmHand);
    }

    /// <summary>Straight to the lips, but first up while something loose stands in the way, as a hat beside a mug.</summary>
    private Vector3 OverThingsBeside(DesktopHand hand, Vector3 lips)
    {
        if (leaning > 0f) return lips;

        var beside = hand.Position + Vector3.ClampLength(MathUtils.SetY(lips - hand.Position, 0f), Beside) + (Vector3.Down * Clearance);
        return player.Obstacles.RiseOnTheWay(hand, beside, beside.y) > 0f ? hand.UpThenAcross(lips) : lips;
    }

    /// <param name="foot">How far below its lip the vessel reaches.</param>
    private Vector3 PlaceOfLip(DesktopHand hand, ParticleImpactZone mouth, in Aim aim, float foot)
    {
        // Who has had enough takes it off the lips while it turns upright: there, it would hit the chin. Any sooner, some would be spilt.
        if (isDrinking) return aim.Eye + (player.HeadRotation * (BeforeThroat + (Vector3.Forward * (player.AtFace.Key.IsDown ? 0f : OffLips * Maths.Clamp01(1f - (leaning / LeavesLips))))));
        if (!aim.Touches) return aim.Eye + (aim.Way * player.HoldDistance);

        // Over a table the whole vessel needs room. Over a glass it can lean beside it, once it leans far enough.
        var place = IsOverMouth ? player.Origin.ToLocalPoint(RimOf(mouth)) : aim.Hit.Point;
        place.y += MathF.Max(LipOverRim, (IsOverMouth ? foot * Maths.Clamp01(2f - (leaning / 30f)) : foot) + FootOverRim);
        // not into a mirror
        if (!IsOverMouth && aim.Hit.Normal.y < MostlyUp)
            place += MathUtils.SetY(aim.Hit.Normal, 0f).Normalized * (PalmOverSurface + HalfWidth(hand.Held.PhysicsItem));
        return place;
    }

    /// <summary>What gets wet all over, as a figure, has its mouth in its middle, and would be knocked over.</summary>
    private static Vector3 RimOf(ParticleImpactZone mouth)
    {
        var rim = mouth.Transform.Position;
        if (mouth.GetAbove<PhysicsItem>() is not { } below || !IsLoose(below.PrimaryRigidbody)) return rim;

        foreach (var part in below.AllColliders)
            if (!part.IsTrigger) rim.y = MathF.Max(rim.y, part.Bounds.Max.y);
        return rim;
    }

    /// <summary>A mug is brought to its tree to hang there, and not to be emptied into the next one.</summary>
    private bool HasSlotAt(in RayHit hit, GrabbableItem held) =>
        held.WorldItem.GetPropertyItem<AttachItem>() is { } item && player.Slots.FindMeant(hit, item) != null;

    /// <summary>A lid that stands open or a mirror behind what is poured into would hide the bottle, or push it away.</summary>
    private Vector3 BeforeWalls(DesktopHand hand, Vector3 position, Quaternion rotation)
    {
        var item = hand.Held.PhysicsItem;
        var offset = player.Origin.ToWorldPoint(position + (rotation * hand.MiddleOfHeld)) - item.Middle;
        for (float lower = 0f; IsOverMouth && lower < MostLower; lower += 0.01f) // as under the bell of a press
            if (player.Obstacles.IsFreeAt(item, offset + (Vector3.Down * lower))) return position + (Vector3.Down * lower);

        var nearer = player.Heading * Vector3.Back;
        for (float back = 0f; back < MostBeforeWall; back += 0.01f)
            if (player.Obstacles.IsFreeAt(item, offset + player.Origin.ToWorldDirection(nearer * back))) return position + (nearer * back);
        return position;
    }

    /// <summary>Where a glass leans against the lips, as seen from the eyes.</summary>
    private Vector3 BeforeThroat
    {
        get
        {
            var drinking = player.Head.Mouth.Alive is { } mouth ? mouth.DrinkingParticleCollectionZone : null;
            return drinking == null ? AtFace.BeforeEyes : player.Head.Mouth.Transform.ToLocalPoint(drinking.Transform.Position) + OverThroat;
        }
    }

    /// <summary>Towards the face, or to the other hand's side, where the arm hides nothing.</summary>
    private Vector3 SideToPour(DesktopHand hand) => player.Heading * (isDrinking ? Vector3.Back : Vector3.Left * hand.SideSign);

    /// <summary>A can that has a wall there comes from before the bowl, or from its other side.</summary>
    private Vector3 WithRoomBeside(Vector3 mouth, Vector3 side, float length)
    {
        foreach (var way in (ReadOnlySpan<Vector3>)[side, player.Heading * Vector3.Forward, -side])
            if (!player.FindSurface(mouth + (Vector3.Up * LipOverRim), -way, out _, length)) return way;
        return side;
    }

    /// <summary>What has a spout, as a watering can, is turned until that points to a side.</summary>
    private static Quaternion WithSpoutTo(Vector3 side, DesktopHand hand, Transform spout, Quaternion upright)
    {
        var way = Vector3.ProjectOnPlane(upright * hand.Interaction.Transform.ToLocalDirection(spout.Position - hand.Held.Transform.Position), Vector3.Up);
        return Quaternion.AngleAxis(Vector3.SignedAngle(way, side, Vector3.Up), Vector3.Up) * upright;
    }

    /// <summary>A bottle that was taken as it lay would only turn about itself, and never point down.</summary>
    private static Quaternion StoodUp(DesktopHand hand, Quaternion turn)
    {
        var top = turn * hand.Interaction.Transform.ToLocalDirection(hand.Held.Transform.Up);
        return MathF.Abs(top.y) > MostlyUp ? turn : Quaternion.FromTo(top, Vector3.Up) * turn;
    }

    /// <summary>A hand between a glass and the lips would hide the drink, and catch it.</summary>
    private Quaternion WithHandBeside(DesktopHand hand, Quaternion upright)
    {
        var way = Vector3.ProjectOnPlane(upright * -hand.MiddleOfHeld, Vector3.Up);
        return Quaternion.AngleAxis(Vector3.SignedAngle(way, player.Heading * hand.OnItsSide(BesideLips), Vector3.Up), Vector3.Up) * upright;
    }

    /// <summary>An open hand comes to a can from where its spout will be on the other hand's side.</summary>
    public Vector3 ComeFrom(DesktopHand hand, GrabbableItem item, Vector3 fingers)
    {
        if (SpoutOf(item) is not { } spout || !IsSpout(spout, item)) return fingers;

        var way = Vector3.ProjectOnPlane(player.Origin.ToLocalDirection(spout.Position - item.Transform.Position), Vector3.Up);
        float turn = Vector3.SignedAngle(player.Heading * Vector3.Left * hand.SideSign, way, Vector3.Up) - (ArmFromBeside * hand.SideSign);
        return Quaternion.AngleAxis(Math.Clamp(turn, -MostTurnToPour, MostTurnToPour), Vector3.Up) * fingers;
    }

    private static bool IsSpout(Transform opening, GrabbableItem item) =>
        opening != null && MathUtils.SetY(item.Transform.ToLocalPoint(opening.Position), 0f).Length > LeastSpout;

    private static Transform SpoutOf(GrabbableItem item) =>
        item is not PickupableItem { WorldItem: { } thing } || !item ? null
        : thing.GetPropertyItem<FluidContainerController>() is { } vessel ? vessel.Spout
        : thing.GetPropertyItem<GravityDispensingItem>() is { } bottle ? bottle.TipLocation : null;

    /// <summary>The nearest place around a point of the play space where liquid can get into something else.</summary>
    private ParticleImpactZone FindMouth(Vector3 near, GrabbableItem held, bool isPoured)
    {
        var around = player.Origin.ToWorldPoint(near);
        ParticleImpactZone found = null;
        float nearest = float.PositiveInfinity;
        int count = Physics.OverlapSphere(around + (Vector3.Up * 0.08f), MouthSearch, aroundPointer, triggers: true);
        for (int i = 0; i < count; i++)
        {
            if (MouthAt(aroundPointer[i], held) is not { } mouth) continue;
            if (!isPoured && MathUtils.SetY(aroundPointer[i].Bounds.Size, 0f).Length > LargestMeant) continue; // a whole sunbed is no glass, and things are put down there

            float distance = (mouth.Transform.Position - around).LengthSquared;
            if (distance < nearest) (nearest, found) = (distance, mouth);
        }
        return found;
    }

    /// <summary>The guest's own hands get wet, and are no glass; nothing is poured into itself.</summary>
    private static ParticleImpactZone MouthAt(Collider collider, GrabbableItem held) =>
        collider.TryGet(out ParticleImpactZonePointer pointer)
        && pointer.ParticleImpactZone.Alive is { } mouth
        && !mouth.TryGet(out HandParticleImpactHaptics _)
        && mouth.GetAbove<GrabbableItem>() != held ? mouth : null;

    /// <summary>What stands below a funnel is filled through that.</summary>
    private ParticleImpactZone FunnelOver(ParticleImpactZone mouth, GrabbableItem held)
    {
        int count = Physics.RaycastAll(mouth.Transform.Position, Vector3.Up, aboveMouth, FunnelSearch, triggers: true);
        for (int i = 0; i < count; i++)
            if (MouthAt(aboveMouth[i].Collider, held) is { } above && above != mouth) return above;
        return null;
    }

    /// <summary>The mouth of a tall vessel that one points at by its foot.</summary>
    private static ParticleImpactZone MouthOf(in RayHit hit, FluidContainerController pouring) =>
        hit.Collider.GetAbove<WorldItem>() is { } thing
        && thing.GetPropertyItem<FluidContainerController>() is { ParticleCollectionZone: { } zone } vessel
        && vessel != pouring ? zone.Get<ParticleImpactZone>() : null;

    /// <summary>The mouth of a bowl on a stand, when one points between the two, at what is behind.</summary>
    private ParticleImpactZone MouthBefore(in Aim aim, GrabbableItem held)
    {
        if (FindMouth(aim.Hit.Point - (aim.Way * 2f * MouthSearch), held, isPoured: true) is not { } mouth
            || mouth.GetAbove<PhysicsItem>() is not { } body)
        {
            return null;
        }

        var eye = body.Transform.ToLocalPoint(player.Origin.ToWorldPoint(aim.Eye));
        return body.LocalBounds.Intersects(new Ray(eye, body.Transform.ToLocalPoint(player.Origin.ToWorldPoint(aim.Hit.Point)) - eye), out _) ? mouth : null;
    }

    /// <summary>How low the held thing reaches, seen from a hand that is turned so.</summary>
    private static float LowestPoint(DesktopHand hand, Quaternion rotation) => hand.LowestAlong(rotation.Inverse * Vector3.Up);

    /// <summary>What a held thing pours with.</summary>
    private readonly struct Vessel
    {
        /// <summary>Null for a bottle, and for what has its lid on.</summary>
        public readonly FluidContainerController Open;
        public readonly GravityDispensingItem Bottle;
        public readonly Transform Opening, Spout;
        public readonly bool HasSpout;

        public Vessel(GrabbableItem held)
        {
            (Open, Bottle) = (held.WorldItem.GetPropertyItem<FluidContainerController>(), held.WorldItem.GetPropertyItem<GravityDispensingItem>());
            if (Bottle is { Enabled: true } && Open is { IsPouringEnabled: false }) Open = null;
            Opening = Bottle != null ? Bottle.TipLocation : held.Get<ITipsOut>()?.Opening;
            Spout = Open != null ? Open.Spout : Opening;
            HasSpout = IsSpout(Spout, held);
        }

        public bool IsOne => Open != null || Opening != null;
        public bool IsFilled => Opening != null || Open.FluidFullPercent > 0f;
        public bool Runs => Open != null ? Open.ShouldPour() : Bottle is { IsDispensing: true };
    }
}
