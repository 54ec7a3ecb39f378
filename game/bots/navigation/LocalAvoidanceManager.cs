/*
 * Matches agents with obstacles of the other kind, so that the agents can step aside. Both enter
 * themselves in its lists; OnFrame picks one agent, fills that agent's CachedIntersections and
 * passes it the count, from which the agent works out its goal and moves itself.
 * AddAvoidanceVectorToPosition answers at once for a given position, without a registered agent.
 */
namespace QuillfenVR;

/// <summary>Tells bodies how to step aside for those of the other kind.</summary>
public class LocalAvoidanceManager : SingletonBehaviour<LocalAvoidanceManager>
{
    public const int MAX_INTERSECTIONS = 3;

    private readonly List<LocalAvoidanceAgent> registeredAgents = [];
    private readonly List<LocalAvoidanceObstacle> registeredObstacles = [];
    /// <summary>
    /// Scratch space for AddAvoidanceVectorToPosition, overwritten by the next call.
    /// </summary>
    private readonly LocalAvoidanceObstacle[] intersections = new LocalAvoidanceObstacle[MAX_INTERSECTIONS];

    protected override void OnCreated()
    {
        base.OnCreated();
        // Obstacles enabled before there was an Instance could not register; their own flag keeps
        // the others from entering twice.
        foreach (var early in World.Current.Scenes.FindAll<LocalAvoidanceObstacle>()) early.TryToRegister();
    }

    public void RegisterAgent(LocalAvoidanceAgent agent)
    {
        Register(registeredAgents, agent);
        // OnFrame has work only while there are agents: the first switches it on, the last to go
        // switches it off.
        if (registeredAgents.Count == 1) Enabled = true;
    }

    public void UnregisterAgent(LocalAvoidanceAgent agent)
    {
        Unregister(registeredAgents, agent);
        if (registeredAgents.Count == 0) Enabled = false;
    }

    public void RegisterObstacle(LocalAvoidanceObstacle obstacle) => Register(registeredObstacles, obstacle);
    public void UnregisterObstacle(LocalAvoidanceObstacle obstacle) => Unregister(registeredObstacles, obstacle);

    private static void Register<T>(List<T> list, T thing) where T : Component
    {
        if (list.Contains(thing)) Log.Error($"Tried to register the same {typeof(T).FullName} twice!", thing);
        else list.Add(thing);
    }

    private static void Unregister<T>(List<T> list, T thing) where T : Component
    {
        if (!list.Remove(thing)) Log.Error($"Tried to unregister a {typeof(T).FullName} that was not registered!", thing);
    }

    /// <summary>Serves one agent a frame, in turn.</summary>
    protected override void OnFrame()
    {
        if (registeredAgents.Count == 0) return;

        // With 3 agents, frame 10 serves index 1, and each gets its turn every third frame.
        var agent = registeredAgents[Time.FrameCount % registeredAgents.Count];
        // Measures from the unadjusted centre; from where it has stepped to, the agent could find
        // nobody near and slide back.
        agent.UpdateGoalBasedOnIntersections(ProcessIntersectingObstaclesForAgent(agent.UnadjustedCenter, agent.Radius, agent.MyObstacle, agent.CachedIntersections));
    }

    /// <summary>Finds obstacles of the other kind that overlap a body, at most three, and returns their number.</summary>
    public int ProcessIntersectingObstaclesForAgent(Vector3 agentPosition, float agentRadius, LocalAvoidanceObstacle agentObstacle, LocalAvoidanceObstacle[] outResults)
    {
        int count = 0;
        foreach (var obstacle in registeredObstacles)
        {
            // Touching counts: two radii of 0.5 overlap up to a distance of 1. The agent's own
            // body drops out, being of its own kind.
            if (obstacle.AgentType == agentObstacle.AgentType || Vector3.Distance(obstacle.Position, agentPosition) > obstacle.Radius + agentRadius) continue;

            // Takes the first in order of registration, not the nearest. Slots from the count on
            // keep old entries, so callers must go by the returned number.
            outResults[count++] = obstacle;
            if (count == MAX_INTERSECTIONS) break;
        }
        return count;
    }

    /// <summary>The place just clear of whatever overlaps a body; its own when nothing does.</summary>
    public Vector3 AddAvoidanceVectorToPosition(Vector3 agentPosition, float agentRadius, LocalAvoidanceObstacle agentObstacle) => LocalAvoidanceAgent.CalculateOffset(
        intersections, ProcessIntersectingObstaclesForAgent(agentPosition, agentRadius, agentObstacle, intersections),
        agentPosition, agentRadius, agentObstacle, Vector3.Right, null);
}
