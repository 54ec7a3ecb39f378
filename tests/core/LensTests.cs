/*
 * Checks how several wishes for one value become a single result. A LensManager holds requests,
 * each with an owner and a value, and passes the values to a fold such as Min or Multiply, caches
 * the result and tells its listeners. The MultiInputVariable managers do the same for input
 * objects that can change their own value, but push only when the result differs. The folds are
 * also tried alone, mainly on empty lists, where the default shows.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class LensTests
{
    private readonly object owner = new(), other = new();

    [Fact]
    public void FoldsWhatIsAskedNow()
    {
        var lens = new LensManager<float>(values => LensUtils.Min(values, 1f));
        var heard = new List<float>();
        lens.OnEvaluate += heard.Add;
        var half = new LensRequest<float>(owner, 0.5f);
        var fifth = new LensRequest<float>(owner, 0.2f);

        Assert.True(lens.AddRequest(half));
        Assert.False(lens.AddRequest(half));
        lens.AddRequests([half, fifth, fifth]);
        lens.RemoveRequest(fifth);
        lens.RemoveRequest(fifth);
        // A request changed in place isn't noticed until Evaluate: the cached result stays 0.5.
        half.value = 0.4f;
        Assert.Equal(0.5f, lens);
        lens.Evaluate();
        lens.AddRequests([]);
        lens.ClearRequests();

        // In turn: half added, the list with fifth in it, fifth removed, Evaluate, the empty list,
        // and the clearing, which leaves the default 1. Adding half again and removing fifth a
        // second time tell nobody. A list is evaluated once as a whole, and even an empty one is
        // evaluated.
        Assert.Equal([0.5f, 0.2f, 0.5f, 0.4f, 0.4f, 1f], heard);
        Assert.Equal(0f, (LensManager<float>)null);
    }

    [Fact]
    public void RequestsGoWithTheirOwner()
    {
        var lens = new LensManager<float>(values => LensUtils.Multiply(values));
        lens.AddRequests([new(owner, 2f), new(null, 3f, "nobody"), new(other, 5f), new(owner, 7f)]);
        // 2 × 5 × 7 = 70: the request without an owner isn't counted.
        Assert.Equal(70f, lens.CachedResult);

        // Both of this owner's requests go, but the cached 70 stays until something evaluates.
        lens.RemoveRequestsWithContext(owner, evaluate: false);
        Assert.Equal(70f, lens.CachedResult);
        lens.RemoveRequestsWithContext(owner); // nothing left to remove, so nothing to evaluate
        Assert.Equal(70f, lens.CachedResult);
        lens.Evaluate();
        Assert.Equal(5f, lens.CachedResult);
    }

    [Fact]
    public void FoldsOfNumbersAndColours()
    {
        // The default 1 stands in only for an empty list; it isn't folded in, or Max of -3 would
        // give 1.
        Assert.Equal((-3f, -3f, 1f, 1f), (LensUtils.Max([-3f]), LensUtils.Min([-3f]), LensUtils.Max([]), LensUtils.Average([])));
        Assert.Equal(7f / 3f, LensUtils.Average([1f, 2f, 4f]));
        Assert.Equal((false, true, true, false), (LensUtils.AnyTrue([]), LensUtils.AnyTrue([false, true]), LensUtils.AllTrue([]), LensUtils.AllTrue([false, true])));
        Assert.Equal(("", "b"), (LensUtils.MostRecentString([]), LensUtils.MostRecentString(["a", "b"])));

        var (white, black, red, blue) = (Color.White, Color.Black, new Color(1, 0, 0), new Color(0, 0, 1));
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), LensUtils.CombineColors([white, black]));
        // White is only the answer for an empty list and isn't mixed into the others.
        Assert.Equal(new Color(0.5f, 0f, 0.5f), LensUtils.CombineColors([red, blue], white));
        Assert.Equal((red, white), (LensUtils.CombineColors([red], white), LensUtils.CombineColors([], white)));
        // Adding clamps nothing, and alpha is summed too: 1 + 1 = 2.
        Assert.Equal(new Color(1, 0, 1, 2), LensUtils.AddColors([red, blue]));
    }

    /// <summary>
    /// The place of an affix follows from its type and not from the order of asking: Picture comes
    /// first though it was added last. A Name takes the place of Cup and loses its ending "Fluid".
    /// Braces in a label must come out as they are and not be read as places in a format string.
    /// </summary>
    [Theory] // affixes as "text:type", then the name of an item called Cup
    [InlineData("", "Cup")]
    [InlineData("Half Eaten:BiteState", "Half Eaten Cup")]
    [InlineData("Pancake:Contents,Picture of:Picture", "Picture of Cup Pancake")]
    [InlineData("Waffle:Contents,MapleSyrupFluid:Name,Shrubbed:Shrubbed", "Shrubbed MapleSyrup Waffle")]
    [InlineData("{1} {:Label,}:Contents", "{1} { Cup }")] // a label that a player wrote
    public void NamesAreBuiltAroundTheBaseName(string affixes, string name)
    {
        var lens = new LensManager<AffixAndType>(LensUtils.CombineAffixAndTypes);
        // The empty case makes no request, so the base name stands alone.
        foreach (string affix in affixes.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] parts = affix.Split(':');
            lens.AddRequest(new(owner, new(parts[0], Enum.Parse<NameAffixes>(parts[1]))));
        }
        Assert.Equal(name, lens.CachedResult.Around("Cup"));
    }

    [Fact]
    public void InputsPushOnlyRealChanges()
    {
        var heard = new List<float>();
        var drag = new MultiInputVariableManagerFloat();
        drag.SetInvoke(heard.Add);
        drag.SetDefault(9f);
        // Setting a default pushes nothing and leaves the current value until Calculate.
        Assert.Equal(0f, drag.CurrentValue);
        drag.Calculate();
        var (water, air, wind) = (new MultiInputVariableInputFloat(), new MultiInputVariableInputFloat(), new MultiInputVariableInputFloat());
        water.SetValue(6f);
        drag.AddInput(water);
        drag.AddInput(air);
        air.SetValue(2f); // 6 still is the greatest
        drag.RemoveInput(water);
        water.SetValue(100f);
        drag.RemoveInput(wind);
        drag.RemoveInput(air);
        // 9 is the default from Calculate. Water's 6 replaces it though it is smaller, as the
        // default counts only without inputs. Air's 2 shows once water is gone, and removing air
        // brings back 9. Water's 100 comes after its removal, and wind was never added, so neither
        // is heard.
        Assert.Equal([9f, 6f, 2f, 9f], heard);
    }

    /// <summary>
    /// The inputs are 3, 1 and 4. Their average, 8 / 3, is cut to 2 and not rounded to 3.
    /// </summary>
    [Theory]
    [InlineData(MultiInputVariableManagerInt.IntCalcTypes.Max, 4)]
    [InlineData(MultiInputVariableManagerInt.IntCalcTypes.Min, 1)]
    [InlineData(MultiInputVariableManagerInt.IntCalcTypes.Average, 2)]
    [InlineData(MultiInputVariableManagerInt.IntCalcTypes.Sum, 8)]
    [InlineData(MultiInputVariableManagerInt.IntCalcTypes.Multiply, 12)]
    public void WholeNumbersCombine(MultiInputVariableManagerInt.IntCalcTypes rule, int result)
    {
        var level = new MultiInputVariableManagerInt();
        level.SetType(rule);
        foreach (int value in new[] { 3, 1, 4 }) level.AddInput(new MultiInputVariableInputInt(value));
        Assert.Equal(result, level.CurrentValue);
    }
}
