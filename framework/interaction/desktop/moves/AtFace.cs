using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What a player brings to the face is read, looked through, heard as a shell at the ear, blown or eaten.</summary>
internal sealed class AtFace(DesktopPlayer player)
{
    private const float ScreenBeforeEyes = 0.3f, WholeInView = 0.3f; // metres, half pictures
    private const float BookBeforeEyes = 0.4f, BookInView = 0.1f, BookLeansBack = 22f; // metres, half pictures, degrees
    private const float FitsInHand = 0.18f, ArmsLength = 0.45f; // metres
    private const float LowestOnTheWay = 0.35f, FirstGapToLips = 0.2f, GapAfterBite = 0.08f, GapClosing = 0.4f;

    /// <summary>The way from the eyes to what is held before them.</summary>
    public static readonly Vector3 BeforeEyes = new(0f, -0.1f, 0.2f);

    private static readonly Vector3 InOpenHand = new(0f, -0.08f, 0.32f);

    /// <summary>The way of what a right hand puts in there by its tip: from beside, or it would hide the mouth.</summary>
    private static readonly Vector3 IntoMouth = new(-0.8f, 0.2f, -0.55f);

    private const float LeastAtFace = 1.1f, LeastAtLips = 1.9f; // seconds: the way there, and a bite or a whole breath

    private float lastKey = float.NegativeInfinity;
    private float gapToLips;
    private (GrabbableItem Food, Quaternion InGrip) tasted;

    /// <summary>The key, and for a while after a tap: whoever only taps it also wants a bite, a sip or
    /// the hat on. A bite takes its time also after a longer press.</summary>
    public Control Key { get; private set; }

    /// <summary>The hand goes all the way. A brush is lifted, and a flute blown, as long as the key is down.</summary>
    public void Note()
    {
        var (key, held) = (player.Controls.toFace, player.Hand.Held);
        if (key.WentDown && held != null && !IsTooLong(held) && held.Get<IPlayedAtLips>() is null) lastKey = Time.RealNow;
        if ((key.WentUp && Time.RealNow > lastKey + Turning.LongestTap && !IsTasted(held)) || player.Controls.grab.WentUp) lastKey = float.NegativeInfinity;
        bool goesOn = held != null && Time.RealNow < lastKey + (held.WorldItem.GetPropertyItem<BlowableItem>() is null ? LeastAtFace : LeastAtLips);
        Key = new(key.IsDown || goesOn ? 1f : 0f, Key.Value);

        if (held != null && held == tasted.Food && player.Head.Mouth is { IsChewing: true }) player.Hand.CarryUpright(tasted.InGrip);
        tasted = held == null ? default : (held, player.Hand.Interaction.TurnInGrip);
    }

    public void Begin() => (gapToLips, player.Taken.WasMoved) = (FirstGapToLips, true);

    /// <summary>False while the thing is held anywhere else.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (!(Key.IsDown && !IsTooLong(hand.Held)) && !hand.IsSelfie) return false;

        player.Placing.ComeFromFace();
        player.Posture.LeanTowards(player.Shoulder(hand), null);
        if (player.Instruments.HoldAtLips(hand, aim.Eye, seconds)
            || (player.Wearing.OntoHead(hand) is null && player.Sheltering.Lead(hand, aim, turn, seconds)))
        {
            return true;
        }

