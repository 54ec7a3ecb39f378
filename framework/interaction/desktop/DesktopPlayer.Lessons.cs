namespace QuillfenVR;

/// <summary>What a key would do for the hand at this moment.</summary>
public enum Lesson { None, Take, Eat, Blow, Groom, Drink, Pour, Wear, TakeOff, Read, Peer, Use, Crack, Knit, Cast, Reel, Unhook, Lift, Selfie, Wave, Both, Paddle, Pose, Lean, Fly, Tilt, Return, PutDown, LetGo, Travel }

// What the player could learn right now.
public partial class DesktopPlayer
{
    private const float SecondsOfRest = 10f, SecondsToTakeOff = 12f;

    private float lastWork = float.NegativeInfinity;

    /// <summary>Does something with the hands, or has just done so: the next ball of a game comes soon.</summary>
    public bool IsBusy => Time.RealNow < lastWork + SecondsOfRest;

    /// <summary>Where the hand that a lesson is about is in the picture, from 0 to 1.</summary>
    public Vector2 FindHandInView(Lesson about)
    {
        var seen = rig.HMDCamera.WorldToViewport(rig.Origin.ToWorldPoint((about == Lesson.Return ? OtherHand : Hand).Position));
        return new(seen.x, seen.y);
    }

    /// <summary>Over the hand is what the player paints, or a slingshot's fork.</summary>
    public bool LooksOverHand => Hand.Held != null && (IWorksAtTip.IsBrush(Hand.Held) || Hand.Held.Get<IDrawnByOtherHand>() is not null);

    public Lesson FindLesson()
    {
        if (Input.Headset.Mover != Mover || hands.Length == 0) return Lesson.None;
        if (StandsStill && Hand.Held != null) return Lesson.None; // nobody eats before the open backpack
        if (posing.IsPosing) return Lesson.Pose;
        if (pairs.IsOnPoles) return Hand.Held is { } end && end && end.Get<IPaddlesInPairs>() is not null ? Lesson.Paddle : Lesson.None;
        if (pairs.AreInUse)
            return Hand.Held == null || OtherHand.Held == null ? Lesson.None
                : Hand.Held.Get<IWorksInPairs>() is { End: not null } ? Lesson.Knit // their tips meet
                : Hand.Held.Get<IWorksByTrigger>() is not null ? Lesson.Both : Lesson.None;
        if (Hand.Held is not { } held || !held) return Hand.Interaction.IsCurrClosestGrabbleItem ? Lesson.Take : hasFreedHand ? Lesson.None : OtherHand.KeepsHold ? Lesson.Return : WithNothing;
        if (held is not PickupableItem) return steering.Steered is not null ? Lesson.Lean : Lesson.None;
        if (steering.Steered is not null) return Lesson.Fly;
        return Hand.KeepsHold && held.Get<ICastsFar>() is not { HasCatch: true } ? Lesson.PutDown : FindUse(held);
    }

    // Before the open backpack a card would lie over its buttons.
    private Lesson WithNothing => StandsStill ? Lesson.None : greeting.CouldGreet ? Lesson.Wave : Time.RealNow < putOnAt + SecondsToTakeOff ? Lesson.TakeOff : Lesson.Travel;

