using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// What floats towards the canoe: there on its beat, and gone a little later.
public partial class RaftingStationController
{
    /// <summary>Metres between what comes on the left and on the right.</summary>
    [Authored] private float leftRightTargetSeparation = 2f;

    /// <summary>It runs along z, from where things appear to the canoe.</summary>
    [Authored] private Transform track;
    [Authored] private Transform waterSurface;

    // Metres along the track: where a thing is on its beat, and where nobody can strike it any more.
    [Authored] private float targetClearDistance = 10f, targetExpiryDistance = 12f;
    [Authored] private RaftingTargetController targetPrefab, obstaclePrefab;

    private readonly List<RaftingTargetController> deployed = [];
    private ObjectPool<RaftingTargetController> targetPool, obstaclePool;
    private bool wasTargetForgiven;

    private IEnumerator MakePools()
    {
        yield return null;
        targetPool = new(targetPrefab, TargetsReady, track);
        yield return null;
        obstaclePool = new(obstaclePrefab, TargetsReady, track);
    }

    private void ProcessRideEvent(RideEvent next)
    {
        switch (next)
        {
            case SingleRideEvent { EventType: SingleEventType.OnlyObstacle } rock:
                Deploy(obstaclePool, rock, rock.ColorIndex);
                break;
            case SingleRideEvent target:
                Deploy(targetPool, target, target.ColorIndex);
                if (target.EventType == SingleEventType.HasObstacle) Deploy(obstaclePool, target, 1 - target.ColorIndex);
                break;
            case DoubleRideEvent both:
                for (int side = 0; side < 2; side++) Deploy(both.AreObstacles ? obstaclePool : targetPool, both, side);
                break;
        }
    }

    private void Deploy(ObjectPool<RaftingTargetController> pool, RideEvent rideEvent, int side)
    {
        // The player looks along the track from its end: left is where x grows.
        var place = new Vector3((0.5f - side) * leftRightTargetSeparation, 0f, GetZDistance(rideEvent));
        var thing = pool.Fetch(track.ToWorldPoint(place), track.Rotation);
        thing.Initialize(rideEvent, side, waterSurface.Position.y - track.Position.y, this);
        deployed.Add(thing);
    }

    private float GetZDistance(RideEvent rideEvent) =>
        targetClearDistance * (RhythmicTime - rideEvent.BeatIndex + BeatsOnTrack) / BeatsOnTrack;

    private void UpdateTrackObjects()
    {
        for (int i = deployed.Count - 1; i >= 0; i--)
        {
            var thing = deployed[i];
            if (thing.IsBroken) continue;

            thing.Transform.LocalPosition = MathUtils.SetZ(thing.Transform.LocalPosition, GetZDistance(thing.RideEvent));
            if (thing.Transform.LocalPosition.z < targetExpiryDistance) continue;
            if (!thing.IsObstacle && IsMissCounted())
            {
                AudioManager.Instance.Play(missTargetClip, thing.Transform.Position);
                if (AddStrike(hitObstacle: false)) return;
            }
            Return(thing);
        }
    }

    /// <summary>Bare hands are harder to follow: for them only every other miss counts.</summary>
    private bool IsMissCounted()
    {
        wasTargetForgiven = !wasTargetForgiven && Rig.IsUsingHandTracking;
        return !wasTargetForgiven;
    }

    public void Return(RaftingTargetController thing)
    {
        if (!deployed.Remove(thing)) return;

        thing.CleanUp();
        (thing.IsObstacle ? obstaclePool : targetPool).Release(thing);
    }

    private void ReturnAll()
    {
        while (deployed is [.., var last]) Return(last);
    }
}
