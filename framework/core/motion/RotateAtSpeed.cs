/*
 * Turns its object in each frame by the speed times the frame's duration, so the spin doesn't
 * depend on the frame rate.
 */
namespace QuillfenVR;

/// <summary>Spins steadily about its own axes.</summary>
public class RotateAtSpeed : Component
{
    /// <summary>Degrees a second.</summary>
    [Authored] private Vector3 rotationSpeed;

    public Vector3 RotationSpeed => rotationSpeed;

    public void SetSpeed(Vector3 speed) => rotationSpeed = speed;
    /// <summary>
    /// Zero stays zero.
    /// </summary>
    public void IncreaseSpeed() => rotationSpeed *= 2f;
    public void DecreaseSpeed() => rotationSpeed /= 2f;

    protected override void OnFrame() => Transform.Rotate(rotationSpeed * Time.Delta);
}
