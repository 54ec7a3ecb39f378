/*
 * Each hop moves the seat up and down along a ballistic arc in a coroutine. The seat is enabled
 * only during the hop and ends exactly where it began.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Lets the player jump as one does on the moon: high, and slowly down again.</summary>
public class MoonHop : Component
{
    [Authored] private PushableButton button;

    /// <summary>Carries the player.</summary>
    [Authored] private PlayspaceRelocator seat;
    [Authored] private float height = 1.1f;

    private Routine hop;

    protected override void OnEnabled()
    {
        seat.Enabled = false;
        button.OnButtonPushed += Button_OnButtonPushed;
    }

    protected override void OnDisabled() => button.OnButtonPushed -= Button_OnButtonPushed;

    private void Button_OnButtonPushed(PushableButton pushed)
    {
        StartOnce(ref hop, Hop());
    }

    private IEnumerator Hop()
    {
        // Speed needed to rise just to the given height: with a gravity of 9.81 and 1.1 metres it
        // is about 4.65 metres a second, and the flight lasts about 0.95 seconds.
        float gravity = -Physics.Gravity.y, speed = MathF.Sqrt(2f * gravity * height);
        var ground = seat.Transform.LocalPosition;
        seat.Enabled = true;
        try
        {
            for (float t = 0f; t < 2f * speed / gravity; t += Time.Delta)
            {
                seat.Transform.LocalPosition = ground + (Vector3.Up * ((speed * t) - (0.5f * gravity * t * t)));
                yield return null;
            }
        }
        finally
        {
            // The seat may have been destroyed before the routine ends.
            if (seat)
            {
                // The last step of the loop usually leaves the seat a little above the ground.
                seat.Transform.LocalPosition = ground;
                seat.TakeAlong();
                seat.Enabled = false;
            }
        }
    }
}
