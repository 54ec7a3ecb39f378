using QuillfenVR;

/// <summary>The farther a lever is pushed, the more of its sounds join in.</summary>
public class LeverMixesSounds : Component
{
    [Authored] private LimitedIndirectGrabbableController lever;
    [Authored] private MultiLayerSoundController sounds;

    protected override void OnEnabled()
    {
        lever.OnAxisValueChanged += Mix;
        Mix(lever);
    }

    protected override void OnDisabled() => lever.OnAxisValueChanged -= Mix;

    private void Mix(LimitedIndirectGrabbableController moved) => sounds.SetNormalizedValue(lever.NormalizedAxisValue);
}
