namespace QuillfenVR.HandTracking;

/// <summary>A bent index clicks, and pulls the trigger of what the hand holds.</summary>
public class HandTrackingMouseInput : HandTrackingProcessor
{
    [Authored] private float mouseClickThreshold = 0.45f, mouseClickBuffer = 0.02f;

    public override int ExecutionOrder => 5;

    public override void UpdateProcessor()
    {
        float open = HandTrackingGrabInput.HowOpen(hand.Side, ProcessingStage.Final);
        hand.MouseClick.Set(open < mouseClickThreshold + (hand.MouseClick.IsDown ? mouseClickBuffer : 0f));
    }
}
