/*
 * Runs tweens in a test world: a test starts one on a Transform, lets time pass with world.Run or
 * world.Step, and then looks at the pose or at the callbacks that came. Each case has its own
 * world and its own cup, and Dispose closes the world. Nothing moves between those calls, except
 * where a tween is told to complete at once.
 */
using System.Collections;

namespace Tidewick.Tests.Motion;

public sealed class TweenTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Transform cup;

    /// <summary>
    /// The world is a field initialiser and so already exists when the cup is made.
    /// </summary>
    public TweenTests() => cup = new SceneObject("Cup").Transform;

    public void Dispose() => world.Dispose();

    /// <summary>
    /// An empty component, needed only as something to start a routine on.
    /// </summary>
    private sealed class Host : Component;

    [Fact]
    public void GoesFromWhereItIsToTheGoal()
    {
        var parent = new SceneObject("Parent").Transform;
        parent.SetPose(new(1, 0, 0), Quaternion.Euler(0, 90, 0));
        // Without keeping its world pose the cup takes on the parent's: it starts at (1, 0, 0),
        // turned by 90 degrees, which makes 45 the halfway angle.
        cup.SetParent(parent, keepWorldPose: false);

        cup.MoveTo(new(1, 2, 0), 1f);
        cup.TurnTo(Quaternion.Identity, 1f);
        cup.ScaleTo(3f, 1f);
        world.Run(0.5f);
        Near(new(1, 1, 0), cup.Position);
        Assert.Equal(45f, cup.EulerAngles.y, 1f);
        Assert.Equal(2f, cup.LocalScale.x, 0.05f);
        // 1.1 s in all: past the end the values stay exactly at the goal.
        world.Run(0.6f);
        Near(new(1, 2, 0), cup.Position, 1e-5f);
        Assert.Equal(3f, cup.LocalScale.x);

        // Local means the parent's axes: its z, turned by 90 degrees about y, is the world's x, so
        // the cup goes from x = 1 to 2. Along its own axes it would have moved in z.
        cup.MoveLocalBy(new(0, 0, 1), 1f);
        world.Run(1.1f);
        Near(new(2, 2, 0), cup.Position, 1e-5f);
    }

    [Theory] // repeats, there and back, share of one round's time: 1 round = 1 s; where it is then and at the end
    [InlineData(3, false, 1.25f, 0.25f, 1f)]
    [InlineData(3, true, 1.25f, 0.75f, 1f)]
    [InlineData(2, true, 0.5f, 0.5f, 0f)]
    public void Repeats(int times, bool pingPong, float after, float then, float atEnd)
    {
        int completed = 0;
        // After 1.25 s, there and back is a quarter into its second round, on the way home: 1 -
        // 0.25 = 0.75. An even number of such rounds ends at the start, an odd one at the goal.
        // OnComplete comes once, after the last round.
        cup.MoveTo(Vector3.Up, 1f).Repeat(times, pingPong).OnComplete(_ => completed++);
        world.Run(after);
        Assert.Equal(then, cup.Position.y, 0.02f);
        Assert.Equal(0, completed);
        world.Run(times);
        Assert.Equal(atEnd, cup.Position.y);
        Assert.Equal(1, completed);
    }

    [Fact]
    public void SpinsWholeTurns()
    {
        float turned = 0;
        // As a rotation, 1080 degrees equals none at all, so the turn must be followed as an
        // angle. The largest angle seen shows that the cup really went round.
        cup.TurnLocalBy(new(0, 1080, 0), 1f).OnUpdate(_ => turned = MathF.Max(turned, cup.EulerAngles.y));
        world.Run(0.25f);
        Assert.Equal(270f, cup.EulerAngles.y, 15f);
        world.Run(1f);
        Assert.True(turned > 340f);
        Assert.Equal(0f, Quaternion.Angle(Quaternion.Identity, cup.Rotation), 0.1f);
    }

    [Fact]
    public void IsOverBeforeARoutineThatWaitsAsLong()
    {
        var host = world.Make<Host>();
        float seen = 0;
        host.Start(Open());
        world.Run(2f);
        // Exactly 1: in the frame where both run out, the tween has to be moved before the routine
        // goes on, or the routine would see the cup just short of its goal.
        Assert.Equal(1f, seen);

        IEnumerator Open()
        {
            for (int i = 0; i < 5; i++) yield return null;
            cup.MoveTo(Vector3.Up, 0.7f);
            yield return Wait.Seconds(0.7f);
            seen = cup.Position.y;
        }
    }

    [Fact]
    public void StopsPausesAndCompletes()
    {
        var calls = new List<string>();
        var tween = cup.MoveTo(Vector3.Up, 1f).After(0.5f)
            .OnBegin(_ => calls.Add("begin")).OnComplete(_ => calls.Add("complete"));
        // The cup is moved during the delay. The tween takes its start when it begins, not when it
        // is made, so halfway lies between (1, 0, 0) and (0, 1, 0).
        cup.Position = Vector3.Right;
        world.Run(0.4f);
        Assert.Empty(calls);
        world.Run(0.6f);
        Near(new(0.5f, 0.5f, 0), cup.Position);

        tween.IsPaused = true;
        world.Run(5f);
        Near(new(0.5f, 0.5f, 0), cup.Position);
        tween.IsPaused = false;
        world.Run(0.25f);
        Near(new(0.25f, 0.75f, 0), cup.Position);

        // Jumps to the goal and calls OnComplete right here, without another step of the world.
        tween.Complete();
        Assert.Equal(Vector3.Up, cup.Position);
        Assert.Equal(["begin", "complete"], calls);

        cup.ScaleTo(5f, 1f).OnComplete(_ => calls.Add("too much"));
        cup.MoveTo(Vector3.Zero, 1f).OnComplete(_ => calls.Add("too much"));
        // Stopping ends both tweens where they are: no jump to a goal and no OnComplete, so the
        // list keeps its two entries.
        cup.StopTweens();
        world.Run(2f);
        Assert.Equal(Vector3.Up, cup.Position);
        Assert.Equal(2, calls.Count);
    }

    [Fact]
    public void EndsQuietlyWithItsTarget()
    {
        // A tween whose target is destroyed ends without OnComplete, which would fail the test
        // here.
        var tween = cup.MoveTo(Vector3.Up, 1f).OnComplete(_ => Assert.Fail("it never came to its end"));
        // A callback that throws ends its own tween; the exception becomes a logged error and
        // doesn't come out of world.Step.
        var faulty = new SceneObject("Faulty").Transform.MoveTo(Vector3.Up, 1f).OnUpdate(_ => throw new InvalidOperationException("oops"));
        world.Step();
        EngineObject.Destroy(cup.SceneObject);
        world.Run(2f);
        Assert.False(tween.IsRunning);
        world.ExpectError("oops");
        Assert.False(faulty.IsRunning);
    }

    [Fact]
    public void SteadyFramesMakeNoGarbage()
    {
        for (int i = 0; i < 50; i++)
        {
            var t = new SceneObject("Bee").Transform;
            t.MoveTo(Vector3.Up, 1f).RepeatForever(pingPong: true).Ease(Easing.SineInOut);
            t.TurnLocalBy(Vector3.Up * 360f, 2f).RepeatForever();
            Tweens.Color(t, Color.Red, Color.Blue, 1f, _ => { }).RepeatForever();
        }
        // Sixty frames first, so that whatever is allocated once at the start isn't counted. After
        // that not a single byte is allowed.
        world.Step(60);
        long before = GC.GetAllocatedBytesForCurrentThread();
        world.Step(600);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void EasingsRunFromStartToEnd()
    {
        foreach (var easing in Enum.GetValues<Easing>())
        {
            Assert.Equal(0f, easing.Evaluate(0f), 1e-6f);
            Assert.Equal(1f, easing.Evaluate(1f), 1e-6f);
            // A hundredth of the way may change the value by less than 0.12, which lets steep
            // curves through but no jumps.
            for (float t = 0f; t < 1f; t += 0.01f)
                Assert.True(MathF.Abs(easing.Evaluate(t + 0.01f) - easing.Evaluate(t)) < 0.12f, $"{easing} jumps at {t}");

            string name = easing.ToString();
            float half = easing.Evaluate(0.5f);
            // InOut has to come first, because such a name ends with "Out" as well.
            if (name.EndsWith("InOut")) Assert.Equal(0.5f, half, 1e-6f);
            else if (name.EndsWith("Out")) Assert.True(half > 0.5f, name);
            else if (name.EndsWith("In")) Assert.True(half < 0.5f, name);
        }
        // The Back curves leave the range on purpose: one passes 1 before it settles, the other
        // first dips below 0.
        Assert.True(Easing.BackOut.Evaluate(0.7f) > 1.05f && Easing.BackIn.Evaluate(0.3f) < -0.05f);
    }

    private static void Near(Vector3 a, Vector3 b, float within = 0.03f) => Assert.True(Vector3.Distance(a, b) < within, $"{b} is not near {a}");
}
