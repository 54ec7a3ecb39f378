namespace QuillfenVR.Environment;

/// <summary>Base of what the wind moves, makes sound or blows along.</summary>
public abstract class WindListener : Component
{
    [Authored] private WindSampler windSampler;

    private bool hasSlept;

    protected WindSampler Sampler => windSampler;

    protected override void OnEnabled()
    {
        windSampler.OnWindChanged += WindSampler_OnWindChanged;
        if (hasSlept) WindSampler_OnWindChanged(windSampler, windSampler.LastSampledWind); // to go on, or because it has died down
    }

    protected override void OnDisabled()
    {
        windSampler.OnWindChanged -= WindSampler_OnWindChanged;
        hasSlept = true;
    }

    protected abstract void WindSampler_OnWindChanged(WindSampler sampler, Vector3 wind);
}
