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
        world.World.ExpectError(fault);
    }
}
