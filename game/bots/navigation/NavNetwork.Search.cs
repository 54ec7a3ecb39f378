/*
 * Searches a network for a way between two points, A* style: by cost so far plus straight distance
 * to the goal. RebuildLookup turns connections into linked nodes on the rims of areas; it must run
 * before a path is asked for, since nodes hold copies of positions. FindPath ties start and goal
 * to the rims of their areas for one search, then reads the way back from the predecessors. Search
 * state lives in the shared nodes, so one search has to end before the next begins.
 */
using Corvane.Paths;

namespace QuillfenVR;

// The search runs over the points where ways meet the rims of areas.
public partial class NavNetwork
{
    private readonly List<SearchNode> searchNodes = [], openNodes = [];
    /// <summary>
    /// Runs parallel to areas: index i holds the rim points of areas[i].
    /// </summary>
    private List<SearchNode>[] nodesByArea = [];
    private SearchNode startSearchNode = new("START"), goalSearchNode = new("GOAL");

    /// <summary>To be called after areas have moved.</summary>
    public void RebuildLookup()
    {
        searchNodes.Clear();
        nodesByArea = [.. areas.Select(static _ => new List<SearchNode>())];
        foreach (var way in connections)
        {
            int a = areas.IndexOf(way.AreaA), b = areas.IndexOf(way.AreaB);
            if (a >= 0 && b >= 0) AddWay(way, nodesByArea[a], nodesByArea[b]);
            else Log.Error($"A connection of {Name} leads to an area that is not one of the network's", this);
        }
        // Within an area each rim point leads straight to every other: 3 points give 6 links.
        foreach (var rim in nodesByArea)
            foreach (var from in rim)
                foreach (var to in rim)
                    if (from != to) from.OutgoingLinks.Add(new(to, [], Vector3.Distance(from.Point, to.Point)));
        // The ends are in searchNodes, so that Search resets them, but in no rim, so that no area
        // links to them for good.
        searchNodes.Add(startSearchNode = new("START"));
        searchNodes.Add(goalSearchNode = new("GOAL"));
    }

    private void AddWay(Connection way, List<SearchNode> rimA, List<SearchNode> rimB)
    {
        Vector3 a = way.AreaA.Position + (way.DirectionA * way.AreaA.Radius), b = way.AreaB.Position + (way.DirectionB * way.AreaB.Radius);
        Vector3 controlA = a + (way.DirectionA * way.TangentLengthA), controlB = b + (way.DirectionB * way.TangentLengthB);
        SearchNode nodeA = new() { Point = a }, nodeB = new() { Point = b };
        searchNodes.Add(nodeA);
        searchNodes.Add(nodeB);
        rimA.Add(nodeA);
        rimB.Add(nodeB);

        // About the curve's length, by the lines between the middles of its controls.
        Vector3 middle = (controlA + controlB) * 0.5f;
        // For a straight way with a, controls and b at 0, 1, 3 and 4 this gives 1.5 + 1.5 + 1 = 4,
        // its true length.
        float cost = Vector3.Distance((controlB + b) * 0.5f, middle) + Vector3.Distance((a + controlA) * 0.5f, middle) + (0.5f * (way.TangentLengthA + way.TangentLengthB));
        nodeA.OutgoingLinks.Add(new(nodeB, Curve(a, b, controlA, controlB), cost));
        // The way back swaps ends and controls, so its points come in the order of travel.
        if (!way.IsOneWay) nodeB.OutgoingLinks.Add(new(nodeA, Curve(b, a, controlB, controlA), cost));
    }

    private static Vector3[] Curve(Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent)
    {
        var points = new Vector3[BEZIER_CURVE_DIVISIONS];
        // Runs from 0.05 to 0.95 in steps of 0.1; the ends are left out because the nodes bring
        // them.
        for (int i = 0; i < points.Length; i++)
            points[i] = BezierUtils.GetPoint(start, startTangent, endTangent, end, Maths.Lerp(FirstPoint, LastPoint, i / (BEZIER_CURVE_DIVISIONS - 1f)));
        return points;
    }

