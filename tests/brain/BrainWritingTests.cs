/*
 * Checks how brains written as text become BrainData. A fault in the text must be reported with
 * its place or a useful reason, an argument of an effect must lead back to what asks for it, and a
 * running effect must lead up to its node and brain until that brain is cancelled. The texts go
 * through BrainWorld.Write, which stores them as content and loads them as an asset. The last test
 * also makes an object that runs the result. xUnit builds the class anew for each case, so each
 * has its own BrainWorld, which Dispose ends.
 */
using QuillfenVR.Brain;

namespace Tidewick.Tests.Brain;

public sealed class BrainWritingTests : IDisposable
{
    private readonly BrainWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // text, what its fault must say
    [InlineData("Start: {\n  Test.Sey: a }", "Test.brain:2: Test/Start.Test.Sey: Test has no 'Sey'; it has: Break, Say")]
    [InlineData("Start: { Tset.Say: a }", "there is no module 'Tset'")]
    [InlineData("Start: { Test.Say: a then: Nowhere }", "there is no node 'Nowhere'")]
    [InlineData("Start: { Test.Say: {} }", "'word' is missing, a text")]
    [InlineData("Start: { Test.Say: { wrod: a } }", "there is no argument 'wrod'; there are: word")]
    [InlineData("Start: { Test.Work: soon }", "'soon' is not a number")]
    [InlineData("Start: { RandomChance: 50 succes: Start }", "RandomChance has no outcome 'succes'; behind an effect stand at, with, after, on, then, success, failure")]
    [InlineData("Start: { IfIntVariable: [visitors > 3 4] }", "takes 3 arguments")]
    [InlineData("Start: { IfBoolVariable: isopen }", "there is no variable 'isopen'")]
    [InlineData("Start: { WaitForCauseGroup: [GRABBED Mug Apple] }", "GRABBED takes 1 kinds of items")]
    [InlineData("Start: { WaitForCauseGroup: [GRABBED Mog] }", "there is no WorldItemData 'Mog'")]
    [InlineData("Start: { IfPropertyItemConditionOnSelf: PhysicsItem.IsHeavy }", "PhysicsItem has no query 'IsHeavy'")]
    [InlineData("Start: { Test.Say: $word }", "the brain has no need 'word'")]
    [InlineData("needs: { word: bool } Start: { Test.Say: $word }", "'$word' is not a text")]
    [InlineData("Start: {} Start: {}", "there are two nodes of this name")]
    [InlineData("start: {}", "a brain has variables, saved, needs, outcomes, and nodes")]
    [InlineData("Start: { rum: any }", "a node has run, again and group")]
    public void FaultsNameTheirPlace(string text, string fault)
    {
        world.Write(text);
        // The fault is asked for after the load, so Write has to report it and still return; an
        // exception from it would fail the case.
        world.World.ExpectError(fault);
    }

    [Theory] // an effect, and for what in its sets something asks
    [InlineData("Test.Work: 3", "seconds")]
    [InlineData("IfPropertyItemConditionOnSelf: [FluidContainerController.ContainsFluidAmount .5]", "condition fluidPercentage")]
    public void EachArgumentKnowsWhatAsksForIt(string text, string labels)
    {
        var effect = world.Write($"Start: {{ {text} }}").Nodes[0].Effects[0];
        var info = new BrainSystemCachedInfo();
        // Contents for which FindRequirement gives null drop out, so the labels name just those
        // that something asks for.
        var found = effect.ArgumentProviderSets.SelectMany(set => set.Contents.Select(p => info.FindRequirement(effect, set, p))).Where(static r => r is not null);
        Assert.Equal(labels, string.Join(' ', found.Select(static r => r.Label)));
    }

    [Fact]
    public void ARunningPartIsFoundUntilItsBrainEnds()
    {
        world.Make(world.Write("Start: { Test.Work: 3 }"));
        // The work lasts 3 seconds, so after 0.1 its effect is still under way and has a status to
        // be found.
        world.Run(0.1f);
        var brain = BrainManager.Instance.RegisteredInstanceStatusControllers[0].MainBrainStatus;
        var node = brain.NodeStatusControllers[0];
        var effect = node.EffectStatusControllersList[0];
        Assert.Equal((node, brain), (BrainHelper.GetParentNodeStatusOfEffectInstance(effect), BrainHelper.GetParentBrainStatusOfNodeStatus(node)));
        brain.ParentInstance.CancelExecution();
        // The node's status was fetched before the cancel and is still held here, yet its way up
        // to the brain must be gone.
        Assert.Null(BrainHelper.GetParentBrainStatusOfNodeStatus(node));
    }
}
