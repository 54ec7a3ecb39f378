namespace QuillfenVR;

/// <summary>What a vessel sounds like while liquid runs into it: higher and higher, so that one hears when it is full.</summary>
public class FillingSound : Component
{
    [Authored] private FluidContainerController container;
    [Authored] private SoundClip clip;

    /// <summary>How high the empty vessel sounds, and the full one.</summary>
    [Authored] private float emptyPitch = 0.7f, fullPitch = 1.7f;

    private PourSound sound;

    protected override void OnCreated() => sound = new PourSound(Transform, clip, volume: 0.6f);
    protected override void OnEnabled() => container.ParticleCollectionZone.OnParticleIsCollecting += Zone_OnParticleIsCollecting;

    protected override void OnDisabled()
    {
        container.ParticleCollectionZone.OnParticleIsCollecting -= Zone_OnParticleIsCollecting;
        sound.Stop();
    }

    protected override void OnLateFrame() => sound.Update();

    private void Zone_OnParticleIsCollecting(ParticleCollectionZone zone, WorldItemData fluid, float quantity)
    {
        sound.Play();
        sound.SetPitch(Maths.Lerp(emptyPitch, fullPitch, container.FluidFullPercent));
    }
}
