/*
 * Plays a guest who takes slices from trays with the mouse, stacks them on a plate and eats the
 * sandwich while Space is held. The trays are listed from the bottom slice to the top, and the
 * finished stack is checked in that order.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Items;

/// <summary>A guest with a mouse in the open-air kitchen.</summary>
public sealed class GalleyTests : IDisposable
{
    private readonly TestWorld world = new();

    public GalleyTests()
    {
        Resort.Open("Galley");
        world.Step(60);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Takes the first of several components with the same name and throws if there is none.
    /// </summary>
    private static T Find<T>(string name) where T : Component => World.Current.Scenes.FindAll<T>().First(i => i.Name == name);

    [Fact]
    public void TheMouseBuildsATallSandwichAndEatsIt()
    {
        var plate = Find<WorldItem>("Plate").Transform.Position;
        foreach (string tray in "BreadTray HamTray CheeseTray LettuceTray TomatoTray BreadTray".Split(' '))
        {
            // The bread tray comes up twice, so it must have a slice at its first attach point
            // again after the first was taken.
            world.Take(Find<AttachItem>(tray).AttachPoints[0].LastAttachedItem);
            world.PutOn(plate);
        }
        var sandwich = Find<SandwichItem>("Sandwich");
        Assert.Equal("Bread Ham Cheese Lettuce TomatoSlice Bread", string.Join(' ', sandwich.GetAllSlices().Select(static s => s.Name)));
        Assert.InRange(Vector3.Distance(plate, sandwich.Transform.Position), 0f, 0.12f);

        world.Take(sandwich);
        _ = new InputScript("0: { keys: { Space: down } }", World.Current);
        world.Run(7f);
        // Seven seconds have to be enough for every bite, after which the sandwich is destroyed.
        Assert.True(sandwich == null);
    }
}
