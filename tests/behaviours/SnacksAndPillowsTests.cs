/*
 * Plays two small scenes of the resort through simulated input: a button press on a snack post
 * must put that place's own fruit into the hand, and a tapped key must throw a pillow up. Each
 * test opens its scene in a fresh TestWorld and lets time run before it looks anything up.
 */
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
        var post = Find<SceneSpecificSpawner>().Transform;
        GrabbableItem held = null;
        // The spawn event alone fills held, so the handler has to be attached before the button
        // goes down.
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
        Play("0: { keys: { C: tap } }");
        world.Run(0.9f);
        Assert.True(pillow.Position.y > height + 0.1f, $"from {height} to {pillow.Position.y}");
    }
}
