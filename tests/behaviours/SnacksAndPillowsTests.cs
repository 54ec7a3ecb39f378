using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Behaviours;

public sealed class SnacksAndPillowsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // one post, and what grows around it
    [InlineData("Beach", "Orange")]
    [InlineData("Hiking", "Apple")]
    public void ASnackPostHasWhatGrowsThere(string place, string fruit)
    {
        Resort.Open(place);
        world.Run(1f);
        var post = World.Current.Scenes.FindAll<SceneSpecificSpawner>().Single().Transform;
        GrabbableItem held = null;
        post.Get<GrabbableSpawner>().OnSpawnGrab += (item, _) => held = item;
        world.PointAt(post.ToWorldPoint(new Vector3(0f, 0.82f, 0f)), 200);
        world.HoldButton(true);
        Assert.Equal(fruit, held?.WorldItem.Data.Name);
        Assert.True(held.IsCurrInHand);
    }

    [Fact]
    public void WhoJumpsMakesThePillowsJump()
    {
        Resort.Open("GuestRoom");
        world.Run(2f);
        var pillow = Find<Body>("Pillow");
        float height = pillow.Position.y;
        var springs = Find<PlayerJumpDetector>("Springs");
        for (float t = 0f, speed = 2.2f; speed > -2.5f; t += 0.01f, speed = 2f - (9.81f * t)) springs.Watch(speed, 0.01f);
        world.Run(0.15f);
        Assert.True(pillow.Position.y > height + 0.1f, $"from {height} to {pillow.Position.y}");
    }
}
