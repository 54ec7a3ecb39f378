/*
 * Drops each kind of can, tipped by 50 degrees, and expects its axis within 4 degrees of level
 * three seconds later.
 */
using QuillfenVR;

namespace Tidewick.Tests.Props;

public sealed class CanTests
{
    [Theory]
    [InlineData("Kitchenette/FoodCan")]
    [InlineData("Market/MysteryCan")]
    public void ACanThatFallsOverLiesLevel(string kind)
    {
        using var world = new TestWorld();
        Resort.Open("Beach/UnderThePalms");
        // Centred at 29.5 and 1 high, so its top is at 30, just under the can.
        var floor = world.Make<BoxCollider>("Floor", new(0f, 29.5f, 0f)); // high above it
        floor.Size = new(9f, 1f, 9f);
        var can = Assets.Load<PickupableItem>(kind).Copy(new(0f, 30.05f, 0f), Quaternion.Euler(50f, 20f, 0f)).Transform;
        world.Run(3f);
        Assert.InRange(Vector3.Angle(can.Up, Vector3.Up), 86f, 94f);
    }
}
