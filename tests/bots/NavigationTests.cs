using QuillfenVR;

namespace Tidewick.Tests.Bots;

/// <summary>Ways that bots find and take.</summary>
public sealed class NavigationTests : IDisposable
{
    private readonly TestWorld world = new();

    public NavigationTests() => world.WriteContent("Net.template", """
        NavManager: {}
        inside: { Network: { NavNetwork: { areas: [./A ./B ./C]
            connections: [ { areaA: ./A areaB: ./B directionA: [1 0 0] directionB: [-1 0 0] } { areaA: ./B areaB: ./C directionA: [1 0 0] directionB: [-1 0 0] isOneWay: yes } ] }
          inside: { A: { NavNetworkArea: { radius: 1 } } B: { at: [10 0 0] NavNetworkArea: { radius: 1 } } C: { at: [20 0 0] NavNetworkArea: { radius: 1 } } } } }
        """);

    public void Dispose() => world.Dispose();

    [Theory] // from and to along x; the points in between; the first of them
    [InlineData(0, 0.5f, 0, 0)]
    [InlineData(0, 10, 12, 1)]         // the rims of both areas, and ten points of the way
    [InlineData(0, 20, 24, 1)]
    [InlineData(20, 0, 0, 0)]          // against the one-way street: straight on
    [InlineData(0, 1.2f, 1, 1)]        // just outside its own area
    public void LeadsOverTheNetwork(float from, float to, int between, float first)
    {
        Assets.Load<SceneObject>("Net").Copy();
        var way = NavManager.Instance.FindPath(new(from, 0, 0), new(to, 0, 0));
        Assert.Equal(between + 2, way.Count);
        Assert.Equal((from, to), (way[0].x, way[^1].x));
        if (between > 0) Assert.Equal(first, way[1].x, 3);
        for (int i = 2; i < way.Count; i++) Assert.True(between == 0 || way[i].x >= way[i - 1].x - 1e-4f || to < way[i - 1].x, $"{way[i - 1]} to {way[i]}");
    }

    [Fact]
    public void WithoutNetworksTheWayIsStraight()
    {
        var manager = world.Make<NavManager>();
        Assert.Equal([Vector3.Zero, Vector3.One], manager.FindPath(Vector3.Zero, Vector3.One));
        Assert.Null(manager.GetClosestArea(Vector3.Zero));
    }

    [Theory] // metres between the middles; where the bot goes then
    [InlineData(2f, 2f)]
    [InlineData(1f, 1f)]    // they just touch
    [InlineData(0.5f, 1f)]
    [InlineData(0f, 1f)]    // right on top: to the side that was agreed on
    public void BotsStepAsideForPeople(float apart, float after)
    {
        world.WriteContent("Body.template", "LocalAvoidanceObstacle: {}");
        world.WriteContent("BotBody.template", "LocalAvoidanceObstacle: { agentType: Bot }");
        var manager = world.Make<LocalAvoidanceManager>();
        Assets.Load<SceneObject>("Body").Copy();
        var bot = Assets.Load<LocalAvoidanceObstacle>("BotBody").Copy();
        world.Step();
        var place = manager.AddAvoidanceVectorToPosition(new Vector3(apart, 0, 0), 0.5f, bot);
        Assert.Equal(after, place.Length, 3);
        Assert.Equal(after, place.x, 3);
    }

    [Fact]
    public void WhatIsTooFastToHitIsShotAtWhereItWas() =>
        Assert.Equal(
            PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(Vector3.Zero, new(3, 1, 0), 0f, -9.81f, 10f, out _),
            PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(Vector3.Zero, new(3, 1, 0), new(500, 0, 20), 0f, -9.81f, 10f, out _));

    [Theory] // target, its speed along z, drag; the launch and the flight
    [InlineData(10, 0, 0, 0, 10, 4.905f, 0, 1)]
    [InlineData(10, 0, 5, 0, 8.6603f, 5.6638f, 5, 1.1547f)]
    [InlineData(0, 10, 0, 0, 0, 14.905f, 0, 1)]
    public void ThrowsHitTheirTarget(float x, float y, float speed, float drag, float vx, float vy, float vz, float seconds)
    {
        var shot = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(Vector3.Zero, new(x, y, 0), new(0, 0, speed), drag, -9.81f, 10f, out float time);
        Assert.True((shot - new Vector3(vx, vy, vz)).Length < 0.01f, $"{shot}");
        Assert.Equal(seconds, time, 3);
    }
}
