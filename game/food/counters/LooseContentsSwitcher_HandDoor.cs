using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A counter with a door for the guest's hand: at its lower end it is shut, and behind it the set is made whole again.</summary>
public abstract class LooseContentsSwitcher_HandDoor(float secondsToMove) : LooseContentsSwitcher
{
    [Authored] private float doorChangeTime = secondsToMove;

    /// <summary>It has yet to be shut or moved.</summary>
    private bool isInitial = true;

    protected abstract LimitedIndirectGrabbableController Door { get; }

    /// <summary>Whether the door can move by itself now.</summary>
    protected abstract bool TryFreeDoor();

    protected override bool ShouldDoorsAnimateWhenSwitchingMode => Door.NormalizedAxisValue > 0f;

    protected override IEnumerator CloseDoorsAsync()
    {
        if (!TryFreeDoor()) yield break;

        isInitial = false;
        yield return Move(to: 0f);
    }

    protected override IEnumerator OpenDoorsAsync()
    {
        if (!TryFreeDoor()) yield break;

        if (isInitial || !IsPlayerHere) ShutAtOnce();
        else yield return Move(to: 1f);
    }

    private IEnumerator Move(float to)
    {
        float from = Door.NormalizedAxisValue;
        for (float t = 0f; t <= doorChangeTime;)
        {
            t += Time.Delta;
            Door.SetNormalizedAxisValue(Maths.Lerp(from, to, CommonCurves.Ease.Evaluate(doorChangeTime > 0f ? Maths.Clamp01(t / doorChangeTime) : 1f)));
            yield return null;
        }
    }

    private void ShutAtOnce()
    {
        isInitial = false;
        Door.SetNormalizedAxisValue(0f);
    }

    protected override void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        base.PlayerTeleported(to, from);
        if (IsMyZone(from)) ShutAtOnce();
    }

    protected void Door_OnShut(LimitedIndirectGrabbableController door, bool isInitial)
    {
        HideCurrentContents();
        if (!isInitial && CanChangeIndex) SetTargetIndex(CurrentIndex, force: true, mute: false);
    }

    protected void Door_OnOpened(LimitedIndirectGrabbableController door) => ShowCurrentContents();
}
