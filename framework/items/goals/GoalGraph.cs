namespace QuillfenVR;

/// <summary>How far a goal has come, and how it hangs together with others.</summary>
public class GoalState(GoalData goal)
{
    public GoalData Goal { get; } = goal;
    public bool IsComplete { get; internal set; }
    public List<GoalState> Substates { get; } = [];
    public List<GoalState> Superstates { get; } = [];

    internal bool Reaches(GoalState other) => Substates.Exists(s => s == other || s.Reaches(other));
}

/// <summary>The states of all goals, free of circles. A goal can belong to several others.</summary>
internal sealed class GoalGraph
{
    private readonly Dictionary<string, GoalState> statesByName = [];

    public GoalGraph(GoalData[] goals)
    {
        foreach (var goal in goals) statesByName[goal.Name] = new(goal);
        foreach (var goal in goals)
            for (int i = 0; i < goal.Subgoals.Length; i++) Relate(goal, goal.Subgoals[i], i);
    }

    private void Relate(GoalData goal, GoalData subgoal, int place)
    {
        if (subgoal == null)
        {
            Log.Error($"GoalData '{goal.Name}' has a null subgoal (#{place}). Omitting connection.", goal);
            return;
        }
        var (above, below) = (statesByName[goal.Name], Find(subgoal));
        if (below is null) Log.Error($"GoalData '{goal.Name}' has a subgoal that is not tracked: {subgoal.Name}. Omitting relation.", goal);
        else if (below == above) Log.Error($"GoalData '{goal.Name}' has itself as a subgoal. Omitting relation.", goal);
        else if (below.Reaches(above)) Log.Error($"GoalData '{goal.Name}' has a cyclic dependency with its subgoal (#{place}). Omitting relation.", goal);
        else
        {
            above.Substates.Add(below);
            below.Superstates.Add(above);
        }
    }

    public GoalState Find(GoalData goal) => statesByName.GetValueOrDefault(goal.Name);
    public GoalState Find(string name) => statesByName.GetValueOrDefault(name);

    /// <summary>Completes a goal, all below it, and those above that lacked nothing else. Lists them in this order:
    /// who hears of the last step finds the whole complete.</summary>
    public static List<GoalData> Complete(GoalState state)
    {
        var completed = new List<GoalData>();
        Visit(state);
        return completed;

        void Visit(GoalState at)
        {
            if (at.IsComplete) return;

            at.IsComplete = true;
            completed.Add(at.Goal);
            foreach (var below in at.Substates) Visit(below);
            foreach (var above in at.Superstates)
                if (above.Substates.TrueForAll(static s => s.IsComplete)) Visit(above);
        }
    }

    /// <summary>Counts a goal and all below it. One that is reached in two ways counts twice.</summary>
    public static (int Complete, int Total) Count(GoalState state, bool onlyMemories)
    {
        int total = !onlyMemories || state.Goal.GivesMemory ? 1 : 0;
        int complete = state.IsComplete ? total : 0;
        foreach (var below in state.Substates)
        {
            var more = Count(below, onlyMemories);
            complete += more.Complete;
            total += more.Total;
        }
        return (complete, total);
    }
}
