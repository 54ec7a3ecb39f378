/*
 * Feeds scripted or hand-built joint data to the tracked hands and checks what they grab, drop,
 * push and aim at. Most tests Play a script whose keys are moments and whose "in" is the length of
 * a change, then step the world to a moment between two keys and look. Others report joints
 * straight to the input, or swap the tracking platform to record and replay. The waits therefore
 * belong to the script's numbers: change one and the other must follow.
 */
using QuillfenVR;
using QuillfenVR.HandTracking;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace Tidewick.Tests.HandTracking;

/// <summary>Bare hands on the terrace, as a camera would see them.</summary>
public sealed class BareHandTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    /// <summary>
    /// Runs before each test. The rig is fetched only once the resort is open, and the 30 steps
    /// pass before a script starts.
    /// </summary>
    public BareHandTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    private InteractionHandController Right => rig.Hands[1].InteractionHandController;

    [Fact]
    public void TakesAMugByClosingAndLetsGoByOpening()
    {
        Play("""
            0:   { right: { fingers: 0 at: [.19 .8 .49] turn: 0 } }
            40:  { right: { fingers: .9 in: 12 } }
            70:  { right: { at: [0 1.15 .4] in: 40 } }
            140: { right: { fingers: .1 in: 8 } }
            """);
        // Step 35 is before the hand closes at 40; the next check, at 120, comes after the lift
        // ends at 110, and the last, at 165, after the hand has opened at 148.
        world.Step(35);
        Assert.True(rig.IsUsingHandTracking);
        Assert.False(Right.IsGrabbableCurrInHand);
        world.Step(85);
        Assert.Equal("Mug", Right.CurrGrabbedItem?.Name);
        Assert.InRange(Right.CurrGrabbedItem.Transform.Position.y, 0.95f, 1.3f);
        world.Step(45);
        Assert.False(Right.IsGrabbableCurrInHand);
    }

    /// <summary>A closed hand that comes along takes nothing.</summary>
    [Fact]
    public void AFistTakesNothing()
    {
        Play("0: { right: { fingers: 1 at: [.3 1 .3] } } 20: { right: { at: [.19 .8 .49] in: 30 } }");
        // The fist arrives at step 50 and then stays around the mug's place for 40 more steps.
        world.Step(90);
        Assert.False(Right.IsGrabbableCurrInHand);
    }

    [Fact]
    public void AnOpenPalmAimsAndItsFistTravels()
    {
        string travelled = "";
        // Adds a letter for each teleport, so the final comparison fails on none and also on two.
        QuillfenVR.Teleportation.TeleportManager.Instance.OnTeleport += (_, _) => travelled += "x";
        Play("""
            0:   { head: { at: [0 1.6 0] turn: [24 -13 0] } right: { fingers: 0 at: [.3 1.35 .25] turn: [0 -13 180] } }
            80:  { right: { fingers: 1 in: 10 } }
            """);
        // At 70 the palm is still open and aiming; the fist is complete at 90, well before the
        // check at 130.
        world.Step(70);
        HandTrackingIntroManager.Instance.ShowDisplay(false); // or the gesture would only say: I have read it
        Assert.True(rig.Hands[1].HandTrackingController.Teleport.IsDown);
        world.Step(60);
        Assert.False(rig.Hands[1].HandTrackingController.Teleport.IsDown);
        world.Step(100);
        Assert.Equal("x", travelled);
    }

    /// <summary>Who takes a controller up while the palm aims doesn't travel once the hand is bare again.</summary>
    [Fact]
    public void AnAimEndsWithTheBareHand()
    {
        Play("""
            0:  { head: { at: [0 1.6 0] turn: [24 -13 0] } right: { fingers: 0 at: [.3 1.35 .25] turn: [0 -13 180] } }
            80: { right: { fingers: none } }
            100: { right: { fingers: 1 } }
            """);
        // Stops before the hand disappears at 80, so that the aim is seen to be active first.
        world.Step(70);
        var hand = rig.Hands[1].HandTrackingController;
        bool isSent = false;
        hand.TeleportConfirmed += () => isSent = true;
        Assert.True(hand.Teleport.IsDown);
        world.Step(60);
        // Shows that the bare hand is back; otherwise the missing teleport would prove nothing.
        Assert.True(hand.IsUsingHand);
        Assert.False(isSent || hand.Teleport.IsDown);
    }

    /// <summary>A thumb that points back at its owner is stretched, not curled.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AThumbBentBackIsntCurled(bool isLeft)
    {
        var joints = new HandJoint[TrackedHand.JointCount];
        BareHand.Form(joints, new(0.2f, 1.2f, 0.4f), Quaternion.Identity, isLeft, FingerCurls.Open);
        var hand = isLeft ? Input.LeftHand : Input.RightHand;
        // Fetched once but read after each bend. Since the two expected ranges don't overlap, the
        // test relies on this collection being updated in place.
        var curls = rig.Hands[isLeft ? 0 : 1].HandTrackingController.Grab.FingerCurlPercentage;
        foreach (var (bend, least, most) in ((float, float, float)[])[(-50f, 0f, 0f), (100f, 0.8f, 1f)])
        {
            // Bends a fresh copy each time; on a shared array the second case would end at 50
            // degrees instead of 100.
            var seen = joints.ToArray();
            seen[5].Rotation *= Quaternion.Euler(bend, 0f, 0f);
            hand.ReportState(isValid: true, isTracked: true);
            hand.ReportJoints(seen);
            world.Step(5);
            Assert.InRange(curls[0], least, most);
        }
    }

    /// <summary>A resting hand puts down; it doesn't throw.</summary>
    [Fact]
    public void AHandThatHoldsStillDrops()
    {
        Play("""
            0: { right: { fingers: 0 at: [.19 .8 .49] turn: 0 } }
            40: { right: { fingers: .9 in: 12 } }
            70: { right: { at: [0 1.15 .4] in: 40 } }
            200: { right: { fingers: .1 } }
            """);
        // Two steps before the hand opens. It has been still since 110, so no speed from the lift
        // should remain.
        world.Step(198);
        // Kept in a variable because the hand no longer names the mug once it lets go.
        var mug = Right.CurrGrabbedItem;
        float fastest = 0f;
        for (int i = 0; i < 12; i++)
        {
            world.Step();
            // Leaves out the vertical part, since falling is expected; only sideways speed would
            // make it a throw.
            if (!mug.IsCurrInHand) fastest = MathF.Max(fastest, MathUtils.SetY(mug.Rigidbody.Velocity, 0f).Length);
        }
        // Without a release, fastest would stay 0 and the range check would pass for nothing.
        Assert.False(mug.IsCurrInHand);
        Assert.InRange(fastest, 0f, 0.5f);
    }

    /// <summary>What has loose things in it is the same on arrival; all else is made anew in the hand.</summary>
    [Fact]
    public void AHandThatClosesAgainOnTheWayKeepsWhatItHolds()
    {
        Play("0: { right: { fingers: 0 at: [.2 1.3 .35] } } 20: { right: { fingers: 1 } }", 40);
        var mug = Find<PickupableItem>("Mug");
        // The duck is the loose thing that makes the mug the kind of item that must arrive as the
        // same object.
        Assets.Load<PickupableItem>("Items/Duck").Copy().Transform.SetParent(mug.Transform);
        Right.GrabGrabbable(mug);
        world.Step(30);
        Assert.NotNull(MultiSceneController.Instance.DoSceneGroupTransition("DiveSite", optionalLinkedZoneData: Assets.Load<TeleportZoneData>("Boatyard/AtTheWorkshop")));
        // Started after the transition has begun, so that the hand opens at 3 and closes at 8
        // while under way.
        Play("3: { right: { fingers: 0 } } 8: { right: { fingers: 1 } }");
        world.Run(3f);
        Assert.Equal(mug, Right.CurrGrabbedItem);
    }

    /// <summary>What is recorded once can be played again, from a file.</summary>
    [Fact]
    public void RecordedHandsDoTheSameAgain()
    {
        string file = Path.GetTempFileName();
        // Wraps the engine's platform, so the hands go on working while their frames are captured.
        var recorder = new DebugCaptureHandTrackingPlatform(new EngineHandTrackingPlatform());
        Hands.Instance.OverridePlatform(recorder);
        Play("""
            0: { right: { fingers: 0 at: [.19 .95 .49] turn: 0 in: 10 } }
            20: { right: { at: [.19 .8 .49] in: 20 } }
            50: { right: { fingers: .9 in: 12 } }
            80: { right: { at: [0 1.15 .4] in: 40 } }
            """);
        // The lift ends at 120, so the recording holds the whole grab.
        world.Step(130);
        Assert.Equal("Mug", Right.CurrGrabbedItem?.Name);
        recorder.SaveHandTrackingFrames(file);
        Hands.Instance.ClearPlatformOverride();

        var mug = Right.CurrGrabbedItem;
        // Swaps the bare hand for a controller with its grip released, which makes the hand drop
        // the mug.
        Play("0: { right: { fingers: none grip: up } }");
        world.Step(60);
        Assert.False(mug.IsCurrInHand);
        // The recording holds only hand movements, so the mug must be put back within their reach
        // and at rest before the replay.
        mug.Rigidbody.SetPose(new Vector3(0.29f, 0.7455f, -0.68f), Quaternion.Euler(0f, 35f, 0f));
        mug.Rigidbody.Velocity = Vector3.Zero;
        world.Step(10);

        Hands.Instance.OverridePlatform(new RecordedHandTrackingPlatform(HandTrackingDebuggerUtility.LoadHandTrackingFrames(file)));
        world.Step(120);
        // The live script has no bare hand any more, so this grab can only come from the file.
        Assert.Same(mug, Right.CurrGrabbedItem);
        File.Delete(file);
    }

    /// <summary>Who takes the controllers up again has the usual hands.</summary>
    [Fact]
    public void ControllersComeBack()
    {
        Play("0: { right: { fingers: .5 at: [.1 1.2 .4] } } 40: { right: { fingers: none } }");
        // The checks fall at 30 and 60, on either side of the change at 40.
        world.Step(30);
        Assert.True(rig.Hands[1].IsUsingHandTracking());
        world.Step(30);
        Assert.False(rig.Hands[1].IsUsingHandTracking());
        Assert.False(rig.IsUsingHandTracking);
    }

    /// <summary>A stretched finger pushes what hangs before it. A hand with a controller has no such fingers, and what is held isn't pushed.</summary>
    [Fact]
    public void BareFingersAreSolid()
    {
        var ball = new SceneObject("Ball");
        ball.Add<SphereCollider>().Radius = 0.02f;
        // Weightless, so that the ball stays where it is put until a finger touches it.
        ball.Add<Body>().UseGravity = false;
        Play("0: { right: { fingers: 0 at: [.3 1.4 .2] turn: 0 } } 40: { right: { at: [.3 1.4 .3] in: 40 } } 100: { right: { fingers: none } }");
        world.Step(20);
        var tip = Hands.GetSkeleton(HandSide.Right).GetBonePhysics(HandBoneId.IndexTip);
        Assert.True(tip.IsActive);
        Assert.Same(rig.Hands[1], tip.Get<BodyPartItem>().HandController);
        var start = tip.Transform.Position + (Vector3.Forward * 0.05f);
        // Both the transform and the body are moved, so that drawing and physics agree on where
        // the ball starts.
        ball.Transform.Position = start;
        ball.Get<Body>().Position = start;
        world.Step(75);
        // The hand advances 10 cm. The ball's centre starts 5 cm ahead and its radius is 2 cm, so
        // at most 3 cm are lost before contact and about 7 cm of pushing remain.
        Assert.InRange(ball.Transform.Position.z - start.z, 0.04f, 1f);
        world.Step(15);
        // At step 110 the bare hand has been gone since 100: its finger bodies are off and the
        // usual hand colliders are back.
        Assert.False(tip.IsActive);
        Assert.True(Right.AllHandColliders[0].IsActive);
    }

    /// <summary>What follows a fingertip finds it, and a child's stretched hand is as open as a large one.</summary>
    [Fact]
    public void HandsOfAllSizesHaveTheirBonesInTheWorld()
    {
        var tip = Hands.GetGameBoneTransform(HandSide.Right, HandBoneId.IndexTip);
        var joints = new HandJoint[TrackedHand.JointCount];
        foreach (float size in (float[])[1f, 0.65f])
        {
            // Formed anew for each size, so the scaling below always starts from the full hand.
            BareHand.Form(joints, new(0.2f, 1.2f, 0.4f), Quaternion.Identity, isLeft: false, FingerCurls.Open);
            // Shrinks the hand towards joint 1, which must stay put as the anchor: at 0.65 a joint
            // 10 cm away ends 6.5 cm away. Rotations are untouched, so the fingers remain
            // stretched.
            for (int i = 0; i < joints.Length; i++) joints[i].Position = Vector3.LerpUnclamped(joints[1].Position, joints[i].Position, i == 1 ? 1f : size);
            Input.RightHand.ReportState(isValid: true, isTracked: true);
            Input.RightHand.ReportJoints(joints);
            world.Step(5);
            // Here a value near 1 means an open hand, not a closed one.
            Assert.InRange(rig.Hands[1].HandTrackingController.GetGrabPercentage(), 0.85f, 1f);
            // Joints are reported relative to the rig's origin, so the expected place is converted
            // to world space first.
            Assert.InRange(Vector3.Distance(tip.Position, rig.Origin.ToWorldPoint(joints[10].Position)), 0f, 0.001f);
        }
    }
}