    private Lesson FindUse(GrabbableItem held)
    {
        if (held.WorldItem.GetPropertyItem<FluidContainerController>() is { FluidFullPercent: > 0f }) return pouring.IsOverMouth ? Lesson.Pour : Lesson.Drink;
        if (held.WorldItem.GetPropertyItem<GravityDispensingItem>() is { Enabled: true }) return Lesson.Pour;
        if (held.Get<IForTheFace>() is not null) return Lesson.Groom;
        if (held.Get<IPlayedAtLips>() is not null) return Lesson.Blow;
        if (rig.Head.Mouth is { } mouth && mouth && mouth.CanTaste(held.WorldItem)) return held.WorldItem.GetPropertyItem<BlowableItem>() is null ? Lesson.Eat : Lesson.Blow;
        if (OntoHead(Hand) is not null) return Lesson.Wear;
        if (held.TryGet(out BookController _)) return Lesson.Read;
        if (AtFace.EyepieceOf(held) is not null) return Lesson.Peer;
        if (held.Get<IWorksByTilting>() is not null) return Lesson.Tilt;
        if (CracksInHand(held)) return Lesson.Crack;
        if (held.Get<IWorksLeftAlone>() is not null) return Lesson.LetGo;
        if (held.Get<ICastsFar>() is { } rod) return rod.HasCatch ? Lesson.Unhook : rod.IsCast ? Lesson.Reel : Lesson.Cast;
        return held.Get<IWorksByTrigger>() is not null || held.Get<IWorksAtTip>() is { Give: > 0f } or { Strikes: true } ? Lesson.Use : AfterUse(held);
    }

    /// <summary>A brush paints wherever it is led, until it is lifted.</summary>
    private static Lesson AfterUse(GrabbableItem held) => IWorksAtTip.IsBrush(held) ? Lesson.Lift : Lesson.None;

    /// <summary>What comes after something the player has learnt.</summary>
    public Lesson FindLessonAfter(Lesson learnt) =>
        learnt == Lesson.Return ? WithNothing
        : learnt == Lesson.TakeOff ? Lesson.Travel
        : learnt == Lesson.PutDown && Hand.Held != null ? FindUse(Hand.Held)
        : learnt == Lesson.Use && IsCamera(Hand.Held) ? Lesson.Selfie
        : learnt == Lesson.Fly ? Lesson.Use
        : learnt == Lesson.Blow && Hand.Held.Get<IWorksByTrigger>() is not null ? Lesson.Use // a valve, a slide
        : learnt == Lesson.Read && Hand.Held != null && Hand.Held.GetBelow<IWorksByTrigger>() is not null ? Lesson.Use // a button on a page
        : learnt == Lesson.Use && Hand.Held != null ? AfterUse(Hand.Held)
        : Lesson.None;

    /// <summary>The player does it.</summary>
    public bool Does(Lesson lesson) => lesson switch
    {
        Lesson.Take => Hand.Held != null,
        Lesson.Eat or Lesson.Blow or Lesson.Groom or Lesson.Drink or Lesson.Wear or Lesson.TakeOff or Lesson.Read or Lesson.Peer or Lesson.Lift => Hand.Held != null && atFace.Key.IsDown,
        Lesson.Pour => controls.use.IsDown && pouring.Runs, // who only taps the key sees nothing come out
        Lesson.Use or Lesson.Crack or Lesson.Knit => Hand.Held != null && controls.use.IsDown,
        Lesson.Cast => Hand.Held != null && Hand.Held.Get<ICastsFar>() is { IsCast: true },
        Lesson.Reel => Hand.Held != null && controls.use.IsDown && Hand.Held.Get<ICastsFar>() is { IsCast: true },
        Lesson.Unhook => OtherHand.Held != null && OtherHand.Held.Get<ICastsFar>() is not null,
        Lesson.Selfie => IsSelfie(Hand),
        Lesson.Wave => greeting.IsGreeting,
        Lesson.Both => pairs.UsesOtherHand,
        Lesson.Paddle => pairs.IsStriking,
        Lesson.Pose => posing.IsPosing && posing.FindPoseOfKeys() is not null,
        Lesson.Lean => Hand.Held != null && walking.Steps != Vector2.Zero,
        Lesson.Fly => steering.Steered is not null && walking.Steps != Vector2.Zero,
        Lesson.Tilt => Hand.Held != null && (walking.Steps != Vector2.Zero || (controls.turnItem.IsDown && turnedByMouse > StillMouse)),
        Lesson.Return => Hand.Held != null && Hand.KeepsHold,
        Lesson.PutDown => controls.grab.IsDown,
        Lesson.LetGo => Hand.Held == null,
        Lesson.Travel => Teleportation.TeleportManager.Instance.IsTeleporting,
        _ => false,
    };
}
