using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>On foot within a place: past what stands there, and up to what was clicked.</summary>
internal sealed class Walking(DesktopPlayer player)
{
    private const float LapWidth = 0.03f, ChestWidth = 0.13f, HeadWidth = 0.42f, FaceWidth = 0.25f; // half as wide; the head has room to see what it stands before

    private const float StepSpeed = 5f, GoingSpeed = 2.4f; // metres a second
    private const float BeforeThing = 0.5f; // metres

    private const float CrouchedEyeHeight = 1.05f;

    private readonly Collider[] aroundPointer = new Collider[32];

    private Vector2? steppedFrom, stepsTo; // for what opens before the eyes
    private Vector2? goesTo; // for what was clicked
    private bool hasArrived;

    /// <summary>Where the player stands in the play space, to the right and ahead.</summary>
    public Vector2 Feet { get => player.IsImagining ? default : field; private set; }

    public float EyesAt { get; private set; } = EyeHeight;

    /// <summary>Goes back to where one arrives: there is room for what opens before the eyes, but not
    /// close to a post or in a crab's hole. False on the way there.</summary>
    public bool StepsBack()
    {
        if (Feet == Vector2.Zero) return true;

        steppedFrom ??= Feet;
        stepsTo = Vector2.Zero;
        return false;
    }

    /// <summary>Goes to where the player stood before that, unless they have walked on since.</summary>
    public void StepForth()
    {
        if (steppedFrom is { } place) (stepsTo, steppedFrom) = (place, null);
    }

    /// <summary>Goes back to where one arrives, and stays there.</summary>
    public void ToMiddle() => stepsTo = Vector2.Zero;

    /// <summary>The player is on the way to what was clicked.</summary>
    public bool GoesThere => goesTo is not null;

    /// <summary>Whoever clicks at something out of reach that lies in the same place goes there. False where that leads no nearer.</summary>
    public bool GoesTo(Vector3 thing)
    {
        if (!LeadsTo(thing)) return false;

        goesTo = PlaceBefore(thing);
        return true;
    }

    /// <summary>From somewhere in this place, the player could bend down to it.</summary>
    public bool LeadsTo(Vector3 thing)
    {
        var before = PlaceBefore(thing);
        return Vector2.Distance(before, Feet) > Arrived
            && (player.IsImagining || !player.StandsStill)
            && Vector3.Distance(thing, new(before.x, ChestHeight, before.y)) < Reach + MostLean;
    }

    private Vector2 PlaceBefore(Vector3 thing)
    {
        var there = new Vector2(thing.x, thing.z);
        var before = Vector2.MoveTowards(there, Feet, BeforeThing);
        return new(Math.Clamp(before.x, -player.PlaySpace.x, player.PlaySpace.x), Math.Clamp(before.y, -player.PlaySpace.y, player.PlaySpace.y));
    }

    private void GoOn(float seconds)
    {
        if (goesTo is not { } there) return;

        var next = Past(Vector2.MoveTowards(Feet, there, GoingSpeed * seconds));
        if (next == Feet || player.Hand.Held != null) goesTo = null;
        Feet = next;
    }

    /// <summary>Whoever has come to what waits for their face, say, walks on past it only with the next step.</summary>
    public void Stay() => hasArrived = true;

    /// <summary>A walk about the room doesn't carry over to another place.</summary>
    public void Arrive() => (Feet, steppedFrom, stepsTo, goesTo) = (Vector2.Zero, null, null, null);

    private bool IsSteppingBack => steppedFrom is not null && stepsTo is not null;

    private void Step(Vector2 walk, float seconds)
    {
        if (walk != Vector2.Zero) steppedFrom = stepsTo = goesTo = null;
        GoOn(seconds);
        if (stepsTo is not { } place) return;

        Feet = Vector2.MoveTowards(Feet, place, StepSpeed * seconds);
        if (Feet == place) stepsTo = null;
    }

    /// <summary>What keys or a stick say: to the right, and ahead.</summary>
    public Vector2 Steps =>
        player.Controls.walk.Value2D + new Vector2(player.Controls.right.Value - player.Controls.left.Value, player.Controls.ahead.Value - player.Controls.back.Value);

    public void Walk(float seconds)
    {
        var step = new Vector3(Steps.x, 0f, Steps.y);
        if (step.LengthSquared > 1f) step = step.Normalized;
        bool crouches = player.Controls.crouch.IsDown;
        if (player.Steering.Steered is { } pilot)
        {
            pilot.Go(new(step.x, step.z), isFast: crouches, seconds);
            (step, crouches) = (default, false);
        }
        if (player.Steering.Tilt(new(step.x, step.z)) || player.Levers.Push(player.Heading * step)) step = default;
        hasArrived &= step != default;
        bool staysThere = player.WalkingOn.StaysThere(step);
        if (player.StandsStill || IsSteppingBack || player.Pairs.IsOnPoles || player.Posing.IsPosing || staysThere) step = default;
        Step(new(step.x, step.z), seconds);
        step = player.Heading * step * (player.Controls.walkSpeed * seconds);
        var wanted = Feet + new Vector2(step.x, step.z);
        if (step != default)
            Feet = Past(new(Math.Clamp(wanted.x, -player.PlaySpace.x, player.PlaySpace.x), Math.Clamp(wanted.y, -player.PlaySpace.y, player.PlaySpace.y)));
        player.WalkingOn.Walk(step, isAtEdge: step != default && !hasArrived && Vector2.Distance(Feet, wanted) > step.Length * 0.7f);
        float height = crouches ? CrouchedEyeHeight : EyeHeight;
        EyesAt = Maths.Lerp(EyesAt, height, 1f - MathF.Exp(-9f * seconds));
    }

    /// <summary>Along a railing or a wall, not through it. Over the edge of a table the player can lean.</summary>
    private Vector2 Past(Vector2 wanted)
    {
        if (!IsInTheWay(wanted)) return wanted;

        var aside = new Vector2(wanted.x, Feet.y);
        if (!IsInTheWay(aside)) return aside;

        var ahead = new Vector2(Feet.x, wanted.y);
        return IsInTheWay(ahead) ? Feet : ahead;

        bool IsInTheWay(Vector2 place) => Meets(place, LapHeight, ChestHeight, LapWidth) || Meets(place, ChestHeight, ChestHeight, ChestWidth)
            || Meets(place, EyesAt, EyesAt, HeadWidth) || Meets(place, EyesAt, EyesAt, FaceWidth);

        // Who stands at a counter already still doesn't walk into the wall behind it.
        bool Meets(Vector2 place, float from, float to, float width) => IsSolid(place, from, to, width) && !IsSolid(Feet, from, to, width);
    }

    private bool IsSolid(Vector2 place, float from, float to, float width)
    {
        bool isHead = from == EyesAt;
        int count = Physics.OverlapCapsule(
            player.Origin.ToWorldPoint(new(place.x, from, place.y)),
            player.Origin.ToWorldPoint(new(place.x, to, place.y)), width, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if ((StandsFirm(aroundPointer[i]) || (isHead && IsDoor(aroundPointer[i])))
                && aroundPointer[i].SceneObject.Layer != HandleOnly)
            {
                return true;
            }

        return false;
    }

    /// <summary>A door stays in its place, as does a mirror that slides, or a board that turns.</summary>
    private static bool IsDoor(Collider thing) => thing.Body.TryGet(out LimitedIndirectGrabbableController _);

    private static bool StandsFirm(Collider thing) =>
        thing.Body is null
        || (thing.Body.IsKinematic && thing.GetAbove<IStandsInTheWay>() is not null);
}
