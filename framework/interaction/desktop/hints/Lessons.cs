using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What the player could learn right now.</summary>
internal sealed class Lessons(DesktopPlayer player)
{
    private const float SecondsOfRest = 10f, SecondsToTakeOff = 12f, SecondsOfUse = 30f;
    private const float SecondsToTake = 1f; // meanwhile a thing is shaken by itself

    private float lastWork = float.NegativeInfinity, lastUse = float.NegativeInfinity;

    /// <summary>Does something with the hands, or has just done so: the next ball of a game comes soon.</summary>
    public bool IsBusy => Time.RealNow < lastWork + SecondsOfRest;

    public void NoteWork()
    {
        lastWork = Time.RealNow;
        if (player.Hand.KeepsHold && player.Controls.use.IsDown) lastUse = Time.RealNow;
    }

    /// <summary>Whoever works on with a pick that the hand keeps doesn't want to be rid of it, and reads what is behind the hand.</summary>
    private bool CouldPutDown(GrabbableItem held) =>
        player.Hand.KeepsHold && Time.RealNow > lastUse + SecondsOfUse && held.Get<ICastsFar>() is not { Catch: not null };

    /// <summary>Where what a lesson is about is in the picture, from 0 to 1: a hand, or who is
    /// waved at. What holds everywhere stays in the lower corner.</summary>
    public Vector2 FindInView(Lesson about)
    {
        if (about == Lesson.Travel) return new(1f, 0f);
        if (about == Lesson.Pose) return new(0.5f, 0f); // under a hand it would lie over those of who shows the pose
        if (about == Lesson.Wave) return new((player.View.Pointer.x / player.Camera.Aspect * 0.5f) + 0.5f, (player.View.Pointer.y * 0.5f) + 0.5f);

        var seen = player.Camera.WorldToViewport(player.Origin.ToWorldPoint((about == Lesson.Return ? player.OtherHand : player.Hand).Position));
        return new(seen.x, seen.y);
    }

    /// <summary>Over the hand is what the player paints or aims at, or a slingshot's fork.</summary>
    public bool LooksOverHand =>
        player.Hand.Held != null
        && (player.Throwing.PointsAtTarget || IWorksAtTip.IsBrush(player.Hand.Held) || player.Hand.Held.Get<IDrawnByOtherHand>() is not null);

    public Lesson Find()
    {
        if (!player.IsPlaying || player.Hands.Length == 0) return Lesson.None;
        if (player.Travelling.HasJustArrived || player.Travelling.IsChoosing) return Lesson.None; // what the pointer is on isn't meant
        if (player.StandsStill && player.Hand.Held != null) return Lesson.None; // nobody eats before the open backpack
        if (player.Posing.IsPosing) return Lesson.Pose;
        if (player.Pairs.IsOnPoles) return player.Hand.Held.Alive is not { } end ? Lesson.None : end.Get<IPaddlesInPairs>() is not null ? Lesson.Paddle : Lesson.Ski;
        if (player.Pairs.AreInUse)
            return player.Hand.Held == null || player.OtherHand.Held == null ? Lesson.None
                : player.Hand.Held.Get<IWorksInPairs>() is { End: not null } ? Lesson.Knit // their tips meet
                : player.Hand.Held.Get<IWorksByTrigger>() is not null ? Lesson.Both : Lesson.None;
        if (Wearing.ToolOn(player.Hand) is { } tool) return tool.IsAtItsPlace ? Lesson.PutDown : Lesson.Launch;
        if (player.Hand.Held.Alive is not { } held) return WithEmptyHand;
        if (held is not PickupableItem) return player.Steering.Steered is not null ? Lesson.Lean : Lesson.None;
        if (player.Steering.Steered is ISteers) return Lesson.Fly;
        return CouldPutDown(held) ? Lesson.PutDown : FindUse(held);
    }

    private Lesson WithEmptyHand
    {
        get
        {
            if (player.Chopping.IsOverLog) return Lesson.Chop;

            var hand = player.Hand.Interaction;
            if (hand.IsCurrClosestGrabbleItem) return hand.CurrClosestGrabbableItem is PickupableItem ? Lesson.Take : Lesson.Click;
            if (player.Pause.HasFreedHand || player.Buttons.IsForOtherButton) return Lesson.None;
            return player.OtherHand.KeepsHold ? Lesson.Return : WithNothing;
        }
    }

    private Lesson WithNothing =>
        player.StandsStill ? Lesson.None // before the open backpack a card would lie over its buttons
        : player.Greeting.CouldGreet ? Lesson.Wave
        : Time.RealNow < player.Wearing.PutOnAt + SecondsToTakeOff && player.Wearing.IsWearing ? Lesson.TakeOff : Lesson.Travel;

