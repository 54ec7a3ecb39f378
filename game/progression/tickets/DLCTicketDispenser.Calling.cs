/*
 * Runs the light as a chain of delayed calls: StartFlashing schedules ToggleLight, which schedules
 * itself again until StopFlashing cancels it. The sound flag and the counter are shared with the
 * rest of the dispenser, which sets both for each new ticket and clears the flag when one is
 * pulled.
 */
using QuillfenVR;
using QuillfenVR.Audio;

// Blinks and beeps while a ticket waits. After some beeps it only blinks, but faster.
public partial class DLCTicketDispenser
{
    private const float BeepVolume = 0.5f;

    // Set in the template.
    [Authored] private SceneObject lightGO;
    [Authored] private float flashLightTimeWithSound = 1f, flashLightTime = 0.5f;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private int beepAmount = 10;

    private bool isFlashing, shouldPlaySound;
    private int soundCounter;

    private void StartFlashing()
    {
        // A second start would run two chains at once. After a skip there is nothing to call for
        // until the next task begins.
        if (isFlashing || isTaskSkipped) return;

        isFlashing = true;
        lightGO.SetActive(true);
        if (shouldPlaySound && soundCounter < beepAmount)
        {
            Beep();
            // The first beep isn't counted: with beepAmount 10, ten more follow from ToggleLight.
            soundCounter = 0;
        }
        ScheduleToggle();
    }

    private void StopFlashing()
    {
        // Leaves the light as it is, on or off.
        TimeManager.CancelInvoke(ToggleLight);
        isFlashing = false;
    }

    private void ScheduleToggle() => TimeManager.Invoke(ToggleLight, shouldPlaySound ? flashLightTimeWithSound : flashLightTime);

    private void ToggleLight()
    {
        lightGO.SetActive(!lightGO.ActiveSelf);
        // Beeps only as the light goes on, thus at every second toggle: each 2 seconds with an
        // interval of 1.
        if (shouldPlaySound && lightGO.ActiveSelf && soundCounter < beepAmount)
        {
            Beep();
            soundCounter++;
        }
        // Comes before scheduling, so the faster interval applies right after the last beep.
        if (soundCounter >= beepAmount) shouldPlaySound = false;
        ScheduleToggle();
    }

    private void Beep()
    {
        audioSourceHelper.VolumeScale = BeepVolume;
        audioSourceHelper.Play();
    }
}
