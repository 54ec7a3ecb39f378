using QuillfenVR.Audio;
using QuillfenVR.Desktop;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR;

/// <summary>Plays the headset for somebody with mouse and keys, or a pad.</summary>
/// <remarks>
/// The hand is the pointer: it goes where the mouse goes, onto whatever lies there within reach. Pushed against the edge
/// of the view, it turns the view. All of it ends in the poses and buttons that a headset would report, so that the
/// rest of the game can't tell the difference.
/// Here: one frame, and who takes part in it. README.md beside this file says where to find, and to add, what.
/// </remarks>
public partial class DesktopPlayer : Component
{
    private const float WheelStep = 0.05f; // metres
    private const float SecondsAside = 0.25f; // until what the other hand holds is out of the way

    // Halves of the picture, from its middle.
    private const float High = -0.3f, StillHigh = -0.42f;
    private const float ElbowInView = -1f, ElbowStillInView = -1.2f;

    [Authored] private DesktopControls controls;
    [Authored] private MasterHMDAndInputController rig;

    /// <summary>A dot on the camera's picture: where the player points, while no hand shows it.</summary>
    [Authored] private Transform dot;

    /// <summary>How far the player can step from the middle of the play space, to the side and ahead.</summary>
    [Authored] private Vector2 playSpace = new(1.1f, 0.9f);

    private int active = 1;
    private bool isMouseFree;
    private GrabbableItem heldBefore;
    private Transform game; // all of it stays in view

    // The body, and what it means to do.
    internal Attention Attention => field ??= new(this);
    internal Clicks Clicks => field ??= new(this);
    internal Guiding Guiding => field ??= new(this);
    internal Jumping Jumping => field ??= new(this);
    internal Load Load => field ??= new(this);
    internal Obstacles Obstacles => field ??= new(this);
    internal Pause Pause => field ??= new(this);
    internal Pointing Pointing => field ??= new(this);
    internal Posture Posture => field ??= new(this);
    internal Signposts Signposts => field ??= new(this);
    internal Travelling Travelling => field ??= new(this);
    internal View View => field ??= new(this);
    internal Walking Walking => field ??= new(this);
    internal WalkingOn WalkingOn => field ??= new(this);
    internal Wrist Wrist => field ??= new(this);

    // Where things go that are let go.
    internal GoingOn GoingOn => field ??= new(this);
    internal Hanging Hanging => field ??= new(this);
    internal Hollows Hollows => field ??= new(this);
    internal Leaving Leaving => field ??= new(this);
    internal PlaceFinder Places => field ??= new(this);
    internal Placing Placing => field ??= new(this);
    internal PuttingDown PuttingDown => field ??= new(this);
    internal RoomFinder Room => field ??= new(this);
    internal Slots Slots => field ??= new(this);
    internal Taken Taken => TakenByHand[active]; // what the other hand holds is remembered, too
    internal Taken[] TakenByHand => field ??= [new(this), new(this)];

    // What one hand knows how to do, with all that it has to remember.
    internal AtFace AtFace => field ??= new(this);
    internal Buttons Buttons => field ??= new(this);
    internal Carrying Carrying => field ??= new(this);
    internal Catching Catching => field ??= new(this);
    internal Chopping Chopping => field ??= new(this);
    internal Climbing Climbing => field ??= new(this);
    internal Examining Examining => field ??= new(this);
    internal Greeting Greeting => field ??= new(this);
    internal Instruments Instruments => field ??= new(this);
    internal Knocking Knocking => field ??= new(this);
    internal Levers Levers => field ??= new(this);
    internal Pouring Pouring => field ??= new(this);
    internal Punching Punching => field ??= new(this);
    internal Reaching Reaching => field ??= new(this);
    internal Sheltering Sheltering => field ??= new(this);
    internal Shooting Shooting => field ??= new(this);
    internal Steering Steering => field ??= new(this);
    internal Throwing Throwing => field ??= new(this);
    internal Tips Tips => field ??= new(this);
    internal Turning Turning => field ??= new(this);
    internal Wearing Wearing => field ??= new(this);

    // What both do together, or the other one meanwhile.
    internal Angling Angling => field ??= new(this);
    internal BothHands BothHands => field ??= new(this);
    internal Pairs Pairs => field ??= new(this);
    internal Posing Posing => field ??= new(this);
    internal Waiting Waiting => field ??= new(this);

    internal Lessons Lessons => field ??= new(this);

