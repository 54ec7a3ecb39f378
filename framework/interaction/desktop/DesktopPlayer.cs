using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Plays the headset for somebody with mouse and keys, or a pad.</summary>
/// <remarks>
/// The hand is the pointer: it goes where the mouse goes, onto whatever lies there within reach. Pushed against the edge
/// of the view, it turns the view. All of it ends in the poses and buttons that a headset would report, so that the
/// rest of the game can't tell the difference.
/// Who leads a hand is the first in a list: of Reaching for an empty one, of Carrying for a full one. A new move is a class
/// with a line there. Where a thing goes that is let go, the first of the rules of PuttingDown says.
/// </remarks>
public partial class DesktopPlayer : Component
{
    private const float EyeHeight = 1.6f;
    private const float MostSecondsOnTheWay = 1.2f;
    private const float High = -0.3f, StillHigh = -0.42f; // halves of the picture, from its middle

    [Authored] private DesktopControls controls;
    [Authored] private MasterHMDAndInputController rig;

    /// <summary>On the camera: where the player points, while no hand shows it.</summary>
    [Authored] private Transform dot;

    /// <summary>How far the player can step from the middle of the play space, to the side and ahead.</summary>
    [Authored] private Vector2 playSpace = new(1.1f, 0.9f);

    // What the hands know how to do, each with all that it has to remember.
    private readonly AtFace atFace;
    private readonly BothHands bothHands;
    private readonly Buttons buttons;
    private readonly Carrying carrying;
    private readonly Chopping chopping;
    private readonly Climbing climbing;
    private readonly GoingOn goingOn;
    private readonly Greeting greeting;
    private readonly Hanging hanging;
    private readonly Hollows hollows;
    private readonly Instruments instruments;
    private readonly Jumping jumping;
    private readonly Knocking knocking;
    private readonly Levers levers;
    private readonly Pairs pairs;
    private readonly Placing placing;
    private readonly Pointing pointing;
    private readonly Posing posing;
    private readonly Posture posture;
    private readonly Pouring pouring;
    private readonly Punching punching;
    private readonly PuttingDown puttingDown;
    private readonly Reaching reaching;
    private readonly Room room;
    private readonly Shooting shooting;
    private readonly Slots slots;
    private readonly Steering steering;
    private readonly Taken taken;
    private readonly Throwing throwing;
    private readonly Tips tips;
    private readonly View view;
    private readonly Walking walking;

    private DesktopHand[] hands = [];
    private int active = 1;
    private float lastClick = float.NegativeInfinity;
    private GrabbableItem clickedItem;

    /// <summary>When somebody last took it before the click.</summary>
    private float takenBefore;
    private bool isMouseFree;
    private bool isForOtherHand; // the button is still down for what that one holds

    /// <summary>Something hangs before the player's face, who would walk into it.</summary>
    public bool StandsStill { get; private set; }

    /// <summary>Somebody without a headset looks into the backpack or at the options: games wait meanwhile.</summary>
    public static bool HasPaused => QuillfenVRStorage.Instance.MasterHMDAndInputController.TryGet(out DesktopPlayer player) && player.StandsStill;

    private bool hasFreedHand;
    private GrabbableItem waiting; // in the hand that points, since both were full before the options came

    /// <summary>They want a free hand: what the player holds waits aside meanwhile, and is back in the hand that points once they are gone.</summary>
    public bool IsAtOptions
    {
        get;
        set
        {
            if (field == value || !IsPlaying) return;

            field = value;
            bool changes = value ? Hand.Held != null && OtherHand.Held == null : hasFreedHand && Hand.Held == null && OtherHand.Held != null;
            if (changes)
            {
                SwitchHands();
                OtherHand.StaysInPlace = false;
            }
            hasFreedHand = changes && value;
            waiting = value && !changes ? Hand.Held : null;
        }
    }

    private float stoodStillAt;

    /// <summary>What hangs there, before the mouse is moved.</summary>
    private bool IsReading => StandsStill && view.LastPush < stoodStillAt;

    /// <summary>Where the player points: from the middle of the picture, in halves of its height.</summary>
    public Vector2 Pointer => view.Pointer;

    /// <summary>The rule that said where the thing goes that was let go last, as OverEdge. Empty when it simply fell, or flew.</summary>
    public string RuleOfPlace => puttingDown.Decided;

    /// <summary>Of a line of sight through the upper edge of the picture.</summary>
    private float SlopeOfView => MathF.Tan(rig.HMDCamera.FieldOfView * 0.5f * Maths.ToRadians);
    private DesktopHand Hand => hands[active];
    private DesktopHand OtherHand => hands[1 - active];

