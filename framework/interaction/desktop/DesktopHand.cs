using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace QuillfenVR.Desktop;

/// <summary>One hand of a player without a headset: where it is, where it wants to be, and whether it is closed.</summary>
internal sealed partial class DesktopHand(HandController hand, Vector3 rest)
{
    private const float TimeToFollow = 0.045f, GentleTimeToFollow = 0.2f, TurnSpeed = 16f, GentleTurnSpeed = 5f;
    private const float HalfClosed = 0.45f; // grabs nothing yet

    private readonly HandSkin[] skin = hand.AllBelow<HandSkin>();
    private Vector3 drift;
    private GrabbableItem heldBefore;
    private Quaternion carried = Quaternion.Identity; // how the hand was turned when it took the thing, for who looks ahead

    public InteractionHandController Interaction { get; } = hand.InteractionHandController;
    public HandGuide Guide { get; set; } = new();
    public Handedness Side { get; } = hand.Handedness;

    /// <summary>Where the hand hangs when it has nothing to do, as seen from the eyes.</summary>
    public Vector3 Rest { get; } = rest;

    // In the play space.
    public Vector3 Position { get; private set; }
    public Quaternion Rotation { get; private set; } = Quaternion.Identity;

    /// <summary>Why it stays closed without the button, as while the player is busy with the other hand; null where it opens.</summary>
    public string WhyItHoldsOn { get; private set; }
    public bool KeepsHold => WhyItHoldsOn is not null;

    /// <summary>While it keeps hold: doesn't make way for what the player looks at.</summary>
    public bool StaysInPlace { get; set; }
    public bool IsClosed { get; private set; }

    /// <summary>A tool stays in an open hand, too, and to close that is to use the tool.</summary>
    private bool HasToClose => Held is not PickupableTool tool || (IsClosed && !tool.StaysInHand);

    /// <summary>While the player looks at what it would cover.</summary>
    public bool IsHidden
    {
        get;
        set
        {
            if (field == value) return;

            field = value;
            var looks = hand.Get<AnimatedHandController>();
            if (value) looks.RegisterAnotherForForceHandToBeInvisible();
            else looks.DeregisterAnotherStopForcingHandToBeInvisible();
        }
    }

    public Sleeve Sleeve { get; } = hand.GetBelow<Sleeve>();

    /// <summary>What one looks at shows through the hand.</summary>
    public bool IsSheer
    {
        get;
        set
        {
            field = value;
            foreach (var part in skin) part.IsThin = value;
            Sleeve.Sheerness = skin[0].Thinness;
        }
    }

    /// <summary>How the held thing was turned since it was taken.</summary>
    public Quaternion Turn { get; set; } = Quaternion.Identity;

    /// <summary>How the held thing lay before, seen from that stay, and what lay on it, beside it or in it, as others of a heap do.
    /// Null for what came from a slot or from a host.</summary>
    public (TeleportZoneData Stay, Vector3 Position, Quaternion Turn, (Body Body, Vector3 Position, Quaternion Turn)[] Among)? TakenFrom { get; set; }

    /// <summary>The line of sight when the thing was taken or last used, by this hand.</summary>
    public Vector3 WayWhenUsed { get; set; }

    /// <summary>The pointer has led it elsewhere since, or is elsewhere now that it is this hand's turn again.</summary>
    public bool IsBrought { get; set; }

    /// <summary>Nobody has noted yet how it lay.</summary>
    public bool HasNewThing { get; set; }
    public GrabbableItem Held => Interaction.CurrGrabbedItem;
    public float SideSign => Side == Handedness.Left ? -1f : 1f;

    /// <summary>The mirror image of what is said for a right hand.</summary>
    public Vector3 OnItsSide(Vector3 ofRightHand) => ofRightHand with { x = ofRightHand.x * SideSign };

    /// <summary>On the way to other scenes the held thing is gone for a moment, and then made anew.</summary>
    public bool IsPacked { get; private set; }
    public bool HasUnpacked { get; private set; }

