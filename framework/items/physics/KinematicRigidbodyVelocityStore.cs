namespace QuillfenVR;

/// <summary>How fast a body goes that is moved by hand, not by physics.</summary>
public class KinematicRigidbodyVelocityStore : Component
{
    private Vector3 prevPos;

    public Vector3 CurrVelocity { get; private set; }

    protected override void OnStarted() => prevPos = Transform.Position;

    protected override void OnLateFrame()
    {
        var position = Transform.Position;
        if (Time.Delta > 0f) CurrVelocity = (position - prevPos) / Time.Delta;
        prevPos = position;
    }
}
