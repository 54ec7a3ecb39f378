/*
 * Completes an effect once the intro card is put away, through a callback that finishes on the
 * manager's IntroClosed; without a manager or a card, it completes at once.
 */
using QuillfenVR.Brain;

/// <summary>Lets brains wait until the player has read how bare hands work.</summary>
public class BrainControlledModule_HandTrackingIntroManager : BrainControlledModule
{
    public void WaitForClose(BrainEffectInstance effect)
    {
        // ShowingDisplay is already true while the card waits for a fade to end, so the effect
        // waits through that too.
        if (HandTrackingIntroManager.Instance is { ShowingDisplay: true } intro)
            RegisterCallback(new BrainCallback_IntroDisplayClosed(effect, AutoUnregisterCallbackAndComplete, intro));
        else Complete(effect);
    }
}

public class BrainCallback_IntroDisplayClosed : BrainCallback
{
    public BrainCallback_IntroDisplayClosed(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, HandTrackingIntroManager handTrackingIntroManager)
        : base(effect, complete) =>
        Listen<Action>(() => Finish(), h => handTrackingIntroManager.IntroClosed += h, h => handTrackingIntroManager.IntroClosed -= h);
}
