/*
 * Plays a squeak whose volume follows the speed of the player's head while the current teleport
 * zone is the bed's. OnEnabled and OnTeleport decide on isActive, and OnLateFrame sets the volume
 * only while it holds, which leaves the fade-out on leaving undisturbed.
 */
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A bed that squeaks the louder, the more whoever is in it moves.</summary>
public class BedSqueakSoundController : Component
{
    private const float SecondsToFade = 0.1f;

    [Authored] private TeleportZoneData bedTZoneData;
    [Authored] private AudioSourceHelper squeakAudioSourceHelper;

    /// <summary>Volume for each metre a second.</summary>
    [Authored] private float scaler = 1f;

    /// <summary>The most that the volume changes in a 90th of a second.</summary>
    [Authored] private float volumeClippingSize = 0.05f;

    private bool isActive;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += OnTeleport;
        // Whoever is in the bed already causes no teleport event, so the current zone is asked
        // once.
        if (TeleportManager.Instance.CurrentZoneData == bedTZoneData) Begin();
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= OnTeleport;
        isActive = false;
    }

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (to && to.TeleportZoneData == bedTZoneData) Begin();
        else if (isActive)
        {
            isActive = false;
            squeakAudioSourceHelper.FadeOutAndStop(SecondsToFade);
        }
    }

    private void Begin()
    {
        isActive = true;
        squeakAudioSourceHelper.StopAllCurves();
        squeakAudioSourceHelper.VolumeScale = 0f;
        if (!squeakAudioSourceHelper.IsPlaying) squeakAudioSourceHelper.Play();
    }

    protected override void OnLateFrame()
    {
        if (!isActive) return;

        float target = Maths.Clamp01(Rig.Head.HeadVelocity.Length * scaler);
        // The step grows with the frame time: at 0.05 a frame of 1/90 second moves the volume by
        // up to 0.05 and one of 1/45 by up to 0.1, so 0 to 1 takes about 0.22 seconds at any frame
        // rate.
        squeakAudioSourceHelper.VolumeScale = Maths.MoveTowards(squeakAudioSourceHelper.VolumeScale, target, volumeClippingSize * Time.Delta * 90f);
    }
}
