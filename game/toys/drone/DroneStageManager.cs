using System.Collections;
using QuillfenVR.Audio;

/// <summary>A course of rings. Once the drone has been through all of them it cheers, and they can be flown again.</summary>
public class DroneStageManager : Component
{
    private const float SecondsOfPride = 5f;
    private const float PitchPerRing = 1.1f;

    [Authored] private DroneRing[] rings = [];
    [Authored] private SoundClip ringSound, endSound;
    [Authored] private ParticleSystem cheer;

    public int RingsLeft { get; private set; }

    protected override void OnCreated() => SwitchRings(false);

    // Wherever the guest has been meanwhile, the rings wake up as if nobody had flown through them.
    protected override void OnEnabled() => RingsLeft = rings.Length;

    protected override void OnStarted()
    {
        foreach (var ring in rings) ring.OnCompleted += Ring_OnCompleted;
        SwitchRings(true);
    }

    private void SwitchRings(bool isOn)
    {
        foreach (var ring in rings) ring.SceneObject.SetActive(isOn);
    }

    private void Ring_OnCompleted(DroneRing ring)
    {
        Log.Info("Completed A Ring", this);
        RingsLeft--;
        AudioManager.Instance.Play(ringSound, ring.Transform.Position, 1f, MathF.Pow(PitchPerRing, rings.Length - RingsLeft - 1));
        if (RingsLeft == 0) Start(Finish());
    }

    private IEnumerator Finish()
    {
        this.PlayHere(endSound);
        cheer.Play();
        yield return Wait.Seconds(SecondsOfPride);
        SwitchRings(false);
        SwitchRings(true);
        RingsLeft = rings.Length;
    }
}
