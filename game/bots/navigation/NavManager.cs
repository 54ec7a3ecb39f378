/*
 * Holds the enabled navigation networks and picks one for a path or a nearest area. A NavNetwork
 * registers itself when enabled and leaves when disabled; FindPath asks them all how near the goal
 * is and leaves the search to the best one.
 */
namespace QuillfenVR;

/// <summary>Finds ways for bots over the networks of all places.</summary>
public class NavManager : SingletonBehaviour<NavManager>
{
    private readonly List<NavNetwork> networks = [];

    public void RegisterNetwork(NavNetwork network)
    {
        if (!networks.Contains(network)) networks.Add(network);
    }

    public void UnregisterNetwork(NavNetwork network) => networks.Remove(network);

    public List<Vector3> FindPath(Vector3 startPos, Vector3 goalPos)
    {
        var path = new List<Vector3>();
        FindPath(startPos, goalPos, path);
        return path;
    }

    /// <summary>Over the network that serves the goal. Where there is none, straight on.</summary>
    public void FindPath(Vector3 startPos, Vector3 goalPos, List<Vector3> path)
    {
        path.Clear();
        NavNetwork best = null;
        int goalArea = -1;
        float bestScore = float.PositiveInfinity;
        foreach (var network in networks)
        {
            int area = network.FindNearestArea(goalPos, out float score);
            // A network without areas scores infinity, which is not below infinity, so it is never
            // chosen; of equal scores the first registered wins.
            if (score < bestScore) (best, goalArea, bestScore) = (network, area, score);
        }
        // The start area comes from the goal's network too, even if another network lies nearer
        // the start.
        if (best is not null) best.FindPath(best.FindNearestArea(startPos, out _), startPos, goalArea, goalPos, path);
        else path.AddRange([startPos, goalPos]);
    }

    /// <summary>None where there are no networks.</summary>
    public NavNetworkArea GetClosestArea(Vector3 point)
    {
        NavNetworkArea closest = null;
        float least = float.PositiveInfinity;
        foreach (var network in networks)
        {
            if (network.GetNearestArea(point) is not { } area) continue;

            // Networks compare by plain distance to the area's middle, whereas within each network
            // the radius counted.
            float distance = Vector3.Distance(area.Position, point);
            if (distance < least) (closest, least) = (area, distance);
        }
        return closest;
    }
}