    private Lesson FindUse(GrabbableItem held)
    {
        if (player.Steering.Steered is not null) return Lesson.Tilt;
        if (held.WorldItem.GetPropertyItem<FluidContainerController>() is { FluidFullPercent: > 0f })
            return player.Pouring.IsOverMouth || player.Pouring.IsMeant ? Lesson.Pour : Lesson.Drink;
        if (held.WorldItem.GetPropertyItem<GravityDispensingItem>() is { Enabled: true }) return Lesson.Pour;
        if (held.Get<IForTheFace>() is not null) return Lesson.Groom;
        if (held.Get<IPlayedAtLips>() is not null) return Lesson.Blow;
        if (player.Head.Mouth.Alive is { } mouth && mouth.CanTaste(held.WorldItem))
        {
            return held.WorldItem.GetPropertyItem<BlowableItem>() is not null ? Lesson.Blow
                : player.Throwing.PointsAtTarget ? Lesson.Throw : Lesson.Eat; // a snowball, a lemon before a basket
        }
        if (player.Wearing.OntoHead(player.Hand) is not null) return Lesson.Wear;
        if (held.TryGet(out BookController _)) return Lesson.Read;
        if (AtFace.EyepieceOf(held) is not null) return Lesson.Peer;
        if (held.Get<IWorksByTilting>() is not null) return Lesson.Tilt;
        if (held.Get<ITwirled>() is not null) return Lesson.Twirl;
        if (held.Get<ShakingController>() is { Scatters: true }) return Lesson.Shake;
        if (CracksInHand(held)) return Lesson.Crack;
        if (held.Get<IWorksLeftAlone>() is not null) return Lesson.LetGo;
        if (held.Get<ICastsFar>() is { } rod) return rod.Catch != null ? player.OtherHand.Held == null ? Lesson.Unhook : Lesson.None : rod.IsCast ? Lesson.Reel : Lesson.Cast;
        if (held.Get<IForThrowing>() is not null) return Lesson.Throw;
        if (held.Get<IDrawnByOtherHand>() is not null) return Lesson.Shoot;
        return held.Get<IWorksByTrigger>() is not null || held.Get<IWorksAtTip>() is { Give: > 0f } or { Strikes: true } ? Lesson.Use
            : player.Throwing.PointsAtTarget ? Lesson.Throw : AfterUse(held);
    }

    /// <summary>A brush paints wherever it is led, until it is lifted.</summary>
    private static Lesson AfterUse(GrabbableItem held) => IWorksAtTip.IsBrush(held) ? Lesson.Lift : Lesson.None;

    /// <summary>What comes after something the player has learnt.</summary>
    public Lesson FindAfter(Lesson learnt) =>
        learnt == Lesson.Return ? WithNothing
        : learnt == Lesson.TakeOff ? Lesson.Travel
        : learnt == Lesson.Launch ? Lesson.PutAway
        : learnt == Lesson.PutDown && player.Hand.Held != null ? FindUse(player.Hand.Held)
        : learnt == Lesson.Use && ITakesPhotos.IsCamera(player.Hand.Held) ? Lesson.Selfie
        : learnt == Lesson.Fly ? Lesson.Use
        : learnt == Lesson.Blow && player.Hand.Held.Get<IWorksByTrigger>() is not null ? Lesson.Use // a valve, a slide
        : learnt == Lesson.Read && player.Hand.Held != null && player.Hand.Held.GetBelow<IWorksByTrigger>() is not null ? Lesson.Use // a button on a page
        : learnt == Lesson.Eat && player.Hand.Held != null && player.Hand.Held.Get<IForThrowing>() is not null ? Lesson.Throw // a snowball
        : learnt == Lesson.Use && player.Hand.Held != null ? AfterUse(player.Hand.Held)
        : Lesson.None;

    private bool IsTurning => player.Controls.turnItem.IsDown && player.Turning.ByMouse > Turning.StillMouse;

    /// <summary>The player does it.</summary>
    public bool Does(Lesson lesson) => lesson switch
    {
        Lesson.Take => player.Hand.Held != null,
        Lesson.Click => player.Hand.Held is { } moved and not PickupableItem && moved, // a lid, a lever, a dial
        Lesson.Eat or Lesson.Blow or Lesson.Groom or Lesson.Drink or Lesson.Wear or Lesson.TakeOff or Lesson.Read or Lesson.Peer or Lesson.Lift =>
            player.Hand.Held != null && player.AtFace.Key.IsDown,
        Lesson.Pour => player.Controls.use.IsDown && player.Pouring.Runs, // who only taps the key sees nothing come out
        Lesson.Use or Lesson.Crack or Lesson.Knit or Lesson.Shoot => player.Hand.Held != null && player.Controls.use.IsDown,
        Lesson.Cast => player.Hand.Held != null && player.Hand.Held.Get<ICastsFar>() is { IsCast: true },
        Lesson.Reel => player.Hand.Held != null && player.Controls.use.IsDown && player.Hand.Held.Get<ICastsFar>() is { IsCast: true },
        Lesson.Unhook => player.OtherHand.Held != null && player.OtherHand.Held.Get<ICastsFar>() is not null,
        Lesson.Selfie => player.Hand.IsSelfie,
        Lesson.Wave => player.Greeting.IsGreeting,
        Lesson.Both => player.Pairs.UsesOtherHand,
        Lesson.Paddle => player.Pairs.IsStriking,
        Lesson.Pose => player.Posing.IsPosing && player.Posing.FindPoseOfKeys() is not null,
        Lesson.Lean => player.Hand.Held != null && player.Walking.Steps != Vector2.Zero,
        Lesson.Ski => player.Pairs.IsLeaning,
        Lesson.Fly => player.Steering.Steered is not null && player.Walking.Steps != Vector2.Zero,
        Lesson.Tilt =>
            player.Hand.Held != null
            && (player.Walking.Steps != Vector2.Zero || IsTurning),
        Lesson.Twirl => player.Hand.Held != null && IsTurning,
        Lesson.Shake => player.Hand.Held is PickupableItem mill && mill && mill.Get<ShakingController>() is { } shaken && shaken.ShakenAt > mill.TimeOfLastGrab + SecondsToTake,
        Lesson.Throw => player.Throwing.HasThrown,
        Lesson.Chop => player.Chopping.IsSwinging,
        Lesson.Return => player.Hand.Held != null && player.Hand.KeepsHold,
        Lesson.PutDown => player.Controls.grab.WentDown, // it may still be down from before
        Lesson.LetGo => player.Hand.Held == null,
        Lesson.Launch => Wearing.ToolOn(player.Hand) is { IsInUse: true },
        Lesson.PutAway => player.Controls.use.IsDown,
        Lesson.Travel => Teleportation.TeleportManager.Instance.IsTeleporting,
        _ => false,
    };
}
