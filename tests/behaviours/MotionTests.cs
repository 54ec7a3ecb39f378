/*
 * Tests three behaviours that move or turn things: a patrol between points, a limited nod and a
 * frozen rotation. Each test writes a small template, copies it into the world and steps the clock
 * by hand, so that poses can be compared with worked-out numbers.
 */
namespace Tidewick.Tests.Behaviours;

public sealed class MotionTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void APatrolLosesNoWayAtItsCorners()
    {
        world.WriteContent("Beat.template", """
            inside: {
              Guard: { at: [-1 0 0] MoveBetweenPoints: { points: [../A ../B ../C] moveSpeed: 5 } }
              A: {} B: { at: [1 0 0] } C: { at: [1 0 1] }
            }
            """);
        var beat = Assets.Load<SceneObject>("Beat").Copy();
        var guard = beat.Transform.Find("Guard");
        // Set above the half second of the step, which has to pass in one frame: 5 m/s for 0.5 s
        // is 2.5 m, over two corners.
        world.Clock.LongestFrame = 1f;
        world.Step(1, seconds: 0.5f); // 1 m to A, 1 m to B, and half a metre on
        Assert.Equal(new Vector3(1, 0, 0.5f), guard.Position);
    }

    /// <summary>
    /// Both offsets come to 0.1 for each 30 degrees past the limit: 75 is 15 past 60 and gives
    /// 0.05, -90 is 60 past -30 and gives -0.2.
    /// </summary>
    [Theory] // how far down the other looks, its own pitch, and how far it gives way
    [InlineData(20, 20, 0)]
    [InlineData(75, 60, 0.05f)]
    [InlineData(-90, -30, -0.2f)]
    public void ANodIsLimited(float pitch, float ownPitch, float givesWay)
    {
        world.WriteContent("Neck.template", """
            inside: { Look: {} Head: { LimitRotation: { pitchChecker: ../Look maxPitch: 60 minPitch: -30 offsetPastMax: [0 .1 0] offsetPastMin: [0 -.1 0] } } }
            """);
        var neck = Assets.Load<SceneObject>("Neck").Copy().Transform;
        var (look, head) = (neck.Find("Look"), neck.Find("Head"));
        look.EulerAngles = head.EulerAngles = new Vector3(pitch, 0, 0);
        world.Step();
        // Euler angles may come back as 330 instead of -30, so they are normalized first.
        Assert.Equal(ownPitch, LimitRotation.GetNormalizedAngle(head.EulerAngles.x), 0.1f);
        Assert.Equal(givesWay, head.LocalPosition.y, 0.001f);
    }

    [Fact]
    public void WhatIsFrozenDoesNotTurnAlong()
    {
        world.WriteContent("Boat.template", "inside: { Lamp: { turn: 30 FreezeRotation: { freezeXRotation: yes freezeZRotation: yes } } }");
        var boat = Assets.Load<SceneObject>("Boat").Copy().Transform;
        world.Step();
        boat.Rotation = Quaternion.Euler(0, 50, 20);
        world.Step();
        // Only the tilt is checked, the boat's turn of 50 degrees about the upright axis is not.
        Assert.InRange(Vector3.Angle(Vector3.Up, boat.Find("Lamp").Up), 0f, 0.2f);
    }
}
