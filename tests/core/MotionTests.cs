/*
 * Exercises the movement, following, mimicking, collider, scaling, blinking and joint components
 * in a simulated world and checks where things end up. A test gets its component from world.Make
 * or from Spawn, which goes through a template, then lets time pass with Run or Step and compares,
 * often through Near. An assertion with no Run or Step before it checks what the preceding call
 * did by itself. xUnit builds a new instance of the class for each test case, so the world in the
 * field is fresh each time and Dispose ends it.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class MotionTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// A quarter turn about Y points the thing's own forward axis along world X. One second at [0 0
    /// 1] therefore ends at (1, 0, 0) by default, and at (0, 0, 1) with relative switched off.
    /// </summary>
    [Theory]
    [InlineData("", 1, 0)]
    [InlineData("relative: false", 0, 1)]
    public void MovesAlongItsOwnAxesOrTheWorlds(string setting, float x, float z)
    {
        // The doubled braces are literal braces of the template inside an interpolated string; the
        // single ones insert the setting.
        var thing = Spawn<MoveAtSpeed>($"turn: 90 MoveAtSpeed: {{ moveSpeed: [0 0 1] {setting} }}");
        world.Run(1f);
        Near(new Vector3(x, 0, z), thing.Transform.Position);
    }

    [Fact]
    public void SpinsUpToItsNewSpeed()
    {
        var fan = world.Make<RotateAtSpeedWithAcceleration>();
        fan.SetSpeed(new Vector3(0, 180, 0));
        world.Run(1.75f);
        // The speed is still short of its goal after 1.75 s, yet 0.1 s later it must equal 180
        // exactly, so the approach has to land on the goal and not just creep towards it.
        Assert.InRange(fan.CurrentRotationSpeed.y, 170f, 179.9f);
        world.Run(0.1f);
        Assert.Equal(180f, fan.CurrentRotationSpeed.y);
    }

    [Fact]
    public void FollowsSoftlyWithoutRolling()
    {
        var target = new SceneObject("Target", null, new Vector3(9, 0, 0)).Transform;
        target.EulerAngles = new Vector3(10, 20, 30);
        var camera = world.Make<SmoothFollow>();
        camera.IsRollLocked = true;
        camera.SetTarget(target);
        world.Step();
        // One frame covers Frame / 0.25 of the 9 units to the target. The last argument is the
        // number of decimals compared.
        Assert.Equal(9f * TestWorld.Frame / 0.25f, camera.Transform.Position.x, 4);

        // While the component is disabled SnapToTarget must not bring the camera to the target;
        // the same call works once it is enabled again.
        camera.Enabled = false;
        camera.SnapToTarget();
        Assert.NotEqual(9f, camera.Transform.Position.x);
        camera.Enabled = true;
        camera.SnapToTarget();
        Near(new Vector3(9, 0, 0), camera.Transform.Position);
        // The locked roll turns the target's 30 degrees about Z into 0 and leaves the other two
        // angles as they are.
        Near(new Vector3(10, 20, 0), camera.Transform.EulerAngles);
    }

    [Fact]
    public void MimicsAcrossRoots()
    {
        var from = new SceneObject("From", null, new Vector3(1, 0, 0)).Transform;
        var to = new SceneObject("To", null, new Vector3(10, 0, 0)).Transform;
        to.Rotate(new Vector3(0, 90, 0));
        to.LocalScale = Vector3.One * 2f;
        var source = new SceneObject("Source", from, new Vector3(0, 0, 3)).Transform;

        // The source lies 3 ahead of its root. Seen from the other root that is 3 times its scale
        // of 2 along its turned forward axis, world X: 10 + 6 = 16.
        var (position, rotation, scale) = MimicTransform.GetMimic(source, from, to, mirrorZ: false);
        Near(new Vector3(16, 0, 0), position);
        Near(new Vector3(0, 90, 0), rotation.EulerAngles);
        Assert.Equal(2f, scale);
        (position, rotation, _) = MimicTransform.GetMimic(source, from, null, mirrorZ: true);
        // With null as the second root the offset stays in plain world terms, and mirroring flips
        // it from 3 to -3 and turns the rotation by 180 degrees.
        Near(new Vector3(0, 0, -3), position);
        Near(new Vector3(0, 180, 0), rotation.EulerAngles);
        // A root shrunk to zero offers no usable ratio, and the scale must then come out as 1.
        from.LocalScale = Vector3.Zero;
        Assert.Equal(1f, MimicTransform.GetMimic(source, from, null, false).Scale);
    }

    [Fact]
    public void ChainsFollowTheirPoints()
    {
        var rail = Spawn<ChainCollider>("ChainCollider: { points: [[0 0 0] [0 0 2] [2 0 2]] squareSize: [.1 .2] overshoot: .5 }");
        Assert.Equal(["Chain_Box_0", "Chain_Box_1"], Links());
        var box = rail.GetBelow<BoxCollider>();
        // Three points make two links. The first is centred between its points at z = 1, and its
        // length is the distance of 2 plus the overshoot of 0.5, shared by both ends.
        Assert.Equal((new Vector3(0, 0, 1), new Vector3(0.1f, 0.2f, 2.5f)), (box.Transform.LocalPosition, box.Size));

        rail.Points[1] = new Vector3(0, 0, 4);
        rail.RefreshColliders();
        // A refresh adjusts the existing box, so references to it stay good; its length becomes 4
        // + 0.5.
        Assert.Same(box, rail.GetBelow<BoxCollider>());
        Assert.Equal(4.5f, box.Size.z);
        rail.InsertPoint(1);
        world.Step();
        Assert.Equal(["Chain_Box_0", "Chain_Box_1", "Chain_Box_2"], Links());
        // The new point lands halfway between its neighbours at z = 0 and z = 4, and the extra
        // link is there after the next step.
        Assert.Equal(new Vector3(0, 0, 2), rail.Points[1]);

        var copy = rail.Copy();
        world.Step();
        // The copy brings its links along and must not build a second set, which would make more
        // than 3 children.
        Assert.Equal(3, copy.Transform.ChildCount);

        var ring = Spawn<ChainCollider>("ChainCollider: { points: [[0 0 0] [0 3 0]] squareSize: [1 1] useCapsules: true isClosed: true }");
        var capsule = ring.GetBelow<CapsuleCollider>();
        // Closing the chain adds a link from the last point back to the first, so two points give
        // two links. The height of 4 is the distance of 3 plus a cap of radius 0.5 at both ends.
        Assert.Equal((2, 4f, 0.5f), (ring.Transform.ChildCount, capsule.Height, capsule.Radius));
        // A link may point up or down along its line, hence the absolute value.
        Near(Vector3.Up, Vector3.Abs(capsule.Transform.Up));

        IEnumerable<string> Links() => rail.Transform.Children.ToArray().Select(t => t.Name);
    }

    [Fact]
    public void AnAreaIsClearWithoutSolidThings()
    {
        var checker = world.Make<ClearAreaChecker>(at: Vector3.One);
        var box = world.Make<BoxCollider>(at: Vector3.One);
        Assert.False(checker.IsClear);
        box.IsTrigger = true;
        Assert.True(checker.IsClear);
        (box.IsTrigger, box.SceneObject.Layer) = (false, Layers.HANDS_INT);
        // The box is solid again here, but things on the HANDS_INT layer do not count as
        // obstacles.
        Assert.True(checker.IsClear);

        var cache = box.Add<ColliderCache>();
        // The result counts colliders that are new since the last refresh, so a second call with
        // nothing changed gives 0.
        Assert.Equal(1, cache.DoSlowRefresh());
        Assert.Equal(0, cache.DoSlowRefresh());
        EngineObject.DestroyNow(box);
        cache.Add<SphereCollider>();
        // One collider went and one came. The result is 1, not 2, so losses are not counted, and
        // the destroyed box has left the list.
        Assert.Equal((1, 1), (cache.DoSlowRefresh(), cache.Colliders.Count));
    }

    [Theory] // settings, then the scale halfway and at the end
    [InlineData("", 0.5f, 1f)]
    [InlineData("useNormalizedValues: true maximumScale: [4 4 4] minimumScale: [2 2 2]", 3f, 4f)]
    [InlineData("useNormalizedValues: true maximumScale: [4 4 4] scaleCurve: [2 4]", 2f, 4f)]
    public void ScalesAlongACurve(string settings, float half, float full)
    {
        var thing = Spawn<ScaleObjectAlongCurve>($"ScaleObjectAlongCurve: {{ playOnStart: true {settings} }}");
        world.Run(0.5f);
        Near(Vector3.One * half, thing.Transform.LocalScale, 0.1f);
        thing.Enabled = false;
        world.Run(0.25f);
        Near(Vector3.One * half, thing.Transform.LocalScale, 0.1f);
        thing.Enabled = true; // catches up with what it missed
        // No step lies between enabling and this check, so the catching up has to happen in the
        // enabling itself.
        Assert.True(thing.Transform.LocalScale.x > half + 0.1f);
        // This brings the total to 1.05 s, just past the end of the curve, where the scale must
        // hold.
        world.Run(0.3f);
        Near(Vector3.One * full, thing.Transform.LocalScale);
        thing.ResetScale();
        Near(Vector3.One, thing.Transform.LocalScale);
    }

    [Fact]
    public void BlinksHiddenFirst()
    {
        var (blinker, target) = (Spawn<BlinkingObject>("BlinkingObject: { objectsToBlink: [./Lamp] } inside: { Lamp: {} }"), "");
        for (int quarter = 0; quarter < 9; quarter++)
        {
            world.Run(0.25f);
            // Child 0 is the Lamp. Readings fall at 0.25 s intervals: hidden at 0.25 and 0.5,
            // shown from 0.75 to 1.25, hidden from 1.5 to 2, and shown at 2.25.
            target += blinker.Transform.Child(0).SceneObject.ActiveSelf ? 'x' : '-';
        }
        Assert.Equal("--xxx---x", target);
    }

    [Fact]
    public void JointsComeBackAsTheyWere()
    {
        var door = world.Make<Body>();
        var joint = door.Add<Joint>();
        (joint.Anchor, joint.XMotion, joint.AngularYLimit) = (Vector3.Right, JointMotion.Limited, new JointLimit(40f, 0.5f));
        // The state has to be taken while the joint exists; the new joint is built from it after
        // the old one is destroyed.
        var kept = ConfigurableJointSaveState.CreateFromJoint(joint);
        EngineObject.DestroyNow(joint);

        var again = kept.GenerateJointOnSceneObject(door.SceneObject);
        Assert.Equal((Vector3.Right, JointMotion.Limited, 40f, 0.5f), (again.Anchor, again.XMotion, again.AngularYLimit.limit, again.AngularYLimit.bounciness));
    }

    /// <summary>
    /// Sends the settings through the same template reading that content uses and returns the
    /// component of a live copy. A second call in one test overwrites Thing.template and relies on
    /// the load seeing the new text, as the ring in ChainsFollowTheirPoints does.
    /// </summary>
    private T Spawn<T>(string template) where T : Component
    {
        world.WriteContent("Thing.template", template);
        return Assets.Load<T>("Thing").Copy();
    }

    /// <summary>
    /// Compares by distance, since rotations and summed frames leave small rounding errors. Angles
    /// are compared as plain numbers, so 0 and 360 count as far apart.
    /// </summary>
    private static void Near(Vector3 expected, Vector3 actual, float within = 1e-3f) =>
        Assert.True(Vector3.Distance(expected, actual) < within, $"{actual} is not {expected}");
}
