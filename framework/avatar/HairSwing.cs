using System.Collections;

namespace QuillfenVR;

/// <summary>Hair that trails behind the head, and hangs down when that is tilted. What is below its object bends, link by link.</summary>
public class HairSwing : Component, IManualLateUpdate
{
    private const float Heaviness = 6f; // metres a second at which it stands off by 45 degrees
    private const float Following = 0.8f, Yielding = 0.725f; // shares of the way, for each link
    private const float UntilWorn = 0.05f;

    [Authored] private int smoothFrames = 8;

    /// <summary>How much of the head's tilt the hair makes up for.</summary>
    [Authored] private float gravityStrength = 0.3f;

    // Degrees to the front and back (y), and to the sides (z).
    [Authored] private float lowLimitY = -50f, highLimitY = 50f, lowLimitZ = -50f, highLimitZ = 50f;

    private readonly List<Transform> links = [];
    private Quaternion[] atRest = [];
    private SmoothSpeed speed;
    private Transform slot;
    private float targetY, targetZ;

    protected override void OnEnabled() => Start(SetUp());

    protected override void OnDisabled() => UpdateManager.UnRegisterManualLateUpdate(this);

    /// <summary>First somebody puts it on.</summary>
    private IEnumerator SetUp()
    {
        yield return Wait.Seconds(UntilWorn);

        if (GetAbove<AvatarHairColorer>() is not { Transform.Parent: { } parent })
        {
            Log.Info("Hair did not find it's parent object.", this);
            yield break;
        }
        slot = parent;
        if (links.Count == 0)
        {
            for (var link = Transform; link.ChildCount > 0; links.Add(link)) link = link.Children[0];
            if (links.Count == 0) links.Add(Transform);
            atRest = [.. links.Select(static l => l.LocalRotation)];
        }
        speed = new(Transform, smoothFrames);
        UpdateManager.RegisterManualLateUpdate(this);
    }

    public void ManualLateUpdate()
    {
        if (Time.Delta <= 0f || slot == null) return;

        var rate = speed.Measure();
        for (int i = 0; i < links.Count; i++) links[i].LocalRotation = atRest[i];
        bool isMirrored = slot.LocalScale.x < 0f;
        var (down, ahead, right) = (-slot.Up, slot.Forward, slot.Right);
        var trailing = Quaternion.FromTo(Vector3.Down, new(-rate.x, -Heaviness, -rate.z));
        var hang = Quaternion.Slerp(Quaternion.Identity, Quaternion.FromTo(down, Vector3.Down), gravityStrength) * (trailing * down);
        foreach (var link in links)
        {
            targetZ = Follow(targetZ, AngleAbout(ahead, down, hang), isMirrored ? -highLimitZ : lowLimitZ, isMirrored ? -lowLimitZ : highLimitZ);
            targetY = Follow(targetY, AngleAbout(right, down, hang), -highLimitY, -lowLimitY);
            link.Rotation = Quaternion.AngleAxis(targetY, right) * Quaternion.AngleAxis(targetZ, ahead) * link.Rotation;
        }
    }

    private static float AngleAbout(Vector3 axis, Vector3 from, Vector3 to) => Vector3.SignedAngle(from, to - (axis * Vector3.Dot(to, axis)), axis);

    private static float Follow(float current, float wanted, float least, float most)
    {
        current += (wanted - current) * Following;
        return wanted >= least && wanted <= most ? current : current + ((Math.Clamp(wanted, least, most) - current) * Yielding);
    }
}
