using QuillfenVR;

namespace Tidewick.Tests.Retrieval;

/// <summary>Lemons on the floor before the player, who reaches down for them with an open hand.</summary>
public sealed class FloorHoverTests : IDisposable
{
    private const float HandHeight = 0.5f;

    private readonly TestWorld world = new();
    private readonly PickupableItem[] lemons;

    public FloorHoverTests()
    {
        Resort.Open("Resort");
        lemons = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name.StartsWith("Lemon") && !i.Name.StartsWith("Lemonade")).Take(3)];
        for (int i = 0; i < lemons.Length; i++) lemons[i].Rigidbody.Position = new Vector3(0.02f + (0.09f * i), 0.02f, -1.15f);
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    private bool[] AreUp => [.. lemons.Select(static l => l.Transform.Position.y > 0.3f)];

    [Fact]
    public void TheTwoNearestComeUpAsLongAsThePlayerLooks()
    {
        Play($"0: {{ head: {{ at: [0 1.3 -.1] turn: [66 0 0] }} right: {{ at: [-.04 {HandHeight} .1] }} }}");
        world.Run(1.5f);
        Assert.Equal([true, true, false], AreUp);
        Assert.True(lemons[0].Transform.Position.y < HandHeight, $"The lemon is at {lemons[0].Transform.Position}");
        Assert.True(FloorItemHoverManager.Instance.IsItemBeingFloated(lemons[0].PhysicsItem));

        // Whoever looks elsewhere doesn't want them.
        Play("0: { head: { turn: [0 0 0] } }");
        world.Run(1f);
        Assert.Equal([false, false, false], AreUp);
    }
}
