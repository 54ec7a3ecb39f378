using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A piece of cable that shows whether there is power in it.</summary>
public class ShipPowerWireSegmentController : Component
{
    private const float LowestPitch = 0.8f, HighestPitch = 1.2f;

    [Authored] private MeshRenderer wireRenderer;
    [Authored] private Material powerOffMaterial, powerOnMaterial;
    [Authored] private SoundClip receivePowerAudioClip;
    [Authored] private AudioSourceHelper receivePowerAudioPreset;
    [Authored] private UVScroll uvScroll;
    [Authored] private EmissivePulseController emissivePulse;

    public bool IsPowered { get; private set; }

    public void ReceivePower()
    {
        if (IsPowered) return;

        ForceSetPowered(true);
        if (receivePowerAudioClip != null)
            AudioManager.Instance.Play(receivePowerAudioClip, receivePowerAudioPreset, Transform.Position, 1f, SharedRandom.Range(LowestPitch, HighestPitch));
    }

    /// <summary>Without a sound, for who restores a scene.</summary>
    public void ForceSetPowered(bool powered)
    {
        IsPowered = powered;
        if (emissivePulse != null) emissivePulse.Enabled = powered; // gives its glow back to the old material
        wireRenderer.SharedMaterial = powered ? powerOnMaterial : powerOffMaterial;
        if (uvScroll == null) return;

        uvScroll.Enabled = powered;
        uvScroll.UpdateMaterial();
    }
}
