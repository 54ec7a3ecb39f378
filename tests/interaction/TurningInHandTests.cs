/*
 * Spawns a plate close beside an item in the Galley scene, takes the item, and checks that the
 * plate has moved by no more than 0.05.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What has its own place in the hand turns into it at once.</summary>
public sealed class TurningInHandTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(0.2f, 0f)]
    [InlineData(-0.2f, 0f)]
    [InlineData(0.15f, -0.15f)]
    public void ItsNeighbourStaysWhereItIs(float aside, float ahead)
    {
        Resort.Open("Galley");
        world.Run(2f);
        var critic = Find<PickupableItem>("Critic");
        var plate = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Plate"), critic.Transform.Position + new Vector3(aside, 0.02f, ahead));
        // The plate starts 0.02 above the item's height, so it gets a second to settle before its
        // place is noted; its own fall would count as a push otherwise.
        world.Run(1f);
        var place = plate.Transform.Position;
        world.Take(critic);
        world.Run(0.5f);
        Assert.True(critic.IsCurrInHand);
        Assert.InRange(Vector3.Distance(place, plate.Transform.Position), 0f, 0.05f);
    }
}
