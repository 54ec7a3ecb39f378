namespace QuillfenVR;

// A click moves doors, lids, taps and switches by itself: to their other end, or on by a notch.
public partial class DesktopPlayer
{
    private const float LongestClick = 0.25f, SecondsAcross = 0.35f, MostSecondsAcross = 1.2f;
    private const float AtEnd = 0.02f, MovedByHand = 0.1f; // of its way
    private const float AtGoal = 0.005f; // near enough to lock there

    private bool takesOver, hadLever;
    private float closedAt, takenOverAt, goalOfLever;

    /// <summary>True while the hand has to hold on without the button.</summary>
    private bool TakesOver(float seconds)
    {
        if (controls.grab.WentDown) (takesOver, closedAt) = (false, Time.RealNow);
        else if (controls.grab.WentUp && Time.RealNow - closedAt < LongestClick && FindGoal(Clicked) is { } goal)
            (takesOver, hadLever, goalOfLever, takenOverAt) = (true, false, goal, Time.RealNow);
        if (!takesOver) return false;

        if (!hadLever && lever != null) (hadLever, takenOverAt) = (true, Time.RealNow); // the way there doesn't count
        takesOver = Time.RealNow - takenOverAt < MostSecondsAcross && (lever != null ? !IsOver(seconds) : !hadLever);
        return takesOver && !IsOnItsWay;
    }

    /// <summary>What the hand took meanwhile, or is on its way to.</summary>
    private LimitedIndirectGrabbableController Clicked => lever != null ? lever : clickedItem ? clickedItem.Get<LimitedIndirectGrabbableController>() : null;

    private float? FindGoal(LimitedIndirectGrabbableController thing)
    {
        if (thing == null || thing.GoesRound) return null;

        bool isLocked = thing.IsLowerSoftLocked || thing.IsUpperSoftLocked;
        if (!isLocked && thing == lever && MathF.Abs(leverValue - leverValueAtGrab) > thing.Range * MovedByHand) return null;
        if (thing.InitialLock != LimitedIndirectGrabbableController.LockingPosition.None) return thing.NormalizedAxisValue < 0.5f ? thing.UpperLimit : thing.LowerLimit;
        if (!thing.UseSnapIndexes) return FindOtherEnd(thing);

        return thing.SnapValues switch
        {
            [] => null,
            [var rest] => FindFarEnd(thing, rest),
            var notches => notches[(thing.CurrentSnapIndex + 1) % notches.Length],
        };
    }

    /// <summary>Null for what stands somewhere between its ends.</summary>
    private static float? FindOtherEnd(LimitedIndirectGrabbableController thing) => thing.NormalizedAxisValue switch
    {
        < AtEnd => thing.UpperLimit,
        > 1f - AtEnd => thing.LowerLimit,
        _ => null,
    };

    /// <summary>Of what springs back to its rest; null for what goes as far either way.</summary>
    private static float? FindFarEnd(LimitedIndirectGrabbableController thing, float rest)
    {
        float up = thing.UpperLimit - rest, down = rest - thing.LowerLimit;
        return up > 2f * down ? thing.UpperLimit : down > 2f * up ? thing.LowerLimit : null;
    }

    private bool IsOver(float seconds)
    {
        leverValue = Maths.MoveTowards(leverValue, goalOfLever, lever.Range / SecondsAcross * seconds);
        return lever.HasArrivedAt(goalOfLever, lever.Range * AtGoal);
    }
}
