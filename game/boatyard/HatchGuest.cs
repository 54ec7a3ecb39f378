/*
 * Each frame the lid follows the platform's load, and how far it is open picks the state. LookOut
 * brings the guest up and keeps it turning until the state changes; Hide brings it down and turns
 * it off. The two share the guest's place and its tweens, so Hide has to stop what LookOut began.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A hatch that opens as far as a platform is loaded. Once it is wide open somebody looks out, until the load is taken off.</summary>
public class HatchGuest : Component
{
    private enum State { Hidden, Out }

    private const float Opening = 4f, Awake = 0.97f;

    [Authored] private WeightPlatform platform;
    [Authored] private Transform lid, guest;

    /// <summary>Degrees about x.</summary>
    [Authored] private float widest = 105f;

    /// <summary>Metres that the guest comes up.</summary>
    [Authored] private float rise = 0.35f;
    [Authored] private SoundClip hello, goodbye;
    [Authored] private OneShotEffect bubbles;
    [Authored] private GoalData met;

    private SimpleStateMachine<State> states;
    /// <summary>
    /// Where the guest stands at creation counts as its hiding place.
    /// </summary>
    private Vector3 den;
    private float open;

    protected override void OnCreated()
    {
        den = guest.LocalPosition;
        states = new(this) { [State.Hidden] = Hide, [State.Out] = LookOut };
    }

    protected override void OnEnabled()
    {
        // Starts hidden each time; if the lid is still open, the next frame calls the guest out
        // again.
        states.ChangeState(State.Hidden);
        states.Run();
    }

    protected override void OnDisabled() => states.Stop();

    protected override void OnFrame()
    {
        if (open != platform.Load)
        {
            // Covers a part of what is left each frame, about 7 percent at 60 frames a second, and
            // so would hardly ever arrive; the last thousandth is skipped so that the lid comes to
            // rest.
            open = MathF.Abs(open - platform.Load) < 0.001f ? platform.Load : Maths.Lerp(open, platform.Load, Opening * Time.Delta);
            lid.LocalRotation = Quaternion.Euler(-open * widest, 0f, 0f);
        }
        // From a closed lid, the load itself must be above 0.97, since open only draws near to it.
        var wanted = open > Awake ? State.Out : State.Hidden;
        if (wanted != states.CurrentState) states.ChangeState(wanted);
    }

    private IEnumerator LookOut()
    {
        guest.SceneObject.SetActive(true);
        Say(hello);
        OneShotEffectManager.Instance?.PlayEffect(bubbles, guest.Position);
        if (met) GoalManager.Instance?.CompleteGoal(met);
        // Measured from the den and not from where the guest is, so that it can't climb higher
        // each time.
        yield return guest.MoveLocalTo(den + (Vector3.Up * rise), 0.45f).Ease(Easing.BackOut);

        // Curious, but never still.
        while (true)
        {
            yield return guest.TurnLocalTo(
                Quaternion.Euler(SharedRandom.Range(-8f, 8f), SharedRandom.Range(-50f, 50f), SharedRandom.Range(-6f, 6f)),
                SharedRandom.Range(0.3f, 0.8f))
                .Ease(Easing.QuadInOut);
            yield return Wait.Seconds(SharedRandom.Range(0.4f, 1.6f));
        }
    }

    private IEnumerator Hide()
    {
        // A rise or turn may still be under way and would pull against the way down.
        guest.StopTweens();
        // A guest that never came up, as at the start, says no goodbye.
        if (guest.LocalPosition != den)
        {
            Say(goodbye);
            yield return guest.MoveLocalTo(den, 0.2f);
        }
        // Only after the move, or the guest would vanish at the top.
        guest.SceneObject.SetActive(false);
    }

    private void Say(SoundClip clip)
    {
        if (AudioManager.Instance && clip) AudioManager.Instance.Play(clip, guest);
    }
}
