using QuillfenVR.Audio;

/// <summary>Makes a sound each time it is tilted into a range of angles.</summary>
public class PlaySoundOnRotation : Component
{
    // Degrees about its x axis, from 0 to 360.
    [Authored] private float minAngle, maxAngle;
    [Authored] private SoundClip sound;
    [Authored] private Transform soundLocation;

    private bool isInRange;

    public bool IsAngleInRange(float angle) => minAngle <= angle && angle <= maxAngle;

    protected override void OnFrame()
    {
        bool wasInRange = isInRange;
        isInRange = IsAngleInRange(Transform.LocalRotation.EulerAngles.x);
        if (isInRange && !wasInRange) AudioManager.Instance.Play(sound, soundLocation);
    }
}
