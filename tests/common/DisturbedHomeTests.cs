/*
 * Pulls a drawer and checks that the butterfly near it turns from idling to fleeing. One component
 * leads to both: the slider is on its own object, the butterfly's home on a sibling called
 * Butterfly.
 */
using QuillfenVR;

namespace Tidewick.Tests.Common;

/// <summary>The butterfly on the terrace's cabinet.</summary>
public class DisturbedHomeTests
{
    [Fact]
    public void ItFliesAwayWhenTheDrawerIsPulled()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.Run(1f);
        var hook = Find<OnSliderMovedDisturbCritterHome>();
        var (drawer, butterfly) = (hook.Get<GrabbableSlider>(), hook.Transform.Parent.Find("Butterfly").Get<CritterHome>().Critter);
        Assert.Equal(CritterState.Idling, butterfly.CurrentState);

        Rig.Hands[1].InteractionHandController.GrabGrabbable(drawer.Grabbable);
        drawer.SetNormalizedAxisValue(0.5f);
        world.Step(3);
        Assert.Equal(CritterState.Fleeing, butterfly.CurrentState);
    }
}
