/*
 * Checks when a waiting brain goes on: after events, changes of variables, a change in a thing's
 * state or the end of a clip. Each test writes a brain whose words, said by Test.Say, tell which
 * way it took. It lets the brain reach its wait, then reports events through Happen, sets global
 * variables or heats a Stove, and compares the words. The short runs in between matter, because
 * most waits count only what happens after they have begun.
 */
using QuillfenVR;
using QuillfenVR.Brain;

namespace Tidewick.Tests.Brain;

/// <summary>
/// A small state for the conditions to ask about. Its static methods are what a brain names, as in
/// "Stove.IsHot" or "[Stove.IsHotterThan 80]".
/// </summary>
public class Stove : PropertyItem
{
    private float heat;

    public static bool IsHot(WorldItem item) => IsHotterThan(item, 50f);
    /// <summary>
    /// False for a thing without a stove, and also at exactly the given heat: at 50 degrees it
    /// isn't hot yet.
    /// </summary>
    public static bool IsHotterThan(WorldItem item, float heat) => item.GetPropertyItem<Stove>() is { } stove && stove.heat > heat;

    public void Heat(float to)
    {
        heat = to;
        // Comes after the new value is set, so whoever asks again because of it finds the new
        // heat.
        StateChanged();
    }
}

/// <summary>What brains wait for: events of the world, variables, and the state of things.</summary>
public sealed class BrainWaitTests : IDisposable
{
    private readonly BrainWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The order of the things counts: an apple fed to a mug is not a mug fed to an apple. A list
    /// in a list needs all its causes, "any" just one. With "undo", Mug Mug Apple Mug isn't enough
    /// for 3 although there are three mugs. With "once", the same cause doesn't count twice.
    /// Degrees are met at 60, but not at 59.9.
    /// </summary>
    [Theory] // what a brain waits for, events one after the other, how often it came
    [InlineData("[GRABBED Mug]", "GRABBED:Apple GRABBED:Mug GRABBED:Mug", 1)]
    [InlineData("[RESPAWN]", "GRABBED:Mug RESPAWN", 1)]
    [InlineData("[FED_TO Apple Mug]", "FED_TO:Mug:Apple GRABBED:Apple", 0)]
    [InlineData("[FED_TO Apple Mug]", "FED_TO:Apple:Mug", 1)]
    [InlineData("[[GRABBED Mug] [GRABBED Apple]]", "GRABBED:Apple GRABBED:Apple", 0)]
    [InlineData("[[GRABBED Mug] [GRABBED Apple]]", "GRABBED:Apple GRABBED:Mug", 1)]
    [InlineData("{ any: [[GRABBED Mug] [GRABBED Apple]] }", "GRABBED:Apple", 1)]
    [InlineData("{ times: 3 of: [GRABBED Mug] undo: [GRABBED Apple] }", "GRABBED:Mug GRABBED:Mug GRABBED:Apple GRABBED:Mug", 0)]
    [InlineData("{ times: 3 of: [GRABBED Mug] undo: [GRABBED Apple] }", "GRABBED:Mug GRABBED:Apple GRABBED:Mug GRABBED:Mug GRABBED:Mug", 1)]
    [InlineData("{ times: 2 of: [[GRABBED Mug] [GRABBED Apple]] once: yes }", "GRABBED:Mug GRABBED:Mug", 0)]
    [InlineData("[HEATED_TO_DEGREES Mug 60]", "HEATED_TO_DEGREES:Mug@59.9", 0)]
    [InlineData("[HEATED_TO_DEGREES Mug 60]", "HEATED_TO_DEGREES:Mug@59.9 HEATED_TO_DEGREES:Mug@60", 1)]
    public void Causes(string causes, string events, int times)
    {
        var brain = world.Write($"Start: {{ WaitForCauseGroup: {causes} Test.Say: came }}");
        world.Make(brain);
        // Both things share the same data. The count of 2 * times below shows that each is served,
        // and neither uses up the other's events.
        world.Make(brain); // each waits for itself
        world.Run(0.1f);
        foreach (string happened in events.Split(' ')) Happen(happened);
        world.Run(0.1f);
        Assert.Equal(2 * times, BrainWorld.Said.Count);
    }

    private static void Happen(string happened)
    {
        var (text, amount) = happened.Split('@') is [var before, var number] ? (before, float.Parse(number)) : (happened, (float?)null);
        string[] parts = text.Split(':');
        BrainManager.Instance.EventOccurred(new(parts[0], parts.ElementAtOrDefault(1), parts.ElementAtOrDefault(2)), amount);
    }

    [Theory] // asked after half a second, in which the mug was grabbed and the door opened for three visitors
    [InlineData("WaitForCauseGroup: [GRABBED Mug] then: Yes", false)] // too late
    [InlineData("WaitForCauseGroup: { causeGroup: [GRABBED Mug] trackingType: StartTrackingWhenBrainStarts } then: Yes", true)]
    [InlineData("WaitForBoolVariable: [isOpen = yes] then: Yes", true)]
    [InlineData("WaitForIntVariable: [mugs > 1] then: Yes", false)]
    [InlineData("WaitForIntVariable: [mugs >= 1] then: Yes", true)]
    [InlineData("IfMultiVariableCondition: [isOpen [visitors = 3]] true: Yes", true)]
    [InlineData("IfMultiVariableCondition: { any: [[isOpen = no] [visitors < 3]] } true: Yes", false)]
    [InlineData("IfIntVariable: [visitors != 3] false: Yes", true)]
    public void WhatHasHappenedBefore(string question, bool isYes)
    {
        // The variable counts grabbed mugs from the start and stands at 1 when Ask runs. So "> 1"
        // fails and ">= 1" holds, while a plain wait for the event, begun only then, has missed
        // it.
        world.Make(world.Write($$"""
            variables: { mugs: { int: { times: 9 of: [GRABBED Mug] } } }
            Start: { GOTO: {} after: .5 then: Ask }
            Ask: { {{question}} }
            Yes: { Test.Say: yes }
            """));
        world.Run(0.1f);
        Happen("GRABBED:Mug");
        BrainManager.Instance.GlobalVariableListStatus.SetVariable("isOpen", true);
        BrainManager.Instance.GlobalVariableListStatus.SetVariable("visitors", 3);
        world.Run(1f);
        Assert.Equal(isYes ? "yes" : "", BrainWorld.Taken());
    }

