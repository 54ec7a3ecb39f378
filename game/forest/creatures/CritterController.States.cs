/*
 * Runs the critter's behaviour, one routine per state, started by the state machine. Nothing is
 * undone on leaving a state, so a routine sets on entry what it needs of colliders, sounds and
 * movement. Moving states hand LocomoteTo a fresh target each frame. Fleeing ends in Disappear;
 * the others last until something changes the state.
 */
using System.Collections;
using QuillfenVR;

public partial class CritterController
{
    /// <summary>
    /// Arrival is within about 0.084 m, the root of 0.007. Fleeing is silent for its first 0.15 s.
    /// </summary>
    private const float ArrivalRadiusSquared = 0.007f, FleeSoundAfter = 0.15f;

    private IEnumerator State_Frozen()
    {
        StopLocomoting();
        StopPlayingIntermittantSounds();
        Pose(frozenAnimStateName);
        SetFrozen(true);
        bodyPartZone.SceneObject.SetActive(false);
        yield break;
    }

    private IEnumerator State_Held()
    {
        audioSourceHelper.Stop();
        StopPlayingIntermittantSounds();
        if (grabClip != null) Play(grabClip);
        SetFrozen(false);
        bodyPartZone.SceneObject.SetActive(false);
        StopLocomoting();
        if (animator != null && animator.IsActive) animator.CrossFade(heldAnimStateName, 0.15f);
        yield break;
    }

    private IEnumerator State_Idling()
    {
        // Undoes the shrinking of Disappear. This method is no iterator, so its lines run as soon
        // as it is called, and idleMode is read just once: a later SetCritterIdleMode counts from
        // the next entry.
        Transform.LocalScale = Vector3.One;
        PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        StartPlayingIntermittantSounds(0f);
        return idleMode switch
        {
            CritterIdleMode.Sensitive => SitAndSense(),
            CritterIdleMode.Pathing => FlyRound(),
            _ => SitStill(),
        };
    }

    private IEnumerator SitStill()
    {
        StopLocomoting();
        Pose(frozenAnimStateName);
        SetFrozen(true);
        yield break;
    }

    protected virtual void StartSensitiveIdling()
    {
        StopLocomoting();
        SetFrozen(false);
    }

    protected virtual void StartPathingIdling()
    {
        SetFrozen(false);
        PhysicsItem.SetUseGravity(false);
    }

    private IEnumerator FlyRound()
    {
        StartPathingIdling();
        while (home == null) yield return null;

        var points = home.Points;
        // Starts with the nearest point, so that it doesn't cross the whole home first.
        int current = 0;
        for (int i = 1; i < points.Count; i++)
            if (DistanceSquaredTo(points[i]) < DistanceSquaredTo(points[current])) current = i;
        while (true)
        {
            // Once round at most: all of them may lie within reach.
            for (int i = 0; i < points.Count && DistanceSquaredTo(points[current]) < ArrivalRadiusSquared; i++) current = (current + 1) % points.Count;
            var way = points[current].Position - Transform.Position;
            LocomoteTo(points[current].Position, LookAlong(way), 1f);
            yield return null;
        }
    }

    private IEnumerator State_Fleeing()
    {
        // Forgets its taming, so that it flees rather than flocks when next let out of a net.
        isTamed = false;
        StopPlayingIntermittantSounds();
        SetFrozen(false);
        bodyPartZone.SceneObject.SetActive(false);
        for (float fleeTime = 0f; fleeTime < fleeDuration;)
        {
            var direction = FleeDirection;
            // The target moves along, 10 m ahead, so the flight doesn't end by arriving.
            LocomoteTo(Transform.Position + (10f * direction), LookAlong(direction), fleeForceMultiplier);
            yield return null;

            // Sounds once, in the frame that crosses 0.15 s: going from 0.14 to 0.16 plays, and
            // the next frame finds wasQuiet false.
            bool wasQuiet = fleeTime < FleeSoundAfter;
            fleeTime += Time.Delta;
            if (wasQuiet && fleeTime >= FleeSoundAfter && fleeClip.Length > 0) Play(MathUtils.Random(fleeClip));
        }
        Disappear();
    }

    private Vector3 FleeDirection
    {
        get
        {
            if (overrideFleeDirection is { } chosen) return Normalize(chosen);

            var away = MathUtils.SetY(Transform.Position - Rig.Head.Transform.Position, 0f);
            // The climb is a multiple of the level distance: away (3, 0, 4) is 5 long, so
            // UpAndAway gives (3, 10, 4) before normalizing. Straight above or below the head,
            // away is zero and so is the direction.
            float climb = fleeMode switch { CritterFleeMode.UpAndAway => 2f, CritterFleeMode.DownAndAway => -2f, _ => 0f };
            return Normalize(MathUtils.SetY(away, climb * away.Length));
        }
    }

    private IEnumerator State_Flocking()
    {
        isTamed = true;
        StartPlayingIntermittantSounds(0f);
        SetFrozen(false);
        bodyPartZone.SceneObject.SetActive(false);
        while (true)
        {
            GetFlockingTarget(out var position, out var rotation, out float forceMultiplier);
            LocomoteTo(position, rotation, forceMultiplier);
            yield return null;
        }
    }

    /// <summary>Where a tamed one wants to be.</summary>
    protected virtual void GetFlockingTarget(out Vector3 position, out Quaternion rotation, out float forceMultiplier) =>
        (position, rotation, forceMultiplier) = (Transform.Position, LookAlong(Transform.Forward), 1f);

    private void Pose(string state)
    {
        if (animator != null) animator.Play(state);
    }

    private float DistanceSquaredTo(Transform point) => (point.Position - Transform.Position).LengthSquared;
    private static Vector3 Normalize(Vector3 v) => v.Length > 0.00001f ? v.Normalized : Vector3.Zero;

    /// <summary>
    /// Keeps the present rotation when there is no way to look along, as at the target itself.
    /// </summary>
    private protected Quaternion LookAlong(Vector3 way) => way.LengthSquared > 1e-10f ? Quaternion.LookRotation(way) : Transform.Rotation;
}
