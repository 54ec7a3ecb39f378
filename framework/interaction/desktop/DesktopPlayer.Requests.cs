using QuillfenVR.Desktop;

namespace QuillfenVR;

// What the game asks of the player, who may be somebody with a mouse.
public partial class DesktopPlayer
{
    private static DesktopPlayer Guest => Rig.Alive is { } rig && rig.TryGet(out DesktopPlayer player) ? player : null;

    /// <summary>Neither a headset nor a script moves the player.</summary>
    public bool IsPlaying => Input.Headset.Mover == Mover;
    public bool IsClicking => controls.grab.IsDown;

    /// <summary>Why the thing went there that was let go last: the rule that said so, and a sentence about it.</summary>
    public string WhyItWentThere => Places.Why;

    /// <summary>Why each hand that is closed stays so.</summary>
    public IEnumerable<string> WhyHandsAreClosed =>
        from hand in Hands
        where hand.IsClosed
        select $"The {hand.Side} hand is closed: {hand.WhyItHoldsOn ?? (controls.grab.IsDown ? "the button is down" : "it is still on its way")}";

    // ---- seeing ----

    /// <summary>Where the player points: from the middle of the picture, in halves of its height.</summary>
    public Vector2 Pointer => View.Pointer;

    /// <summary>From the eyes through the pointer, in the world.</summary>
    public Ray LineOfSight => InWorld(Pointing.Ray);

    /// <summary>The same for a click, which may just miss what it is to choose.</summary>
    public Ray LineOfClick => InWorld(Pointing.ToChosen);

    private Ray InWorld(Ray ray) => new(Origin.ToWorldPoint(ray.origin), Origin.ToWorldDirection(ray.direction));

    /// <summary>Where the eyes are once the player no longer bends over something.</summary>
    public Vector3 UprightEyes => IsPlaying ? Origin.ToWorldPoint(HeadPosition) : Camera.Transform.Position;

    /// <summary>Turns the view until this is near its middle.</summary>
    public void LookAt(Vector3 place) => View.LookAt(place);

    /// <summary>Whoever puts away what hung before their eyes sees again what they saw before it came, unless they turn elsewhere.</summary>
    public void LookBack() => View.LookBack();

    /// <summary>What has no room at arm's length is seen whole from farther back, as long as the player stands still before it.</summary>
    public void LeanBack(Vector3 way) => Posture.LeanBack(Origin.ToLocalDirection(way));

    /// <summary>For what the player set off with eyes on the hand: the view turns there, unless the mouse says otherwise.</summary>
    /// <param name="around">What is to be seen, too.</param>
    public static void Show(Vector3 place, params ReadOnlySpan<Vector3> around)
    {
        if (Guest is { IsPlaying: true } player) player.View.Offer(place, around);
    }

    /// <summary>From now on the pointer follows what flies about there, and not the view. Null ends it.</summary>
    public static void KeepInView(Transform game)
    {
        if (Guest is { } player) player.game = game;
    }

    internal bool IsBatting => game.Alive is { SceneObject.ActiveInHierarchy: true } && Hand.Held == null && !Travelling.IsChoosing;

    // ---- standing ----

    /// <summary>Back in the middle of the place, with eyes ahead; the head is there at once.</summary>
    public void StandInMiddle()
    {
        Walking.Arrive();
        View.Arrive(View.Pitch);
        Rig.CameraTransform.SetLocalPose(HeadPosition, HeadRotation);
    }

    /// <summary>The player would like to walk on, and has just found that there is no way.</summary>
    public bool IsAtDeadEnd => WalkingOn.IsAtDeadEnd;

    /// <summary>Takes the player back to where one arrives: there is room for what opens before the eyes. False on the way there.</summary>
    public bool StepsBack() => Walking.StepsBack();

    /// <summary>Takes the player to where they stood before that, unless they have walked on since.</summary>
    public void StepForth() => Walking.StepForth();

    /// <summary>Whoever has come to what waits for their face, say, walks on past it only with the next step.</summary>
    public static void Arrive() => Guest?.Walking.Stay();

    /// <summary>Something hangs before the player's face, who would walk into it.</summary>
    public bool StandsStill => Pause.IsOn;

    /// <summary>The player looks where the ways lead: clicks and keys choose among them.</summary>
    public bool IsChoosingWay => Travelling.IsChoosing;

    /// <summary>Somebody without a headset looks into the backpack or at the options: games wait meanwhile.</summary>
    public static bool HasPaused => Guest is { StandsStill: true };

    /// <summary>Something hangs before the player's face from now on, or is gone.</summary>
    public void StandStill(bool isBeforeIt) => Pause.Set(isBeforeIt);

    /// <summary>The options want a free hand, and the player gets back what it held once they are gone.</summary>
    public bool IsAtOptions
    {
        get => Pause.IsAtOptions;
        set => Pause.IsAtOptions = value;
    }

    /// <summary>The player bends towards something, and not to eat what stands below their chin.</summary>
    public static bool BendsToReach => Guest is { IsPlaying: true } player && player.Posture.IsBent && !player.AtFace.Key.IsDown;

    // ---- hands ----

    /// <summary>From now on the hands strike poses for whoever judges them, whom the player looks at. Null ends it.</summary>
    public static void StrikePoses(Transform judge) => Guest?.Posing.PoseFor(judge);

    /// <summary>What a held thing pushes out, as a camera the last photo, goes into the other hand, if that is free, and not to the floor.</summary>
    public static void Catch(GrabbableItem thing, GrabbableItem from)
    {
        if (Guest is not { IsPlaying: true } player
            || player.Hand.Held != from
            || player.OtherHand.Held != null
            || !player.OtherHand.Interaction.IsInteractionActive)
        {
            return;
        }

        thing.Rigidbody.SetPose(player.OtherHand.Interaction.GetGrabPointPos(), thing.Transform.Rotation);
        player.OtherHand.Interaction.GrabGrabbable(thing);
        player.OtherHand.HoldOn("it caught what came out of the thing in the other hand");
        player.OtherHand.IsBrought = true; // wherever this hand was when it last gave something away
    }

    /// <summary>Where whoever comes back finds what this hand holds, and how it is turned there.</summary>
    public (Vector3 Position, Quaternion Rotation)? FindPlaceToLeave(InteractionHandController hand)
    {
        var before = imagined;
        imagined = (Leaving.Stay, Array.Find(Hands, h => h.Interaction == hand)); // the player may be on the way out, or up a wall
        try
        {
            return Leaving.FindPlace(Hand);
        }
        finally
        {
            imagined = before;
        }
    }

    /// <summary>The pointer was led somewhere since the player came here: before that, it is on what happens to be ahead.</summary>
    public bool HasPointed => Travelling.HasPointed;

    /// <summary>What a key would do for the hand at this moment.</summary>
    public Lesson FindLesson() => Lessons.Find();

    // ---- the wrist ----

    /// <summary>The watch is before the eyes, and no longer on its way there.</summary>
    public bool ShowsWatch => Wrist.ShowsWatch;

    /// <summary>The watch is before the eyes because the player asked for it, or at least what hovers over it: a full hand stays down.</summary>
    public bool ReadsWatch => Wrist.IsAskedFor && (Wrist.ShowsWatch || Wrist.IsHandFull);

    /// <summary>Lifts the hand with the watch before the player's eyes once these have nothing else to
    /// follow; or at once to a place in the world. Only if it is free.</summary>
    public void ShowWrist(float seconds, Vector3? at = null) => Wrist.Show(seconds, at);
}