    [Fact]
    public void AStoppedWaitIsForgotten()
    {
        // There are two ways to Yes, the event and the work due at .3. The cancel at .2 has to
        // close both.
        world.Make(world.Write("""
            Start: { GOTO: {} then: Wait  CancelNode: Wait after: .2 }
            Wait: { WaitForCauseGroup: [GRABBED Mug] then: Yes  Test.Work: .3 at: 0 then: Yes }
            Yes: { Test.Say: yes }
            """));
        world.Run(0.25f);
        Happen("GRABBED:Mug");
        world.Run(1f);
        Assert.Equal("", BrainWorld.Taken());
    }

    [Fact]
    public void AChangeEndsOnlyTheWaitThatCameFirst()
    {
        // One change meets both conditions at once. The first wait ends the node, so the second
        // must not follow its "then" any more.
        world.Make(world.Write("""
            Start: { run: any  WaitForBoolVariable: [isOpen = yes] then: First  WaitForBoolVariable: [isOpen = yes] then: Second  Test.Say: done }
            First: { Test.Say: first }
            Second: { Test.Say: second }
            """));
        world.Run(0.1f);
        BrainManager.Instance.GlobalVariableListStatus.SetVariable("isOpen", true);
        world.Run(0.1f);
        Assert.Equal("first done", BrainWorld.Taken());
    }

    [Fact]
    public void WaitsForAnotherBrainEndWithTheirNode()
    {
        world.Write("variables: { mugs: int } Start: { SetIntVariable: [mugs 1] after: .5 }", "Other");
        // Wait begins at once and again at .2, before the variable is set at .5. Yes would run
        // twice if both waits were alive, since "add" lets it, so a single "yes" shows that the
        // restart dropped the first.
        world.Make(world.Write("""
            Start: { GOTO: {} then: Wait  GOTO: {} after: .2 then: Wait }
            Wait: { again: restart  WaitForIntVariable: [Other.mugs = 1] then: Yes }
            Yes: { again: add  Test.Say: yes }
            """));
        // Made only after the brain that waits for its variable, so the wait has to find it later.
        world.Make(Assets.Load<BrainData>("Other"));
        world.Run(1f);
        Assert.Equal("yes", BrainWorld.Taken());
    }

    [Fact]
    public void NobodyWaitsForTheClipOfWhoSleeps()
    {
        world.World.WriteContent("lift.clip", "ease: linear arm: { at: { 0: [0 0 0], 1: [0 1 0] } }");
        world.Write("Start: { Animation.PlayAnimation: lift Test.Say: done }");
        world.World.WriteContent(
            "Thing.template",
            "ClipPlayer: {} BrainControlledModule_Test: {} BrainControlledModule_Animation: { targetAnimation: . } BrainControlledObjectInstance: { data: Test }");
        var thing = Assets.Load<SceneObject>("Thing").Copy();
        world.Run(0.5f);
        // The clip lasts 1 second, so after half of it the brain still waits.
        Assert.Equal("", BrainWorld.Taken());
        thing.SetActive(false);
        world.Run(0.1f);
        // Switched off, the thing can't play the clip to its end, and the brain must go on without
        // it.
        Assert.EndsWith("done", BrainWorld.Taken());
    }

    [Theory] // condition, whether a cold stove meets it, and one of 70 degrees
    [InlineData("Stove", true, true)]
    [InlineData("!Stove", false, false)]
    [InlineData("Stove.IsHot", false, true)]
    [InlineData("!Stove.IsHot", true, false)]
    [InlineData("[Stove.IsHotterThan 80]", false, false)]
    public void Conditions(string condition, bool whenCold, bool whenHot)
    {
        // Asks once and, if the answer is no, waits for the same condition. A cold stove that
        // meets it gives "now", and heating then adds nothing.
        var thing = world.Make(world.Write($$"""
            Start: { IfPropertyItemConditionOnSelf: {{condition}} true: Now false: Wait }
            Wait: { WaitForPropertyItemConditionOnSelf: {{condition}} then: Later }
            Now: { Test.Say: now }
            Later: { Test.Say: later }
            """), static thing =>
        {
            thing.Add<WorldItem>().ManualSetData(Assets.Load<WorldItemData>("Mug"));
            thing.Add<Stove>();
        });
        world.Run(0.1f);
        // 70 lies between the 50 of IsHot and the 80 asked for in the last case, so the first is
        // met and the other isn't.
        thing.Get<Stove>().Heat(70f);
        world.Run(0.1f);
        // The expected word is "now" if the cold stove meets the condition, "later" if only the
        // hot one does, and nothing if neither does, as with "!Stove".
        Assert.Equal(whenCold ? "now" : whenHot ? "later" : "", BrainWorld.Taken());
    }
}
