using QuillfenVR;

/// <summary>A button that blows: a stream for as long as it is pressed, and a blast that needs a moment to come again.</summary>
public class AirhornParticleOnPress : Component
{
    [Authored] private ParticleSystem loopPfx;

    /// <summary>May be missing.</summary>
    [Authored] private ParticleSystem pressPfx;
    [Authored] private PushableButton button;
    [Authored] private float pressPfxCooldown = 1f;

    private float nextBlastTime;

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Button_OnButtonPushed;
        button.OnButtonReturnedToRestingPosition += Button_OnButtonReturnedToRestingPosition;
    }

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnButtonPushed;
        button.OnButtonReturnedToRestingPosition -= Button_OnButtonReturnedToRestingPosition;
        if (loopPfx) loopPfx.Stop();
    }

    private void Button_OnButtonPushed(PushableButton pushed)
    {
        loopPfx.Play();
        if (pressPfx == null || Time.Now < nextBlastTime) return;

        pressPfx.Play();
        nextBlastTime = Time.Now + pressPfxCooldown;
    }

    private void Button_OnButtonReturnedToRestingPosition(PushableButton released) => loopPfx.Stop();
}
