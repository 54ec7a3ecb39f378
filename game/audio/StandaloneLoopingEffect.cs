using QuillfenVR;

/// <summary>A looping effect that is no copy of a template, but part of a thing: the sparks of a grindstone, the spray of a hose.</summary>
public class StandaloneLoopingEffect : BasicLoopingEffect
{
    private const float FadeTime = 0.3f;

    /// <summary>It stays switched on, to be played again.</summary>
    public override void Stop()
    {
        foreach (var system in particleSystems) system.Stop();
        if (TempAudioSource != null) TempAudioSource.FadeOutAndStop(CommonCurves.InverseEase, FadeTime);
        TempAudioSource = null;
    }
}
