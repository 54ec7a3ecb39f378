/*
 * Switches the counter between its sets and checks that what lies on it goes and returns with
 * them, even if wishes change or the guest leaves halfway. The constructor opens the garden, lets
 * it settle and only then listens for events, so those of the arrival aren't recorded in the list.
 * Tests request a mode, run time for the change and check it with IsUp.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>A counter that brings up one set after the other: the one for flowers.</summary>
public sealed class ToolChooserTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly ToolChooser chooser;
    private readonly List<string> told = [];

    public ToolChooserTests()
    {
        Resort.Open("Forest/Garden");
        world.Run(4f);
        chooser = world.FindAt<ToolChooser>("Garden").Single();
        WorldEventsManager.Instance.OnEventOccurred += told.Add;
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The set asked for must be active and all others inactive. For -1 no index matches, so every
    /// set has to be down.
    /// </summary>
    private bool IsUp(int set) => chooser.ModeIndex == set && Enumerable.Range(0, chooser.NumContents).All(i => chooser.GetContents(i).IsActive == (i == set));

    [Fact]
    public void WhatLiesOnTheCounterGoesAndComesWithItsSet()
    {
        Assert.True(IsUp(0));
        var place = chooser.Transform.ToWorldPoint(new(-0.24f, 0.75f, 0.1f));
        var duck = Assets.Load<PickupableItem>("Items/Duck").Copy(place, Quaternion.Identity);
        world.Run(0.5f);
        // Read again after the duck has settled, as it was dropped from a little above. The return
        // is measured against this resting place.
        place = duck.Transform.Position;
        var parent = duck.Transform.Parent;

        chooser.RequestModeChange(1);
        world.Run(0.2f);
        chooser.RequestModeChange(0);
        chooser.RequestModeChange(1); // the last wish counts
        world.Run(4f);
        Assert.True(IsUp(1));
        Assert.False(duck.SceneObject.ActiveSelf);
        // The duck is hidden but must still be remembered as loose. Positions are stored relative
        // to the memory's own, so that is subtracted before comparing.
        Assert.Contains(
            world.FindAt<PlaceMemory>("Garden").Single().LooseItems,
            l => Vector3.Distance(l.Position, duck.Transform.Position - world.FindAt<PlaceMemory>("Garden").Single().Transform.Position) < 0.05f);
        // One closing and one opening: the brief wish for set 0 in between left no events.
        Assert.Equal(["CLOSED:SpringPots", "OPENED:SummerPots"], told.Where(static t => t.EndsWith("Pots")));

        chooser.RequestModeChange(0);
        world.Run(4f);
        Assert.True(IsUp(0) && duck.SceneObject.ActiveInHierarchy && !duck.Rigidbody.IsKinematic);
        Assert.Equal(parent, duck.Transform.Parent);
        Assert.InRange(Vector3.Distance(place, duck.Transform.Position), 0f, 0.02f);

        chooser.RequestModeChange(-1);
        world.Run(3f);
        Assert.True(IsUp(-1) && chooser.SelectedContents == null);
    }

    [Theory]
    [InlineData(0.4f)] // while the old set sinks
    [InlineData(1.3f)] // behind closed flaps
    [InlineData(1.8f)] // while the new one comes
    public void WhoLeavesInTheMiddleFindsItWorkingAgain(float seconds)
    {
        chooser.RequestModeChange(1);
        world.Run(seconds);
        world.GoTo("Forest/AtTheRiver");
        // Leaving must end the change as well as hide the counter; a change still marked as
        // running could block the next.
        Assert.False(chooser.IsActive || chooser.IsChangingMode);

        world.GoTo("Forest/InTheGarden");
        world.Run(4f);
        Assert.True(IsUp(0)); // as its dial
        // Checks the height to within 2 mm, so a set stuck partway up or down is caught although
        // it is active.
        Assert.Equal(0.745f, chooser.SelectedContents.Transform.Position.y - chooser.Transform.Position.y, 0.002f);
    }
}
