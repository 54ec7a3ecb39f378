using QuillfenVR.Brain;

/// <summary>Lets brains wait until the player has read how bare hands work.</summary>
public class BrainControlledModule_HandTrackingIntroManager : BrainControlledModule
{
    public void WaitForClose(BrainEffectInstance effect)
    {
        if (HandTrackingIntroManager.Instance is { ShowingDisplay: true } intro) RegisterCallback(new BrainCallback_IntroDisplayClosed(effect, AutoUnregisterCallbackAndComplete, intro));
        else Complete(effect);
    }
}

public class BrainCallback_IntroDisplayClosed : BrainCallback
{
    private readonly HandTrackingIntroManager handTrackingIntroManager;

    public BrainCallback_IntroDisplayClosed(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, HandTrackingIntroManager handTrackingIntroManager) : base(effect, complete)
    {
        this.handTrackingIntroManager = handTrackingIntroManager;
        handTrackingIntroManager.IntroClosed += OnIntroClosed;
    }

    public override void Cancel(bool beingDestroyed) => handTrackingIntroManager.IntroClosed -= OnIntroClosed;
    private void OnIntroClosed() => Finish();
}
