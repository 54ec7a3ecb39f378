using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button that lets sprinkles rain.</summary>
public class SprinklesEmitter : Component
{
    [Authored] private ParticleSystem sprinklesParticleSystem;
    [Authored] private PushableButton button;
    [Authored] private SoundClip sprinkleSound;

    private bool sprinklesDispensing;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnPushed;

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnPushed;
        sprinklesDispensing = false;
    }

    private void Button_OnPushed(PushableButton pushed) => DispenseSprinkles();

    public void DispenseSprinkles()
    {
        if (!sprinklesDispensing) Start(Dispense());
    }

    private IEnumerator Dispense()
    {
        sprinklesDispensing = true;
        sprinklesParticleSystem.Play();
        if (sprinkleSound != null && AudioManager.Instance) AudioManager.Instance.Play(sprinkleSound, Transform.Position, 1f, SharedRandom.Range(0.8f, 1.1f));
        yield return Wait.Seconds(sprinklesParticleSystem.Duration);

        sprinklesDispensing = false;
    }
}
