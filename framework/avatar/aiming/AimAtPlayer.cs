/*
 * Gives an AimSystem the player's camera as target, or takes it away, by a check of distance and
 * direction made about every 0.3 seconds.
 */
namespace QuillfenVR;

/// <summary>Looks the player in the eyes, as long as they are near and not behind.</summary>
public class AimAtPlayer : Component
{
    private const float SecondsBetweenLooks = 0.3f, Behind = -0.2f;

    [Authored] private AimSystem aim;
    [Authored] private float farthest = 3.5f;

    private float timeToLook;

    protected override void OnFrame()
    {
        timeToLook -= Time.Delta;
        if (timeToLook > 0f) return;

        timeToLook = SecondsBetweenLooks;
        var eyes = Rig.CameraTransform;
        var way = eyes.Position - Transform.Position;
        // A dot product of -0.2 is about 102 degrees off forward, so slightly past the shoulder
        // still counts.
        bool isMet = way.Length < farthest && Vector3.Dot(way.Normalized, Transform.Forward) > Behind;
        if (isMet != (aim.Target != null)) aim.SetTarget(isMet ? eyes : null);
    }

    protected override void OnDisabled() => aim.SetTarget(null);
}
