namespace QuillfenVR;

/// <summary>Shows something to bare hands only, or to controllers only.</summary>
public class HandTrackingConditionalObjectState : Component
{
    [Authored] private bool activationStateIfDetected = true, activationStateIfNotDetected;

    private MasterHMDAndInputController rig;

    // For as long as it lives: what is hidden has to hear when to come back. Bare hands can come with any
    // headset, and from a recording.
    protected override void OnCreated()
    {
        rig = Rig;
        rig.OnHandTrackingUseChanged += Apply;
    }

    protected override void OnEnabled() => Apply(rig.IsUsingHandTracking);

    protected override void OnDestroyed()
    {
        if (rig is not null) rig.OnHandTrackingUseChanged -= Apply;
    }

    private void Apply(bool usesHands) => SceneObject.SetActive(usesHands ? activationStateIfDetected : activationStateIfNotDetected);
}