    /// <summary>A thing stays turned as it was taken, whichever hand is busy meanwhile.</summary>
    public void NoteHeld(Quaternion heading)
    {
        HasUnpacked = IsPacked && Held != null;
        IsPacked = Held == null && heldBefore is not null && MultiSceneController.Instance is { IsChangingScene: true };
        if (HasUnpacked) heldBefore = Held;
        if (Held == null && !IsPacked) LetGo(); // it was eaten, say, or a host took it: the next click needs an open hand
        if (IsPacked || ReferenceEquals(heldBefore, Held)) return;

        (heldBefore, Turn, HasNewThing) = (Held, Quaternion.Identity, true);
        CarryAs(Rotation, heading);
    }

    /// <summary>Until the next click, unless it lets go before.</summary>
    /// <param name="why">For who asks.</param>
    public void HoldOn(string why) => WhyItHoldsOn = why;

    public void LetGo() => WhyItHoldsOn = null;

    /// <summary>The thing is held this way round from now on, until the player turns it.</summary>
    public void CarryAs(Quaternion rotation, Quaternion heading) => carried = Turn.Inverse * heading.Inverse * rotation;

    /// <summary>A bite turned the thing within the hand, which from now on carries it with the same side up as before.</summary>
    public void CarryUpright(Quaternion inGripBefore) =>
        carried = Quaternion.FromTo(carried * Interaction.TurnInGrip * Vector3.Up, carried * inGripBefore * Vector3.Up) * carried;

    /// <summary>Whoever turns round takes along how they hold a thing.</summary>
    public Quaternion Carrying(Quaternion heading) => heading * Turn * carried;

    /// <param name="isGentle">So softly that nothing slides off a plate.</param>
    public void Follow(Vector3 position, Quaternion rotation, float seconds, float mostSpeed = float.PositiveInfinity, bool isGentle = false)
    {
        Position = Vector3.SmoothDamp(Position, position, ref drift, isGentle ? GentleTimeToFollow : TimeToFollow, mostSpeed, seconds);
        Rotation = Quaternion.Slerp(Rotation, rotation, 1f - MathF.Exp(-(isGentle ? GentleTurnSpeed : TurnSpeed) * seconds));
    }

    /// <summary>Comes along with who turns.</summary>
    public void Orbit(Vector3 middle, Quaternion turn) => (Position, Rotation, drift) = (middle + (turn * (Position - middle)), turn * Rotation, turn * drift);

    /// <summary>Brings a point of the hand somewhere, as a stick's end: however the hand turns meanwhile, the point goes straight there.</summary>
    /// <param name="isGentle">It turns slowly: far from that point, the hand itself goes a long way meanwhile.</param>
    public void Lead(Vector3 pointInHand, Vector3 place, Quaternion rotation, float seconds, float mostSpeed, bool isGentle = false)
    {
        var point = Vector3.SmoothDamp(Position + (Rotation * pointInHand), place, ref drift, TimeToFollow, mostSpeed, seconds);
        Rotation = Quaternion.Slerp(Rotation, rotation, 1f - MathF.Exp(-(isGentle ? GentleTurnSpeed : TurnSpeed) * seconds));
        Position = point - (Rotation * pointInHand);
    }

    /// <summary>Goes no farther than before, but up at such a speed.</summary>
    public void Climb(Vector3 before, float speed, float seconds) => (Position, drift) = (before + (Vector3.Up * (speed * seconds)), Vector3.Up * speed);

    public void Place(Vector3 position, Quaternion rotation) => (Position, Rotation, drift) = (position, rotation, Vector3.Zero);

    /// <summary>Moves the hand at once, with what it holds.</summary>
    public void Jump(Vector3 position, Quaternion rotation)
    {
        var held = new HeldPose(Interaction);
        Place(position, rotation);
        hand.Transform.SetLocalPose(position, rotation);
        Interaction.BringFollower();
        held.Restore();
    }

    public void Report(TrackedHand device, bool close, bool use, bool points = false)
    {
        IsClosed = close || (KeepsHold && HasToClose);
        Interaction.Guide = Guide;
        if (Guide.IsSoft) Interaction.ToggleHandColliderSceneObjectActiveState(false); // before it moves: in a slow frame it goes far
        device.Report(Position, Rotation);
        device.Controls.Report(HandControl.Grip, IsClosed ? 1f : points ? HalfClosed : 0f);
        device.Controls.Report(HandControl.Trigger, use);
        // Thumb and index join in, or a fist would point.
        device.Controls.Report(HandControl.TriggerTouch, IsClosed || use);
        device.Controls.Report(HandControl.PrimaryTouch, IsClosed || use);
    }
}
