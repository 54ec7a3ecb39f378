/*
 * Runs the waterworks by tilting chutes and letting go of a marble, with enough time in between
 * for water and marble to flow. The first test solves three puzzles in turn, where a wheel has to
 * be kept going for a while before the next one comes. The second checks the height at which the
 * marble ends.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Geyser;

public sealed class WaterworksTests
{
    [Fact]
    public void WaterThatIsLedOverAllWheelsSolvesOnePuzzleAfterTheOther()
    {
        using var world = new TestWorld();
        Resort.Open("Geyser");
        var events = new List<string>();
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        world.Run(seconds: 1);
        var board = World.Current.Scenes.Active.Roots[0].Transform.Find("Waterworks/Near/WaterBoard");
        // Queried anew at each call, since the board gains wheels as it is solved: one, two, then
        // three.
        WaterWheelController[] Wheels() => [.. board.SceneObject.AllBelow<WaterWheelController>()];
        void Tilt(params float[] ways)
        {
            var chutes = board.SceneObject.AllBelow<GrabbableHinge>().ToArray();
            // Chutes are added along with the wheels, so a wrong count shows that the board is at
            // another stage than the test believes.
            Assert.Equal(ways.Length, chutes.Length);
            for (int i = 0; i < ways.Length; i++) chutes[i].SetNormalizedAxisValue(ways[i]);
        }

        world.Run(seconds: 4);
        Assert.False(Wheels().Single().Activated);
        Tilt(0f);
        world.Run(seconds: 5);
        Assert.True(Wheels().Single().Activated);
        Tilt(1f); // too early: it has to last
        world.Run(seconds: 4);
        Assert.Single(Wheels());
        Tilt(0f);
        world.Run(seconds: 8);

        Assert.Equal(2, Wheels().Length);
        Tilt(0f, 0f);
        world.Run(seconds: 12);
        Tilt(0f, 0f, 1f);
        Assert.DoesNotContain("ACTIVATED:WaterBoard", events);
        world.Run(seconds: 14);
        Assert.Contains("ACTIVATED:WaterBoard", events);
        Assert.Equal(3, Wheels().Length);
    }

    [Fact]
    public void AMarbleLetGoAtAChuteRollsDownIntoTheTrough()
    {
        using var world = new TestWorld();
        Resort.Open("Geyser/AtTheWaterBoard");
        world.Run(seconds: 1);
        var marble = FindNearest("Marble").Transform;
        world.Take(marble);
        world.PutOn(World.Current.Scenes.FindAll<GrabbableHinge>().Single(static h => h.Name == "WaterChute").Transform.Position);
        world.Run(seconds: 2);
        // Height above the guest's own origin, so it doesn't depend on where the zone lies in the
        // world.
        Assert.InRange(Rig.Origin.ToLocalPoint(marble.Position).y, 0.45f, 0.52f);
    }
}
