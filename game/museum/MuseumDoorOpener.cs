using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A door that is open while somebody stands before it.</summary>
public class MuseumDoorOpener : Component
{
    /// <summary>Its clip opens the door.</summary>
    [Authored] private ClipPlayer Anim;

    /// <summary>It also notices who vanishes there.</summary>
    [Authored] private BaseCollectionZone doorstep;
    [Authored] private SoundClip openDoorSound, closeDoorSound;
    [Authored] private float soundVolume = 1f;
    [Authored] private AudioSourceHelper audiopreset;

    private float doorPitch;
    private bool isOpen;

    protected override void OnCreated() => doorPitch = SharedRandom.Range(0.65f, 1f);

    protected override void OnFrame()
    {
        if (doorstep.DoesContainAnyActivePhysicsItems == isOpen) return;

        isOpen = !isOpen;
        if (isOpen) Anim.PlayForwards();
        else Anim.PlayBackwards();
        AudioManager.Instance.Play(isOpen ? openDoorSound : closeDoorSound, audiopreset, Transform, soundVolume, doorPitch);
    }
}
