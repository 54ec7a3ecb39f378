namespace QuillfenVR;

/// <summary>Hears when the player waves, with either hand.</summary>
public class HandGestureListener : Component
{
    /// <summary>Off, it listens only while somebody switches it on.</summary>
    [Authored] private bool activeByDefault = true;

    private HandGestureController[] gestureControllers = [];

    /// <summary>Raised in each frame of a wave.</summary>
    public event Action<HandGestureListener, HandGestureController> OnWaveIdentified;

    public void WaveGestureIdentified(HandGestureController hand) => OnWaveIdentified?.Invoke(this, hand);

    protected override void OnCreated()
    {
        if (!activeByDefault) Enabled = false;
    }

    protected override void OnEnabled()
    {
        gestureControllers = Rig == null ? [] : [.. Rig.Hands.Select(static h => h.Get<HandGestureController>()).Where(static g => g != null)];
        foreach (var hand in gestureControllers) hand.RegisterListener(this);
    }

    protected override void OnDisabled()
    {
        foreach (var hand in gestureControllers) hand.DeregisterListener(this);
    }
}
