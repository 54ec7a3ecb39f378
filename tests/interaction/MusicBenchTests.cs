/*
 * Exercises two attachment behaviours in the Resort scene by calling the interaction objects
 * directly instead of scripting input: a tape that sinks into its player and comes back, and a
 * glass that shrinks on a stand. The constructor opens the scene and steps it 30 frames, so a test
 * starts in a world that has already run. Both tests compare heights or scales around timed runs,
 * so the waits are part of what they check.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class MusicBenchTests : IDisposable
{
    private readonly TestWorld world = new();

    public MusicBenchTests()
    {
        Resort.Open("Resort");
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheTapePlayerSwallowsATapeAndGivesItBack()
    {
        var (player, tape) = (Find<AttachItem>("TapePlayer"), Find<AttachItem>("BeachTape"));
        var button = player.GetBelow<PushableButton>();
        tape.ForceAttachTo(player, playEffects: true, mute: false);
        // Read before any frame runs after attaching, so it is the raised height that both later
        // checks measure from.
        float height = tape.Transform.Position.y;
        button.LockUpper(); // too early
        button.Unlock();
        world.Run(0.7f);
        Assert.Equal(height - 0.035f, tape.Transform.Position.y, 0.001f);
        Assert.True(tape.GetBelow<SoundSource>().IsPlaying);
        Assert.False(tape.GrabbableItem.Enabled);

        world.Run(0.5f);
        // The same press as before counts now, 1.2 seconds after attaching instead of at once.
        button.LockUpper();
        world.Run(0.7f);
        Assert.Equal(height, tape.Transform.Position.y, 0.001f);
        Assert.True(tape.GrabbableItem.Enabled);
    }

    [Fact]
    public void AnythingBecomesASouvenirOnTheStand()
    {
        // A glass was never made to hang on anything.
        var (stand, glass) = (Find<AttachItem>("ShrinkStand"), Find<PickupableItem>("Juice"));
        var hand = Rig.Hands[1].InteractionHandController;
        glass.Transform.Position = stand.Transform.Position + new Vector3(0, 0.14f, 0);
        hand.GrabGrabbable(glass);
        world.Step(3);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        var item = glass.WorldItem.GetPropertyItem<AttachItem>();
        Assert.Equal(stand, item.ParentItem);
        world.Run(1f);
        float scale = glass.Transform.WorldScale.x;
        Assert.InRange(scale, 0.6f, 0.99f);
        Assert.Equal(0.102f, glass.Transform.Position.y - stand.Transform.Position.y, 0.01f);

        item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        // No frame has run since detaching, so the glass must still be small here; it grows back
        // during the next second.
        Assert.Equal(scale, glass.Transform.WorldScale.x, 0.02f);
        world.Run(1f);
        Assert.Equal(1f, glass.Transform.WorldScale.x, 0.001f);
    }
}