    protected override void OnStarted()
    {
        Hands = [new DesktopHand(rig.Hands[0], new Vector3(-0.24f, -0.38f, 0.34f)), new DesktopHand(rig.Hands[1], new Vector3(0.24f, -0.38f, 0.34f))];
        foreach (var hand in Hands) hand.Place(HeadPosition + (HeadRotation * hand.Rest), Quaternion.Identity);
        Input.Headset.Mover ??= Mover; // a script or a real headset comes first
        Input.Mouse.PushTo = PushTo;
        CaptionManager.Instance.KeptClear.Add(Attention);
        TeleportManager.Instance.OnTeleportFadeOutBegan += Travelling.PullOffWhatIsHeld;
        TeleportManager.Instance.OnWillTeleport += Travelling.Leave;
        TeleportManager.Instance.OnPlaced += Travelling.Arrive;
        TeleportManager.Instance.OnTeleport += Travelling.Arrive; // the hands have begun to point meanwhile
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += Travelling.Depart;
        SaveStateManager.Instance.OnPreprocessSave += WillSave;
    }

    protected override void OnDestroyed()
    {
        if (Input.Headset.Mover == Mover) Input.Headset.Mover = null;
        if (Input.Mouse.PushTo == PushTo) Input.Mouse.PushTo = null;
        CaptionManager.Instance?.KeptClear.Remove(Attention);
        SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= Travelling.Depart;
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnTeleportFadeOutBegan -= Travelling.PullOffWhatIsHeld;
        TeleportManager.Instance.OnWillTeleport -= Travelling.Leave;
        TeleportManager.Instance.OnPlaced -= Travelling.Arrive;
        TeleportManager.Instance.OnTeleport -= Travelling.Arrive;
    }

    private void WillSave(ProposedSave save)
    {
        if (!IsPlaying || !World.Current.IsQuitting) return;

        Leaving.HangBack();
        Leaving.RestoreHeaps();
    }

    protected override void OnFrame()
    {
        if (IsPlaying) return;

        foreach (var hand in Hands) hand.Interaction.Guide = null;
        dot.SceneObject.SetActive(false);
    }

    /// <summary>Always the same one, since it is compared in each frame.</summary>
    private Action<Headset> Mover => field ??= Move;

    private void Move(Headset headset)
    {
        if (rig.DebugModeEnabled) return;

        float seconds = MathF.Min(Time.RealDelta, 0.05f);
        if (controls.freeMouse.WentDown) isMouseFree = !isMouseFree;
        else if (controls.grab.WentDown && !Panel.HasMouse) isMouseFree = false;
        Input.Mouse.IsHeld = !isMouseFree && !Panel.WantsMouse;

        AtFace.Note();
        Push(seconds);
        Walking.Walk(seconds);
        Jumping.Jump(Time.Delta);
        if (!Posing.IsPosing && !Pairs.AreInUse && !BothHands.Begin() && controls.switchHands.WentDown) UseOtherHand();
        Climbing.HangOn();
        Posture.Bend(seconds);
        Posture.PassOverThings();
        Pointing.StayOnSpot();
        headset.Head.Report(Eyes, HeadRotation);
        Buttons.IsPointing = LooksThrough = HidesHand = false;
        Wrist.BeginFrame();
        Greeting.LookAhead();
        foreach (var hand in Hands)
        {
            hand.NoteHeld(Heading);
            Load.Steady(hand.Held);
            if (hand.Held != null || controls.grab.IsDown) Lessons.NoteWork();
        }
        bool usesBoth = Posing.Lead(seconds) || BothHands.Lead(seconds) || Pairs.Lead(seconds);
        if (!usesBoth) LeadHands(seconds);
        NoteTaken();
        foreach (var hand in Hands)
        {
            hand.IsHidden = HidesHand && hand == Hand;
            hand.IsSheer = Attention.HidesWords(hand);
            hand.Sleeve.IsThin = HidesMuch(hand);
        }

        Clicks.Note();
        Levers.PushWheel();
        bool closes = Closes(seconds);
        if (closes) Hand.LetGo(); // once the button does
        Hand.Report(Device(headset, Hand), closes || PuttingDown.IsOnItsWay, controls.use.IsDown, Buttons.IsPointing);
        Travelling.Report(Device(headset, Hand));
        Signposts.Point();
        OtherHand.Report(Device(headset, OtherHand), close: BothHands.AreClosed, use: Pairs.UsesOtherHand);
    }

    private static TrackedHand Device(Headset headset, DesktopHand hand) => hand.Side == Handedness.Left ? headset.LeftHand : headset.RightHand;