    /// <summary>Adds the way from start to goal to a list; only the two ends when nothing joins them.</summary>
    public void FindPath(int startAreaIndex, Vector3 startPos, int goalAreaIndex, Vector3 goalPos, List<Vector3> path)
    {
        // Sharing an area is not enough: if one end lies outside its circle, the way goes by a rim
        // point.
        bool isWithinArea = startAreaIndex == goalAreaIndex && areas[startAreaIndex].Contains(startPos) && areas[startAreaIndex].Contains(goalPos);
        if (isWithinArea || !Search(nodesByArea[startAreaIndex], startPos, nodesByArea[goalAreaIndex], goalPos))
        {
            path.Add(startPos);
            path.Add(goalPos);
            return;
        }
        // All is inserted here, from the goal backwards, so what the list already holds stays in
        // front. One connection gives start, rim point, 10 curve points, rim point and goal: 14
        // points.
        int first = path.Count;
        path.Add(goalPos);
        for (var node = goalSearchNode; node.Predecessor is { } previous; node = previous)
        {
            if (previous.OutgoingLinks.Find(l => l.Target == node) is { } link) path.InsertRange(first, link.Points);
            path.Insert(first, previous.Point);
        }
    }

    private bool Search(List<SearchNode> startRim, Vector3 startPos, List<SearchNode> goalRim, Vector3 goalPos)
    {
        (startSearchNode.Point, goalSearchNode.Point) = (startPos, goalPos);
        // CostSoFar keeps its old value, which counts only once WasVisited is set again.
        foreach (var node in searchNodes) (node.WasVisited, node.Predecessor) = (false, null);
        foreach (var node in startRim) startSearchNode.OutgoingLinks.Add(new(node, [], Vector3.Distance(startPos, node.Point)));
        foreach (var node in goalRim) node.OutgoingLinks.Add(new(goalSearchNode, [], Vector3.Distance(node.Point, goalPos)));

        bool isFound = FindPath();
        // The links to both ends go after a failure too; left on, they would bring old distances
        // into later searches.
        startSearchNode.OutgoingLinks.Clear();
        foreach (var node in goalRim) node.OutgoingLinks.RemoveAll(l => l.Target == goalSearchNode);
        return isFound;
    }

    private bool FindPath()
    {
        openNodes.Clear();
        openNodes.Add(startSearchNode);
        (startSearchNode.WasVisited, startSearchNode.CostSoFar) = (true, 0f);
        while (openNodes.Count > 0)
        {
            var current = openNodes[0];
            openNodes.RemoveAt(0);
            // The goal counts only when taken from the front, as a cheaper way to it may turn up
            // while it waits.
            if (current == goalSearchNode) return true;

            foreach (var link in current.OutgoingLinks)
            {
                var target = link.Target;
                if (!target.WasVisited) target.EstimatedCostToGoal = Vector3.Distance(target.Point, goalSearchNode.Point);
                float cost = current.CostSoFar + link.TraversalCost;
                // A node reached before is taken up again only at a lower cost, so going in
                // circles ends here.
                if (target.WasVisited && cost >= target.CostSoFar) continue;

                (target.WasVisited, target.CostSoFar, target.Predecessor) = (true, cost, current);
                target.ProjectedTotalCost = cost + target.EstimatedCostToGoal;
                // Looks for the place from the end and stops behind equals: a total of 5 enters 3,
                // 5, 8 after the 5. A node that became cheaper while waiting is then in the list
                // twice.
                int at = openNodes.Count;
                while (at > 0 && openNodes[at - 1].ProjectedTotalCost > target.ProjectedTotalCost) at--;
                openNodes.Insert(at, target);
            }
        }
        return false;
    }

    private sealed class SearchNode(string name = "")
    {
        public string Name => name;
        public Vector3 Point;
        public List<SearchLink> OutgoingLinks { get; } = [];
        public bool WasVisited;
        public SearchNode Predecessor;
        public float CostSoFar, EstimatedCostToGoal, ProjectedTotalCost;
    }

    /// <param name="Points">On the way, without the ends.</param>
    private sealed record SearchLink(SearchNode Target, Vector3[] Points, float TraversalCost);
}
