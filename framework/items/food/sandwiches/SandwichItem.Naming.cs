/*
 * Rewrites the sandwich's name and description from its current slices. ApplyContentsAffix goes
 * once through the list, counting cooking states and collecting kinds, and takes the name from
 * GetSandwichArchetypeData. It has to be called again whenever slices or their cooking change,
 * since nothing here watches for that.
 */
namespace QuillfenVR;

// A sandwich is called after its lowest slice, and described by all that is in it.
public partial class SandwichItem
{
    /// <summary>What a sandwich on one of these slices is called.</summary>
    public class SandwichArchetypeData
    {
        public string name;
        public List<WorldItemData> slices = [];
    }

    /// <summary>The first also names those on any other slice.</summary>
    [Authored] private SandwichArchetypeData[] sandwichArchetypeDatas = [];

    private readonly HashSet<WorldItemData> alreadyAddedWIDs = [];
    private readonly List<string> contentNames = [];

    /// <summary>
    /// Needs a lowest slice, which ApplyContentsAffix checks before it calls, and at least one
    /// entry to fall back on.
    /// </summary>
    public SandwichArchetypeData GetSandwichArchetypeData() =>
        Array.Find(sandwichArchetypeDatas, a => a.slices.Contains(BottomSlice.WorldItem.Data)) ?? sandwichArchetypeDatas[0];

    public void ApplyContentsAffix()
    {
        if (BottomSlice == null) return;

        alreadyAddedWIDs.Clear();
        contentNames.Clear();
        int cookable = 0, cooked = 0, burnt = 0;
        foreach (var slice in slices)
        {
            if (slice == null) continue;

            if (slice.WorldItem.GetPropertyItem<CookableItem>() is { } food)
            {
                cookable++;
                if (food.IsCooked) cooked++;
                if (food.IsBurned) burnt++;
            }
            // A splat counts as its fluid, so two different sauces give two names.
            var kind = slice.WorldItem.GetPropertyItem<SandwichSplatItem>() is { } splat ? splat.FluidData : slice.WorldItem.Data;
            if (kind != null && alreadyAddedWIDs.Add(kind)) contentNames.Add(kind.ItemFullName);
        }
        // Two names give "Bread, and Ham", three give "Bread, Ham, and Cheese".
        if (contentNames.Count > 1) contentNames[^1] = $"and {contentNames[^1]}";
        WorldItem.RemoveOverrideDescription(this, evaluate: false);
        WorldItem.AddOverrideDescription($"A delicious stack of {string.Join(", ", contentNames)}", this);

        WorldItem.RemoveNameAffixes(this, evaluate: false);
        var name = new AffixAndType(GetSandwichArchetypeData().name, NameAffixes.Name);
        // One cookable slice decides alone; from two upwards, two must share a state. Burnt is
        // tested first, so of four slices with two burnt and two cooked the sandwich is Burnt.
        int most = Math.Min(cookable, 2);
        string state = most == 0 ? null : burnt >= most ? "Burnt" : cooked >= most ? "Cooked" : null;
        WorldItem.AddNameAffixes(this, state == null ? [name] : [name, new AffixAndType(state, NameAffixes.CookState)]);
    }
}
