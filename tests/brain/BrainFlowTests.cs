/*
 * Runs small brains written as text and checks in which order their verbs take effect. A test
 * writes a brain with Write, gives it to a thing with Make, lets time pass and compares the words
 * that Test.Say left in BrainWorld. Times are chosen so that each rule gives a different text: a
 * verb run too often, too early or after a cancel shows as a word too many or in the wrong place.
 * Taken empties what it returns, so each call covers only the time since the last one.
 */
using QuillfenVR.Brain;

namespace Tidewick.Tests.Brain;

public sealed class BrainFlowTests : IDisposable
{
    private readonly BrainWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// A verb waits for the one before it, "after" adds a delay, "with" counts from the start of
    /// the one before and "at" from the start of the node. In the third case "at" is said at .1,
    /// "after" at .3 when the work is done, and "with" at .3 + .2 = .5. Where Busy is called again
    /// at .2 while it still works, the second call is dropped by default; "restart" begins anew and
    /// ends once, at .5; "add" runs both, which end at .3 and .5.
    /// </summary>
    [Theory] // nodes, what is said within a second
    [InlineData("Start: { Test.Say: a Test.Say: b }", "a b")]
    [InlineData("Start: { Test.Say: a Test.Say: late after: 5 }", "a")]
    [InlineData("Start: { Test.Work: .3 Test.Say: after Test.Say: with with: .2 Test.Say: at at: .1 }", "at after with")]
    [InlineData("Start: { Test.Say: a after: .3 then: Next Test.Say: b with: 0 } Next: { Test.Say: next }", "a next b")]
    [InlineData("Start: { run: all Test.Work: .2 Test.Work: .4 Test.Say: done }", "done")]
    [InlineData("Start: { run: any Test.Work: .2 then: First Test.Work: .4 then: Second Test.Say: done } First: { Test.Say: first } Second: { Test.Say: second }", "first done")]
    [InlineData("Start: { Test.Turn: yes then: Always left: L right: R } L: { Test.Say: l } R: { Test.Say: r } Always: { Test.Say: always }", "always l")]
    [InlineData("Start: { Test.Work: .3 then: Start Test.Say: a }", "a")] // it can't start again while "a" is still to come
    [InlineData("Start: { GOTO: {} then: Busy GOTO: {} after: .2 then: Busy } Busy: { Test.Work: .3 Test.Say: a }", "a")]
    [InlineData("Start: { GOTO: {} then: Busy GOTO: {} after: .2 then: Busy } Busy: { again: restart Test.Say: begin Test.Work: .3 Test.Say: end }", "begin begin end")]
    [InlineData("Start: { GOTO: {} then: Busy GOTO: {} after: .2 then: Busy } Busy: { again: add Test.Say: begin Test.Work: .3 Test.Say: end }", "begin begin end end")]
    [InlineData("Start: { GOTO: {} then: Busy CancelNode: Busy after: .2 } Busy: { Test.Work: .3 Test.Say: never }", "")]
    [InlineData("Start: { GOTO: {} then: Busy CancelAllNodesInGroup: [Work no] after: .2 } Busy: { group: Work Test.Work: .3 Test.Say: never }", "")]
    [InlineData("Start: { GOTO: {} then: Work CancelAllNodesInGroup: [Work no] after: .2 } Work: { group: Work Test.Work: .3 Test.Say: never }", "")]
    [InlineData("Start: { run: all Test.Say: a Test.Say: b after: .2 Test.Say: done after: .2 }", "a b done")]
    public void NodesRun(string text, string said)
    {
        world.Make(world.Write(text));
        world.Run(1f);
        Assert.Equal(said, BrainWorld.Taken());
    }

    [Fact]
    public void ShuffledNodesNeverRepeatThemselves()
    {
        // Each word leads back to Start, so the node is shuffled again and again within the
        // second.
        world.Make(world.Write("Start: { run: shuffled Test.Say: a then: Start Test.Say: b then: Start Test.Say: c then: Start }"));
        world.Run(1f);
        var said = BrainWorld.Said;
        Assert.Equal(3, said.Distinct().Count());
        // Compares each word with the one after it, also where one round meets the next.
        Assert.All(said.Zip(said.Skip(1)), static pair => Assert.NotEqual(pair.First, pair.Second));
    }

