/*
 * Switches a list of objects on and off together, through a routine that starts on enabling and is
 * stopped on disabling.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Shows and hides objects in turn, hidden first.</summary>
public class BlinkingObject : Component
{
    [Authored] private SceneObject[] objectsToBlink = [];

    /// <summary>Seconds.</summary>
    [Authored] private float timeBetweenBlinks = 0.75f;

    protected override void OnEnabled() => Start(Blink());
    /// <summary>
    /// The objects stay as the last turn left them.
    /// </summary>
    protected override void OnDisabled() => StopRoutines();

    private IEnumerator Blink()
    {
        // Made once, so a changed time counts from the next enabling.
        var waitBetweenBlinks = Wait.Seconds(timeBetweenBlinks);
        for (bool objectsAreVisible = false; ; objectsAreVisible = !objectsAreVisible)
        {
            foreach (var thing in objectsToBlink) thing.SetActive(objectsAreVisible);
            yield return waitBetweenBlinks;
        }
    }
}
