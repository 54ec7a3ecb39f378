/*
 * Puts a hat on the founder with the mouse, which must complete the goal, and then takes it away
 * to see that he gets one again.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

public class FounderTests
{
    [Fact]
    public void TheFounderGetsAHatAndKeepsOne()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Square/BehindTheFountain");
        world.Run(seconds: 2);
        var head = Find<CompleteGoalWhenItemAttached>().Transform.Find("Head").Get<AttachPoint>();
        var goal = Assets.Load<GoalData>("Goals/FounderHatted");
        Assert.False(goal.IsComplete);

        world.Take(Find<AttachItem>("FoundersHat"));
        world.PointAt(head.Transform.Position + new Vector3(0f, 0.12f, 0f), 150);
        world.HoldButton(false);
        world.Run(seconds: 1);
        Assert.True(goal.IsComplete);
        Assert.True(head.HasChildren);

        // The hat is destroyed, not just taken off, so nothing is left to put back. Switching the
        // founder off and on must then supply a new one, known by its data name "StrawHat".
        EngineObject.Destroy(head.FirstAttachedItem.SceneObject);
        world.Run(seconds: 1);
        head.AttachItem.SceneObject.SetActive(false);
        head.AttachItem.SceneObject.SetActive(true);
        world.Run(seconds: 1);
        Assert.Equal("StrawHat", head.FirstAttachedItem.WorldItem.Data.Name);
    }
}
