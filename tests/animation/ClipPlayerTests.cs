/*
 * Plays clips on a two-bone body and compares the bones' bends with angles worked out by hand. The
 * constructor builds the body and adds four clips parsed from text; the tests set up the states of
 * these clips, let the world run and measure through AssertBent. Caller sits on the same body to
 * show that clips can call methods and drive properties of a component. Further tests cover
 * stopping, events and memory use while playing.
 */
namespace Tidewick.Tests;

/// <summary>Hears what clips call.</summary>
public sealed class Caller : Component
{
    public List<string> Calls { get; } = [];
    /// <summary>
    /// The clip "once" moves this from 0 to 3, so its value shows whether a clip reached its last
    /// key.
    /// </summary>
    public float Loudness { get; set; }
    public void Ring() => Calls.Add("ring");
    public void Say(int number) => Calls.Add($"{number}");
}

/// <summary>A player with two bones: an arm that clips bend about x, and a hand on it.</summary>
public sealed class ClipPlayerTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly ClipPlayer player;
    private readonly Transform arm, hand;

    public ClipPlayerTests()
    {
        player = world.Make<ClipPlayer>("Body");
        arm = new SceneObject("arm", player.Transform).Transform;
        // The hand hangs on the arm, but bends are read as local angles, so the arm's bend does
        // not add to the hand's.
        hand = new SceneObject("hand", arm).Transform;
        foreach (string text in new[]
        {
            "lift: { ease: linear arm: { bend: { 0: 0, 1: 90 } } hand: { bend: { 0: 0, 1: 90 } } }",
            "sway: { ease: linear wrap: loop arm: { bend: { 0: 0, 1: 40, 2: 0 } } }",
            "point: { arm: { bend: 20 } hand: { bend: 60 } }",
            "shake: { ease: linear arm: { bend: { 0: 10, 1: 20 } } }",
        }) player.AddClip(Clip(text));
    }

    public void Dispose() => world.Dispose();

    /// <summary>Each row plays something, lets time pass, and tells how far both bones must then be bent.</summary>
    [Theory]
    [InlineData("forwards", 0.5f, 45, 45)]
    [InlineData("past the end", 1.5f, 90, 90)]
    [InlineData("backwards from the end", 0.25f, 67.5f, 67.5f)]
    [InlineData("backwards past the start", 1.5f, 0, 0)]
    [InlineData("sampled at speed 0", 0f, 27, 27)]
    [InlineData("looping", 2.5f, 20, 0)]
    [InlineData("disabled on the way", 0.5f, 0, 0)]
    [InlineData("a layer for the hand alone", 0.5f, 45, 60)]
    [InlineData("half a weight above another layer", 0.5f, 32.5f, 52.5f)]
    [InlineData("two of one layer", 0.5f, 32.5f, 52.5f)]
    [InlineData("added on top", 0.5f, 50, 45)]
    [InlineData("half way through a fade", 0.5f, 10, 30)]
    [InlineData("a fade queued after a clip: still waiting", 0.5f, 45, 45)]
    [InlineData("a fade queued after a clip: half way", 1.5f, 55, 75)]
    [InlineData("a fade queued after a clip: over", 2.5f, 20, 60)]
    public void Poses(string what, float seconds, float armAngle, float handAngle)
    {
        // Cases set up the player, the row's seconds then pass in one place below. Rows that need
        // nothing but a played "lift" (0 to 90 degrees in one second) fall to the default.
        switch (what)
        {
            case "backwards from the end" or "backwards past the start":
                player["lift"]!.Speed = -1;
                // Time 1 is the end of the clip, from which speed -1 runs down: after 0.25 s it
                // stands at 0.75, which is 67.5 degrees.
                player["lift"]!.NormalizedTime = 1;
                player.Play("lift");
                break;
            case "sampled at speed 0":
                player["lift"]!.Enabled = true;
                player["lift"]!.Speed = 0;
                player["lift"]!.NormalizedTime = 0.3f;
                // No time passes in this row, so the pose must come from this call: 0.3 of 90
                // degrees is 27.
                player.Sample();
                break;
            case "looping":
                // One lap takes 2 s, so 2.5 s is 0.5 s into the second lap, halfway from 0 to 40.
                // The hand has no track in this clip and stays at 0.
                player.Play("sway");
                break;
            case "disabled on the way":
                player.Play("lift");
                player.Enabled = false;
                break;
            case "a layer for the hand alone":
                player["point"]!.Layer = 1;
                // Limited to the hand, the upper layer gives it 60 while the arm keeps the 45 of
                // the layer below.
                player["point"]!.LimitTo(hand);
                player["point"]!.Wrap = ClipWrap.Hold;
                player.Play("lift");
                player.Play("point");
                break;
            case "half a weight above another layer" or "two of one layer":
                // Both rows expect the same angles by different ways. A layer of half weight
                // covers half of what is below, and two clips of one layer share by their weights:
                // (45 + 20) / 2 = 32.5 for the arm and (45 + 60) / 2 = 52.5 for the hand.
                if (what[0] == 'h') player["point"]!.Layer = 1;
                player["point"]!.Enabled = true;
                player["point"]!.Weight = what[0] == 'h' ? 0.5f : 1;
                player["lift"]!.Enabled = true;
                break;
            case "added on top":
                player["shake"]!.Layer = 1;
                // An additive clip gives its change since its first key: halfway it is at 15,
                // having begun at 10, so 5 is added to the 45 of "lift".
                player["shake"]!.IsAdditive = true;
                player.Play("shake");
                player.Play("lift");
                break;
            case "half way through a fade":
                player["point"]!.Wrap = ClipWrap.Hold;
                // Nothing else plays, so the clip blends with the unbent pose: half of 20 and half
                // of 60.
                player.CrossFade("point", 1);
                break;
            case var queued when queued.StartsWith("a fade queued", StringComparison.Ordinal):
                player["point"]!.Wrap = ClipWrap.Hold;
                player.Play("lift");
                // The fade waits until "lift" ends at 1 s and then takes 1 s. At 1.5 s half of 90
                // and half of 20 make 55 for the arm; at 2.5 s just the pose of "point" is left,
                // kept by its Hold.
                player.CrossFadeQueued("point", 1);
                break;
            default:
                player.Play("lift");
                break;
        }
        world.Run(seconds);
        AssertBent(armAngle, arm);
        AssertBent(handAngle, hand);
    }

    [Fact]
    public void AStoppedClipLeavesThePoseAndStartsAnew()
    {
        player.Play("lift");
        world.Run(0.5f);
        player.Stop();
        world.Step();
        AssertBent(45, arm);
        Assert.False(player.IsPlaying);

        player.Play("lift");
        world.Step();
        // A bend near 1 degree shows that the clip began again from 0 and did not go on from 45.
        AssertBent(1, arm);
    }

    /// <summary>Every lap calls once, also when a frame ends exactly there; an end that is reached calls too.</summary>
    [Fact]
    public void EventsCallMethodsOnce()
    {
        var caller = player.Add<Caller>();
        player.AddClip(Clip("laps: { wrap: loop length: .5 events: { 0: Ring } }"));
        player.AddClip(Clip("once: { length: .5 events: { .2: [Say 7] .5: Ring } Caller: { Loudness: { 0: 0 .5: 3 } } }"));

        player.Play("laps");
        world.Run(1.25f);
        // Laps begin at 0, 0.5 and 1 s, which makes three calls in 1.25 s.
        Assert.Equal(["ring", "ring", "ring"], caller.Calls);

        caller.Calls.Clear();
        player.Play("once");
        world.Run(1);
        Assert.Equal(["7", "ring"], caller.Calls);
        Assert.Equal(3, caller.Loudness);
    }

    [Fact]
    public void PlayingMakesNoGarbage()
    {
        player.Play("sway");
        player["shake"]!.Layer = 1;
        player["shake"]!.Wrap = ClipWrap.Loop;
        player.Play("shake");
        // These steps let what is allocated once, on first use, happen before the count begins.
        world.Step(20);

        long before = GC.GetAllocatedBytesForCurrentThread();
        world.Step(200);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private static void AssertBent(float degrees, Transform bone)
    {
        float x = bone.LocalEulerAngles.x;
        // Euler angles come back from 0 to 360, so a bone a little below zero reads as, say, 359.8
        // and is turned into -0.2 before it is compared.
        Assert.Equal(degrees, x > 180 ? x - 360 : x, 0.6);
    }

    private static AnimationClip Clip(string text)
    {
        // The name of the clip is the first key of the text, "lift" for instance, by which the
        // player later finds it.
        var (name, sheet) = Sheet.Parse(text).Entries[0];
        var clip = ClipReader.Read(new ContentFile($"Clips/{name}", "test", sheet));
        clip.Name = name;
        return clip;
    }
}