    public DesktopPlayer()
    {
        atFace = new(this);
        bothHands = new(this);
        buttons = new(this);
        carrying = new(this);
        chopping = new(this);
        climbing = new(this);
        goingOn = new(this);
        greeting = new(this);
        hanging = new(this);
        hollows = new(this);
        instruments = new(this);
        jumping = new(this);
        knocking = new(this);
        levers = new(this);
        pairs = new(this);
        placing = new(this);
        pointing = new(this);
        posing = new(this);
        posture = new(this);
        pouring = new(this);
        punching = new(this);
        puttingDown = new(this);
        reaching = new(this);
        room = new(this);
        shooting = new(this);
        slots = new(this);
        steering = new(this);
        taken = new(this);
        throwing = new(this);
        tips = new(this);
        view = new(this);
        walking = new(this);
    }

    protected override void OnStarted()
    {
        hands = [new DesktopHand(rig.Hands[0], new Vector3(-0.24f, -0.38f, 0.34f)), new DesktopHand(rig.Hands[1], new Vector3(0.24f, -0.38f, 0.34f))];
        foreach (var hand in hands) hand.Place(HeadPosition + (HeadRotation * hand.Rest), Quaternion.Identity);
        Input.Headset.Mover ??= Mover; // a script or a real headset comes first
        Input.Mouse.PushTo = PushTo;
        TeleportManager.Instance.OnTeleportFadeOutBegan += PullOffWhatIsHeld;
        TeleportManager.Instance.OnTeleport += Arrive;
    }

    protected override void OnDestroyed()
    {
        if (Input.Headset.Mover == Mover) Input.Headset.Mover = null;
        if (Input.Mouse.PushTo == PushTo) Input.Mouse.PushTo = null;
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnTeleportFadeOutBegan -= PullOffWhatIsHeld;
        TeleportManager.Instance.OnTeleport -= Arrive;
    }

    protected override void OnFrame()
    {
        if (Input.Headset.Mover == Mover) return;

        foreach (var hand in hands) hand.Interaction.Guide = null;
        dot.SceneObject.SetActive(false);
    }

    private Vector3 HeadPosition => new(walking.Feet.x, walking.EyesAt + jumping.Height, walking.Feet.y);
    private Quaternion HeadRotation => Quaternion.Euler(view.Pitch, view.Yaw, 0f);
    private Quaternion Heading => Quaternion.Euler(0f, view.Yaw, 0f);

    /// <summary>Always the same one, since it is compared in each frame.</summary>
    private Action<Headset> Mover => field ??= Move;

    private void Move(Headset headset)
    {
        if (rig.DebugModeEnabled) return;

        float seconds = MathF.Min(Time.RealDelta, 0.05f);
        if (controls.freeMouse.WentDown) isMouseFree = !isMouseFree;
        else if (controls.grab.WentDown && !Panel.HasMouse) isMouseFree = false;
        Input.Mouse.IsHeld = !isMouseFree && !Panel.WantsMouse;

        atFace.Note();
        Push(seconds);
        walking.Walk(seconds);
        jumping.Jump(Time.Delta);
        if (controls.switchHands.WentDown && !posing.IsPosing && !pairs.AreInUse)
        {
            if (controls.grab.IsDown && Hand.IsClosed && bothHands.AreFree) bothHands.Close();
            else SwitchHands();
        }
        climbing.HangOn();
        posture.Bend(seconds);
        posture.PassOverThings();
        pointing.StayOnSpot();
        headset.Head.Report(Eyes, HeadRotation);
        buttons.IsPointing = looksThrough = hidesHand = ShowsWatch = ShowsCall = false;
        greeting.LookAhead();
        foreach (var hand in hands)
        {
            hand.NoteHeld(Heading);
            SteadyLoad(hand.Held);
            if (hand.Held != null || controls.grab.IsDown) lastWork = Time.RealNow;
        }
        bool usesBoth = posing.Lead(seconds) || bothHands.Lead(seconds) || pairs.Lead(seconds);
        if (!usesBoth) MoveHands(seconds);
        foreach (var hand in hands)
        {
            hand.IsHidden = hidesHand && hand == Hand;
            hand.Sleeve.IsThin = StandsStill || placing.IsHeldUp(hand) || (hand.Held != null && (IsTethered(hand.Held) || IWorksAtTip.IsBrush(hand.Held))) || hand.Sleeve.Covers(LineOfSight) || RisesIntoView(hand.Sleeve);
        }

        if (controls.grab.WentDown)
        {
            (lastClick, clickedItem) = (Time.RealNow, goingOn.Next != null ? goingOn.Next as GrabbableItem : Hand.Guide.Wanted);
            takenBefore = clickedItem == null ? 0f : clickedItem.TimeOfLastGrab;
            hanging.Click(clickedItem);
        }
        if (!controls.grab.IsDown || controls.grab.WentDown) hasPutOn = isForOtherHand = false;
        levers.PushWheel();
        bool close = (levers.TakesOver(seconds) || levers.DrawsCord() || controls.grab.IsDown || pointing.IsTakingLeader) && !posing.IsPosing && !hasPutOn && !isForOtherHand && goingOn.Next == null && !greeting.IsGreeting && !buttons.IsPointing && !IsOnItsWay && !climbing.IsBetweenHolds && !Panel.WantsMouse;
        if (close) Hand.KeepsHold = false;
        Hand.Report(Device(headset, Hand), close || puttingDown.IsOnItsWay, controls.use.IsDown, buttons.IsPointing);
        ReportTravel(Device(headset, Hand));
        PointAtSign();
        OtherHand.Report(Device(headset, OtherHand), close: bothHands.AreClosed, use: pairs.UsesOtherHand);
    }

