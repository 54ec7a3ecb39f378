/*
 * Checks the small value types and helpers that need little or no world: random sequences and
 * weighted choices, a boolean that is set once, ranges, bit masks, comparisons and text. Tests
 * that draw at random seed SharedRandom first wherever the result could vary, so a failure can be
 * repeated. Several assertions compare tuples, which puts related cases side by side.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public class ValueTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(5)]
    public void SequencesServeEachOncePerRound(int count)
    {
        SharedRandom.Seed(count);
        // The values start at 10, so they cannot be mistaken for their positions or for the
        // default 0.
        var sequence = new ElementSequence<int>([.. Enumerable.Range(10, count)]);
        int last = 0;
        for (int round = 0; round < 50; round++)
        {
            int[] served = [.. Enumerable.Range(0, count).Select(_ => sequence.GetNext())];
            Assert.Equal(Enumerable.Range(10, count), served.Order());
            // A new round may not open with the value that closed the one before; with a single
            // element that cannot be avoided.
            if (count > 1) Assert.NotEqual(last, served[0]);
            last = served[^1];
            Assert.Equal(last, sequence.Current());
        }
        // Next looks ahead without serving. At the end of a round the coming order is not settled,
        // and it gives the default.
        Assert.Equal(0, sequence.Next());
        string order = sequence.ToString();
        // Without scrambling the order stays and the sequence goes back to before its first
        // element, so Current is the default again. The text lists positions, and 10 plus the
        // first of them is the value to come.
        sequence.ResetSequence(scramble: false);
        Assert.Equal((order, 0, 10 + int.Parse(order.Split(',')[0])), (sequence.ToString(), sequence.Current(), sequence.Next()));
        Assert.Null(new ElementSequence<string>([]).GetNext());
    }

    [Fact]
    public void WeightsDecideHowOftenAChoiceComes()
    {
        SharedRandom.Seed(1);
        var selector = new WeightedSelector<string>();
        selector.AddChoice("rare", 1f);
        selector.AddChoice("never", 0f);
        selector.AddChoice("common", 3f);
        selector.AddChoice("never", 0f);
        var drawn = Enumerable.Range(0, 4000).Select(_ => selector.Select()).CountBy(c => c).ToDictionary();
        // A weight of 1 out of 4 should win about 1000 of 4000 draws; the margin allows for
        // chance.
        Assert.InRange(drawn["rare"], 900, 1100);
        // The choice of weight 0 was added between the others and again at the end, and must not
        // come up in either place.
        Assert.Equal(2, drawn.Count);

        selector.ClearChoices();
        Assert.Equal("Cannot make selection from 0 choices.", Assert.Throws<InvalidOperationException>(selector.Select).Message);
    }

    [Fact]
    public void WeightsThatRoundLeaveNoGap()
    {
        SharedRandom.Seed(1);
        var selector = new WeightedSelector<int>();
        selector.AddChoice(0, 1 << 24);
        for (int i = 1; i <= 10_000; i++) selector.AddChoice(i, 1.5f); // each adds 2 to the total: up there, floats are even
        selector.AddChoice(-1, 0f);
        // The rounded total grows by 20000 while the weights add up to 15000, so some draws fall
        // beyond the last weight. They must still land on a choice. With its own share of 1.5 in
        // nearly 17 million, 10000 would hardly appear in so few draws.
        Assert.Contains(10_000, Enumerable.Range(0, 100_000).Select(_ => selector.Select()));
    }

    [Fact]
    public void ATruthIsSetOnce()
    {
        SetOnceBool once = default, same = default;
        Assert.True(once == same);
        // Setting false counts as setting: the value now differs from one that was never set,
        // though both read as false.
        same.Value = false;
        Assert.True(once != same);
        once.Value = true;
        // The first value stays, so this assignment has no effect.
        once.Value = false;
        Assert.True(once);
    }

    [Fact]
    public void RangesCoverTheirEnds()
    {
        var range = new FloatRange(0f, 10f);
        Assert.Equal((10f, 15f, 0f, true), (range.Lerp(1.5f), range.LerpUnclamped(1.5f), range.InverseLerp(-5f), range.Contains(10f)));
        // A range without width gives 0 instead of dividing by zero.
        Assert.Equal((0f, 2f), (new FloatRange(2f, 2f).InverseLerp(7f), new FloatRange(2f, 2f).Lerp(0.3f)));
        range.GrowToContain(-1f);
        Assert.Equal((-1f, 10f), (range.min, range.max));

        var whole = new IntRange(0, 10);
        // Results are whole numbers cut downwards: 5.5 gives 5, and the inverse stays 0 until the
        // upper end is reached.
        Assert.Equal((5, 0, 1), (whole.Lerp(0.55f), whole.InverseLerp(9.9f), whole.InverseLerp(10f)));
        // Unlike Contains on the float range, the random draw leaves out the upper end.
        Assert.DoesNotContain(10, Enumerable.Range(0, 1000).Select(_ => whole.Random()));
    }

    [Fact]
    public void MasksAndComparisons()
    {
        // Bits 3 and 5 give 8 + 32 = 40, and leaving out bit 0 alone gives -2. A shift of an int
        // uses the count modulo 32, so 33 acts as 1 and gives 2.
        Assert.Equal((40, -2, 2), (BitmaskBuilder.BuildIncluding(3, 5), BitmaskBuilder.BuildExcluding(0), BitmaskBuilder.BuildIncluding(33)));
        Assert.Equal((2, true), (BitmaskBuilder.BuildIncluding(DayOfWeek.Monday), BitmaskBuilder.Contains(8, DayOfWeek.Wednesday)));
        // A comparison type outside the enum yields false and does not throw.
        Assert.Equal((true, false), (CompareUtils.Compare(2, 2, CompareType.GreaterThanOrEqualTo), CompareUtils.Compare(2f, 2f, (CompareType)9)));
    }

    [Theory] // text, in words, parts
    [InlineData("HotDog", "Hot Dog", "Hot|Dog")]
    [InlineData("aTVSet,old", "a TVSet,old", "a|TVSet|old")]
    [InlineData("", "", "")]
    public void TextSplitsAtCapitals(string text, string words, string parts)
    {
        Assert.Equal(words, StringUtils.SplitIntoWordsByCase(text));
        Assert.Equal(parts, string.Join('|', StringUtils.SplitByCase(text)));
    }

    [Fact]
    public void TextChores()
    {
        Assert.Equal(("", "Cup"), (StringUtils.UppercaseFirst(null), StringUtils.UppercaseFirst("cup")));
        // A slash of either kind at the end is accepted; where one is missing a backslash is
        // added, even to empty text.
        Assert.Equal((@"\", "/", @"a\"), (StringUtils.EnsureTrailingSlash(""), StringUtils.EnsureTrailingSlash("/"), StringUtils.EnsureTrailingSlash("a")));
        var top = new SceneObject("Top");
        var low = new SceneObject("Low", new SceneObject("Middle", top.Transform).Transform);
        // The path includes the root it is measured from, so an object measured from itself is
        // just its own name.
        Assert.Equal(("Top/Middle/Low", "Low"), (StringUtils.GetPathOfSceneObjectFromRoot(low, top), StringUtils.GetPathOfSceneObjectFromRoot(low, low)));
    }
}
