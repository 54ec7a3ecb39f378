namespace QuillfenVR;

// What a player brings to the face is read, looked through or eaten.
public partial class DesktopPlayer
{
    private const float ScreenBeforeEyes = 0.3f, WholeInView = 0.3f; // metres, half pictures
    private const float BookBeforeEyes = 0.4f, BookInView = 0.1f, BookLeansBack = 22f; // the same, and degrees
    private const float FitsInHand = 0.16f; // metres
    private const float LowestOnTheWay = 0.35f, FirstGapToLips = 0.2f, GapAfterBite = 0.08f, GapClosing = 0.4f;

    private static readonly Vector3 BeforeEyes = new(0f, -0.1f, 0.2f), InOpenHand = new(0f, -0.08f, 0.32f);

    private const float LeastAtFace = 1.1f; // seconds: the way there, and a bite

    private Control toFace;
    private float lastToFace = float.NegativeInfinity;
    private float gapToLips;

    /// <summary>Whoever only taps the key also wants a bite, a sip or the hat on: the hand goes all the way. A brush is lifted, and a flute blown, as long as the key is down.</summary>
    private void NoteToFace()
    {
        if (controls.toFace.WentDown && Hand.Held != null && !IsTooLongForFace(Hand.Held) && Hand.Held.Get<IPlayedAtLips>() is null) lastToFace = Time.RealNow;
        if ((controls.toFace.WentUp && Time.RealNow > lastToFace + LongestTap) || controls.grab.WentUp) lastToFace = float.NegativeInfinity;
        bool goesOn = Hand.Held != null && Time.RealNow < lastToFace + LeastAtFace;
        toFace = new(controls.toFace.IsDown || goesOn ? 1f : 0f, toFace.Value);
    }

    /// <summary>Where the hand brings a thing with its middle before the eyes; null for what isn't aimed, and so has no side to look at.</summary>
    private Vector3? ScreenToEyes(DesktopHand hand, in Aim aim, Quaternion rotation)
    {
        var (eye, way) = aim;
        if (!hand.Held.TryGet(out AutoOrientPickupable _)) return null;

        var screen = hand.Held.Get<IHasScreen>()?.Screen;
        looksThrough = screen is not null || IsCamera(hand.Held);
        hidesHand = looksThrough || hand.Held.GetBelow<Picture>() is not null;
        return eye + (way * (IsSelfie(hand) ? ArmsLength : ScreenBeforeEyes)) - (rotation * (screen is null ? MiddleInHand(hand) : hand.Interaction.FindInGrip(hand.Held.Transform.ToLocalPoint(screen.Position))));
    }

    /// <summary>A photo, a card, a book or a kaleidoscope comes before the eyes with its face to them, however it was taken; a photo also with its back.</summary>
    private bool LookAtFace(DesktopHand hand, Vector3 eye, float seconds)
    {
        if (ShowsWhatLiesAhead(hand.Held) || OntoHead(hand) is not null) return false;

        bool isBook = hand.Held.TryGet(out BookController _);
        if (!isBook && FindFace(hand.Held) is null) return false;

        hidesHand = true;
        var item = hand.Held.Transform;
        var face = isBook ? PagesOf(item) : item.Rotation.Inverse * FindFace(hand.Held).Rotation;
        var way = Sight(Vector2.ClampLength(pointer, isBook ? BookInView : WholeInView));
        // What stands up between the pages is seen a little from above.
        var rotation = Quaternion.LookRotation(way, Vector3.Up) * Quaternion.Euler(isBook ? BookLeansBack : 0f, 0f, 0f) * hand.Turn * (hand.Interaction.TurnInGrip * face).Inverse;
        hand.Follow(eye + (way * (isBook ? BookBeforeEyes : ScreenBeforeEyes)) - (rotation * (isBook ? hand.Interaction.FindInGrip(Vector3.Zero) : MiddleInHand(hand))), rotation, seconds);
        return true;
    }

