namespace QuillfenVR.Desktop;

/// <summary>A click moves doors, lids, taps and switches by itself: to their other end, or on by a notch.</summary>
internal sealed partial class Levers
{
    public const float LongestClick = 0.25f;
    private const float SecondsAcross = 0.35f, MostSecondsAcross = 1.2f;
    private const float AtEnd = 0.02f, MovedByHand = 0.1f, JustBelowMiddle = 0.48f; // of its way
    private const float AtGoal = 0.005f; // near enough to lock there
    private const float NearGoal = 0.5f; // degrees, for what locks nowhere
    private const float QuarterTurn = 90f, HalfTurn = 180f;

    private bool hadLever;
    private int clicksAhead; // that it has yet to follow
    private float takenOverAt, goalOfLever, valueAtClick;
    private LimitedIndirectGrabbableController clicked;
    private PullCordController cord; // that was clicked
    private Ray sightAtClick; // before the eyes turn to what a lever leads

    /// <summary>A click does the rest.</summary>
    public bool IsTakingOver { get; private set; }

    /// <summary>The hand has yet to get there, or is at it.</summary>
    public bool IsClicked => IsTakingOver || cord != null;

    /// <summary>When the button last went down.</summary>
    public float ClosedAt { get; private set; }

    /// <summary>True while the hand has to hold on without the button.</summary>
    public bool TakesOver(float seconds)
    {
        var grab = player.Controls.grab;
        if (grab.WentDown)
        {
            if (!IsMeantAgain && !IsOnWayTo(Clicked)) LeaveToItself();
            else if (Clicked is { UseSnapIndexes: true, SnapValues: [_] }) IsTakingOver = false; // a pump comes up with the hand, and the click is another stroke
            if (!IsTakingOver) clicksAhead = 0;
            (ClosedAt, sightAtClick) = (Time.RealNow, player.Pointing.Ray);
        }
        else if (grab.WentUp && Time.RealNow - ClosedAt < LongestClick)
        {
            if (IsTakingOver) clicksAhead++;
            else TakeOver(Clicked);
        }
        if (!IsTakingOver) return false;

        if (IsBusy) takenOverAt = Time.RealNow;
        if (!hadLever && lever != null)
        {
            (hadLever, takenOverAt) = (true, Time.RealNow); // the way there doesn't count
            // Half round, it may be at 180 degrees for the one and at -180 for the other: the hand would go a whole turn more.
            if (lever.GoesRound) leverValue = valueAtClick + AngleUtils.NormalizedAngle(leverValue - valueAtClick);
        }
        bool isInTime = Time.RealNow - takenOverAt < MostSecondsAcross, isPulled = grab.IsDown && Time.RealNow - ClosedAt >= LongestClick;
        IsTakingOver = isInTime && !isPulled && (lever != null ? !IsOver(seconds) : !hadLever);
        if (!IsTakingOver && lever != null)
        {
            HoldHere();
            clicksAhead = isInTime && !isPulled ? clicksAhead - 1 : -1;
            if (clicksAhead >= 0) TakeOver(lever); // each click counts: the next one begins where the last one has led
        }
        return IsTakingOver && !player.Clicks.IsOnItsWay;
    }

    private void TakeOver(LimitedIndirectGrabbableController thing)
    {
        if (FindGoal(thing) is { } goal)
            (IsTakingOver, hadLever, clicked, goalOfLever, valueAtClick, takenOverAt) = (true, false, thing, goal, thing.CurrentAxisValue, Time.RealNow);
    }

    private bool IsOnWayTo(LimitedIndirectGrabbableController thing) => IsTakingOver && lever == null && thing == clicked;

    /// <summary>The player clicks what still moves after the last click: that may have led it away from the pointer.</summary>
    public bool IsMeantAgain => IsTakingOver && lever != null && (player.Clicks.IsStill || IsPointedAt(lever));

    private bool IsPointedAt(LimitedIndirectGrabbableController thing)
    {
        var (from, way) = (player.Origin.ToWorldPoint(player.Pointing.Ray.origin), player.Origin.ToWorldDirection(player.Pointing.Ray.direction));
        return thing.Grabbable.PhysicsItem.AllColliders.Exists(part => part.Raycast(from, way, out _));
    }

