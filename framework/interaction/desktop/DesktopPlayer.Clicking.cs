namespace QuillfenVR;

// Doors, lids, taps and switches stand at one of their ends: a click takes them over to the other.
public partial class DesktopPlayer
{
    private const float LongestClick = 0.25f, SecondsAcross = 0.35f, MostSecondsAcross = 1.2f;
    private const float AtGoal = 0.02f; // of its way

    private bool takesOver;
    private float closedAt, takenOverAt;
    private float? goalOfLever;

    /// <summary>True while the hand has to hold on without the button.</summary>
    private bool TakesOver(float seconds)
    {
        if (controls.grab.WentDown) (takesOver, closedAt) = (false, Time.RealNow);
        else if (controls.grab.WentUp && Time.RealNow - closedAt < LongestClick && IsAtEnd(Clicked))
            (takesOver, goalOfLever, takenOverAt) = (true, null, Time.RealNow);
        if (!takesOver) return false;

        takesOver = Time.RealNow - takenOverAt < MostSecondsAcross && (lever != null ? !IsOver(seconds) : goalOfLever is null);
        return takesOver && !IsOnItsWay;
    }

    /// <summary>What the hand took meanwhile, or is on its way to.</summary>
    private LimitedIndirectGrabbableController Clicked => lever != null ? lever : clickedItem ? clickedItem.Get<LimitedIndirectGrabbableController>() : null;

    private static bool IsAtEnd(LimitedIndirectGrabbableController thing) =>
        thing != null && !thing.GoesRound && thing.InitialLock != LimitedIndirectGrabbableController.LockingPosition.None && (thing.IsLowerSoftLocked || thing.IsUpperSoftLocked);

    private bool IsOver(float seconds)
    {
        float goal = goalOfLever ??= lever.IsLowerSoftLocked ? lever.UpperLimit : lever.LowerLimit;
        leverValue = Maths.MoveTowards(leverValue, goal, lever.Range / SecondsAcross * seconds);
        return MathF.Abs(lever.CurrentAxisValue - goal) < lever.Range * AtGoal;
    }
}
