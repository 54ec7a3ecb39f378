using System.Collections;

namespace QuillfenVR;

/// <summary>Slides aside under its parent when somebody of the other kind comes close, and back again.</summary>
public class LocalAvoidanceAgent : Component
{
    public const float REACHED_GOAL_PRECISION = 0.01f;

    private const float SlideTime = 0.1f;

    [Authored] private float radius = 0.5f;

    /// <summary>Its own body, whose kind tells whom it avoids.</summary>
    [Authored] private LocalAvoidanceObstacle myObstacle;

    /// <summary>The side to step to when somebody stands right where it is.</summary>
    [Authored] private Vector3 directionBias = Vector3.Right;

    private Vector3 goalPosition, velocity;
    private Routine slide;

    public float Radius => radius;
    public LocalAvoidanceObstacle MyObstacle => myObstacle;
    public Vector3 DirectionBias => directionBias;
    public LocalAvoidanceObstacle[] CachedIntersections { get; } = new LocalAvoidanceObstacle[LocalAvoidanceManager.MAX_INTERSECTIONS];

    /// <summary>Where it would be if nobody was near.</summary>
    public Vector3 UnadjustedCenter => Transform.ToWorldPoint(-Transform.LocalPosition);

    protected override void OnEnabled()
    {
        goalPosition = velocity = Vector3.Zero;
        LocalAvoidanceManager.Instance.RegisterAgent(this);
    }

    protected override void OnDisabled()
    {
        StopCoroutineIfNeeded();
        LocalAvoidanceManager.Instance?.UnregisterAgent(this);
    }

    /// <summary>A place clear of all that overlaps a body, on the side away from them.</summary>
    /// <param name="agentTransform">None to get a place in the world instead of one under its parent.</param>
    public static Vector3 CalculateOffset(LocalAvoidanceObstacle[] intersections, int intersectionCount, Vector3 agentPosition, float agentRadius,
        LocalAvoidanceObstacle agentObstacle, Vector3 directionBias, Transform agentTransform)
    {
        var step = agentTransform == null ? -directionBias : agentTransform.ToWorldDirection(-directionBias);
        Vector3 ways = default, places = default;
        float largest = 0f;
        int count = 0;
        for (int i = 0; i < intersectionCount; i++)
        {
            var obstacle = intersections[i];
            if (obstacle == agentObstacle) continue;

            var way = obstacle.Position - agentPosition;
            // The closer the middles, the less can be said for a side, and the more the own one counts.
            float overlap = obstacle.Radius + agentRadius is > 0f and var reach ? 1f - Maths.Clamp01(way.Length / reach) : 0f;
            ways += Vector3.Lerp(way.Normalized, step, overlap).Normalized;
            places += obstacle.Position;
            largest = MathF.Max(largest, obstacle.Radius);
            count++;
        }
        if (count == 0) return agentTransform == null ? agentPosition : Vector3.Zero;

        var clear = (places / count) - (ways / count * (largest + agentRadius));
        return agentTransform == null || agentTransform.Parent == null ? clear : agentTransform.Parent.ToLocalPoint(clear);
    }

    public void UpdateGoalBasedOnIntersections(int intersectionCount)
    {
        goalPosition = CalculateOffset(CachedIntersections, intersectionCount, UnadjustedCenter, radius, myObstacle, directionBias, Transform);
        if (goalPosition == Transform.LocalPosition) return;

        if (Vector3.Distance(goalPosition, Transform.LocalPosition) <= REACHED_GOAL_PRECISION)
        {
            StopCoroutineIfNeeded();
            Transform.LocalPosition = goalPosition;
        }
        else StartOnce(ref slide, MoveTowardsGoal());
    }

    public IEnumerator MoveTowardsGoal()
    {
        while (Vector3.Distance(Transform.LocalPosition, goalPosition) > REACHED_GOAL_PRECISION)
        {
            Transform.LocalPosition = Vector3.SmoothDamp(Transform.LocalPosition, goalPosition, ref velocity, SlideTime);
            yield return null;
        }
        velocity = Vector3.Zero;
        Transform.LocalPosition = goalPosition;
    }

    public void StopCoroutineIfNeeded()
    {
        Stop(slide);
        velocity = Vector3.Zero;
    }
}
