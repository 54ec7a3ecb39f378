/*
 * Builds small trees of goals from asset text and checks how completion spreads, is saved and is
 * counted. Make writes the assets, copies a GoalManager from a template and notes the name of each
 * completed goal, in order, in the completed list. Completing a goal also completes its open
 * subgoals, and a goal whose subgoals are all complete becomes complete by itself. The last test
 * reads the game's own goal assets instead.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Items;

public sealed class GoalTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> completed = [];

    public void Dispose() => world.Dispose();

    private GoalManager Make(string goals)
    {
        // The files have to be written before the template is loaded, as it refers to them by
        // name.
        world.WriteContent("Goals/all.assets", goals);
        world.WriteContent("Kind.asset", "WorldItemData: {}");
        world.WriteContent("Manager.template", "WorldItem: Kind GoalManager: {}");
        world.Make<WorldItemTrackingManager>();
        var manager = Assets.Load<GoalManager>("Manager").Copy();
        // Listens only after the copy is made, so nothing completed before this line is in the
        // list.
        manager.OnGoalCompleted += goal => completed.Add(goal.Name);
        return manager;
    }

    [Theory] // completed one after the other, what becomes complete
    [InlineData("Swim", "Swim")]
    [InlineData("Swim Dive", "Swim Dive Beach")]
    [InlineData("Beach", "Beach Swim Dive")]
    [InlineData("Beach Swim", "Beach Swim Dive")]
    [InlineData("Beach Climb", "Beach Swim Dive Climb Trip")]
    public void CompletionSpreads(string done, string expected)
    {
        var goals = Make("""
            Trip: { GoalData: { subgoals: [Beach Climb] } }
            Beach: { GoalData: { subgoals: [Swim Dive] } }
            Swim: { GoalData: {} }  Dive: { GoalData: {} }  Climb: { GoalData: {} }
            """);
        foreach (string name in done.Split(' ')) goals.CompleteGoal(goals.GetGoalDataByName(name));
        // The order tells the direction: Beach comes before its subgoals when it is completed
        // itself, and after them when they complete it. A goal that is already complete, like Swim
        // after Beach, is not reported again.
        Assert.Equal(expected, string.Join(' ', completed));
    }

    [Fact]
    public void CirclesAreReportedAndLeftOut()
    {
        var goals = Make("A: { GoalData: { subgoals: [B A] } } B: { GoalData: { subgoals: [A C] } } C: { GoalData: {} }");
        // A loses itself as a subgoal and B loses A, which leaves A over B over C. That is why
        // completing C climbs to B and then to A.
        world.ExpectError("'A' has itself as a subgoal");
        world.ExpectError("'B' has a cyclic dependency with its subgoal (#0)");
        goals.CompleteGoal(goals.GetGoalDataByName("C"));
        Assert.Equal(["C", "B", "A"], completed);
    }

    [Fact]
    public void ASavedGameIsReadBackAndOthersAreOnlyLookedAt()
    {
        var goals = Make("""
            All: { GoalData: { subgoals: [A B C] } }
            A: { GoalData: { givesMemory: yes } }  B: { GoalData: { givesMemory: yes } }  C: { GoalData: {} }
            """);
        var all = goals.GetGoalDataByName("All");
        goals.CompleteGoal(goals.GetGoalDataByName("A"));
        var saved = new PropertyItemState(goals, typeof(GoalManager));
        // All is not in the saved states, only the goals without subgoals are.
        Assert.Equal("[A: True B: False C: False]", $"[{string.Join(' ', (SerializableGoalState[])saved.GetPropertyStateValueByKey("GoalStates"))}]");

        goals.CompleteGoal(all);
        completed.Clear();
        // Everything is complete in the manager by now, yet the saved states count for themselves.
        // Only A and B give memories, and A is done: 1 of 2 is 50, where all three would give 33.
        Assert.Equal(50, goals.GetGoalCompletetionPercentFromSerializedGoalStates(all, (SerializableGoalState[])saved.GetPropertyStateValueByKey("GoalStates")));
        Assert.Equal(100, goals.GetPercentageOfSubgoalsComplete(all, recursive: true, onlyMemories: true));
        // Asking for percentages must not complete anything.
        Assert.Empty(completed);

        saved.LoadStateOntoItem(goals.WorldItem);
        // Loading takes back what was completed after the save, and reports A alone.
        Assert.Equal(["A"], completed);
        // The 4 includes All itself besides A, B and C.
        Assert.Equal("1/4", goals.GetFractionOfSubgoalsCompleted(all, onlyMemories: false));
        Assert.True(goals.IsGoalInProgress(all));
    }

    /// <summary>Places and their bars of progress count by lists of their own.</summary>
    [Fact]
    public void EachBarOfProgressKnowsTheMemoriesOfItsPlace()
    {
        var bars = Assets.LoadAll<GoalListData>("Progression").SelectMany(static l => l.Goals).SelectMany(MemoriesOf).Order();
        // Sorted lists are compared and not sets, so a memory that two bars count, or none, fails
        // the test.
        Assert.Equal(MemoriesOf(Assets.Load<GoalData>("Goals/Memories")).Order(), bars);

        // Goes down through all subgoals and adds the goal itself last. It has no guard against
        // circles, so the assets must be free of them.
        static IEnumerable<string> MemoriesOf(GoalData goal) => goal.Subgoals.SelectMany(MemoriesOf).Concat(goal.GivesMemory ? [goal.Name] : []);
    }
}