    [Fact]
    public void ABrainStartsOnceAndAnewWhenItIsReplaced()
    {
        var thing = world.Make(world.Write("Start: { Test.Say: a Test.Work: .5 Test.Say: b }"));
        world.Run(0.2f);
        thing.Enabled = false;
        thing.Enabled = true;
        world.Run(0.1f);
        // 0.3 seconds have passed, so "b" isn't due yet. A second "a" would mean that switching
        // the thing off and on had started the brain again.
        Assert.Equal("a", BrainWorld.Taken());

        thing.ManualSetBrain(world.Write("Start: { Test.Say: c }"));
        world.Run(1f);
        // "b" would have been due at .5, but its brain was replaced before that.
        Assert.Equal("c", BrainWorld.Taken());

        BrainManager.Instance.CancelAllExecution();
        world.Run(0.1f);
        // The earlier "c" was already taken, so this is a new one: after everything is cancelled,
        // the brain begins again.
        Assert.Equal("c", BrainWorld.Taken());
    }

    [Fact]
    public void AStoppedBrainStartsNothingMore()
    {
        var thing = world.Make(world.Write("Start: { Test.Say: a GOTO: {} then: Work GOTO: {} then: Help } Work: { Test.Work: 9 } Help: { Test.Stay: {} then: Start }"));
        world.Run(0.2f);
        // Both nodes are still busy when the brain is replaced. If stopping Help counted as
        // finishing it, its "then" would lead to Start and a second "a" would be heard.
        thing.ManualSetBrain(world.Write("Start: { Test.Say: b }"));
        world.Run(0.2f);
        Assert.Equal("a b", BrainWorld.Taken());
    }

    [Fact]
    public void ATemplateGetsWhatItNeedsAndAnswers()
    {
        world.Write("""
            needs: { word: text who: UniqueObjectData }
            outcomes: [won lost]
            Start: { Test.Say: $word on: $who
              IncrementIntVariable: [games 1]
              CompleteThisBrainWithOutcome: won }
            """, "Game");
        // The template raises "games", which only the brain around it declares, and ends with
        // "won". That leads to Check, which cheers only if the count arrived here as 1.
        var thing = world.Make(world.Write("""
            variables: { games: int }
            Start: { RunTemplate: { template: Game word: hello who: Friend } won: Check lost: Start }
            Check: { IfIntVariable: [games = 1] true: Cheer }
            Cheer: { Test.Say: hooray }
            """));
        world.MakeFriend();
        world.Run(1f);

        Assert.Equal("Friend hello hooray", BrainWorld.Taken());
        // Only the brain's own status is left, so that of the finished template has been removed.
        Assert.Single(thing.CurrentRuntimeStatusController.AllContainedBrainStatuses);
    }

    [Fact]
    public void WhoTurnsOnTheWayArrivesAllTheSame()
    {
        // The turn begins at .3, in the middle of the .6 seconds of the move, and breaks it off:
        // "interrupted" comes before "turned". The move still has to end exactly at its goal.
        var thing = world.Make(world.Write("""
            Start: {
              Movement.TweenToPosition: { position: [1 0 0] isRelative: no duration: .6 } then: Interrupted
              Movement.TweenToRotation: { rotation: [0 90 0] isRelative: yes duration: .2 } at: .3 then: Turned
            }
            Interrupted: { Test.Say: interrupted }
            Turned: { Test.Say: turned }
            """), static thing => thing.Add<BrainControlledModule_Movement>());
        world.Run(1f);
        Assert.Equal("interrupted turned", BrainWorld.Taken());
        Assert.Equal(1f, thing.Transform.Position.x);
        Assert.Equal(90f, thing.Transform.Rotation.EulerAngles.y, 0.01f);
    }

    [Fact]
    public void ABrokenVerbStopsNothingElse()
    {
        world.Make(world.Write("Start: { run: random Test.Break: {} }"));
        world.Make(world.Write("Start: { Test.Say: a }"));
        world.Run(0.1f);
        // The first brain's error has to turn up, and yet the second brain must have spoken.
        world.World.ExpectError("broken verb");
        Assert.Equal("a", BrainWorld.Taken());
    }
}