    /// <summary>Whoever clicks is faster than the hand: it closes when it is there, and again if it closed a moment too soon.</summary>
    /// <remarks>A button that was grabbed has let go of the hand already.</remarks>
    private bool IsOnItsWay => Hand.Held == null && Time.RealNow < lastClick + MostSecondsOnTheWay
        && Hand.Guide.Wanted is { } item && item && item == clickedItem
        && item.TimeOfLastGrab == takenBefore && (Hand.IsClosed || Hand.Interaction.CurrClosestGrabbableItem != item);

    private static TrackedHand Device(Headset headset, DesktopHand hand) => hand.Side == Handedness.Left ? headset.LeftHand : headset.RightHand;

    /// <summary>The hand that was busy holds what it holds, and stays where it was about to pour.</summary>
    private void SwitchHands()
    {
        Hand.KeepsHold = Hand.Held != null && !puttingDown.IsOnItsWay;
        if (Hand.KeepsHold) TakeOffShelf(Hand.Held); // a hand that holds on to a shelf couldn't go aside
        Hand.StaysInPlace = pouring.IsLeaning || pouring.IsOverDrain; // what can be taken below may be meant for the other hand
        Hand.Guide = new HandGuide();
        lastClick = float.NegativeInfinity;
        puttingDown.CallOff();
        goingOn.CallOff();
        active = 1 - active;
        isForOtherHand = controls.grab.IsDown && Hand.Held == null;
    }

    /// <summary>What the mouse is pushed is for whatever the hands are busy with, and else for the pointer.</summary>
    private void Push(float seconds)
    {
        var push = !Input.Mouse.IsHeld ? Vector2.Zero : Input.Mouse.Moved / (rig.HMDCamera.PixelHeight * 0.5f);
        push += controls.point.Value2D * (controls.padPointerSpeed * seconds);
        if (push != Vector2.Zero || controls.look.Value2D != Vector2.Zero) view.NotePush();
        taken.NoteMove(push + controls.look.Value2D);
        if (push != Vector2.Zero || controls.grab.IsDown) hasJustArrived = false;
        push = pairs.PushAside(bothHands.Part(push));
        if (Hand.Held != null) NoteTap(push.Length);
        bool isForHands = TurnsHeld(push) || levers.Turn(push) || steering.Turn(push) || instruments.Play(push);
        view.Move(isForHands ? Vector2.Zero : push, seconds);
    }

    /// <summary>Before what hangs there from now on. The hands leave a wheel behind it and come from below, or they would push its buttons on the way; and a mouse button that was down before presses none.</summary>
    public void StandStill(bool isBeforeIt)
    {
        if (isBeforeIt && !StandsStill && IsPlaying)
        {
            (isRelieved, stoodStillAt) = (controls.grab.IsDown, Time.RealNow);
            foreach (var hand in hands)
            {
                if (hand.Held != null && (pairs.IsOnPoles || IsTethered(hand.Held))) hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
                if (hand.Held == null) hand.Jump(HeadPosition + (Heading * hand.Rest), hand.Rotation);
            }
        }
        if (isBeforeIt && !StandsStill) view.Remember();
        StandsStill = isBeforeIt;
    }

    /// <summary>So far up that it would lie across what is below the hand, as on a board with many things to press.</summary>
    private bool RisesIntoView(Sleeve sleeve)
    {
        var wrist = rig.HMDCamera.Transform.ToLocalPoint(sleeve.Transform.Position);
        return wrist.z > 0f && wrist.y > (sleeve.IsThin ? StillHigh : High) * SlopeOfView * wrist.z;
    }

    private Vector2 PushTo(Vector3 place)
    {
        var camera = rig.HMDCamera;
        var seen = camera.Transform.ToLocalPoint(place);
        // What is behind the player is first of all to the side.
        var wanted = seen.z > 0.2f ? new Vector2(seen.x, seen.y) / (seen.z * SlopeOfView) : new Vector2(MathF.Sign(seen.x) * 3f, 0f);
        return (wanted - view.Pointer) * (camera.PixelHeight * 0.5f);
    }
}
