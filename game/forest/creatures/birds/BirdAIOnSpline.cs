/*
 * Spawns a bird and moves it by two routines that hand over to each other. Fly sets its pose on
 * the path at each frame and, near a landing spot, may start Land and end itself. Land brings it
 * down, waits, lifts it back to the path and starts Fly again. They share pointOnSpline, the place
 * on the path from 0 to 1, and closeToLandingPoint.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Flies its bird along a path, round and round, and now and then has it sit down nearby.</summary>
public class BirdAIOnSpline : Component
{
    public enum BirdState { Idle, Flying, TakeOff, Landing }

    private const float TakesOffIn = 0.9f; // seconds

    // Set in the template.
    [Authored] private BirdController birdPrefab;
    [Authored] private SplinePath splinePath;

    /// <summary>How much of the path a second, which runs from 0 to 1.</summary>
    [Authored] private float flySpeed = 0.05f;
    [Authored] private float chanceOfLanding = 0.5f;
    [Authored] private float minTimeToStayLanded = 1f, maxTimeToStayLanded = 10f;
    [Authored] private LandingSpot[] placesToLand = [];

    private SplinePathOptimized spline;
    private BirdController bird;
    private float pointOnSpline;
    /// <summary>
    /// Whether a spot was near at the last look. It stays set through a landing, so that the bird
    /// does not settle again at once on the spot it is just leaving.
    /// </summary>
    private bool closeToLandingPoint;

    protected override void OnCreated()
    {
        spline = splinePath.GetOptimizedPath();
        bird = SpawnUtils.SpawnFromTemplate(birdPrefab, spline.GetPoint(pointOnSpline));
        bird.Transform.SetParent(Transform);
    }

    protected override void OnEnabled()
    {
        // Each enabling starts at another random place on the path.
        pointOnSpline = SharedRandom.Value;
        bird.Transform.Forward = spline.GetForward(pointOnSpline);
        Start(Fly());
    }

    public void PrintLength() => Log.Info($"Distance of this spline is {spline.SplineLength}");

    private IEnumerator Fly()
    {
        bird.SetAnimation(BirdState.Flying);
        while (true)
        {
            bird.Transform.SetPose(spline.GetPoint(pointOnSpline), Quaternion.LookRotation(spline.GetForward(pointOnSpline)));
            var spot = FindSpotNearby();
            // One decision for each visit.
            if (spot is not null && !closeToLandingPoint && SharedRandom.Value < chanceOfLanding)
            {
                closeToLandingPoint = true;
                Start(Land(spot));
                // Land starts a new Fly when it is done, so this one must end, or two would move
                // the bird.
                yield break;
            }
            closeToLandingPoint = spot is not null;
            // Wraps at the end of the path. At the default speed a round takes 20 seconds, however
            // long the path is.
            pointOnSpline = (pointOnSpline + (Time.Delta * flySpeed)) % 1f;
            yield return null;
        }
    }

    /// <summary>
    /// Returns the first near spot in the authored order, which need not be the nearest, or null if
    /// none is near.
    /// </summary>
    private LandingSpot FindSpotNearby()
    {
        foreach (var spot in placesToLand)
            if (spot.IsNear(bird.BirdRB.Transform.Position)) return spot;
        return null;
    }

    private IEnumerator Land(LandingSpot spot)
    {
        bird.SetAnimation(BirdState.Landing);
        var (body, place) = (bird.BirdRB.Transform, spot.Place);
        var (from, inFlight) = (body.Position, body.Rotation);
        yield return Wait.Over(bird.LandClip.Length, t => body.SetPose(Vector3.Lerp(from, place.Position, t), Quaternion.Slerp(inFlight, place.Rotation, t)));
        // Moves the cursor before take-off, whose goal is read from it, so the bird can rejoin the
        // path elsewhere than it left: 0.95 plus 0.1 gives 0.05.
        pointOnSpline = (pointOnSpline + spot.AmountToMoveCursorAfterLanding) % 1f;
        bird.SetAnimation(BirdState.Idle);
        yield return Wait.Seconds(SharedRandom.Range(minTimeToStayLanded, maxTimeToStayLanded));

        bird.SetAnimation(BirdState.TakeOff, 0.1f);
        var goal = spline.GetPoint(pointOnSpline);
        var ahead = Quaternion.LookRotation(spline.GetForward(pointOnSpline));
        // It ends in the position and heading that Fly sets first, since the cursor does not move
        // in between.
        yield return Wait.Over(TakesOffIn, t => body.SetPose(Vector3.Lerp(place.Position, goal, t), Quaternion.Slerp(place.Rotation, ahead, t)));
        Start(Fly());
    }
}
