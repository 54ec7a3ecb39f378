/*
 * Tests how a butterfly judges a hand by its speed: a slow one may take it, a hasty one scares it
 * off, and a gentle release makes it follow. The constructor notes its home twice, in the world's
 * coordinates for comparing positions and in the rig's for the scripts that move the hand. The
 * tests then play such scripts, mostly built by Reach, and read the butterfly's state.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The butterflies of the glade, and the hands they watch.</summary>
public sealed class CritterTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly CritterController critter;
    private readonly Vector3 home;

    /// <summary>Its home, as the guest's hands measure.</summary>
    private readonly Vector3 reach;

    public CritterTests()
    {
        Resort.Open("Forest/InTheGlade");
        world.Run(seconds: 1);
        critter = Find<CritterController>("SunButterfly");
        home = critter.Transform.Position;
        reach = Rig.Origin.ToLocalPoint(home);
    }

    public void Dispose() => world.Dispose();

    /// <summary>Brings the hand to the butterfly from below; it starts half a metre lower.</summary>
    private string Reach(int frames) =>
        FormattableString.Invariant(
            $"0: {{ right: {{ at: [{reach.x} {reach.y - 0.55f} {reach.z}] in: 90 }} }} 100: {{ right: {{ at: [{reach.x} {reach.y - 0.12f} {reach.z}] in: {frames} }} }}");

    [Fact]
    public void FleesFromAHastyHandAndIsBackAfterAJourney()
    {
        Play(Reach(frames: 90), seconds: 2.5f);
        Assert.Equal(CritterState.Idling, critter.CurrentState);

        // The path is the same as before, from 0.55 to 0.12 below the butterfly, but 0.43 in 8
        // frames instead of 90 is about eleven times as fast.
        Play(Reach(frames: 8), seconds: 2.5f);
        Assert.Equal(CritterState.Fleeing, critter.CurrentState);
        Assert.True(critter.Transform.Position.y > home.y + 0.5f, $"It only got to {critter.Transform.Position}");

        world.Run(seconds: 4);
        // Once it is far enough gone it is switched off, so the journey there and back has to
        // bring it to life again, at its exact old place.
        Assert.False(critter.SceneObject.ActiveSelf);

        world.Travel("Forest/AtTheRiver");
        world.Travel("Forest/InTheGlade");
        Assert.True(
            critter.IsActive && critter.CurrentState == CritterState.Idling && critter.Transform.Position == home,
            $"{critter.CurrentState} at {critter.Transform.Position}");
    }

    [Theory] // metres a second, and what it thinks of it
    [InlineData(2f, CritterState.Flocking)]
    [InlineData(5f, CritterState.Fleeing)]
    public void FollowsWhoLetsItGoGently(float speed, CritterState state)
    {
        // The hand arrives at frame 190, and the grip closes 60 frames later, when it has come to
        // rest.
        Play(Reach(frames: 90) + "250: { right: { grip: down } }", seconds: 3.2f);
        Assert.Equal(CritterState.Held, critter.CurrentState);

        // Half a metre at 2 metres a second takes 0.25 seconds, and at 5 it takes 0.1. Divided by
        // the length of a frame, that gives the script's count. The grip opens two frames before
        // the end, while the hand still moves at that speed.
        int frames = (int)(0.5f / speed / TestWorld.Frame);
        Play(
            FormattableString.Invariant(
                $"0: {{ right: {{ at: [{reach.x - 0.5f} {reach.y} {reach.z}] in: {frames} }} }} {frames - 2}: {{ right: {{ grip: up }} }}"),
            seconds: 0.5f);
        Assert.Equal(state, critter.CurrentState);
        if (state != CritterState.Flocking) return;

        world.Run(seconds: 4);
        var palm = Rig.Hands[1].InteractionHandController.GetGrabPointTransform().Position;
        Assert.InRange(Vector3.Distance(critter.Transform.Position, palm), 0f, 0.35f);
    }

    [Fact]
    public void TheRangerKeepsOneOfEachKind()
    {
        var ranger = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(Assets.Load<UniqueObjectData>("Forest/TheFern"));
        // No hand is needed here. The butterfly is made to flee first and only then set down at
        // the ranger, so she meets it in flight.
        critter.LocomoteTo(home, critter.Transform.Rotation, 1f);
        critter.ForceFleeState();
        critter.Transform.Position = ranger.Transform.Position;
        world.Run(seconds: 1);
        Assert.True(IsDone("SunKept"));
        Assert.Equal(CritterState.Idling, critter.CurrentState);

        world.Run(seconds: 10);
        // It stays near her, but the lower limit keeps it from sitting right at her origin.
        Assert.InRange(Vector3.Distance(critter.Transform.Position, ranger.Transform.Position), 0.2f, 1.6f);
    }
}
