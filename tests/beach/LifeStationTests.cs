/*
 * Tries out the lanterns, the bell and a buoy by the water, each in a world of its own that is
 * disposed at the end of the test. Things are pushed, pulled or set elsewhere, then time runs
 * until they react or have come to rest.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>What hangs at the hut by the water.</summary>
public class LifeStationTests
{
    [Fact]
    public void LanternsAreOnePictureUntilOneSwings()
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheHut");
        var lanterns = Find<LifeStationLanternController>();
        var (still, second) = (lanterns.Transform.Find("Still").Get<Renderer>(), lanterns.Transform.Find("L2"));
        AssertDrawnAsOne(true, afterSeconds: 8);

        second.Get<Body>().AddForce(new Vector3(0, 0, 0.3f), ForceKind.Impulse);
        AssertDrawnAsOne(false, afterSeconds: 1);
        // The swing needs time to die down before the single picture may take over again.
        AssertDrawnAsOne(true, afterSeconds: 40);

        void AssertDrawnAsOne(bool isOne, float afterSeconds)
        {
            world.Run(afterSeconds);
            // The two are opposites at each check: both at once would draw the lantern twice,
            // neither would leave a gap.
            Assert.Equal((isOne, !isOne), (still.Enabled, second.Get<Renderer>().Enabled));
        }
    }

    [Fact]
    public void TheBellRingsWhenItsCordIsSwung()
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheHut");
        world.Run(seconds: 1);
        var cord = Find<BoatBell>().Transform.Parent.Find("Knob");
        Assert.True(cord.Get<WorldItem>().StaysInPlace); // nobody takes it along to another place
        var knob = cord.Position;
        world.PointAt(knob, 60);
        world.HoldButton(true);
        // Grabbing the knob alone must not ring; only the pull does.
        Assert.False(Rings());
        world.PointAt(knob + new Vector3(0.35f, 0f, 0.1f), 25);
        Assert.True(Rings());

        bool Rings() => world.Scenes.FindAll<SoundSource>().Any(static s => s.IsPlaying && s.Clip?.Name == "boat_bell");
    }

    [Fact]
    public void ABuoyThatIsPushedFarAwaySlipsHome()
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheWater");
        world.Run(seconds: 2);
        var buoy = Find<BuoyController>();
        var collider = buoy.Get<Collider>();
        // 1.9 away the buoy still collides, at 2.1 it no longer does, so the limit lies in
        // between. The collider stays off on the way home and is back on within 20 seconds.
        buoy.Get<Body>().Position = buoy.GetDesiredDefaultPos() + (Vector3.Forward * 1.9f);
        world.Run(seconds: 0.05f);
        Assert.True(collider.Enabled);
        buoy.Get<Body>().Position = buoy.GetDesiredDefaultPos() + (Vector3.Forward * 2.1f);
        world.Run(seconds: 0.05f);
        Assert.False(collider.Enabled);
        world.Run(seconds: 20);
        Assert.True(collider.Enabled);
    }
}
