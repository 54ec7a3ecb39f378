namespace QuillfenVR.Environment;

/// <summary>Base of what the wind moves, makes sound or blows along.</summary>
public abstract class WindListener : Component
{
    [Authored] private WindSampler windSampler;

    protected WindSampler Sampler => windSampler;

    protected override void OnEnabled() => windSampler.OnWindChanged += WindSampler_OnWindChanged;
    protected override void OnDisabled() => windSampler.OnWindChanged -= WindSampler_OnWindChanged;

    protected abstract void WindSampler_OnWindChanged(WindSampler sampler, Vector3 wind);
}