    /// <summary>Whoever clicks and at once clicks elsewhere finds it where the first click leads, too, and a tap or a pump back at its rest.</summary>
    private void LeaveToItself()
    {
        if (!IsTakingOver) return;

        IsTakingOver = false;
        if (lever == null)
        {
            if (!hadLever && player.Hand.Held == null) MoveAtOnce();
            return;
        }

        var (left, share, value) = (lever, ShareOf(lever), lever.CurrentAxisValue);
        player.Hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
        if (left.IsRestricted || (left.GoesRound && MathF.Abs(goalOfLever - leverValue) > HalfTurn)) return;

        // With more notches than one, only to the nearest. What hasn't left its only one yet is at rest.
        bool goesBack = left.IsTweening ? left.SnapValues.Length < 2 : left.SnapValues.Length == 1 || left.CurrentAxisValue != value;
        if (!goesBack) left.TweenToNormalizedAxisValue(share, SecondsAcross);
    }

    /// <summary>The next click is elsewhere before the hand was here: it goes there, and this one counts all the same.</summary>
    private void MoveAtOnce()
    {
        if (!clicked || clicked.IsRestricted || !clicked.Grabbable.Enabled || !player.Posture.CanReach(player.Shoulder(player.Hand), player.Origin.ToLocalPoint(clicked.Transform.Position))) return;

        clicked.SetNormalizedAxisValue(ShareOf(clicked));
        player.Hand.Interaction.GrabGrabbable(clicked.Grabbable); // to be let go there, as a machine may wait for
        player.Hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
    }

    /// <summary>Whoever clicks and travels on at once leaves it where the click leads, and not halfway.</summary>
    public void Finish()
    {
        if (!IsTakingOver || lever is not { GoesRound: false, IsRestricted: false }) return;

        lever.SetNormalizedAxisValue(ShareOf(lever));
        player.Hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
    }

    /// <summary>Where the click leads.</summary>
    private float ShareOf(LimitedIndirectGrabbableController thing) =>
        Maths.InverseLerp(thing.LowerLimit, thing.UpperLimit, thing.GoesRound ? AngleUtils.NormalizedAngle(goalOfLever) : goalOfLever);

    /// <summary>A click sets a wheel going that runs on by itself.</summary>
    public void PushWheel()
    {
        if (!player.Controls.grab.WentUp || Time.RealNow - ClosedAt >= LongestClick) return;

        if (Thing.Alive is { } thing) thing.Get<IRunsOn>()?.Push();
    }

    /// <summary>A click pulls a cord all the way. True until it snaps out of the hand.</summary>
    public bool DrawsCord()
    {
        if (player.Controls.grab.WentDown) cord = null;
        else if (player.Controls.grab.WentUp && Time.RealNow - ClosedAt < LongestClick)
            (cord, hadLever, takenOverAt) = (Thing == null ? null : Thing.GetAbove<PullCordController>(), false, Time.RealNow);
        if (cord == null) return false;

        if (IsBusy) takenOverAt = Time.RealNow;
        hadLever |= player.Hand.Held != null && !IsBusy;
        if (Time.RealNow - takenOverAt < MostSecondsAcross && (!hadLever || player.Hand.Held != null)) return true;

        cord = null;
        player.Reaching.Lower(); // the bell, or what it moves, is to be seen now
        return false;
    }

    /// <summary>It has to put down something else first.</summary>
    private bool IsBusy => player.GoingOn.Next != null;

    private GrabbableItem Thing => player.Hand.Held != null && !IsBusy ? player.Hand.Held : player.Clicks.Item;

    /// <summary>What the hand took meanwhile, or is on its way to.</summary>
    private LimitedIndirectGrabbableController Clicked => lever != null ? lever : player.Clicks.Item ? LeverOf(player.Clicks.Item) : null;

