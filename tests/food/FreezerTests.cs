/*
 * Lays an apple, a lemon and a duck in the chest freezer, shuts its lid and checks that each
 * becomes one block of ice. The lid starts open, and a hinge value of 1 shuts it.
 */
using QuillfenVR;

namespace Tidewick.Tests.Food;

/// <summary>The chest freezer in the open-air kitchen.</summary>
public sealed class FreezerTests : IDisposable
{
    private readonly TestWorld world = new();

    public FreezerTests()
    {
        Resort.Open("Galley");
        world.Step(60);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ShuttingTheLidFreezesAllThatLiesInsideOnce()
    {
        var freezer = Find<Freezer>();
        var lid = freezer.GetBelow<GrabbableHinge>();
        var inside = freezer.GetBelow<PickupableItemCollectionZone>().Transform.Position;
        foreach (var (template, shift) in new[] { ("Items/Apple", -0.12f), ("Items/Lemon", 0f), ("Items/Duck", 0.12f) })
            SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>(template), inside + (Vector3.Right * shift));
        world.Run(seconds: 1f);
        Assert.Empty(Blocks());

        lid.TweenToNormalizedAxisValue(1f, 0.2f);
        world.Run(seconds: 0.5f);
        Assert.Equal(["Apple", "Duck", "Lemon"], Blocks());

        // Opens and shuts the lid once more over the frozen things; a block made twice would add a
        // fourth name to the list.
        lid.TweenToNormalizedAxisValue(0f, 0.2f);
        world.Run(seconds: 0.5f);
        lid.TweenToNormalizedAxisValue(1f, 0.2f);
        world.Run(seconds: 0.5f);
        Assert.Equal(["Apple", "Duck", "Lemon"], Blocks());
    }

    /// <summary>
    /// Duplicates are kept and the names sorted, so the result shows the number of blocks but not
    /// their order.
    /// </summary>
    private static string[] Blocks() => [.. World.Current.Scenes.FindAll<IceBlockWithItem>().Select(static b => b.WorldItemDataOfItemWithin.Name).Order()];
}
