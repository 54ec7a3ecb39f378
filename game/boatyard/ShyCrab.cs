/*
 * Moves a crab between its seat and a hiding place as focus comes and goes. Gained focus sends it
 * off at once; lost focus starts a routine that waits, lets it peep out and then brings it home.
 * Targets are reckoned from the seat stored at creation, so broken-off moves don't add up to a
 * drift.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Sits in the sun until somebody looks at it for too long.</summary>
public class ShyCrab : Component
{
    [Authored] private FocusEvents focus;
    [Authored] private Transform crab;

    /// <summary>The way from where it sits to where it hides.</summary>
    [Authored] private Vector3 wayToHide = new(0f, -0.3f, 0.1f);
    [Authored] private float secondsInHiding = 2.5f;
    [Authored] private SoundClip scuttle;

    private Vector3 seat;
    private Routine outing;

    protected override void OnCreated() => seat = crab.LocalPosition;

    protected override void OnEnabled()
    {
        focus.OnFocusGained += Hide;
        focus.OnFocusLost += ComeBack;
    }

    protected override void OnDisabled()
    {
        focus.OnFocusGained -= Hide;
        focus.OnFocusLost -= ComeBack;
        crab.StopTweens();
        crab.LocalPosition = seat;
    }

    private void Hide(FocusEvents seen)
    {
        // A return that is still waiting would otherwise bring the crab out while it is being
        // looked at.
        Stop(outing);
        crab.StopTweens();
        crab.MoveLocalTo(seat + wayToHide, 0.25f).Ease(Easing.BackIn);
        if (AudioManager.Instance && scuttle) AudioManager.Instance.Play(scuttle, crab);
    }

    private void ComeBack(FocusEvents unseen) => outing = Start(PeepOut());

    private IEnumerator PeepOut()
    {
        yield return Wait.Seconds(secondsInHiding);
        // Not quite half hidden: with the default way, 0.45 of -0.3 puts it 0.135 below its seat.
        yield return crab.MoveLocalTo(seat + (wayToHide * 0.45f), 0.6f).Ease(Easing.QuadOut);
        yield return Wait.Seconds(0.8f);
        yield return crab.MoveLocalTo(seat, 0.5f).Ease(Easing.QuadInOut);
    }
}
