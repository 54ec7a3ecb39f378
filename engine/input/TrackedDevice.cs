namespace Tidewick.Engine;

/// <summary>A thing whose place in the play space is known: x right, y up, z ahead, in metres from the middle of the floor.</summary>
public class TrackedDevice
{
    private Vector3 comingPosition;
    private Quaternion comingRotation;
    private bool willBeValid = true, willBeTracked = true;

    internal TrackedDevice(Vector3 position, Quaternion rotation) =>
        (Position, Rotation) = (comingPosition, comingRotation) = (position, rotation);

    /// <summary>The device is there.</summary>
    public bool IsValid { get; private set; } = true;

    /// <summary>Its pose is seen at this moment, not guessed.</summary>
    public bool IsTracked { get; private set; } = true;
    public Vector3 Position { get; private set; }
    public Quaternion Rotation { get; private set; }

    public void Report(Vector3 position, Quaternion rotation) => (comingPosition, comingRotation) = (position, rotation);
    public void ReportState(bool isValid, bool isTracked) => (willBeValid, willBeTracked) = (isValid, isValid && isTracked);

    internal virtual void BeginFrame(float seconds)
    {
        (IsValid, IsTracked) = (willBeValid, willBeTracked);
        (Position, Rotation) = (comingPosition, comingRotation);
    }
}
