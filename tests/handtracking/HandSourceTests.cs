/*
 * Feeds made-up hand data from two nested runtimes, one for each headset interface, into the
 * platform classes and checks the poses that come out. A test builds its runtime, wraps it in a
 * platform, changes the runtime's public fields and then calls UpdatePlatform, which must run
 * before the change can show in a pose. The tests cover validity, smoothing and bone mapping.
 */
using QuillfenVR.HandTracking;

namespace Tidewick.Tests.HandTracking;

/// <summary>Headsets each tell of hands in their own way. Small runtimes stand in for theirs.</summary>
public sealed class HandSourceTests
{
    private sealed class Pico : IPicoHands
    {
        /// <summary>
        /// Tests change this between updates, joint by joint or as a whole array, and the next
        /// update reads it through TryGetJoints.
        /// </summary>
        public PicoJointLocations Hand;

        public bool AreHandsAllowed => true;
        public bool AreHandsActive => true;

        public bool TryGetJoints(HandSide side, out PicoJointLocations hand)
        {
            hand = Hand;
            // Only the right hand has joints, which is why the left pose is expected to be
            // untracked.
            return side == HandSide.Right;
        }
    }

    /// <summary>
    /// Puts 26 joints in a row along z, 1 cm apart, so a joint's index can be read from its place:
    /// a tip expected at z = 0.1 is joint 10.
    /// </summary>
    private static HandJoint[] Joints(float x) =>
        [.. Enumerable.Range(0, 26).Select(i => new HandJoint { Position = new(x, 0f, 0.01f * i), Rotation = Quaternion.Identity, Radius = 0.01f, IsValid = true })];

    [Fact]
    public void APicoHandIsValidAsLongAsAllItsBonesAre()
    {
        using var world = new TestWorld();
        var runtime = new Pico { Hand = new() { IsActive = true, Scale = 1.1f, Joints = Joints(0.2f) } };
        var source = new PicoHandTrackingPlatform(runtime);
        source.UpdatePlatform();
        Assert.True(source.RightHandPose is { IsTracked: true, IsPoseValid: true, IsPoseHighConfidence: true, Scale: 1.1f });
        Assert.False(source.LeftHandPose.IsTracked);
        Assert.Equal(0.1f, source.RightHandPose.GetBonePose(HandBoneId.IndexTip, HandCoordinateSpace.World).Position.z, 0.001f);

        runtime.Hand.Joints[0].IsValid = false; // the palm, which is no bone
        source.UpdatePlatform();
        Assert.True(source.RightHandPose.IsPoseValid);

        // One lost bone spoils the pose but not the tracking, unlike the palm above.
        runtime.Hand.Joints[9].IsValid = false;
        source.UpdatePlatform();
        Assert.True(source.RightHandPose is { IsTracked: true, IsPoseValid: false });

        // An empty array must give an invalid pose, not an exception.
        runtime.Hand.Joints = [];
        source.UpdatePlatform();
        Assert.False(source.RightHandPose.IsPoseValid);
    }

    [Theory] // at 0.29 m: shown a frame late, or a little ahead
    [InlineData(false, 0.27f, 0.285f)]
    [InlineData(true, 0.291f, 0.3f)]
    public void AnUnevenHandMovesEvenly(bool isAhead, float least, float most)
    {
        using var world = new TestWorld();
        var runtime = new Pico { Hand = new() { IsActive = true, Joints = Joints(0f) } };
        var source = new VisionOSHandTrackingPlatform(new PicoHandTrackingPlatform(runtime)) { UseRootPoseExtrapolation = isAhead };
        List<float> seen = [];
        for (int i = 0; i < 30; i++)
        {
            world.Step();
            runtime.Hand.Joints = Joints(0.01f * i);
            source.UpdatePlatform();
            seen.Add(source.RightHandPose.RootPose.Position.x);
        }
        Assert.InRange(seen[^1], least, most);
        // The hand moves 1 cm a frame. The first few steps are left out while the movement
        // settles; later ones may differ by half a centimetre at most.
        for (int i = 5; i < 30; i++) Assert.InRange(seen[i] - seen[i - 1], 0.005f, 0.015f);
    }

    private sealed class Quest : IOculusHands
    {
        public bool IsTracked = true, IsConfident;

        public bool AreHandsInUse => true;
        /// <summary>
        /// The first list runs from -1 to 22, each entry one less than its index. Only one radius
        /// is given for 24 bones, so the wrist gets 0.02 and the little finger's tip 0.
        /// </summary>
        public OculusSkeletonHierarchy GetSkeleton(HandSide side) =>
            new([.. Enumerable.Range(-1, 24)], [.. Enumerable.Repeat(new Vector3(0f, 0.01f, 0f), 24)], [0.02f]);

        public bool TryGetState(HandSide side, ref OculusHandState state)
        {
            (state.IsTracked, state.IsConfident, state.Scale) = (IsTracked, IsConfident, 1f);
            Array.Fill(state.BoneRotations, Quaternion.Identity);
            return true;
        }
    }

    [Fact]
    public void AQuestHandHasAllBonesButTwo()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var runtime = new Quest();
        var source = new OculusHandTrackingPlatform(runtime);
        source.UpdatePlatform();
        var hand = source.LeftHandPose;
        Assert.True(hand is { IsTracked: true, IsPoseHighConfidence: false, Side: HandSide.Left });
        Assert.Equal([HandBoneId.IndexMetacarpal, HandBoneId.MiddleMetacarpal], Enumerable.Range(0, 25).Select(static i => (HandBoneId)i).Where(b => !hand.GetBoneInfo(b).IsUsed));
        Assert.Equal((0.02f, 0f), (hand.GetBoneInfo(HandBoneId.WristRoot).Radius, hand.GetBoneInfo(HandBoneId.PinkyTip).Radius));

        runtime.IsTracked = false;
        source.UpdatePlatform();
        // Asks the pose fetched before the update, so the platform has to refresh that same
        // object.
        Assert.False(hand.IsTracked);
    }
}
