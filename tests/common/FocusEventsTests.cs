/*
 * Has a viewer look at an object for 200 steps and then stop, and counts the events: focus must be
 * gained once and lost once.
 */
namespace Tidewick.Tests;

public class FocusEventsTests
{
    [Fact]
    public void WhoNoLongerLooksHasLostInterest()
    {
        using var world = new TestWorld();
        var focus = world.Make<FocusEvents>();
        var viewer = new SceneObject("Viewer", null, new Vector3(0f, 0f, -2f)).Transform;
        int gained = 0, lost = 0;
        focus.OnFocusGained += _ => gained++;
        focus.OnFocusLost += _ => lost++;

        for (int i = 0; i < 200; i++)
        {
            focus.UpdateObjectFocusInformation(viewer);
            world.Step();
        }
        Assert.True(focus.IsBeingFocused);

        // UpdateObjectFocusInformation is no longer called, so the passing of time alone must end
        // the focus.
        world.Run(seconds: 0.1f);
        Assert.False(focus.IsBeingFocused);
        Assert.Equal((1, 1), (gained, lost));
    }
}