    /// <summary>What the mouse is pushed is for whatever the hands are busy with, and else for the pointer.</summary>
    private void Push(float seconds)
    {
        var push = !Input.Mouse.IsHeld ? Vector2.Zero : Input.Mouse.Moved / (rig.HMDCamera.PixelHeight * 0.5f);
        push += controls.point.Value2D * (controls.point.Value2D.Length * controls.padPointerSpeed * seconds); // aims finely, and flicks
        if (push != Vector2.Zero || controls.look.Value2D != Vector2.Zero) View.NotePush();
        foreach (var taken in TakenByHand) taken.NoteMove(push + controls.look.Value2D);
        Clicks.NoteMove(push + controls.look.Value2D);
        if (push != Vector2.Zero || controls.grab.IsDown) Travelling.LookAround(push);
        push = Pairs.PushAside(BothHands.Part(push));
        if (Hand.Held != null) Turning.NoteTap(push.Length);
        bool isForHands = Turning.Turn(push) || Levers.Turn(push) || Steering.Turn(push) || Instruments.Play(push);
        View.Move(isForHands ? Vector2.Zero : push, seconds);
    }

    /// <summary>Each on its own: one goes where the pointer is, the other rests or helps.</summary>
    private void LeadHands(float seconds)
    {
        var wheel = Input.Mouse.Wheel.y + ((controls.farther.Value - controls.nearer.Value) * seconds * 12f);
        HoldDistance = Math.Clamp(HoldDistance + (wheel * WheelStep), NearestHold, Reach);

        Wrist.WaitForCalm();
        if (controls.grab.WentDown) Clicks.IsRelieved = false;
        var aim = PuttingDown.Lead(Pointing.See());
        if (Hand.Held == null && aim.Touches && IsButton(aim.Hit.Body)) Pointing.StayOn(aim.Hit.Point);
        if (!ReferenceEquals(heldBefore, Hand.Held)) Take(aim);
        aim = GoingOn.Lead(aim);
        Hanging.KeepFromFalling();
        Guiding.Guide(Hand, aim);
        if (Hand.Held == null) Taken.Expect(Hand.Guide.Wanted);
        Attention.Note(Hand, aim);
        View.Watched = IsBatting ? Origin.ToLocalPoint(game.Position) : null;
        Lead(aim, seconds);
        Levers.Watch();
        Climbing.Watch();
        Reaching.SelectFarItem(aim);
        Waiting.RestOrHelp(OtherHand, seconds);
        // The hand is as large as three of the options beside each other.
        if (StandsStill && (Hand.Held == null || IsTethered(Hand.Held)))
        {
            HidesHand = true;
            Pointing.NeedDot();
        }
        Pointing.ShowDot();
    }

    /// <summary>Also for a hand that doesn't point, or while both are led together.</summary>
    private void NoteTaken()
    {
        int pointing = active;
        for (active = 0; active < Hands.Length; active++)
            if (Hand.Held != null) Taken.Note(Hand, new Aim(Eyes, Sight(View.Pointer), Touches: false, default));
        active = pointing;
    }

    private void Lead(in Aim aim, float seconds)
    {
        if (Hand.Held == null && Travelling.IsChoosing) Waiting.KeepLow(Hand, aim, Quaternion.LookRotation(Sight(View.Pointer), Vector3.Up), seconds);
        else if (Hand.Held == null) Reaching.Lead(Hand, aim, seconds);
        else if (Levers.IsHeld) Levers.Pull(Hand, aim);
        else if (Climbing.Pull(Hand, aim, seconds)) { }
        else if (IsTethered(Hand.Held)) Levers.Sweep(Hand, aim, seconds);
        else if ((Pause.IsReading || Hand.Held == Pause.Waiting) && (controls.grab.IsDown || Hand.KeepsHold)) Waiting.WaitAside(Hand, seconds);
        else
        {
            var before = Hand.Position;
            // Not what has to come off its stand first, goes back to one that is out of view, or goes onto the head with the hand behind that.
            if (!Carrying.IsOnHolder && PuttingDown.Goal is null && !AtFace.Key.IsDown) Obstacles.TakeAlong(Hand, seconds);
            AtFace.Read(Hand.Held);
            Carrying.Lead(Hand, aim, seconds);
            Obstacles.LeadPast(Hand, before, seconds);
        }
    }

    /// <summary>What the hand that points has just taken, or let go of.</summary>
    private void Take(in Aim aim)
    {
        var (hand, before) = (Hand, heldBefore);
        heldBefore = hand.Held;
        Guiding.NotePutDown(hand.Held == null ? before : null);
        Clicks.IsRelieved = hand.Held == null && controls.grab.IsDown && GoingOn.Next == null;
        GoingOn.Begin();
        if (Clicks.IsRelieved) Reaching.Lower();
        Carrying.Begin();
        Wearing.Begin();
        if (hand.Held == null)
        {
            PuttingDown.Settle(before);
            Places.NoteLeft(before);
            Pairs.NoteLeft(before);
        }
        if (!hand.IsPacked && !hand.HasUnpacked) Taken.Note(hand, aim); // else it is still the thing that came off its stand at home
        Slots.Begin();
        Hanging.Take(hand.Held);
        Levers.Take(hand, GoingOn.SeeAsClicked(aim));
        if (hand.Held == null)
        {
            Throwing.NoteRelease();
            return;
        }

        if (hand.Held is PickupableItem { PhysicsItem: { } } thing) Start(Load.DrawOut(thing));
        Clicks.Forget();
        // The hand goes to the grip of a camera: drawn to the hand, it would sweep its neighbours away.
        hand.Held.WorldItem.GetPropertyItem<AttachItem>()?.GiveGripTo(hand.Interaction);
        hand.Place(hand.Position - Origin.ToLocalVector(hand.Interaction.DrawOfGrip), hand.Rotation);
        Climbing.Take(hand, aim);
    }

