/*
 * Turns a hinge that snaps to numbers into a combination lock. Each new number ticks and, while a
 * hand holds the dial, changes the pulse in that hand. Letting go on padlockIndex opens the lock,
 * marks the state as changed and asks CheckSolved whether the lid may move. OnEnabled calls
 * ListenToPadlock and OnDisabled calls IgnorePadlock, so their subscriptions must stay in pairs.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

// A dial with eight numbers. The hand feels the right one.
public partial class TreasureChestController
{
    /// <summary>Its default clip opens it.</summary>
    [Authored] private ClipPlayer padlockAnim;
    [Authored] private OneShotEffect padlockPoofEffect;
    [Authored] private GrabbableHinge padlockHinge;
    /// <summary>
    /// Tied to lockSnapIndexHaptics: the default 2 meets its peak of 1200, with 300 at 1 and 3.
    /// Change one without the other and the hand feels a wrong number.
    /// </summary>
    [Authored] private int padlockIndex = 2;
    [Authored] private SoundClip padlockTickSound, padlockOpenSound;

    /// <summary>Microseconds a pulse, by number.</summary>
    [Authored] private float[] lockSnapIndexHaptics = [150f, 300f, 1200f, 300f, 150f, 0f, 0f, 0f];

    private HapticInfoObject activeHaptic;
    private int currentPadlockSnapIndex;
    [SaveAndLoad] private bool isPadlockOpen;

    private void ListenToPadlock()
    {
        padlockHinge.Grabbable.OnGrabbed += DialGrabbed;
        padlockHinge.Grabbable.OnReleased += DialReleased;
        padlockHinge.OnReleasedAtSnapIndex += DialReleasedAt;
        padlockHinge.OnAxisValueChanged += DialTurned;
        // Read now, so that DialTurned compares with where the dial already stands and ticks only
        // for a real change.
        currentPadlockSnapIndex = padlockHinge.CurrentSnapIndex;
    }

    private void IgnorePadlock()
    {
        padlockHinge.Grabbable.OnGrabbed -= DialGrabbed;
        padlockHinge.Grabbable.OnReleased -= DialReleased;
        padlockHinge.OnReleasedAtSnapIndex -= DialReleasedAt;
        padlockHinge.OnAxisValueChanged -= DialTurned;
        activeHaptic?.DeactiveHaptic(); // its hand forgets what has ended
        activeHaptic = null;
    }

    private void DialGrabbed(GrabbableItem dial, InteractionHandController hand) =>
        activeHaptic = hand.HapticsController.BeginBasicHapticNoLength(lockSnapIndexHaptics[Math.Max(currentPadlockSnapIndex, 0)]);

    private void DialReleased(GrabbableItem dial, InteractionHandController hand)
    {
        hand.HapticsController.RemoveHaptic(activeHaptic);
        activeHaptic = null;
    }

    private void DialTurned(LimitedIndirectGrabbableController dial)
    {
        if (dial.CurrentSnapIndex == currentPadlockSnapIndex) return;

        currentPadlockSnapIndex = dial.CurrentSnapIndex;
        bool isRight = currentPadlockSnapIndex == padlockIndex;
        AudioManager.Instance.Play(padlockTickSound, padlockAnim.Transform, isRight ? 0.7f : 0.5f, isRight ? 1.5f : 1f);
        if (activeHaptic is null) return;

        activeHaptic.PulseRateMicroSec = lockSnapIndexHaptics[currentPadlockSnapIndex];
        activeHaptic.Restart();
    }

    private void DialReleasedAt(LimitedIndirectGrabbableController dial, int number)
    {
        // A dial that a load puts back on the right number opens nothing here: the saved
        // isPadlockOpen tells that.
        if (number != padlockIndex || isPadlockOpen || dial.IsBeingRestored) return;

        // Has to be set before CheckSolved, which reads it to decide whether the lid stays
        // restricted.
        isPadlockOpen = true;
        StateChanged();
        padlockAnim.Play();
        dial.Enabled = false;
        CheckSolved();
        AudioManager.Instance.Play(padlockOpenSound, padlockAnim.Transform.Position);
        // A clip of 1.2 seconds leaves the padlock in sight for 1.5.
        TimeManager.Invoke(DisappearPadlock, padlockAnim.Clip.Length + 0.3f);
    }

    private void DisappearPadlock()
    {
        padlockAnim.SceneObject.SetActive(false);
        OneShotEffectManager.Instance.PlayEffect(padlockPoofEffect, padlockAnim.Transform.Position, padlockAnim.Transform.Rotation);
    }
}
