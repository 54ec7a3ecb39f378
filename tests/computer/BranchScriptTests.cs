/*
 * Checks how BranchScript.Parse turns quoted texts, brackets and bars into a tree of
 * BranchingTextNode, and how BranchingTextController walks that tree. Endings flattens a tree into
 * the complete texts it can lead to, so a whole script is compared with one list, while Choices
 * gives the labels offered at a single node. Parse returns a root whose targets are the first
 * choices, and a walk has to be started before it can be stepped.
 */
namespace Tidewick.Tests.Computer;

/// <summary>Replies that are put together by choices.</summary>
public class BranchScriptTests
{
    /// <summary>All texts that choices can lead to.</summary>
    private static IEnumerable<string> Endings(BranchingTextNode node) =>
        node.NumTargets == 0 ? [node.Text] : Enumerable.Range(0, node.NumTargets).SelectMany(i => Endings(node.GetTarget(i))).Select(rest => node.Text + rest);

    private static string[] Choices(BranchingTextNode node) => [.. Enumerable.Range(0, node.NumTargets).Select(i => node.GetTarget(i).Keyword)];

    /// <summary>
    /// Endings come depth first, in script order: in the last case three ways through the first
    /// group times two through the second make six, from a1 to c2.
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("\"Yes\" | \"No\"", "Yes,No")]
    [InlineData("\"a\", ignored \"b\"", "ab")]
    [InlineData("[\"a\" \"b\" | \"c\" \"d\"] \"!\"", "ab!,c!,d!")] // a bar parts all that follows
    [InlineData("[\"a\" \"b\" | [\"c\" \"d\"]] \"!\"", "ab!,cd!")]
    [InlineData("\"Hi\" [| \" friend\"] \"!\"", "Hi friend!,Hi!")]
    [InlineData("\"a\" [] \"b\" ] \"c\"", "ab")]
    [InlineData("[\"a\" | [\"b\" | \"c\"]] [\"1\" | \"2\"]", "a1,a2,b1,b2,c1,c2")]
    public void AScriptIsAllWaysThroughIt(string script, string endings) =>
        Assert.Equal(endings.Split(','), Endings(BranchScript.Parse(script)));

    /// <summary>
    /// Parts in angle brackets are joined into the keyword, so one and two give onetwo; without
    /// brackets the trimmed text serves.
    /// </summary>
    [Theory]
    [InlineData("\"Dear <Sir>, \"", "Dear Sir, ", "Sir")]
    [InlineData("\"  hello  \"", "  hello  ", "hello")]
    [InlineData("\"<a<b>\"", "a<b", "a<b")]
    [InlineData("\"<one> and <two> > 0\"", "one and two > 0", "onetwo")]
    [InlineData(@"""a\""b\\c\n\<""", "a\"b\\c\n<", "a\"b\\c\n<")]
    public void ATextHasALabel(string script, string text, string keyword)
    {
        var node = BranchScript.Parse(script).GetTarget(0);
        Assert.Equal((text, keyword), (node.Text, node.Keyword));
    }

    [Theory]
    [InlineData("\"Yes", "text")]
    [InlineData("[\"Yes\"", "group")]
    [InlineData("\"Yes\\", "text")]
    public void WhatStaysOpenIsReportedAndClosed(string script, string what)
    {
        using var world = new TestWorld();
        Assert.StartsWith("Yes", BranchScript.Parse(script).GetTarget(0).Text);
        world.ExpectError($"A {what} is still open");
    }

    [Fact]
    public void AWalkTakesOneChoiceAtATime()
    {
        var root = BranchScript.Parse("\"Dear <Sir>, \" [\"<thank> you\" | \"<no> thanks\"] \".\"");
        Assert.Equal(["Sir"], Choices(root));
        var walk = new BranchingTextController(root);
        Assert.Equal((null, 0), (walk.Step(0), walk.NumCurrentChoices)); // not begun

        Assert.True(walk.Start());
        Assert.Equal("Dear Sir, ", walk.Step(0));
        Assert.Equal(["thank", "no"], walk.GetCurrentChoices());
        // Two choices are open, so index 2 is refused with null and the walk stays put: Peek(1)
        // still finds its text.
        Assert.Equal((null, "no thanks"), (walk.Step(2), walk.Peek(1)));
        Assert.Equal("no thanks", walk.Step(1));
        Assert.Equal(["."], walk.GetCurrentChoices());
        Assert.Equal((".", false), (walk.Step(0), walk.IsInProgress));

        walk.AutoCompleteSingleChoices = true;
        Assert.True(walk.Start());
        // The lone full stop is appended to the second step without a step of its own, which also
        // ends the walk.
        Assert.Equal(("Dear Sir, ", "no thanks.", false), (walk.Step(0), walk.Step(1), walk.IsInProgress));
        Assert.False(new BranchingTextController("no text").Start());
    }
}
