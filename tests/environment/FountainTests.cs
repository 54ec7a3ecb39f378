/*
 * Opens the Square and checks that a duck's direction from the middle of the flow has turned by at
 * least 20 degrees after 8 seconds. It then travels between places and checks that the duck still
 * exists at the end.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Water;

public sealed class FountainTests
{
    [Fact]
    public void DucksDriftAroundIt()
    {
        using var world = new TestWorld();
        Resort.Open("Square");
        world.Run(seconds: 2);
        var (duck, middle) = (Find<WorldItem>("FountainDuck"), Find<FlowSurface>().Transform.Position);
        var from = duck.Transform.Position - middle;
        world.Run(seconds: 8);
        Assert.InRange(Vector3.Angle(from, duck.Transform.Position - middle), 20f, 180f);

        // Nor do they get lost while the guest travels from elsewhere.
        world.GoTo("Resort/AtTheTable");
        world.Run(seconds: 1);
        MultiSceneController.Instance.DoSceneGroupTransition("TravelMuseum");
        world.Run(seconds: 4);
        Assert.True(duck);
    }
}