    private float? FindGoal(LimitedIndirectGrabbableController thing)
    {
        if (thing == null) return null;
        if (thing.Get<TurnsOnClick>() is { } own) return TurnOn(thing, own.Degrees);
        if (thing.GoesRound) return FindNextNumber(thing) ?? thing.GetAbove<IAnswersClicks>()?.Answer(thing) ?? thing.CurrentAxisValue + QuarterTurn;

        bool isLocked = thing.IsLowerSoftLocked || thing.IsUpperSoftLocked;
        if (!isLocked && thing == lever && MathF.Abs(leverValue - leverValueAtPress) > thing.Range * MovedByHand) return null;
        if (thing.GetAbove<IAnswersClicks>() is { } device) return device.Answer(thing);
        if (thing.Get<ILeansWithSteps>() is not null) return FindSide(thing);
        if (thing.InitialLock != LimitedIndirectGrabbableController.LockingPosition.None || !thing.UseSnapIndexes)
            return FindOtherEnd(thing, thing == lever && !isLocked ? leverValueAtPress : thing.CurrentAxisValue); // the hand may have moved it a little by now

        return thing.SnapValues switch
        {
            [] => null,
            [var rest] => FindFarEnd(thing, rest),
            var notches => notches[(thing.CurrentSnapIndex + 1) % notches.Length],
        };
    }

    private static float TurnOn(LimitedIndirectGrabbableController thing, float degrees)
    {
        bool goesBack = !thing.GoesRound && thing.NormalizedAxisValue > 1f - AtEnd;
        float goal = thing.CurrentAxisValue + (goesBack ? -degrees : degrees);
        return thing.GoesRound ? goal : Math.Clamp(goal, thing.LowerLimit, thing.UpperLimit);
    }

    /// <summary>Of a dial; null for what has none.</summary>
    private static float? FindNextNumber(LimitedIndirectGrabbableController thing)
    {
        if (!thing.UseSnapIndexes || thing.SnapValues is not { Length: > 1 } notches) return null;

        return thing.CurrentAxisValue + AngleUtils.NormalizedAngle(notches[(thing.CurrentSnapIndex + 1) % notches.Length] - thing.CurrentAxisValue);
    }

    /// <summary>Who clicks to the right of a steering wheel's hub wants to go there; on the far side of a stick's knob, away.</summary>
    private float FindSide(LimitedIndirectGrabbableController thing)
    {
        var (eye, way) = (sightAtClick.origin, sightAtClick.direction);
        var (bounds, up) = (thing.Get<Collider>().Bounds, Vector3.Up);
        var middle = MathUtils.SetY(bounds.center, bounds.Max.y - MathF.Max(bounds.extents.x, bounds.extents.z));
        var toMiddle = player.Origin.ToLocalPoint(middle) - eye;
        var toUpperEnd = player.Origin.ToLocalDirection(thing.SpotAt(thing.UpperLimit, up) - thing.SpotAt(thing.LowerLimit, up));
        return Vector3.Dot(Vector3.Project(toMiddle, way) - toMiddle, toUpperEnd) > 0f ? thing.UpperLimit : thing.LowerLimit;
    }

    /// <summary>The farther one. What rests in the middle, as the grip of an endless rope, is pulled down.</summary>
    private static float FindOtherEnd(LimitedIndirectGrabbableController thing, float from) =>
        from < thing.LowerLimit + (thing.Range * JustBelowMiddle) ? thing.UpperLimit : thing.LowerLimit;

    /// <summary>The far end of what springs back to its rest; the upper one of a stick that goes as far either way.</summary>
    private static float FindFarEnd(LimitedIndirectGrabbableController thing, float rest) =>
        thing.UpperLimit - rest < rest - thing.LowerLimit ? thing.LowerLimit : thing.UpperLimit;

    private bool IsOver(float seconds)
    {
        leverValue = Maths.MoveTowards(leverValue, goalOfLever, lever.Range / SecondsAcross * seconds);
        if (lever.GoesRound) return leverValue == goalOfLever && MathF.Abs(AngleUtils.NormalizedAngle(goalOfLever - lever.CurrentAxisValue)) < NearGoal;
        return lever.HasArrivedAt(goalOfLever, lever.Range * AtGoal);
    }
}
