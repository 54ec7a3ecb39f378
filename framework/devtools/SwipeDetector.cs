/*
 * Watches the menu buttons and turns a sideways hand movement into a left or right swipe. Each
 * frame either looks for a hand to start with or waits for the started hand to let go; the result
 * then stands until the next frame step clears it.
 */
using QuillfenVR;

namespace QuillfenVRTools;

/// <summary>Sees a hand that goes left or right while its menu button is held.</summary>
public class SwipeDetector : Component
{
    public enum SwipeGesture { None, Left, Right }

    [Authored] private MasterHMDAndInputController hmd;
    [Authored] private bool detectSwiping = true;

    /// <summary>Metres.</summary>
    [Authored] private float swipeThreshold = 0.1f;

    private HandController swipingHand;
    private Vector3 swipeStartPos;

    public bool SwipingInProgress => swipingHand;

    /// <summary>In the frame in which the button is let go.</summary>
    public SwipeGesture SwipeCompleted { get; private set; }
    public float SwipeThreshold { get => swipeThreshold; set => swipeThreshold = value; }

    public void DetectSwiping(bool tf)
    {
        detectSwiping = tf;
        // The hand is dropped here because OnFrame returns early while detection is off and would
        // not see the button let go.
        if (!tf) (swipingHand, SwipeCompleted) = (null, SwipeGesture.None);
    }

    public void BeginSwipe(int handIndex)
    {
        swipingHand = hmd.Hands[handIndex];
        swipeStartPos = swipingHand.Transform.Position;
    }

    /// <summary>Metres to the player's right.</summary>
    public float GetSwipeMagnitude() => !swipingHand || !hmd ? 0f
        : hmd.HMDCamera.Transform.ToLocalDirection(swipingHand.TrackedController.Transform.Position - swipeStartPos).x;

    protected override void OnFrame()
    {
        SwipeCompleted = SwipeGesture.None;
        if (!hmd) hmd = Rig;
        if (!hmd || !detectSwiping) return;

        if (swipingHand)
        {
            if (swipingHand.TrackedController.GetButtonUp(TrackedController.ControllerButton.Menu)) EndSwipe();
            return;
        }
        // With both buttons held, the hand with the lower index wins.
        for (int i = 0; i < hmd.Hands.Count && !swipingHand; i++)
            if (hmd.Hands[i].TrackedController.GetButton(TrackedController.ControllerButton.Menu)) BeginSwipe(i);
    }

    private void EndSwipe()
    {
        // Measured before the hand is cleared, as without a hand the magnitude is 0. At a
        // threshold of 0.1, a way of -0.12 gives Left, 0.05 None and exactly 0.1 Right.
        float way = GetSwipeMagnitude();
        SwipeCompleted = MathF.Abs(way) < swipeThreshold ? SwipeGesture.None : way < 0f ? SwipeGesture.Left : SwipeGesture.Right;
        swipingHand = null;
    }
}
