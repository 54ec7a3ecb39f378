/*
 * Turns a press of the grab button on a host into a timed wave. Greet looks for the pointed host
 * anew on each call, but only a press copies it into greeted, together with the time. The wave
 * then runs from that pair wherever the pointer goes, until time is up or another press replaces
 * it, also with nobody.
 */
namespace QuillfenVR;

// Who clicks at a host waves, and has eyes for nobody else meanwhile.
public partial class DesktopPlayer
{
    private const float SecondsOfGreeting = 1.6f, StrokesPerSecond = 1.8f, StrokeWidth = 0.13f; // to each side
    private const float BesideHost = 0.19f, FarthestHost = 6f; // metres
    private const float FingersUp = -58f, MostSway = 18f; // degrees

    private readonly RayHit[] inSight = new RayHit[4];
    private GazeTargetController pointedHost, greeted;
    private float greetedAt;

    /// <summary>Somebody who would notice a wave, with nothing before them that a hand could take or press.</summary>
    private GazeTargetController FindHost(in Aim aim) =>
        Hand.Interaction.IsCurrClosestGrabbleItem || Hand.Guide.Wanted != null ? null : FindHostInSight(aim);

    private GazeTargetController FindHostInSight(in Aim aim)
    {
        var (eye, way, touches, hit) = aim;
        int count = Physics.RaycastAll(rig.Origin.ToWorldPoint(eye), rig.Origin.ToWorldDirection(way), inSight, FarthestHost, 1 << Layers.GAZE_TRIGGERS_INT, triggers: true);
        // Where the pointer touches something, that must belong to the host: a wall or table
        // before them rules them out.
        for (int i = 0; i < count; i++)
            if (inSight[i].Collider.GetAbove<HandGestureListener>() is { } host && (!touches || hit.Collider.Transform.IsBelow(host.Transform)))
                return inSight[i].Collider.Get<GazeTargetController>();
        return null;
    }

    private static bool IsHost(in RayHit hit) => hit.Collider.GetAbove<HandGestureListener>() is not null;

    /// <summary>False when there is nobody to wave to.</summary>
    private bool Greet(DesktopHand hand, in Aim aim, float seconds)
    {
        pointedHost = FindHost(aim);
        if (controls.grab.WentDown) (greeted, greetedAt) = (pointedHost, Time.RealNow);
        float time = Time.RealNow - greetedAt;
        // The test for null below sees only the reference, so a host that fails the bool test is
        // cleared here.
        if (!greeted || time > SecondsOfGreeting) greeted = null;
        // Set on each call, so the end of a wave also frees the gaze.
        if (rig.Head.Gaze is { } gaze) gaze.Target = greeted;
        if (greeted is null) return false;

        var towards = (rig.Origin.ToLocalPoint(greeted.Transform.Position) - aim.Eye).Normalized;
        float stroke = MathF.Sin(time * StrokesPerSecond * MathF.Tau);
        // With stroke between -1 and 1 the hand stays 0.06 to 0.32 metres to its own side, and
        // never crosses the line to the host.
        var aside = Heading * Vector3.Right * ((BesideHost * hand.SideSign) + (StrokeWidth * stroke));
        hand.Follow(aim.Eye + (towards * UsualHold) + aside, Quaternion.LookRotation(towards, Vector3.Up) * Quaternion.Euler(FingersUp, 0f, -MostSway * stroke), seconds);
        return true;
    }
}
