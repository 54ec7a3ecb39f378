/*
 * Slides and scales the flap between its open and closed pose while a hand is in the detector. The
 * two handlers feed MoveDoor, which lets one routine at a time run Move, and Move pairs the tweens
 * with a looping sound. ShutDoor skips all that and sets the closed pose at once when the machine
 * is disabled.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// The flap makes way for a hand.
public partial class VendingMachineController
{
    private const float DoorSeconds = 0.25f, DoorFade = 0.1f;

    [Authored] private BodyPartItemCollectionZone handDetectorForDoor;
    [Authored] private Transform doorTransform, doorClosedTransform, doorOpenTransform;
    [Authored] private SoundClip vendingDoorLoopSound;

    private Routine doorRoutine;
    private AudioSourceHelper doorSound;

    private void Door_OnFirstPartEntered(BodyPartItem part) => MoveDoor(doorOpenTransform, Easing.QuadInOut);
    private void Door_OnLastPartExited(BodyPartItem part) => MoveDoor(doorClosedTransform, Easing.QuadOut);

    /// <summary>Nobody tells when a guest who leaves takes the hand out.</summary>
    private void ShutDoor()
    {
        doorTransform.StopTweens();
        (doorTransform.Position, doorTransform.LocalScale) = (doorClosedTransform.Position, doorClosedTransform.LocalScale);
    }

    private void MoveDoor(Transform goal, Easing easing)
    {
        // The newest goal wins: a hand that leaves halfway turns the flap round from where it is.
        Stop(doorRoutine);
        if (IsActive) doorRoutine = Start(Move(goal, easing));
    }

    private IEnumerator Move(Transform goal, Easing easing)
    {
        doorTransform.StopTweens();
        doorTransform.MoveTo(goal.Position, DoorSeconds).Ease(easing);
        doorTransform.ScaleTo(goal.LocalScale, DoorSeconds).Ease(easing);
        // A loop that is still held is kept, so that two never play together.
        if (doorSound == null && AudioManager.Instance) doorSound = AudioManager.Instance.PlayLooping(vendingDoorLoopSound, doorTransform, VendVolume);
        if (doorSound != null) doorSound.ApplyVolumeCurve(CommonCurves.Ease, DoorFade);
        try
        {
            // As long as the tweens take, so that sound and flap end together.
            yield return Wait.Seconds(DoorSeconds);
        }
        finally
        {
            if (doorSound != null) doorSound.FadeOutAndStop(DoorFade);
            doorSound = null;
        }
    }
}