    /// <summary>It presses at once the button to which the player points.</summary>
    private void UseOtherHand()
    {
        var button = Buttons.Pointed;
        bool goesOn = Buttons.IsForOtherButton || Buttons.IsOnWayTo(button);
        if (!goesOn) SwitchHands();
        if (button == null) Angling.Unhook();
        else if (Hand.Held == null) Buttons.Click(button, goesOn ? Buttons.ShortestPress : SecondsAside);
    }

    /// <summary>The hand that was busy holds what it holds, and stays where it was about to pour.</summary>
    internal void SwitchHands()
    {
        Hand.LetGo();
        if (Hand.Held != null && !PuttingDown.IsOnItsWay)
        {
            Hand.HoldOn("it keeps this until its next click");
            Travelling.TakeOffShelf(Hand.Held); // a hand that holds on to a shelf couldn't go aside
        }
        Hand.StaysInPlace = Pouring.IsLeaning || Pouring.IsOverDrain; // what can be taken below may be meant for the other hand
        Hand.Guide = new HandGuide();
        Clicks.Forget();
        PuttingDown.CallOff();
        GoingOn.CallOff();
        active = 1 - active;
        if (Hand.Held != null) Greeting.MeanNobody(); // so far, only the other hand has pointed at somebody
        Clicks.IsForOtherHand = controls.grab.IsDown && (Hand.Held == null || Hand.Held.StaysInHand);
    }

    /// <summary>The hand that points: with the button, or after a click that goes on by itself.</summary>
    private bool Closes(float seconds)
    {
        bool isMeant = Levers.TakesOver(seconds) || Levers.DrawsCord() || controls.grab.IsDown || Hanging.IsReaching || Pointing.IsTakingLeader;
        return isMeant
            && !Posing.IsPosing
            && !Wearing.HasPutOn
            && !Clicks.IsForOtherHand
            && GoingOn.Next == null
            && !GoingOn.MayMeanLever
            && !Greeting.IsGreeting
            && !Buttons.IsPointing
            && !Clicks.IsOnItsWay
            && !Climbing.IsBetweenHolds
            && !Panel.WantsMouse;
    }

    /// <summary>The arm would lie before what the player looks at.</summary>
    private bool HidesMuch(DesktopHand hand) =>
        StandsStill
        || Placing.IsHeldUp(hand)
        || (hand.Held != null && (IsTethered(hand.Held) || IWorksAtTip.IsBrush(hand.Held)))
        || hand.IsSheer
        || hand.Sleeve.Covers(LineOfSight)
        || RisesIntoView(hand.Sleeve);

    /// <summary>So far up that it would lie across what is below the hand, as on a board with many things to press,
    /// or from one side to the middle, as before the floor that the player looks at.</summary>
    private bool RisesIntoView(Sleeve sleeve) =>
        IsSeenAbove(sleeve.IsThin ? StillHigh : High, sleeve.Transform.Position)
        || IsSeenAbove(sleeve.IsThin ? ElbowStillInView : ElbowInView, sleeve.Elbow);

    private bool IsSeenAbove(float height, Vector3 place)
    {
        var seen = rig.HMDCamera.Transform.ToLocalPoint(place);
        return seen.z > 0f && seen.y > height * SlopeOfView * seen.z;
    }

    private Vector2 PushTo(Vector3 place)
    {
        var camera = rig.HMDCamera;
        var seen = camera.Transform.ToLocalPoint(place);
        // What is behind the player is first of all to the side; and at the feet of who looks up, below.
        var ahead = Heading.Inverse * (Origin.ToLocalPoint(place) - Eyes);
        var wanted = seen.z > 0.2f ? new Vector2(seen.x, seen.y) / (seen.z * SlopeOfView)
            : ahead.z > MathF.Abs(ahead.x) ? new Vector2(0f, MathF.Sign(seen.y) * 3f)
            : new Vector2(MathF.Sign(seen.x) * 3f, 0f);
        return (wanted - View.Pointer) * (camera.PixelHeight * 0.5f);
    }
}