    private static bool ShowsWhatLiesAhead(GrabbableItem held) => IsCamera(held) || (held.TryGet(out AutoOrientPickupable _) && held.GetBelow<Picture>() is not null);

    /// <summary>Along the eyes of who reads the side that is turned to them, in the book's own space.</summary>
    private Quaternion PagesOf(Transform book) =>
        Quaternion.LookRotation(Vector3.Dot(book.Right, LineOfSight.origin - book.Position) < 0f ? Vector3.Right : Vector3.Left, Vector3.Up);

    private static Transform FindFace(GrabbableItem held) =>
        held.GetBelow<Picture>() is { } picture ? picture.Transform : held.GetBelow<Text>() is { } words ? words.Transform : EyepieceOf(held);

    /// <summary>A shell or a coin lies in the open hand, or one would only see the back of it. But what is filled stays upright.</summary>
    private static bool HidesInHand(GrabbableItem held) => held.WorldItem.GetPropertyItem<FluidContainerController>() is null && held.PhysicsItem is { LocalBounds: var bounds } && bounds.Size.Length * held.Transform.WorldScale.x < FitsInHand;

    /// <summary>Of what is held like any other thing, but looked into, as a kaleidoscope.</summary>
    private static Transform EyepieceOf(GrabbableItem held) => held.TryGet(out AutoOrientPickupable _) ? null : held.Get<IHasScreen>()?.Screen;

    /// <summary>A book is open while it is before the eyes.</summary>
    private void Read(GrabbableItem held)
    {
        if ((toFace.WentDown || toFace.WentUp) && held.TryGet(out BookController book)) book.OpenByItself(toFace.IsDown);
    }

    private Quaternion PalmToFace(DesktopHand hand) => HeadRotation * Quaternion.LookRotation(new Vector3(-0.75f * hand.SideSign, 0.65f, 0.1f), Vector3.Forward);

    /// <summary>Brings what the hand holds to the lips, with the palm towards the face, and after each bite a little away from them.</summary>
    private void Taste(MouthController mouth, DesktopHand hand, Vector3 eye, Quaternion carried, float seconds)
    {
        if (mouth.IsChewing && gapToLips <= 0f) gapToLips = GapAfterBite;
        var item = mouth.FindTaste(hand.Held.WorldItem).GetPropertyItem<PhysicsItem>();
        var bounds = item.LocalBounds;
        var ahead = HeadRotation * Vector3.Forward;
        var halfSize = Vector3.Scale(item.Transform.ToLocalDirection(rig.Origin.ToWorldDirection(ahead)), bounds.extents);
        // A banana held askew has its end beside the lips, so food comes on until it is bitten.
        gapToLips = Maths.MoveTowards(gapToLips, item.WorldItem.GetPropertyItem<EdibleItem>() is { IsActive: true } ? -halfSize.Length : 0f, seconds * GapClosing);
        var lips = eye + (HeadRotation * mouth.Transform.ToLocalPoint(mouth.Position));
        // It turns on the way: beside the table there may be no room for it.
        float nearness = item == hand.Held.PhysicsItem ? Maths.InverseLerp(0.5f, 0.25f, Vector3.Distance(hand.Position, lips)) : 0f; // what only lies on it would fall
        var rotation = Quaternion.Slerp(carried, PalmToFace(hand), nearness);
        var place = lips + (ahead * (halfSize.Length + gapToLips)) - (rotation * MiddleInHand(hand, item));
        // From below, or the arm would sweep across the view; but not through the rim of a pan, which would come along.
        float below = MathF.Min(Vector3.Distance(MathUtils.SetY(hand.Position, place.y), place), LowestOnTheWay);
        var low = place + (Vector3.Down * below);
        place.y -= MathF.Max(0f, below - RiseOnTheWay(hand, low, low.y));
        hand.Follow(UpThenAcross(hand, place), rotation, seconds, 2f * CalmHand);
    }
}
