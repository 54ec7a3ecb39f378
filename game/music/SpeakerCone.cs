using QuillfenVR.Audio;

/// <summary>The skin of a loudspeaker, which trembles as loud as a source is.</summary>
public class SpeakerCone : Component
{
    private const float Falling = 14f; // shares of the way a second

    [Authored] private VolumeAnalyzer volume;

    /// <summary>Metres that it comes forward, for each loudness of 1.</summary>
    [Authored] private float stroke = 0.08f;

    private Vector3 atRest;
    private float loudness;

    protected override void OnCreated() => atRest = Transform.LocalPosition;

    protected override void OnFrame()
    {
        float now = volume.GetRMSVolume();
        loudness = MathF.Max(now, loudness + ((now - loudness) * Maths.Clamp01(Time.Delta * Falling)));
        Transform.LocalPosition = atRest + (Vector3.Back * (loudness * stroke));
    }
}
