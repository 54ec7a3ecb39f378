/*
 * Plays the raising of the flag on the summit, where a crank lifts the pole and a rope then lifts
 * the flag. One test sets the hinge's value directly and uses the mouse for the rope; the others
 * work the crank by mouse, so they also depend on where it is in the scene. Progress is read from
 * the pole's height in its parent, which is about 0 once it is up, and from the flag's height in
 * the world.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The flag on the peak.</summary>
public sealed class FlagpoleTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheCrankBringsThePoleAndTheRopeTheFlag()
    {
        Resort.Open("Summit");
        world.Run(1f);
        var pole = Find<FlagpoleController>().Transform;
        Transform flag = pole.Find("Pole/Flag"), crank = pole.Find("Side/Crank");
        Assert.True(pole.Find("Pole").LocalPosition.y < -2.5f);

        var hinge = crank.Get<GrabbableHinge>();
        Turn(0, 100);
        float raised = pole.Find("Pole").LocalPosition.y;
        Turn(100, 50); // back
        Assert.True(pole.Find("Pole").LocalPosition.y < raised);
        Turn(50, 260);
        world.Run(2f);
        Assert.Equal(0f, pole.Find("Pole").LocalPosition.y, 2);
        // With the pole fully up the crank has done its work, and its hinge can't be grabbed any
        // more.
        Assert.False(hinge.Grabbable.Enabled);

        // Hand over hand, with a mouse.
        float low = flag.Position.y;
        var grip = pole.Find("Pole/Rope/RightGrip");
        // Grips anew 20 cm above RightGrip and drags to half a metre below it, up to twelve times,
        // until the flag is 2 m higher.
        for (int i = 0; i < 12 && flag.Position.y < low + 2f; i++)
        {
            world.PointAt(grip.Position + (Vector3.Up * 0.2f), 60);
            world.HoldButton(true);
            world.PointAt(grip.Position + (Vector3.Down * 0.5f), 50);
            world.HoldButton(false);
        }
        world.Run(1f);
        Assert.True(flag.Position.y > low + 2f, $"{flag.Position.y - low}");
        Assert.True(IsDone("FlagPlanted"));

        // A click pulls down the side on which it is, at any height.
        foreach (float height in (float[])[0.45f, 0.2f, 0f, -0.3f])
            foreach (var (side, way) in (ReadOnlySpan<(string, int)>)[("LeftGrip", -1), ("RightGrip", 1)])
            {
                float before = flag.Position.y;
                world.Click(pole.Find($"Pole/Rope/{side}").Position + (Vector3.Up * height));
                world.Run(1f);
                // The factor way turns a fall on the left into a positive number: from 5 to 4.5 is
                // -0.5 * -1 = 0.5, which is above 0.3.
                Assert.True((flag.Position.y - before) * way > 0.3f, $"{side} at {height}: from {before} to {flag.Position.y}");
            }

        void Turn(int from, int to) // fiftieths of a turn
        {
            for (int i = from; i != to; i += Math.Sign(to - from))
            {
                // The value wraps around at 1: step 0 gives 0.5, step 30 gives 1.1 and so 0.1,
                // step 50 gives 0.5 again. The end itself isn't set, so Turn(0, 100) stops at 99.
                hinge.SetNormalizedAxisValue((0.5f + (0.02f * i)) % 1f);
                world.Step();
            }
        }
    }

    [Fact]
    public void OneClickOnTheCrankShowsThePole()
    {
        Resort.Open("Summit/AtTheFlag");
        world.Run(1f);
        var flagpole = Find<FlagpoleController>();
        world.Click(MousePlayer.MiddleOf(flagpole.Transform.Find("Side/Crank")));
        world.Run(1f);
        float top = flagpole.Transform.Find("Pole").Get<MeshRenderer>().Bounds.Max.y, box = flagpole.Get<BoxCollider>().Bounds.Max.y;
        Assert.True(top > box + 0.1f, $"{top} in a box of {box}");
    }

    [Fact]
    public void TheMouseTurnsTheCrankAsItsArrowShows()
    {
        Resort.Open("Summit");
        world.Run(1f);
        var crank = Find<FlagpoleController>().Transform;
        Transform pole = crank.Find("Pole"), side = crank.Find("Side");
        float hidden = pole.LocalPosition.y;

        Drag(turns: -1);
        Assert.Equal(hidden, pole.LocalPosition.y, 2);
        Drag(turns: 3);
        Assert.True(pole.LocalPosition.y > hidden + 1f);

        // A click goes on the same way.
        for (int i = 0; i < 4; i++)
        {
            // CurrentAxisValue serves as the angle, so the press lands on the knob wherever the
            // last click left it.
            world.PointAt(KnobAt(side.Find("Crank").Get<GrabbableHinge>().CurrentAxisValue), 60);
            world.HoldButton(true);
            world.Run(0.1f);
            world.HoldButton(false);
            world.Run(2f);
        }
        Assert.Equal(0f, pole.LocalPosition.y, 2);

        void Drag(int turns)
        {
            world.PointAt(KnobAt(0f), 60);
            world.HoldButton(true);
            world.Run(0.3f);
            // Twelve points 30 degrees apart make a turn; three turns are 36 points up to 1080
            // degrees, and a negative count goes the other way round.
            for (int i = 1; i <= Math.Abs(turns) * 12; i++) world.PointAt(KnobAt(30f * Math.Sign(turns) * i), 6);
            world.HoldButton(false);
            world.Run(1f);
        }
        Vector3 KnobAt(float angle) => side.ToWorldPoint(Quaternion.AngleAxis(angle, Vector3.Up) * new Vector3(0.16f, 0.07f, 0f));
    }
}