        if (IsTasted(hand.Held)) Taste(player.Head.Mouth, hand, aim.Eye, turn, seconds);
        else if (!LookAtFace(hand, aim.Eye, seconds)) HoldBeforeEyes(hand, aim, turn, seconds);
        return true;
    }

    /// <summary>A book is open while it is before the eyes.</summary>
    public void Read(GrabbableItem held)
    {
        if ((Key.WentDown || Key.WentUp) && held.TryGet(out BookController book)) book.OpenByItself(Key.IsDown);
    }

    /// <summary>A brush, which is lifted off its canvas instead, and a fishing rod.</summary>
    private static bool IsTooLong(GrabbableItem held) => IWorksAtTip.IsBrush(held) || held.Get<ICastsFar>() is not null;

    private bool IsTasted(GrabbableItem held) => held != null && player.Head.Mouth is { } mouth && mouth.CanTaste(held.WorldItem);

    private void HoldBeforeEyes(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        bool isLoaded = player.Load.IsOn(hand.Held); // the sweets would fly out of their jar
        var place = player.Wearing.OntoHead(hand) ?? ScreenToEyes(hand, aim, turn);
        if (place is null && !isLoaded && HidesInHand(hand.Held))
        {
            turn = PalmToFace(hand);
            place = aim.Eye + (player.HeadRotation * InOpenHand) - (turn * hand.MiddleOfHeld);
        }
        hand.Follow(place ?? aim.Eye + (player.HeadRotation * BeforeEyes), turn, seconds, isLoaded ? LoadedHand : float.PositiveInfinity, isLoaded);
    }

    /// <summary>Where the hand brings a thing with its middle before the eyes; null for what isn't aimed, and so has no side to look at.</summary>
    private Vector3? ScreenToEyes(DesktopHand hand, in Aim aim, Quaternion rotation)
    {
        var (eye, way) = aim;
        if (!IsAimed(hand.Held)) return null;

        var screen = hand.Held.Get<IHasScreen>()?.Screen;
        player.LooksThrough = screen is not null || ITakesPhotos.IsCamera(hand.Held);
        player.HidesHand = player.LooksThrough || hand.Held.GetBelow<Picture>() is not null;
        var looked = screen is null ? hand.MiddleOfHeld : hand.Interaction.FindInGrip(hand.Held.Transform.ToLocalPoint(screen.Position));
        return eye + (way * (hand.IsSelfie ? ArmsLength : ScreenBeforeEyes)) - (rotation * looked);
    }

    /// <summary>A photo, a card, a book or a kaleidoscope comes before the eyes with its face to
    /// them, however it was taken; a photo also with its back.</summary>
    private bool LookAtFace(DesktopHand hand, Vector3 eye, float seconds)
    {
        if (ShowsWhatLiesAhead(hand.Held) || player.Wearing.OntoHead(hand) is not null) return false;

        bool isBook = hand.Held.TryGet(out BookController _);
        if (!isBook && FindFace(hand.Held) is null) return false;

        player.HidesHand = true;
        var item = hand.Held.Transform;
        var face = isBook ? PagesOf(item) : item.Rotation.Inverse * FindFace(hand.Held).Rotation;
        var way = player.Sight(Vector2.ClampLength(player.View.Pointer, isBook ? BookInView : WholeInView));
        // What stands up between the pages is seen a little from above.
        var leaning = Quaternion.Euler(isBook ? BookLeansBack : 0f, 0f, 0f);
        var turn = player.Turning.IsTurnedOver(hand) ? Quaternion.AngleAxis(180f, Vector3.Up) : hand.Turn; // its back, and not its front upside down
        var rotation = Quaternion.LookRotation(way, Vector3.Up) * leaning * turn * (hand.Interaction.TurnInGrip * face).Inverse;
        var middle = isBook ? hand.Interaction.FindInGrip(Vector3.Zero) : hand.MiddleOfHeld;
        hand.Follow(eye + (way * (isBook ? BookBeforeEyes : ScreenBeforeEyes)) - (rotation * middle), rotation, seconds);
        return true;
    }

    private static bool ShowsWhatLiesAhead(GrabbableItem held) =>
        ITakesPhotos.IsCamera(held)
        || (IsAimed(held) && held.GetBelow<Picture>() is not null);

    /// <summary>Along the eyes of who reads the side that is turned to them, in the book's own space.</summary>
    private Quaternion PagesOf(Transform book) =>
        Quaternion.LookRotation(Vector3.Dot(book.Right, player.LineOfSight.origin - book.Position) < 0f ? Vector3.Right : Vector3.Left, Vector3.Up);

    private static Transform FindFace(GrabbableItem held) =>
        held.GetBelow<Picture>() is { } picture ? picture.Transform : held.GetBelow<Text>() is { } words ? words.Transform : EyepieceOf(held);

    /// <summary>A shell or a coin lies in the open hand, or one would only see the back of it. But what is filled stays upright.</summary>
    private static bool HidesInHand(GrabbableItem held) =>
        held.WorldItem.GetPropertyItem<FluidContainerController>() is null
        && held.PhysicsItem is { LocalBounds: var bounds }
        && bounds.Size.Length * held.Transform.WorldScale.x < FitsInHand;

    /// <summary>The eyepiece of what is held like any other thing, but looked into, as a kaleidoscope.</summary>
    public static Transform EyepieceOf(GrabbableItem held) => IsAimed(held) ? null : held.Get<IHasScreen>()?.Screen;

    private Quaternion PalmToFace(DesktopHand hand) =>
        player.HeadRotation * Quaternion.LookRotation(new Vector3(-0.75f * hand.SideSign, 0.65f, 0.1f), Vector3.Forward);

    /// <summary>Brings what the hand holds to the lips, with the palm towards the face, and after each bite a little away from them.</summary>
    private void Taste(MouthController mouth, DesktopHand hand, Vector3 eye, Quaternion carried, float seconds)
    {
        if (mouth.IsChewing && gapToLips <= 0f) (gapToLips, lastKey) = (GapAfterBite, float.NegativeInfinity); // a tap is one bite
        var item = mouth.FindTaste(hand.Held.WorldItem).GetPropertyItem<PhysicsItem>();
        var bounds = item.LocalBounds;
        var ahead = player.HeadRotation * Vector3.Forward;
        var halfSize = Vector3.Scale(item.Transform.ToLocalDirection(player.Origin.ToWorldDirection(ahead)), bounds.extents);
        // A banana held askew has its end beside the lips, so food comes on until it is bitten.
        bool isFood = item.WorldItem.GetPropertyItem<EdibleItem>() is { IsActive: true };
        gapToLips = Maths.MoveTowards(gapToLips, isFood ? -halfSize.Length : 0f, seconds * GapClosing);
        var lips = eye + (player.HeadRotation * mouth.Transform.ToLocalPoint(mouth.Position));
        // It turns on the way: beside the table there may be no room for it.
        float nearness = item == hand.Held.PhysicsItem ? Maths.InverseLerp(0.5f, 0.25f, Vector3.Distance(hand.Position, lips)) : 0f; // what only lies on it would fall
        var (bite, turned, gap) = (hand.MiddleOf(item), PalmToFace(hand), halfSize.Length + gapToLips);
        if (hand.Held.Get<IForTheFace>()?.Tip is { } tip)
        {
            (bite, gap) = (hand.Interaction.FindInGrip(hand.Held.Transform.ToLocalPoint(tip.Position)), 0f);
            turned = Quaternion.FromTo(turned * (bite - hand.MiddleOfHeld), player.HeadRotation * hand.OnItsSide(IntoMouth)) * turned;
        }
        var rotation = Quaternion.Slerp(carried, turned, nearness);
        var place = lips + (ahead * gap) - (rotation * bite);
        // From below, or the arm would sweep across the view; but not through the rim of a pan, which would come along.
        float below = MathF.Min(Vector3.Distance(MathUtils.SetY(hand.Position, place.y), place), LowestOnTheWay);
        var low = place + (Vector3.Down * below);
        place.y -= MathF.Max(0f, below - player.Obstacles.RiseOnTheWay(hand, low, low.y));
        hand.Follow(hand.UpThenAcross(place), rotation, seconds, 2f * CalmHand);
    }
}
