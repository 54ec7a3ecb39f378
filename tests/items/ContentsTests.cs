/*
 * Checks what a ContentsItem says about its contents, both its own and those of items nested in
 * it, and when it reports a change. The constructor declares the kinds, among them Blackberry,
 * which also counts as Berry; Make builds an item of one kind and fills it with others.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

public sealed class ContentsTests : IDisposable
{
    private readonly TestWorld world = new();

    public ContentsTests()
    {
        world.Make<WorldItemTrackingManager>();
        world.WriteContent(
            "Kinds.assets",
            "Berry: { WorldItemData: {} } Blackberry: { WorldItemData: { consideredAsDatas: Berry } } Waffle: { WorldItemData: {} } Plate: { WorldItemData: {} }");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The bare name is tried when the path within Kinds gives null.
    /// </summary>
    private static WorldItemData Kind(string name) => Assets.Load<WorldItemData>($"Kinds/{name}") ?? Assets.Load<WorldItemData>(name);

    private ContentsItem Make(string kind, params string[] contents)
    {
        var item = world.Make<WorldItem>(kind);
        item.ManualSetData(Kind(kind));
        var made = item.Add<ContentsItem>();
        made.SetContents(contents.Select(Kind));
        return made;
    }

    [Fact]
    public void AskedForAKindItLooksIntoWhatBelongsToIt()
    {
        var (plate, waffle) = (Make("Plate"), Make("Waffle", "Blackberry", "Blackberry"));
        plate.AddChild(waffle.WorldItem);

        Assert.True(ContentsItem.ContainsBerry(plate.WorldItem) && ContentsItem.ContainsWaffle(plate.WorldItem) && !ContentsItem.ContainsLime(plate.WorldItem));
        // The waffle is a child of the plate and not among its own contents, so just the recursive
        // question finds it.
        Assert.False(plate.DoesContainAllItems(Kind("Waffle")));
        Assert.True(plate.DoesContainAllItemsRecursive(Kind("Waffle"), Kind("Berry")));
        // Repeats count here: the waffle and two blackberries.
        Assert.Equal(3, plate.GetNumContentsRecursive());
        Assert.Equal(4, plate.GetContentsRecursive().Length); // each kind once, and berries for blackberries
    }

    [Fact]
    public void KnownContentsAreNoNews()
    {
        var plate = Make("Plate", "Waffle");
        int changes = 0;
        plate.OnPropertyStateChanged += _ => changes++;
        plate.AddContent(Kind("Waffle"));
        plate.RemoveContent(Kind("Berry"));
        Assert.Equal(0, changes);
        // The one real change: one event, and Waffle and Berry inside.
        plate.AddContent(Kind("Berry"));
        Assert.Equal((1, 2), (changes, plate.NumContents));
    }
}
